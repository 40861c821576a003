import { afterEach, beforeAll, describe, expect, it } from 'vitest';
import { setErrorSink } from '../../base/report';
import { BattleModelBase } from '../core/scene/battleModel';
import type { AvatarProxy } from '../define/avatar/avatarProxy';
import { setAvatarBackend } from '../define/avatar/avatarProxyFactory';
import { createArmies, installTestScripts } from '../testing/fighters';
import { installTestTables, TestBattle, testView } from '../testing/testBattle';
import { FrameDataPlugin } from './record/frameDataPlugin';

beforeAll(() => {
  installTestTables();
  installTestScripts();
});

afterEach(() => {
  testView.uiModel = null;
  setAvatarBackend(null);
  setErrorSink(null);
});

/**
 * Runs a battle until a house is destroyed. `winner` is the ID of the other house, or 0 without a winner. `state` is the
 * final state of all objects.
 */
function runBattle(seed: number, count = 9): { winner: number; ticks: number; state: string } {
  const battle = new TestBattle(createArmies(count), seed);
  const isHouseAlive = (id: number): boolean => battle.role(id)?.getInfo().isAlive() ?? false;
  let ticks = 0;
  while (isHouseAlive(1) && isHouseAlive(-1) && ticks < 6000) {
    battle.tick();
    ticks++;
  }
  const state = JSON.stringify(battle.plugin(FrameDataPlugin).takeSnapshot());
  const survivingHouses = [1, -1].filter(isHouseAlive);
  const winner = survivingHouses.length === 1 ? survivingHouses[0] : 0;
  battle.scene.dispose();
  return { winner, ticks, state };
}

describe('headless battles', () => {
  it('run until a house is destroyed, and are reproducible with the same seed', () => {
    const winners = new Set<number>();
    for (const seed of [1, 2, 3, 4, 5, 6]) {
      const first = runBattle(seed);
      expect(first.winner, `seed ${seed}`).not.toBe(0);
      expect(runBattle(seed)).toEqual(first);
      expect(first.state).not.toContain('null');
      winners.add(first.winner);
    }
    expect(winners.size, 'one side wins with all seeds: after a change of the rules, choose others').toBe(2);
  });
});

const throwError = (): never => {
  throw new Error('no avatar');
};
it.each([
  { failure: 'can’t be created', proxy: throwError },
  {
    failure: 'fails on every access',
    proxy: () => new Proxy({} as AvatarProxy, { get: throwError, set: throwError }),
  },
])('an avatar that $failure doesn’t change the battle', ({ proxy }) => {
  const headless = runBattle(1);
  const errors = new Set<string>();
  setErrorSink((title) => errors.add(title));
  testView.uiModel = Object.assign(new BattleModelBase('uiModel'), { isHelperEnabled: true });
  setAvatarBackend({ proxy, avatar: throwError });
  expect(runBattle(1)).toEqual(headless);
  expect(errors.size).toBeGreaterThan(0);
});
