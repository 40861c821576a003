import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../base/frameListener';
import { PanelFGuiComponent } from '../../framework/panels/asyncPanels';
import { getMsSinceDataReceived } from '../../page/fetchFile';
import { AppEnvironment } from '../../projectCore/starter/environment';
import { LoginBinder, LoginInterfacePanelSkin } from '../ui/Login';

/** Background image, in Chinese "bei jing". */
export const TITLE_IMAGE = 'res/fguibg/login/BeiJing.jpg';
const STEP_MS = 200;
/** Fraction of the remaining distance that the bar advances per step, while data arrives. */
const STEP_FRACTION = 0.008;

/** Title screen. It is also the loading screen until the lobby is ready. */
export class LoadingSpriteView extends PanelFGuiComponent<LoginInterfacePanelSkin> implements IFrameListener {
  // Without initialisers: they would run after the base constructor, whose callback may already have set these fields.
  /** Set by the startup in the callback. Stays unset if an error interrupts the construction. */
  isLoaded?: boolean;
  /** Set by the startup. */
  private _targetProgress?: number;
  /** Shown by the bar. */
  private _progressValue?: number;

  constructor(callback: (view: LoadingSpriteView) => void) {
    super(LoginInterfacePanelSkin, callback, () => LoginBinder.bindAll(), /* fullScreen */ true);
  }

  protected override onLoaded(): void {
    const { img_bg, img_bg2, txt_ver } = this.ui!;
    img_bg.icon = TITLE_IMAGE;
    img_bg2.icon = TITLE_IMAGE;
    txt_ver.text = `ver ${AppEnvironment.getGameVersion()}`;
  }

  showLoading(isVisible: boolean): void {
    if (!this.isLoaded) return;
    this.ui!.login.selectedState = isVisible ? 'loading' : 'server';
    const dispatcher = EnterFrameDispatcher.instance;
    if (isVisible) dispatcher.addTimeListener(this, STEP_MS);
    else dispatcher.off(this);
    this.onEnterFrame();
  }

  /** True while the player chooses a zone or enters a name. */
  get isAwaitingInput(): boolean {
    return this.isLoaded === true && this.ui!.login.selectedState === 'server';
  }

  /** Minimum progress, from 0 to 100. The bar never moves back, and also advances while files arrive. */
  set progress(value: number) {
    this._targetProgress = value;
    this.onEnterFrame();
  }

  /** Updates the bar. Calls between the steps only make it slightly faster. */
  onEnterFrame(): void {
    if (this.destroyed) {
      EnterFrameDispatcher.instance.off(this);
      return;
    }
    if (!this.isLoaded || this.isAwaitingInput) return;
    let progress = this._progressValue ?? 0;
    const areFilesArriving = getMsSinceDataReceived() < STEP_MS;
    if (areFilesArriving) progress += (100 - progress) * STEP_FRACTION;
    this._progressValue = Math.max(progress, this._targetProgress ?? 0);
    this.ui!.sp_bar.value = this._progressValue;
  }

  override destroy(): void {
    EnterFrameDispatcher.instance.off(this);
    super.destroy();
  }
}
