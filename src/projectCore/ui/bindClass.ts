// Classes of the game in place of those that a screen's package brings for its components.

import { type UIComponentClass, UIFactory } from '../../engine/ui/uiFactory';

type Bound = UIComponentClass & { readonly URL: string };

const replacements = new WeakMap<object, Set<Bound>>();
/** Marks a class that takes the place of the binder's own one: `fguiBinderReplace(MailBinder)(BetterMail)`. */
export const fguiBinderReplace =
  (binder: { bindAll(): void }) =>
  (cls: Bound): void => {
    const known = replacements.get(binder);
    if (known) {
      known.add(cls);
      return;
    }
    const classes = new Set([cls]);
    replacements.set(binder, classes);
    const bindOwn = binder.bindAll.bind(binder);
    binder.bindAll = () => {
      bindOwn();
      for (const own of classes) UIFactory.setExtension(own.URL, own);
    };
  };

// Unused so far: for components whose class is named without their package's binder.
export const bindGCompentL = (url: string, cls: UIComponentClass): void => UIFactory.setExtension(url, cls);
export const bindGameComponentL = (cls: Bound): void => bindGCompentL(cls.URL, cls);
export const bindL = bindGameComponentL;
