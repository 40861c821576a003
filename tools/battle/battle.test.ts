import { beforeAll, describe, expect, it } from 'vitest';
import { ENEMY, PLAYER } from '../../src/battle/define/camps';
import { CreateMonsterData } from '../../src/battle/define/info/monsterData';
import { SkillType } from '../../src/battle/define/info/roleRecord';
import { InputType } from '../../src/battle/mode/playerInputs';
import { OfferCause } from '../../src/battle/model/rogue/rogueOffers';
import { HeroCareer } from '../../src/data/careers';
import { CardEffectType } from '../../src/data/levelData';
import { rowsOf } from '../../src/data/tables';
import { AnomalyDetector } from './anomalyDetector';
import { describeDifference, serializeFrame } from './compare';
import { installBuiltContent } from './content';
import { readOptions, UsageError } from './options';
import { play } from './play';
import { levelParam, RANDOM_PLAYER, SimulatedPlayer } from './simulatedPlayer';
import type { Team } from './teams';
import { duelParam } from './testing/duel';
import { smallLevels } from './testing/smallLevel';

beforeAll(() => installBuiltContent(smallLevels));

const team = (...heroes: number[]): Team => ({ heroes, level: 12, star: 16 });
const isMonster = ({ id }: { id: number }): boolean => id > 2000 && id < 4000;
/** Fights against a wall of stone and says which skills were seen at work. */
function skillsSeen(fighters: number[], more: number[] = []): { seen: Set<number>; faults: string[] } {
  const param = duelParam([team(...fighters), team(2011, 201, 302)], 5);
  for (const role of param.campInfo[PLAYER].roleInfoList!.slice(1)) {
    role.propInfo.propValues[3] *= 4; // Hurt, so that healers have work.
    role.propInfo.propValues[4] *= 5;
    role.skillInfo!.skillInfoList.unshift(...more.map((id) => CreateMonsterData.createSkillInfo(id)!));
  }
  // Hardy, so that some get close to whoever shoots.
  for (const { propInfo } of param.campInfo[ENEMY].roleInfoList!.slice(1))
    for (const prop of [3, 4]) propInfo.propValues[prop] *= 4;
  const seen = new Set<number>();
  const { faults } = play(param, {
    maxTicks: 700,
    toleratesFailedScripts: true,
    onTick: ({ roles }) => {
      for (const { skillInfos } of Object.values(roles))
        for (const { id, isRunning } of Object.values(skillInfos)) if (isRunning) seen.add(id);
    },
  });
  return { seen, faults };
}
/** The active skills of these units, without the attacks on houses. */
const activeSkills = (ids: number[]): number[] => {
  const own = rowsOf('unitBasicSetting').filter(({ id }) => ids.includes(id));
  const skills = own.flatMap(({ skillId }) => skillId.split('#').map(Number)).filter((id) => id % 10 !== 1);
  return skills.filter((id) => rowsOf('skillBase').find((row) => row.id === id)?.activeSkill === 1);
};
const inGroups = (ids: number[], size: number): number[][] =>
  Array.from({ length: Math.ceil(ids.length / size) }, (_, i) => ids.slice(i * size, (i + 1) * size));

/** Counts the blows until a house has lost its only hit point, with somebody in between who can't be hurt. */
function blowsAtHouse(fighter: number): number {
  const param = duelParam([team(201), team(fighter)], 1);
  const [house, between] = param.campInfo[PLAYER].roleInfoList!;
  for (const { skillInfo } of [house, between, param.campInfo[ENEMY].roleInfoList![1]])
    skillInfo!.skillInfoList = skillInfo!.skillInfoList.filter(
      ({ skillType }) => skillType === SkillType.house,
    );
  house.propInfo.propValues[3] = 1;
  between.defineData.maxSpeed = 0;
  let blows = 0;
  play(param, {
    maxTicks: 600,
    player: {
      act({ battleModel, dispatcher }, tick) {
        const roles = battleModel.getModel('roleModel');
        const target = roles.getHouse(PLAYER)!.getInfo().id;
        for (const role of roles.aliveOfCamp(ENEMY)) role.getInfo().lockCntlr.setTauntTarget(target);
        if (tick === 1) dispatcher.on('SE_roleUseSkill', () => void blows++);
      },
    },
  });
  return blows;
}

