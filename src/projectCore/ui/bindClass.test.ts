import { expect, it } from 'vitest';
import { UIComponent } from '../../engine/ui/uiComponent';
import { UIFactory } from '../../engine/ui/uiFactory';
import { UIPackage } from '../../engine/ui/uiPackage';
import { bindGameComponentL, fguiBinderReplace } from './bindClass';

it('creates components with the replaced classes after their binder has run', () => {
  const components = ['Row', 'Head'].map((name) => ({
    type: 'component',
    id: name,
    name,
    size: [9, 9],
    children: [],
  }));
  UIPackage.addPackage({ id: 'Mail', name: 'Mail', atlases: [], items: components } as never);
  const createClass = (name: string) =>
    class extends UIComponent {
      static readonly URL = `ui://Mail${name}`;
    };
  const [DefaultRow, DefaultHead, CustomRow, CustomHead] = ['Row', 'Head', 'Row', 'Head'].map(createClass);
  const binder = { bindAll: () => [DefaultRow, DefaultHead].forEach(bindGameComponentL) };
  const replaceClass = fguiBinderReplace(binder);
  replaceClass(CustomRow);
  replaceClass(CustomHead);
  binder.bindAll();
  expect(UIFactory.createObject('Mail', 'Row')).toBeInstanceOf(CustomRow);
  expect(UIFactory.createObject('Mail', 'Head')).toBeInstanceOf(CustomHead);
});
