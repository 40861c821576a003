import { EnterFrameDispatcher } from '../../../base/enterFrameDispatcher';
import { ModuleOpenData } from '../../../data/featureData';
import { FeatureId } from '../../../data/features';
import type { UIObject } from '../../../engine/ui/uiObject';
import { Ease, Tween } from '../../../framework/utils/tween';
import { playRewardSound } from '../../comp/successEffects';
import { GameCntlr } from '../../registry/gameCntlr';
import { GameModule } from '../../registry/gameModule';
import { serviceOf } from '../../registry/serviceMgr';
import { ModuleOpenBinder, ModuleOpenMain } from '../../ui/ModuleOpen';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { UIUtils } from '../../utils/uiUtils';

const ICON_MOVE_MS = 1800;
/** New features play the sound of rewards with this quality. */
const REWARD_SOUND_QUALITY = 4;

/** Announces a new feature, then moves its icon to the button in the lobby. */
export class ModuleOpenCntlr extends GameCntlr<ModuleOpenMain, FeatureId | null> {
  private _isAnimating = false;
  /** Button of the feature in the lobby. Null if it has none. */
  private _target: UIObject | null = null;

  constructor() {
    super(ModuleOpenMain);
    this._view.isAnnouncement = true;
  }
  protected override fullScreenPanel(): boolean {
    return true;
  }
  protected override externNeedClose(): boolean {
    return false; // Ignores clicks outside the screen.
  }
  protected override onBindGCompents(): void {
    ModuleOpenBinder.bindAll();
  }
  protected override onBuildComplete(): void {
    this.ui.loader_bg.url = ImagePathUtils.getFGuiBg('moduleunlock', 'xgnkqBg');
    this.ui.loader_effect.url = ImagePathUtils.getFGuiBg('moduleunlock', 'effect');
    this.ui.onClick(this.onClick, this);
  }
  private get moduleOpenService() {
    return serviceOf('ModuleOpenService');
  }
  protected override onShow(): void {
    this._isAnimating = false;
    playRewardSound(REWARD_SOUND_QUALITY);
    // Without an ID, announces the next feature that the service has queued.
    const id = this._data || this.moduleOpenService.popupId;
    const row = ModuleOpenData.getInfoById(id);
    this.ui.txt_name.text = row?.name ?? '';
    this.ui.btn_module.icon = ImagePathUtils.getModuleIconPath(id);
    // `param` is the path to the button.
    this._target = row?.param ? UIUtils.getTargetFromModule(FeatureId.Lobby, row.param) : null;
  }

  /** Moves the icon to the button of the feature in the lobby, and closes the dialog. */
  private onClick(): void {
    if (this._isAnimating) return;
    const { btn_module: icon, txt_name, gp_bg, loader_bg, loader_effect } = this.ui;
    const target = this._target;
    if (!target || target.isDisposed || !target.displayObject.stage) {
      this.closeMe();
      return;
    }
    this._isAnimating = true;
    // They needn't reappear, because the UI is created again each time the dialog opens.
    for (const element of [txt_name, gp_bg, loader_bg, loader_effect]) element.visible = false;
    const targetCenter = target.displayObject.localToGlobalEx(target.width / 2, target.height / 2);
    const center = this.ui.displayObject.globalToLocalEx(targetCenter.x, targetCenter.y);
    const scale = target.width / icon.width;
    const x = center.x - (icon.width * scale) / 2;
    const y = center.y - (icon.height * scale) / 2;
    Tween.get(icon)
      .to({ x, y, scaleX: scale, scaleY: scale }, ICON_MOVE_MS, Ease.sineInOut)
      .call(this.closeMe, this);
  }
  /** Stops the animation if the dialog closes early. */
  protected override onHide(): void {
    if (this._ui) Tween.removeTweens(this.ui.btn_module);
    // The lobby hides the button until the icon has arrived there.
    if (this._target) this._target.alpha = 1;
    // Waits a frame, because the next announcement may use this dialog, too.
    EnterFrameDispatcher.instance.callNextFrame(() => this.moduleOpenService.dispatchModuleOpen());
  }
}
export class ModuleOpenModule extends GameModule<ModuleOpenCntlr> {
  constructor() {
    super(ModuleOpenCntlr);
  }
}
