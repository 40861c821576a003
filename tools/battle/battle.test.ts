import { beforeAll, describe, expect, it } from 'vitest';
import { ENEMY_CAMP, PLAYER_CAMP } from '../../src/battle/define/camps';
import { CreateMonsterData } from '../../src/battle/define/info/monsterData';
import { SkillTier, SkillType } from '../../src/battle/define/info/roleRecord';
import { InputType } from '../../src/battle/mode/playerInputs';
import { OfferCause } from '../../src/battle/model/rogue/rogueOffers';
import { CardEffectType } from '../../src/data/cardData';
import { HeroCareer } from '../../src/data/careers';
import { Attr } from '../../src/data/props';
import { rowsOf } from '../../src/data/tables';
import { AnomalyDetector } from './anomalyDetector';
import { describeDifference, serializeSnapshot } from './compare';
import { installBuiltContent } from './content';
import { readOptions, UsageError } from './options';
import { play } from './play';
import { createLevelParam, RANDOM_PLAYER, SimulatedPlayer } from './simulatedPlayer';
import type { Team } from './teams';
import { createDuelParam } from './testing/duel';
import { smallLevels } from './testing/smallLevel';

beforeAll(() => installBuiltContent(smallLevels));

const team = (...heroes: number[]): Team => ({ heroes, level: 12, star: 16 });
const isMonster = ({ id }: { id: number }): boolean => id > 2000 && id < 4000;
/** Runs a battle against durable opponents and returns the skills that were used. */
function findUsedSkills(
  attackerIds: number[],
  extraSkills: number[] = [],
): { usedSkills: Set<number>; errors: string[] } {
  const param = createDuelParam([team(...attackerIds), team(2011, 201, 302)], 5);
  for (const role of param.campInfo[PLAYER_CAMP].roleInfoList!.slice(1)) {
    // 80 % of the maximum HP, so that healers use their skills.
    role.propInfo.propValues[Attr.hp] *= 4;
    role.propInfo.propValues[Attr.maxHp] *= 5;
    role.skillInfo!.skillInfoList.unshift(...extraSkills.map((id) => CreateMonsterData.createSkillInfo(id)!));
  }
  // More HP, so that some opponents survive until they reach the archers.
  for (const { propInfo } of param.campInfo[ENEMY_CAMP].roleInfoList!.slice(1))
    for (const prop of [Attr.hp, Attr.maxHp]) propInfo.propValues[prop] *= 4;
  const usedSkills = new Set<number>();
  const { errors } = play(param, {
    maxTicks: 700,
    toleratesFailedScripts: true,
    onTick: ({ roles }) => {
      for (const { skillInfos } of Object.values(roles))
        for (const { id, isRunning } of Object.values(skillInfos)) if (isRunning) usedSkills.add(id);
    },
  });
  return { usedSkills, errors };
}
/** Returns the active skills of these units, without attacks on houses, whose IDs end with 1. */
const activeSkills = (ids: number[]): number[] => {
  const unitRows = rowsOf('unitBasicSetting').filter(({ id }) => ids.includes(id));
  const skills = unitRows
    .flatMap(({ skillId }) => skillId.split('#').map(Number))
    .filter((id) => id % 10 !== 1);
  return skills.filter((id) => rowsOf('skillBase').find((row) => row.id === id)?.activeSkill === 1);
};
const splitIntoGroups = (ids: number[], size: number): number[][] =>
  Array.from({ length: Math.ceil(ids.length / size) }, (_, i) => ids.slice(i * size, (i + 1) * size));

/** Counts the attacks until a house with 1 HP is destroyed. A single role blocks the way. */
function countHitsOnHouse(attackerId: number): number {
  const param = createDuelParam([team(201), team(attackerId)], 1);
  const [house, blockingRole] = param.campInfo[PLAYER_CAMP].roleInfoList!;
  for (const { skillInfo } of [house, blockingRole, param.campInfo[ENEMY_CAMP].roleInfoList![1]])
    skillInfo!.skillInfoList = skillInfo!.skillInfoList.filter(
      ({ skillType }) => skillType === SkillType.houseAttack,
    );
  house.propInfo.propValues[Attr.hp] = 1;
  blockingRole.defineData.maxSpeed = 0;
  blockingRole.heroInfo!.dispatchTime = 1e9;
  let hitCount = 0;
  play(param, {
    maxTicks: 600,
    player: {
      act({ battleModel, dispatcher }, tick) {
        const roles = battleModel.getModel('roleModel');
        const target = roles.getHouse(PLAYER_CAMP)!.getInfo().id;
        for (const role of roles.aliveRolesOfCamp(ENEMY_CAMP))
          role.getInfo().lockCntlr.setTauntTarget(target);
        if (tick === 1) dispatcher.on('SE_roleUseSkill', () => void hitCount++);
      },
    },
  });
  return hitCount;
}

