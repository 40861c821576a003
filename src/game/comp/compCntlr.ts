import { reportError } from '../../base/report';
import { type UIComponentClass, UIFactory } from '../../engine/ui/uiFactory';
import type { UIObject } from '../../engine/ui/uiObject';
import type { GameComponent } from '../../projectCore/ui/gameComponent';
import { GameComponentCntlr, type ListenerMethod } from '../../projectCore/ui/gComponentCntlr';

/** Base of the controllers of components. Each overrides only the functions that it needs. */
export abstract class CompCntlr<U extends GameComponent = any, D = void> extends GameComponentCntlr<U, D> {
  protected override onInited(): void {}
  protected override onRefresh(): void {}
  protected override onDispose(): void {}
  protected override setListeners(_flag: boolean, _method: ListenerMethod): void {}
}

type CntlrClass<C> = new (ui: any) => C;

/** Joins a component's class with its controller: `class B_Card extends withCntlr(Card, CardCntlr) {}`. */
export function withCntlr<T extends new (...args: any[]) => GameComponent, C extends CompCntlr<any, any>>(
  Base: T,
  Cntlr: CntlrClass<C>,
) {
  return class extends Base {
    /** The controller of a child of the screen, whose type there is only `Base`. */
    static of(ui: InstanceType<T> | null | undefined): C {
      if (ui && !ui.cntlr) reportError(`${this.name} is missing in "logic" and in registerComponents`);
      return ui?.cntlr as C;
    }
    constructor(...args: any[]) {
      super(...args);
      this.registerCntlr(new Cntlr(this));
    }
    override get cntlr(): C {
      return super.cntlr as C;
    }
  };
}

/** From now on screens are built with these classes for their components. */
export function registerComponents(...classes: { readonly URL: string }[]): void {
  for (const cls of classes) UIFactory.setExtension(cls.URL, cls as unknown as UIComponentClass);
}

/** Children that differ by their number: comp_hero0, comp_hero1 … */
export const numberedChildren = <U, N extends string>(
  ui: U & Record<`${N}0`, UIObject>,
  name: N,
  count: number,
): U[`${N}0` & keyof U][] => Array.from({ length: count }, (_, i) => ui[`${name}${i}` as `${N}0` & keyof U]);
