import { expect, it, vi } from 'vitest';
import { Attr } from '../../../data/props';
import { installTestTables, TestBattle } from '../../testing/testBattle';

const SCALED = 2;

it('lists the properties of a role, and reports each change', () => {
  installTestTables({
    attributeSetting: Array.from({ length: 18 }, (_, i) => ({ numberType: i < 2 ? SCALED : 1 })),
  });
  const info = new TestBattle([{ id: 1, props: { [Attr.cdDesc]: 0 } }]).info(1);
  const ids: string[] = [];
  info.forEachProp((id) => void ids.push(id));
  expect(ids).toEqual(ids.toSorted((a, b) => Number(a) - Number(b)));
  expect(ids).toContain('10');

  const listener = {
    onChange: vi.fn(function (this: unknown) {
      expect(this).toBe(listener);
    }),
  };
  info.setPropChangeHook(listener.onChange, listener);
  info.setBaseValue(1, 200);
  info.changePercentProp(1, 'card', 5000);
  info.setBaseValue(7, 200);
  info.changePercentProp(7, 'card', 5000);
  expect([info.atk, info.getPropValue(7)]).toEqual([300, 5200]);
  expect(listener.onChange).toHaveBeenLastCalledWith(info, info.getPropInfo(7));
});