describe('battle content', () => {
  it('all heroes and monsters damage a house with the first attack, even behind an opponent', () => {
    const units = [...rowsOf('heroBasicSetting'), ...rowsOf('unitBasicSetting').filter(isMonster)];
    expect(
      units.map(({ id }) => [id, countHitsOnHouse(id)]).filter(([, hitCount]) => hitCount !== 1),
    ).toEqual([]);
  });

  it.each([1, 2, 3, 4, 5])(
    'heroes of career %i use all their skills, including those of their cards',
    (career) => {
      const careerHeroes = rowsOf('heroBasicSetting').filter(({ heroType }) => heroType === career);
      const heroIds = careerHeroes.map(({ id }) => id);
      const cards = [1, 3, 4].map((cardNumber) => 7000 + career * 100 + cardNumber);
      for (const heroes of splitIntoGroups(heroIds, 3)) {
        const { usedSkills, errors } = findUsedSkills(heroes, cards);
        expect(errors).toEqual([]);
        expect([...activeSkills(heroes), cards[0]].filter((id) => !usedSkills.has(id))).toEqual([]);
      }
    },
  );

  it('monsters and bosses use all their skills', () => {
    const monsters = rowsOf('unitBasicSetting').filter(isMonster);
    const monsterIds = monsters.map(({ id }) => id);
    for (const group of splitIntoGroups(monsterIds, 5)) {
      const { usedSkills, errors } = findUsedSkills(group);
      expect(errors).toEqual([]);
      expect(activeSkills(group).filter((id) => !usedSkills.has(id))).toEqual([]);
    }
  });
});

