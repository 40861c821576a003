import type { UIObject } from '../../engine/ui/uiObject';
import { LocalStorage } from '../../framework/utils/localStorage';
import { ZoneUtils } from '../../projectCore/net/zoneUtils';
import { PlatformUtils } from '../../projectCore/platform/platformUtils';
import { AppEnvironment } from '../../projectCore/starter/environment';
import { UserInfo } from '../../protocol/records/userInfo';
import type { MyZoneInfo } from '../../protocol/webReplies';
import { wasReloaded } from '../environment/liveReload';
import type { LoadingSpriteView } from './loadingSpriteView';
import {
  GameNoticePanel,
  LEGAL_CONSENT_KEY,
  LegalDocument,
  LoginAgePanel,
  LoginProtocolPanel,
  LoginSelectProtocolPanel,
} from './loginPanels';
import { CHOSEN_SERVER_KEY, SelectServerPanel } from './selectServerPanel';
import { showTips } from './tips';

const LAYER = 'popupcustom';
/** Zone ID for new players, or if no zone is open. */
const SERVER_CHOOSES_ZONE = -1;

/** Returns the ID of the player's last used zone, or of the newest zone. */
function getDefaultZoneId(): number {
  let latestZone: MyZoneInfo | null = null;
  let latestTime = -1;
  for (const zone of ZoneUtils.getMyZoneList()) {
    const { onlineTime = -1 } = zone;
    if (onlineTime <= latestTime) continue;
    latestZone = zone;
    latestTime = onlineTime;
  }
  return latestZone?.zoneId ?? ZoneUtils.getLastZoneId();
}

const showDocument = (type: LegalDocument): void =>
  void new LoginProtocolPanel().updateMsg(type).showWithLoadingSprite(LAYER);

/** Zone, legal documents and start button of the title screen. */
export class ZoneSelectView {
  private _curZoneId = getDefaultZoneId();
  private _isNoticeRequested = false;
  private readonly _removeHandlers: (() => void)[] = [];

  constructor(
    _layer: unknown,
    private readonly _screen: LoadingSpriteView,
    private readonly _startGame: (zoneId: number) => void,
  ) {
    this.addClickHandlers();
    this.showPlatform();
    // New players start immediately, in a zone that the server chooses. Their consent to the legal documents is assumed.
    // The check box, by which they can withdraw it, is visible from the second start on.
    const isNew = ZoneUtils.getMyZoneList().length === 0;
    if (isNew) LocalStorage.setLocalString(LEGAL_CONSENT_KEY, 'read');
    this.showPrivacy();
    this.selectStoredZone();
    this.updateView();
    // Both start the game later, because the caller is still creating this view.
    if (isNew) {
      this.setVisible(false);
      setTimeout(() => this._startGame(SERVER_CHOOSES_ZONE), 0);
    } else if (wasReloaded()) {
      // After a live reload, the game continues without a click.
      setTimeout(() => this.onStart(), 0);
    }
  }

  private addClickHandlers(): void {
    const ui = this._screen.ui!;
    const addClickHandler = (button: UIObject, handler: () => void): void => {
      button.onClick(handler, this);
      this._removeHandlers.push(() => button.offClick(handler, this));
    };
    addClickHandler(ui.btn_startGame, this.onStart);
    addClickHandler(ui.btn_read2, this.saveConsent);
    addClickHandler(ui.btn_changeZone, this.onChangeZone);
    addClickHandler(ui.btn_agreement0, () => showDocument(LegalDocument.agreement));
    addClickHandler(ui.btn_agreement1, () => showDocument(LegalDocument.privacy));
    addClickHandler(ui.btn_tips, () => new LoginAgePanel().showWithLoadingSprite(LAYER));
    addClickHandler(ui.btn_notice, this.showNotice);
  }

  /** Shows the logo of the platform, and the health advice that it requires. */
  private showPlatform(): void {
    const ui = this._screen.ui!;
    const platform = AppEnvironment.platformType || 'douyinwx';
    ui.img_advice.icon = `res/fguibg/login/advice_${platform}.png`;
    const hasLogo = platform === 'pemuwx' || platform === 'orvaH5';
    ui.platformLogo.selectedState = hasLogo ? platform : 'default';
  }

