import { reportError } from '../../base/report';
import type { DecoratedPanel, PanelDecoratorBase } from '../../framework/panels/panelDecorators';

type DecoratorClass = new () => PanelDecoratorBase;
type DecoratorHook = 'onInited' | 'addPanelFinished' | 'onShow' | 'onDispose' | 'dispose';

/**
 * Decorators of one screen. Calls their hooks, also if one of them throws: `onShow`, `onInited` and `addPanelFinished`
 * each time the screen opens, `onDispose` each time it closes, and `dispose` once at the end.
 */
export class DecoratorMgr {
  static readonly defaultDecoratorList: DecoratorClass[] = [];
  private _decorators: PanelDecoratorBase[] = [];
  private _hasStarted = false;

  constructor(
    private _owner: DecoratedPanel,
    private _name: string,
  ) {}

  static register(cls: DecoratorClass): void {
    DecoratorMgr.defaultDecoratorList.push(cls);
  }

  startup(): void {
    if (this._hasStarted) return;
    this._hasStarted = true;
    for (const cls of DecoratorMgr.defaultDecoratorList) this.addDecorator(new cls());
  }
  addDecorator(decorator: PanelDecoratorBase): void {
    decorator.bindPanel(this._owner);
    this._decorators.push(decorator);
  }
  removeDecorator(cls: new (...args: never[]) => PanelDecoratorBase): void {
    const removedDecorators = this._decorators.filter((decorator) => decorator instanceof cls);
    for (const decorator of [...removedDecorators].reverse()) decorator.onDispose();
    this._decorators = this._decorators.filter((decorator) => !removedDecorators.includes(decorator));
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
    this._decorators = [];
  }

  private callHook(hook: DecoratorHook): void {
    for (const [index, decorator] of [...this._decorators].entries()) {
      try {
        decorator[hook]();
      } catch (error) {
        reportError(`panel decorator ${hook} call fail!  ${this._name}| + ${index}`, error);
      }
    }
  }

  // All below is unused so far, meant for decorators that move to another screen.
  get isStartup(): boolean {
    return this._hasStarted;
  }
  setOwner(owner: DecoratedPanel): void {
    this._owner = owner;
  }
  setName(name: string): void {
    this._name = name;
  }
}
