import { afterEach, expect, test, vi } from 'vitest';
import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import { GameModuleMgr } from '../framework/gameModuleMgr';
import { ServiceKit } from '../services/testing/serviceKit';
import { PopupModuleMgr } from './popupModuleMgr';

afterEach(() => vi.restoreAllMocks());

test('the most important panel first, the next after it was closed, and none that refuses to open holds the rest', () => {
  const row = (id: number, push: string) => ({ id, push });
  const kit = new ServiceKit({
    moduleOpenSetting: [row(701, '5'), row(10344, '20'), row(10348, '20'), row(10356, '9'), row(10399, '')],
  });
  kit.closed.add(10356);
  const asked: number[] = [];
  for (const id of [701, 10344, 10348, 10356, 10399, 10354])
    kit.fake(id, {
      get needPopup() {
        return asked.push(id) > 0;
      },
      popupModule() {},
    });
  const open = new Set<number>();
  const shown: number[] = [];
  vi.spyOn(GameModuleMgr.me, 'isOpen').mockImplementation((id) => open.has(id));
  vi.spyOn(GameModuleMgr.me, 'openModule').mockImplementation((id) => {
    shown.push(id);
    if (id !== 10348) open.add(id);
    return true;
  });
  const close = (id: number): void => {
    open.delete(id);
    GameModuleMgr.me.fire('GME_closeModule', id);
    EnterFrameDispatcher.instance.tick(0);
  };

  PopupModuleMgr.me.startPopup();
  // The waiting gift comes first but has nothing to show.
  expect(shown).toEqual([10344]);
  close(300);
  expect(shown).toEqual([10344]);
  close(10344);
  expect(shown).toEqual([10344, 10348, 701]);
  expect(asked).not.toContain(10356);
  close(701);
  expect(PopupModuleMgr.me.hasTask).toBe(false);
});