describe('battles', () => {
  it('are deterministic with cards, tactics and moved heroes, also when replayed from recorded inputs', () => {
    for (const seed of [3, 4]) {
      const param = createLevelParam(team(101, 202, 303, 404, 505), { level: seed, seed });
      const anomalyDetector = new AnomalyDetector();
      const player = new SimulatedPlayer(seed, RANDOM_PLAYER);
      const first = play(param, {
        player: {
          act(scene, tick) {
            anomalyDetector.check(scene, tick);
            player.act(scene, tick);
          },
        },
      });
      expect([...first.errors, anomalyDetector.anomaly]).toEqual([null]);
      expect(Object.keys(first.inputs?.userTriggerBtnInfo ?? {}).length).toBeGreaterThan(5);
      expect(play(param, { player: new SimulatedPlayer(seed, RANDOM_PLAYER) }).hash).toBe(first.hash);
      expect(play(param, { inputs: first.inputs }).hash).toBe(first.hash);
    }
  });

  it('use a tactic only when its cooldown has ended, even if it is triggered repeatedly', () => {
    let usedTactics = '';
    play(createLevelParam(team(101), { level: 1, seed: 1 }), {
      maxTicks: 200,
      player: {
        act({ battleModel }, tick) {
          const recordModel = battleModel.getModel('recordModel');
          for (const id of [9001, 9001, 9009])
            if (tick < 20) recordModel.tryTriggerBtn(PLAYER_CAMP, InputType.leaderSkill, `${id}#100_100`);
          usedTactics = recordModel.getBattleSkillInfoStr();
        },
      },
    });
    expect(usedTactics).toBe('9001:1;');
  });

  it('apply a card that upgrades a skill to roles that are already on the field', () => {
    const anomalyDetector = new AnomalyDetector();
    const levels = new Set<number>();
    const cards = new SimulatedPlayer(1);
    play(createLevelParam(team(202), { level: 1, seed: 1 }), {
      maxTicks: 400,
      player: {
        act(scene, tick) {
          anomalyDetector.check(scene, tick);
          cards.act(scene, tick);
          const roles = scene.battleModel.getModel('roleModel').aliveRolesOfCamp(PLAYER_CAMP);
          for (const role of roles) levels.add(role.getInfo().skillInfoCntlr.getSkill(6020)?.skillLevel ?? 0);
          const effect = { type: CardEffectType.skillLevel, value: ['6020', '1', '0'] };
          if (tick % 100 === 0)
            scene.dispatcher.fire('BattleRogueEvent_add_rogue_effect', {
              effect,
              campId: PLAYER_CAMP,
              cfg: { job: HeroCareer.Pike } as never,
            });
        },
      },
    });
    expect([anomalyDetector.anomaly, levels.has(2)]).toEqual([null, true]);
  });

  it('offer the cards for a defeated boss even after the last wave', () => {
    const lockStates: boolean[] = [];
    play(createLevelParam(team(101), { level: 1, seed: 1 }), {
      maxTicks: 3,
      player: {
        act({ battleModel }) {
          const cardModel = battleModel.getModel('cardModel');
          const { eventRefreshMgr: offers } = cardModel;
          lockStates.push(offers.isRogueLock);
          const offerTime = cardModel.getCurRogueTime();
          if (!offerTime) return;
          while (cardModel.getCurRogueTime()) cardModel.nextRogueTime();
          offers.rogueComplete();
          offers.setRogueLock(false);
          offers.addData(OfferCause.boss, offerTime);
        },
      },
    });
    expect(lockStates).toEqual([true, true, true]);
  });

  it('in which no house falls are won, but only after the last monsters have come', () => {
    const cards = new SimulatedPlayer(1);
    const { winCamp, battleMs } = play(
      createLevelParam(team(101, 202, 303, 404, 505), { level: 1, seed: 1 }),
      {
        player: {
          act(scene, tick) {
            cards.act(scene, tick);
            const house = scene.battleModel.getModel('roleModel').getHouse(ENEMY_CAMP)!.getInfo();
            house.setBaseValue(Attr.hp, house.maxHp);
          },
        },
      },
    );
    expect(winCamp).toBe(PLAYER_CAMP);
    // The last wave of `smallLevels` ends after 50 s.
    expect(battleMs).toBeGreaterThanOrEqual(50_000);
  });

  it('awaken the ultimate skill of a hero at level 3, but only with 16 stars', () => {
    const findTier = (star: number): number | undefined => {
      let tier: number | undefined;
      play(createLevelParam({ ...team(105), star }, { level: 1, seed: 1 }), {
        maxTicks: 1,
        player: {
          act({ battleModel, dispatcher }) {
            const heroes = battleModel.getModel('heroModel');
            heroes.awakeHero(105);
            const effect = { type: CardEffectType.heroLevel, value: ['2', '105'] };
            const cfg = { job: HeroCareer.Sword } as never;
            dispatcher.fire('BattleRogueEvent_add_rogue_effect', { effect, campId: PLAYER_CAMP, cfg });
            tier = heroes.getHero(105)!.skillInfoCntlr.getBigSkills()[0].skillAwaken;
          },
        },
      });
      return tier;
    };
    expect([15, 16].map(findTier)).toEqual([SkillTier.normal, SkillTier.awakened]);
  });

  it('can be compared, which reports the first difference', () => {
    const recordSnapshots = (seed: number): string[] => {
      const snapshots: string[] = [];
      play(createDuelParam([team(102), team(202)], seed), {
        maxTicks: 300,
        onTick: (state) => void snapshots.push(serializeSnapshot(state)),
      });
      return snapshots;
    };
    const snapshotsOfSeed1 = recordSnapshots(1);
    expect(describeDifference(snapshotsOfSeed1, recordSnapshots(1))).toMatch(/^No difference/);
    expect(describeDifference(snapshotsOfSeed1, recordSnapshots(2))).toMatch(
      /^Tick \d+, role -?\d+, .+: .+ and .+\.$/,
    );
  });
});

it.each([
  [['102,99', '--level', '1'], 'Unknown hero "99".'],
  [['102'], 'Expected --level, and at most one team.'],
  [['--level', '1', '--seed', '1.5'], '--seed must be an integer from 1 to 2147483646, not "1.5".'],
  [['102,102'], "A team can't contain a hero twice."],
  [
    ['--balance', 'stars'],
    'Unknown kind "stars" for --balance. Available: heroes, levels, floors, cards, tactics, players.',
  ],
  [['--level', '1', '--fast'], 'Unknown option "--fast". --help lists all options.'],
])('rejects the arguments %j with a message', (args, message) => {
  expect(() => readOptions(args)).toThrow(new UsageError(message));
});

it('reads the levels of campaign and camps, and values with equals signs', () => {
  const { team: strongTeam, level, saveFile } = readOptions(['102', '--level=3', '--save=a=b.json']);
  expect([strongTeam.level, level, saveFile]).toEqual([10, 3, 'a=b.json']);
  expect(readOptions(['--level', '3']).team.level).toBe(3);
});
