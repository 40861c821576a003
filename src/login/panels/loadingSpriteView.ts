// The title screen. It stays as the loading view until the lobby is ready.

import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../base/frameListener';
import { PanelFGuiComponent } from '../../framework/panels/asyncPanels';
import { getIdleMs } from '../../page/fetchFile';
import { AppEnvironment } from '../../projectCore/starter/environment';
import { LoginBinder, LoginInterfacePanelSkin } from '../ui/Login';

export const TITLE_VIEW = 'res/fguibg/login/BeiJing.jpg';
const STEP_MS = 200;
/** Fraction of the rest by which the bar advances in each step in which data has arrived. */
const STEP = 0.008;
const ZONE = 0;
const LOADING = 1;

export class LoadingSpriteView extends PanelFGuiComponent<LoginInterfacePanelSkin> implements IFrameListener {
  // Without initialisers: they would run after the base constructor, which may have called `onLoaded` by then.
  isLoaded?: boolean;
  private _targetProgress?: number;
  private _progressValue?: number;

  constructor(loaded: (view: LoadingSpriteView) => void) {
    super(LoginInterfacePanelSkin, loaded, () => LoginBinder.bindAll(), true);
  }

  protected override onLoaded(): void {
    const { img_bg, img_bg2, txt_ver } = this.ui!;
    img_bg.icon = TITLE_VIEW;
    img_bg2.icon = TITLE_VIEW;
    txt_ver.text = `ver ${AppEnvironment.getGameVersion()}`;
  }

  showLoading(flag: boolean): void {
    if (!this.isLoaded) return;
    this.ui!.login.selectedIndex = flag ? LOADING : ZONE;
    const frames = EnterFrameDispatcher.instance;
    if (flag) frames.addTimeListener(this, STEP_MS);
    else frames.off(this);
    this.onEnterFrame();
  }

  /** The player looks at the zones, or writes a name. */
  get isChoosing(): boolean {
    return this.isLoaded === true && this.ui!.login.selectedIndex === ZONE;
  }

  /** 0 to 100; what is shown jumps there, never back, and creeps on while files come. */
  set progress(value: number) {
    this._targetProgress = value;
    this.onEnterFrame();
  }

  onEnterFrame(): void {
    if (this.destroyed) {
      EnterFrameDispatcher.instance.off(this);
      return;
    }
    if (!this.isLoaded || this.ui!.login.selectedIndex === ZONE) return;
    const shown = this._progressValue ?? 0;
    const next = getIdleMs() < STEP_MS ? shown + (100 - shown) * STEP : shown;
    this._progressValue = Math.max(next, this._targetProgress ?? 0);
    this.ui!.sp_bar.value = this._progressValue;
  }

  override destroy(): void {
    EnterFrameDispatcher.instance.off(this);
    super.destroy();
  }
}
