import type { MixinArgs } from '../../base/mixins';
import { type UIComponentClass, UIFactory } from '../../engine/ui/uiFactory';
import type { UIObject } from '../../engine/ui/uiObject';
import type { GameComponent } from '../../projectCore/ui/gameComponent';
import { GameComponentCntlr, type ListenerMethod } from '../../projectCore/ui/gComponentCntlr';

/**
 * Base class for controllers of components, which all names abbreviate as `Cntlr`. Subclasses only override the hooks
 * that they need.
 */
export abstract class ComponentCntlr<
  U extends GameComponent = GameComponent,
  D = void,
> extends GameComponentCntlr<U, D> {
  protected override onInited(): void {}
  protected override onRefresh(): void {}
  protected override onDispose(): void {}
  protected override setListeners(_isOn: boolean, _method: ListenerMethod): void {}
}

/**
 * Connects a component class with its controller: `class B_Card extends withCntlr(Card, CardCntlr) {}`. The prefix is `M_`
 * for components of a single package, `CC_` for those of the package Common, and `B_` for battles.
 *
 * The class creates its controller itself, because layouts create their components without arguments.
 */
export function withCntlr<
  T extends new (
    ...args: MixinArgs
  ) => GameComponent,
  C extends ComponentCntlr<GameComponent, unknown>,
>(Base: T, Cntlr: new (ui: InstanceType<T>) => C) {
  return class extends Base {
    /** Returns the controller of a child, whose type is only known as `Base`. */
    static of(ui: InstanceType<T>): C {
      if (!ui.cntlr) throw new Error(`${this.name} is missing in "logic" and in registerComponents`);
      return ui.cntlr as C;
    }
    constructor(...args: MixinArgs) {
      super(...args);
      this.registerCntlr(new Cntlr(this as InstanceType<T>));
    }
    override get cntlr(): C {
      return super.cntlr as C;
    }
  };
}

/** Makes screens use these classes for their components. */
export function registerComponents(...classes: { readonly URL: string }[]): void {
  for (const component of classes)
    UIFactory.registerClass(component.URL, component as unknown as UIComponentClass);
}

/** Type of the child with the number 0, such as `comp_hero0`. The other numbers have the same type. */
type NumberedChild<U, N extends string> = U[`${N}0` & keyof U];
/** Returns the children whose names only differ by their index, such as `comp_hero0` and `comp_hero1`. */
export function getNumberedChildren<U, N extends string>(
  ui: U & Record<`${N}0`, UIObject>,
  name: N,
  count: number,
): NumberedChild<U, N>[] {
  const children = ui as Record<string, NumberedChild<U, N>>;
  return Array.from({ length: count }, (_, i) => children[`${name}${i}`]);
}
