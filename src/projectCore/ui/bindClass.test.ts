import { expect, it } from 'vitest';
import { UIComponent } from '../../engine/ui/uiComponent';
import { UIFactory } from '../../engine/ui/uiFactory';
import { UIPackage } from '../../engine/ui/uiPackage';
import { bindGameComponentL, fguiBinderReplace } from './bindClass';

it('marked classes stand for their components whenever their binder has bound its own', () => {
  const items = ['Row', 'Head'].map((name) => ({
    type: 'component',
    id: name,
    name,
    size: [9, 9],
    children: [],
  }));
  UIPackage.addPackage({ id: 'Mail', name: 'Mail', atlases: [], items } as never);
  const at = (name: string) =>
    class extends UIComponent {
      static readonly URL = `ui://Mail${name}`;
    };
  const [Row, Head, BetterRow, BetterHead] = ['Row', 'Head', 'Row', 'Head'].map(at);
  const binder = { bindAll: () => [Row, Head].forEach(bindGameComponentL) };
  const replace = fguiBinderReplace(binder);
  replace(BetterRow);
  replace(BetterHead);
  binder.bindAll();
  expect(UIFactory.createObject('Mail', 'Row')).toBeInstanceOf(BetterRow);
  expect(UIFactory.createObject('Mail', 'Head')).toBeInstanceOf(BetterHead);
});
