import { afterEach, expect, it, vi } from 'vitest';
import { PLAYER_CAMP } from '../../battle/define/camps';
import { installTestTables, TestBattle } from '../../battle/testing/testBattle';
import { PveBattleEndSlowEffectPlugin } from './endSlowPlugins';

afterEach(() => vi.useRealTimers());

it('shows the end in slow motion, without changing battles that were left in the meantime', () => {
  vi.useFakeTimers();
  installTestTables();
  const endBattle = (): [TestBattle, PveBattleEndSlowEffectPlugin] => {
    const battle = new TestBattle([]);
    const plugin = new PveBattleEndSlowEffectPlugin(battle.scene.battleModel);
    plugin.onActive();
    battle.fire('BRE_battleEnd', { winCampId: PLAYER_CAMP });
    return [battle, plugin];
  };
  const [{ clock, record }] = endBattle();
  const [leftBattle, plugin] = endBattle();
  plugin.dispose();
  const states = [0, 1400, 200].map((ms) => {
    vi.advanceTimersByTime(ms);
    return [clock.getTimeScale(), record.battleEndEffectEnd];
  });
  expect(states).toEqual([
    [0.1, false],
    [1, false],
    [1, true],
  ]);
  expect(leftBattle.record.battleEndEffectEnd).toBe(false);
});
