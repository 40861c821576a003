import { afterEach, beforeAll, describe, expect, it } from 'vitest';
import { setErrorSink } from '../../base/report';
import { BattleModelBase } from '../core/scene/battleModel';
import type { AvatarProxy } from '../define/avatar/avatarProxy';
import { setAvatarMaker } from '../define/avatar/avatarProxyFactory';
import { TestBattle, useTables, watch } from '../testing/battleKit';
import { armies, useFighters } from '../testing/fighters';
import { FrameDataPlugin } from './record/frameDataPlugin';

beforeAll(() => {
  useTables();
  useFighters();
});

afterEach(() => {
  watch.uiModel = null;
  setAvatarMaker(null);
  setErrorSink(null);
});

/** Until a house falls; the frames tell how it went. */
function fight(seed: number, each = 9): { winner: number; ticks: number; state: string } {
  const battle = new TestBattle(armies(each), seed);
  const house = (id: number): boolean => battle.role(id)?.getInfo().isAlive() ?? false;
  let ticks = 0;
  while (house(1) && house(-1) && ticks < 6000) {
    battle.tick();
    ticks++;
  }
  const state = JSON.stringify(battle.plugin(FrameDataPlugin).takeSnapshot());
  const winner = house(1) === house(-1) ? 0 : house(1) ? 1 : 2;
  battle.scene.dispose();
  return { winner, ticks, state };
}

describe('two camps without pictures', () => {
  it('fight until one house has fallen, and the same seed gives the same battle', () => {
    const winners = new Set<number>();
    for (const seed of [1, 2, 3, 4, 5, 6]) {
      const first = fight(seed);
      expect(first.winner, `seed ${seed}`).not.toBe(0);
      expect(fight(seed)).toEqual(first);
      expect(first.state).not.toContain('null');
      winners.add(first.winner);
    }
    expect(winners.size).toBe(2);
  });
});

const fail = (): never => {
  throw new Error('no picture');
};
it.each([
  { what: 'can’t be built', proxy: fail },
  { what: 'fails whatever it is asked', proxy: () => new Proxy({} as AvatarProxy, { get: fail, set: fail }) },
])('a figure that $what changes nothing of the fight', ({ proxy }) => {
  const unseen = fight(1);
  const faults = new Set<string>();
  setErrorSink((title) => faults.add(title));
  watch.uiModel = Object.assign(new BattleModelBase('uiModel'), { isHelperEnabled: true });
  setAvatarMaker({ proxy, avatar: fail });
  expect(fight(1)).toEqual(unseen);
  expect(faults.size).toBeGreaterThan(0);
});
