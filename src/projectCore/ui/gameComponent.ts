import { UIComponent } from '../../engine/ui/uiComponent';
import type { GComponentCntlr } from './gComponentCntlr';

/** Base of all generated component classes. Subclasses with logic register a controller. */
export class GameComponent extends UIComponent {
  private _isInit = false;
  private _cntlr: GComponentCntlr | null = null;

  get cntlr(): GComponentCntlr | null {
    return this._cntlr;
  }
  get isInit(): boolean {
    return this._isInit;
  }

  registerCntlr(cntlr: GComponentCntlr): void {
    this._cntlr = cntlr;
  }

  onInited(): void {}

  override onConstruct(): void {
    super.onConstruct();
    this.onInited();
    this._isInit = true;
    this._cntlr?.$init();
  }

  awake(): void {
    this._cntlr?.$awake();
  }
  sleep(): void {
    this._cntlr?.$sleep();
  }

  override dispose(): void {
    if (this.isDisposed) return;
    this._cntlr?.$dispose();
    this._isInit = false;
    super.dispose();
  }
}
