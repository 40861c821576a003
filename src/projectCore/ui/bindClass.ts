// Replaces component classes of a package by custom ones.

import { type UIComponentClass, UIFactory } from '../../engine/ui/uiFactory';

type BoundClass = UIComponentClass & { readonly URL: string };

const replacements = new WeakMap<object, Set<BoundClass>>();
/**
 * Registers a class instead of the binder's class for the same component: `fguiBinderReplace(MailBinder)(CustomMail)`.
 */
export const fguiBinderReplace =
  (binder: { bindAll(): void }) =>
  (newClass: BoundClass): void => {
    const existingClasses = replacements.get(binder);
    if (existingClasses) {
      existingClasses.add(newClass);
      return;
    }
    const classes = new Set([newClass]);
    replacements.set(binder, classes);
    const bindOriginal = binder.bindAll.bind(binder);
    binder.bindAll = () => {
      bindOriginal();
      for (const newClass of classes) UIFactory.registerClass(newClass.URL, newClass);
    };
  };

// All below is unused so far, meant for component classes that are registered without the binder of their package.
export const bindGCompentL = (url: string, newClass: UIComponentClass): void =>
  UIFactory.registerClass(url, newClass);
export const bindGameComponentL = (newClass: BoundClass): void => bindGCompentL(newClass.URL, newClass);
export const bindL = bindGameComponentL;
