import { beforeAll, describe, expect, it } from 'vitest';
import { CreateMonsterData } from '../../src/game/data/monsterData';
import { rowsOf } from '../../src/game/data/tables';
import { describeDifference, keep } from './compare';
import { useBuiltContent } from './content';
import { duelParam } from './duel';
import { CardPlayer, levelParam } from './level';
import { Misunderstood, readOptions } from './options';
import { play } from './play';
import { smallLevels } from './smallLevel';
import type { Team } from './teams';

beforeAll(() => useBuiltContent(smallLevels));

const team = (...heroes: number[]): Team => ({ heroes, level: 12, star: 16 });
/** Fights against a wall of stone and says which skills were seen at work. */
function skillsSeen(fighters: number[], more: number[] = []): { seen: Set<number>; faults: string[] } {
  const param = duelParam([team(...fighters), team(2011, 201, 302)], 5);
  for (const role of param.campInfo[1].roleInfoList!.slice(1)) {
    role.propInfo.propValues[3] *= 4; // Hurt, so that healers have work.
    role.propInfo.propValues[4] *= 5;
    role.skillInfo!.skillInfoList.unshift(...more.map((id) => CreateMonsterData.createSkillInfo(id)!));
  }
  const seen = new Set<number>();
  const { faults } = play(param, {
    most: 500,
    onTick: ({ roles }) => {
      for (const { skillInfos } of Object.values(roles))
        for (const { id, isRunning } of Object.values(skillInfos)) if (isRunning) seen.add(id);
    },
  });
  return { seen, faults };
}
/** What these units are to show of themselves; a siege attack needs a house. */
const activeSkills = (ids: number[]): number[] => {
  const own = rowsOf('unitBasicSetting').filter(({ id }) => ids.includes(id));
  const skills = own.flatMap(({ skillId }) => skillId.split('#').map(Number)).filter((id) => id % 10 !== 1);
  return skills.filter((id) => rowsOf('skillBase').find((row) => row.id === id)?.activeSkill === 1);
};
const inGroups = (ids: number[], size: number): number[][] =>
  Array.from({ length: Math.ceil(ids.length / size) }, (_, i) => ids.slice(i * size, (i + 1) * size));

describe('the fighting content', () => {
  it.each([1, 2, 3, 4, 5])(
    'heroes of career %i use all their skills, with the cards of their tree',
    (career) => {
      const own = rowsOf('heroBasicSetting').filter(({ heroType }) => heroType === career);
      const cards = [1, 3, 4].map((n) => 7000 + career * 100 + n);
      for (const heroes of inGroups(
        own.map(({ id }) => id),
        3,
      )) {
        const { seen, faults } = skillsSeen(heroes, cards);
        expect(faults).toEqual([]);
        expect([...activeSkills(heroes), cards[0]].filter((id) => !seen.has(id))).toEqual([]);
      }
    },
  );

  it('monsters and bosses use all their skills', () => {
    const monsters = rowsOf('unitBasicSetting').filter(({ id }) => id > 2000 && id < 4000);
    for (const five of inGroups(
      monsters.map(({ id }) => id),
      5,
    )) {
      const { seen, faults } = skillsSeen(five);
      expect(faults).toEqual([]);
      expect(activeSkills(five).filter((id) => !seen.has(id))).toEqual([]);
    }
  });
});

describe('battles repeat', () => {
  it('a level with cards, tactics and swaps gives the same end again, and from its record', () => {
    for (const seed of [3, 4]) {
      const param = levelParam(team(101, 202, 303, 404, 505), seed, seed);
      const first = play(param, { player: new CardPlayer(seed, true) });
      expect(first.faults).toEqual([]);
      expect(Object.keys(first.inputs?.userTriggerBtnInfo ?? {}).length).toBeGreaterThan(5);
      expect(play(param, { player: new CardPlayer(seed, true) }).hash).toBe(first.hash);
      expect(play(param, { inputs: first.inputs }).hash).toBe(first.hash);
    }
  });

  it('the first difference of two runs is named', () => {
    const frames = (seed: number): string[] => {
      const kept: string[] = [];
      play(duelParam([team(102), team(202)], seed), {
        most: 300,
        onTick: (state) => void kept.push(keep(state)),
      });
      return kept;
    };
    const one = frames(1);
    expect(describeDifference(one, frames(1))).toMatch(/^No difference/);
    expect(describeDifference(one, frames(2))).toMatch(/^Tick \d+, role -?\d+, .+: .+ and .+\.$/);
  });
});

it.each([
  [['102', '99'], 'There is no hero or monster "99".'],
  [['102'], 'A battle needs two teams, not 1; or one team and --chapter.'],
  [['102', '103', '--seed', '1.5'], '--seed must be a whole number from 1 to 2147483646, not "1.5".'],
  [['102,102', '103'], 'A hero can be only once in a team.'],
  [['--ranking', '99'], 'There is no hero "99".'],
  [['102', '103', '--fast'], '"--fast" is no option; --help lists them.'],
])('%j is answered in one sentence', (args, message) => {
  expect(() => readOptions(args)).toThrow(new Misunderstood(message));
});
