import { PlatformTypeEnum } from '../../../base/platforms';
import { FeatureId } from '../../../data/features';
import { LegalDocument } from '../../../login/panels/loginPanels';
import { ZoneUtils } from '../../../projectCore/net/zoneUtils';
import { AppEnvironment } from '../../../projectCore/starter/environment';
import { PopupCntlr } from '../../comp/popup';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import { showAward } from '../../services/featureService';
import type { SettingService } from '../../services/player/settingService';
import { SettingBinder, SettingMain } from '../../ui/Setting';
import { showToast } from '../../utils/toasts';

/** Messages for result codes of the server. */
const CODE_ERRORS: Record<number, string> = {
  [-10010007]: '到达限制!',
  [-10010001]: '奖励已经领取过!',
};

/** The settings dialog: sound, announcements, gift codes, and agreements. */
export class SettingCntlr extends PopupCntlr<SettingMain> {
  constructor() {
    super(SettingMain, { binder: SettingBinder });
  }
  private get settingService(): SettingService {
    return serviceOf('SettingService');
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    const { ui, settingService } = this;
    const { btn_muisc: musicButton } = ui;
    const toggle = (value: number): number => (value === 0 ? 1 : 0);
    musicButton.onClick(() =>
      settingService.updateMusicSwitch(toggle(settingService.getBasicCfg().switchMusic)),
    );
    ui.btn_sound.onClick(() =>
      settingService.updateSoundSwitch(toggle(settingService.getBasicCfg().switchSound)),
    );
    ui.btn_user.onClick(() => this.openModule(FeatureId.Protocol, LegalDocument.agreement));
    ui.btn_privacy.onClick(() => this.openModule(FeatureId.Protocol, LegalDocument.privacy));
    ui.btn_notice.onClick(this.showNotice, this);
    ui.btn_affirm.onClick(this.redeemCode, this);
  }
  protected override onShow(): void {
    this.refreshView();
  }
  refreshView(): void {
    const { ui } = this;
    const { switchMusic, switchSound } = this.settingService.getBasicCfg();
    const { platformType } = AppEnvironment;
    ui.btn_muisc.state.selectedState = switchMusic === 1 ? 'on' : 'off';
    ui.btn_sound.state.selectedState = switchSound === 1 ? 'on' : 'off';
    ui.btn_user.visible = ui.btn_privacy.visible = platformType !== PlatformTypeEnum.pemuwx;
    ui.platform.selectedState = platformType === PlatformTypeEnum.orvaH5 ? 'orvaH5' : 'default';
  }
  private showNotice(): void {
    const openNotice = (notice: { notice?: string }): void => {
      // The player may have left before the response arrives.
      if (this.isShow) this.openModule(FeatureId.GameNotice, notice);
    };
    if (ZoneUtils.serverNotice) openNotice(ZoneUtils.serverNotice);
    else ZoneUtils.getServerNotice(openNotice);
  }
  private redeemCode(): void {
    const code = this.ui.txt_input.text.trim();
    if (!code) {
      showToast('请输入兑换码');
      return;
    }
    serviceOf('UserDataService').useExchangeCard(code, (result, reward) => {
      if (result === 0) {
        if (this.isShow) this.ui.txt_input.text = '';
        if (reward) showAward(reward);
      } else showToast(CODE_ERRORS[result] ?? '兑换码无效');
    });
  }
}
export const SettingModule = screenModule(SettingCntlr, [
  ['SettingService', 'SCE_settingChange', 'refreshView'],
]);
