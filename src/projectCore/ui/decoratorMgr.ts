import { reportError } from '../../base/report';
import type { DecoratedPanel, PanelDecoratorBase } from '../../framework/panels/panelDecorators';

type DecoratorClass = new () => PanelDecoratorBase;
type DecoratorHook = 'onInited' | 'addPanelFinished' | 'onShow' | 'onDispose' | 'dispose';

/** The decorators of one screen. One that fails doesn't keep the others from their step. */
export class DecoratorMgr {
  static readonly defaultDecoratorList: DecoratorClass[] = [];
  private _list: PanelDecoratorBase[] = [];
  private _started = false;
  private _name = '未设置';

  constructor(
    private _owner: DecoratedPanel,
    name: string,
  ) {
    this._name = name;
  }

  static register(cls: DecoratorClass): void {
    DecoratorMgr.defaultDecoratorList.push(cls);
  }

  startup(): void {
    if (this._started) return;
    this._started = true;
    for (const cls of DecoratorMgr.defaultDecoratorList) this.addDecorator(new cls());
  }
  addDecorator(decorator: PanelDecoratorBase): void {
    decorator.bindPanel(this._owner);
    this._list.push(decorator);
  }
  removeDecorator(cls: new (...args: any[]) => PanelDecoratorBase): void {
    for (let i = this._list.length - 1; i >= 0; i--) {
      if (!(this._list[i] instanceof cls)) continue;
      this._list[i].onDispose();
      this._list.splice(i, 1);
    }
  }

  onInited(): void {
    this.callHook('onInited');
  }
  addPanelFinished(): void {
    this.callHook('addPanelFinished');
  }
  onShow(): void {
    this.callHook('onShow');
  }
  onDispose(): void {
    this.callHook('onDispose');
  }
  dispose(): void {
    this.callHook('dispose');
    this._list = [];
  }

  private callHook(step: DecoratorHook): void {
    for (const [index, decorator] of [...this._list].entries()) {
      try {
        decorator[step]();
      } catch (error) {
        reportError(`panel decorator ${step} call fail!  ${this._name}| + ${index}`, error);
      }
    }
  }

  // Unused so far: for decorators that pass from one screen to another.
  get isStartup(): boolean {
    return this._started;
  }
  setOwner(owner: DecoratedPanel): void {
    this._owner = owner;
  }
  setName(name: string): void {
    this._name = name;
  }
}