  /** Selects the zone that the player has chosen in the game, which then reloaded the page. */
  private selectStoredZone(): void {
    const storedText = LocalStorage.getLocalString(CHOSEN_SERVER_KEY);
    if (!storedText) return;
    LocalStorage.setLocalString(CHOSEN_SERVER_KEY, '');
    const zoneId = Number(storedText);
    const isListed = ZoneUtils.getZoneInfo(zoneId) !== undefined;
    if (isListed) this._curZoneId = zoneId;
  }

  /** Shows the zone with the start button, or the loading bar. */
  setVisible(isZoneVisible: boolean): void {
    this._screen.ui!.login.selectedState = isZoneVisible ? 'server' : 'loading';
  }

  updateView(): void {
    const ui = this._screen.ui!;
    const zone = ZoneUtils.getZoneInfo(this._curZoneId);
    ui.state.selectedIndex = zone?.zoneStatus ?? 0;
    ui.txt_zoneName.text = zone?.zoneName ?? '暂无可用区服';
  }

  dispose(): void {
    for (const removeHandler of this._removeHandlers.splice(0)) removeHandler();
  }

  private showPrivacy(): void {
    const ui = this._screen.ui!;
    const isAccepted = LocalStorage.getLocalString(LEGAL_CONSENT_KEY) === 'read';
    ui.gp_privacy.visible = Boolean(PlatformUtils.needShowPrivacy());
    for (const checkbox of [ui.btn_read, ui.btn_read2]) checkbox.selected = isAccepted;
  }

  private onStart(): void {
    const ui = this._screen.ui!;
    // While the player enters a name, `NicknameView` handles this button.
    if (ui.showname.selectedState === 'nickname') return;
    if (PlatformUtils.needShowPrivacy() && !ui.btn_read.selected) {
      const retryStart = (): void => {
        this.showPrivacy();
        this.onStart();
      };
      new LoginSelectProtocolPanel().updateMsg().setSelectFunc(retryStart).showWithLoadingSprite(LAYER);
      return;
    }
    if (!UserInfo.canUserLogin) {
      showTips(UserInfo.cannotLoginPmt);
      return;
    }
    // Without an open zone the server decides, because the list may be outdated.
    if (this._curZoneId !== SERVER_CHOOSES_ZONE) {
      const zone = ZoneUtils.getZoneInfo(this._curZoneId);
      const isOpen = zone !== undefined && zone.zoneStatus > 0;
      if (!isOpen) {
        showTips('区服维护中...');
        return;
      }
    }
    this._startGame(this._curZoneId);
  }

  private saveConsent(): void {
    const { btn_read, btn_read2 } = this._screen.ui!;
    const isAccepted = btn_read2.selected;
    btn_read.selected = isAccepted;
    LocalStorage.setLocalString(LEGAL_CONSENT_KEY, isAccepted ? 'read' : 'noread');
  }

  private onChangeZone(): void {
    new SelectServerPanel()
      .setInfo(
        ZoneUtils.getAvailableZoneList(),
        ZoneUtils.getMyZoneList(),
        ZoneUtils.getLastZoneId(),
        this._curZoneId,
      )
      .setSelectFunc((zone) => {
        this._curZoneId = zone.zoneId;
        this.updateView();
      })
      .showWithLoadingSprite(LAYER);
  }

  private showNotice(): void {
    PlatformUtils.tryShowNotice(0);
    const openNotice = (): void => {
      new GameNoticePanel(ZoneUtils.serverNotice).showWithLoadingSprite(LAYER);
    };
    if (ZoneUtils.serverNotice) {
      openNotice();
      return;
    }
    if (this._isNoticeRequested) return;
    this._isNoticeRequested = true;
    ZoneUtils.getServerNotice(() => {
      const screen = this._screen;
      const isTitleVisible = !screen.destroyed && screen.stage && screen.isAwaitingInput;
      if (isTitleVisible) openNotice();
    });
  }
}