describe('the fighting content', () => {
  it('everybody hurts a house with the first blow, whoever stands in between', () => {
    const units = [...rowsOf('heroBasicSetting'), ...rowsOf('unitBasicSetting').filter(isMonster)];
    expect(units.map(({ id }) => [id, blowsAtHouse(id)]).filter(([, blows]) => blows !== 1)).toEqual([]);
  });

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
    const monsters = rowsOf('unitBasicSetting').filter(isMonster);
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
      const watchman = new AnomalyDetector();
      const player = new SimulatedPlayer(seed, RANDOM_PLAYER);
      const first = play(param, {
        player: {
          act(scene, tick) {
            watchman.check(scene, tick);
            player.act(scene, tick);
          },
        },
      });
      expect([...first.faults, watchman.anomaly]).toEqual([null]);
      expect(Object.keys(first.inputs?.userTriggerBtnInfo ?? {}).length).toBeGreaterThan(5);
      expect(play(param, { player: new SimulatedPlayer(seed, RANDOM_PLAYER) }).hash).toBe(first.hash);
      expect(play(param, { inputs: first.inputs }).hash).toBe(first.hash);
    }
  });

  it('the leader uses a tactic as often as it is ready, however often it is asked', () => {
    let used = '';
    play(levelParam(team(101), 1, 1), {
      maxTicks: 200,
      player: {
        act({ battleModel }, tick) {
          const record = battleModel.getModel('recordModel');
          for (const id of [9001, 9001, 9009])
            if (tick < 20) record.tryTriggerBtn(PLAYER, InputType.leaderSkill, `${id}#100_100`);
          used = record.getBattleSkillInfoStr();
        },
      },
    });
    expect(used).toBe('9001:1;');
  });

  it('a card that raises a skill reaches the fighters on the field', () => {
    const watchman = new AnomalyDetector();
    const levels = new Set<number>();
    const cards = new SimulatedPlayer(1);
    play(levelParam(team(202), 1, 1), {
      maxTicks: 400,
      player: {
        act(scene, tick) {
          watchman.check(scene, tick);
          cards.act(scene, tick);
          const roles = scene.battleModel.getModel('roleModel').aliveOfCamp(PLAYER);
          for (const role of roles) levels.add(role.getInfo().skillInfoCntlr.getSkill(6020)?.skillLevel ?? 0);
          const effect = { type: CardEffectType.skillLevel, value: ['6020', '1', '0'] };
          if (tick % 100 === 0)
            scene.dispatcher.fire('BattleRogueEvent_add_rogue_effect', {
              effect,
              campId: PLAYER,
              cfg: { job: HeroCareer.Pike } as never,
            });
        },
      },
    });
    expect([watchman.anomaly, levels.has(2)]).toEqual([null, true]);
  });

  it('offers that a boss has won are dealt after the last wave, too', () => {
    const dealt: boolean[] = [];
    play(levelParam(team(101), 1, 1), {
      maxTicks: 3,
      player: {
        act({ battleModel }) {
          const rogue = battleModel.getModel('cardModel');
          const { eventRefreshMgr: offers } = rogue;
          dealt.push(offers.isRogueLock);
          const time = rogue.getCurRogueTime();
          if (!time) return;
          while (rogue.getCurRogueTime()) rogue.nextRogueTime();
          offers.rogueComplete();
          offers.setRogueLock(false);
          offers.addData(OfferCause.boss, time);
        },
      },
    });
    expect(dealt).toEqual([true, true, true]);
  });

  it('the first difference of two runs is named', () => {
    const frames = (seed: number): string[] => {
      const kept: string[] = [];
      play(duelParam([team(102), team(202)], seed), {
        maxTicks: 300,
        onTick: (state) => void kept.push(serializeFrame(state)),
      });
      return kept;
    };
    const one = frames(1);
    expect(describeDifference(one, frames(1))).toMatch(/^No difference/);
    expect(describeDifference(one, frames(2))).toMatch(/^Tick \d+, role -?\d+, .+: .+ and .+\.$/);
  });
});

it.each([
  [['102,99', '--chapter', '1'], 'Unknown hero "99".'],
  [['102'], 'Expected a team and --chapter, or only --level.'],
  [['--level', '1', '--seed', '1.5'], '--seed must be an integer from 1 to 2147483646, not "1.5".'],
  [['102,102'], "A team can't contain a hero twice."],
  [
    ['--weigh', 'stars'],
    'Unknown kind "stars" for --weigh. Available: heroes, levels, floors, cards, tactics, players.',
  ],
  [['--level', '1', '--fast'], 'Unknown option "--fast". --help lists all options.'],
])('%j is answered in one sentence', (args, message) => {
  expect(() => readOptions(args)).toThrow(new UsageError(message));
});
