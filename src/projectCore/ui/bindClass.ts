// For classes that stand for a component of a screen wherever it is shown, from outside of the game's own controllers.

import { type UIComponentClass, UIFactory } from '../../engine/ui/uiFactory';

type Bound = UIComponentClass & { readonly URL: string };

export const bindGCompentL = (url: string, cls: UIComponentClass): void => UIFactory.setExtension(url, cls);
export const bindGameComponentL = (cls: Bound): void => bindGCompentL(cls.URL, cls);
export const bindL = bindGameComponentL;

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
      classes.forEach(bindGameComponentL);
    };
  };
