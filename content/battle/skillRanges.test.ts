// Uses each skill once, from its maximum range.

import { beforeAll, describe, expect, it } from 'vitest';
import { RoleMove } from '../../src/battle/define/actions';
import { ENEMY_CAMP, PLAYER_CAMP } from '../../src/battle/define/camps';
import { SkillType } from '../../src/battle/define/info/roleRecord';
import { createSkillRecord } from '../../src/battle/mode/playerRoles';
import { Attr } from '../../src/data/props';
import { SkillData } from '../../src/data/skillData';
import { rowsOf } from '../../src/data/tables';
import { installBuiltContent } from '../../tools/battle/content';
import { play } from '../../tools/battle/play';
import { createDuelParam } from '../../tools/battle/testing/duel';
import { smallLevels } from '../../tools/battle/testing/smallLevel';
import { allSkills } from './skills';

beforeAll(() => installBuiltContent(smallLevels));

const HP = 1e7;
const TARGET = { x: 293, y: 300 };
/** Distance for skills without a range, which need an opponent nearby. */
const DEFAULT_RANGE = 60;
const HEROES = [201, 202, 203, 204, 205, 206, 301, 302];

/**
 * Uses a skill on a house, or on a group of `target` enemies. Returns the number of enemies that were damaged. Unless
 * `holdsEnemies` is true, the skill can move them.
 */
function useSkill(id: number, target: 'house' | number, holdsEnemies = false) {
  const team = (...heroes: number[]) => ({ heroes, level: 12, star: 16 });
  const count = target === 'house' ? 1 : target;
  const param = createDuelParam([team(102), team(...HEROES.slice(0, count))], 5);
  const [house, attacker] = param.campInfo[PLAYER_CAMP].roleInfoList!;
  for (const role of [house, ...param.campInfo[ENEMY_CAMP].roleInfoList!]) {
    role.skillInfo!.skillInfoList = [];
    role.propInfo.propValues[Attr.maxHp] = role.propInfo.propValues[Attr.hp] = HP;
  }
  const range = createSkillRecord(id).attackRange || DEFAULT_RANGE;
  attacker.skillInfo!.skillInfoList = [{ ...createSkillRecord(id), initSkillCD: 0 }];
  /** Distance between attacker and target, for each tick. */
  const distances: number[] = [];
  let hitTargets = 0;
  const { errors } = play(param, {
    maxTicks: 75,
    toleratesFailedScripts: true,
    player: {
      act({ battleModel }) {
        battleModel.random = () => 0.2;
        const roles = battleModel.getModel('roleModel');
        const attackerRole = roles.aliveRolesOfCamp(PLAYER_CAMP).find((role) => !role.getInfo().isHouse);
        const enemies = roles.aliveRolesOfCamp(ENEMY_CAMP).map((role) => role.getInfo());
        const targets = enemies.filter(({ isHouse }) => isHouse === (target === 'house')).slice(0, count);
        hitTargets = Math.max(hitTargets, targets.filter(({ hp }) => hp < HP).length);
        const info = attackerRole?.getInfo();
        if (!info || targets.length === 0) return;
        info.lockCntlr.setTauntTarget(targets[0].id);
        const [skill] = battleModel.getModel('skillModel').getRoleAllSkillInfo(info.id);
        const hasStarted = Boolean(skill?.sign);
        if (!hasStarted || holdsEnemies) {
          for (const enemy of enemies) enemy.getPosition().setTo(20, 900);
          // The targets stand in rows of three, and the others far away.
          for (const [i, enemy] of targets.entries())
            enemy.getPosition().setTo(TARGET.x + 20 * (i % 3), TARGET.y - 20 * Math.floor(i / 3));
        }
        if (!hasStarted) info.getPosition().setTo(TARGET.x, TARGET.y + 0.99 * range);
        else if (skill.isRunning) distances.push(info.getPosition().y - TARGET.y);
      },
    },
  });
  return { distances, hitTargets, errors };
}

const formatSkill = (id: number): string => `${id} ${rowsOf('skillBase').find((row) => row.id === id)?.name}`;
const isTactic = (id: number): boolean => rowsOf('fightSkillBasicSetting').some((row) => row.id === id);
const getActiveSkills = () => allSkills.filter(({ row }) => row.activeSkill === 1 && !isTactic(row.id));

describe('a skill', () => {
  it('damages its target, a monster or a house, and isn’t used without an effect', () => {
    const errors = getActiveSkills().flatMap(({ row }) => {
      const { id, skillType } = row;
      const description = SkillData.describe(row);
      const [monster, house] = [useSkill(id, 1), useSkill(id, 'house')];
      const errors = [...monster.errors, ...house.errors];
      const hurts = /造成.*伤害/.test(description);
      const heals = /恢复|治疗/.test(description) && !description.includes('召唤');
      // Skills 80xx belong to the player's house, which is never that close to the enemy's house.
      const isWasted =
        hurts && house.distances.length > 0 && house.hitTargets === 0 && Math.floor(id / 100) !== 80;
      if (hurts && skillType !== SkillType.houseAttack && monster.hitTargets === 0) errors.push('misses');
      if (isWasted) errors.push('wasted at a house');
      if (heals && !hurts && monster.distances.length > 0) errors.push('heals nobody');
      return errors.map((error) => `${formatSkill(id)}: ${error}`);
    });
    expect(errors).toEqual([]);
  });

  it('that blocks attacks refills an active shield', () => {
    const param = createDuelParam(
      [
        { heroes: [105], level: 12, star: 16 },
        { heroes: [201], level: 12, star: 16 },
      ],
      5,
    );
    for (const { skillInfo } of param.campInfo[PLAYER_CAMP].roleInfoList!)
      skillInfo!.skillInfoList = [
        { ...createSkillRecord(1052), initSkillCD: 0, skillCD: 1000, attackRange: 1000 },
      ];
    const shieldHits: number[] = [];
    play(param, {
      maxTicks: 120,
      player: {
        act({ battleModel }) {
          const roles = battleModel.getModel('roleModel').aliveRolesOfCamp(PLAYER_CAMP);
          const shield = roles
            .find((role) => !role.getInfo().isHouse)
            ?.getInfo()
            .getPropInfo(Attr.shield);
          const [shieldValue] = shield?.getParamB().getValueList() ?? [];
          if (shieldValue) shieldHits.push(shieldValue.value);
          // Removes two of the three charges, as if the shield had blocked two attacks.
          if (shieldValue?.value === 3) shield!.getParamB().setValue(shieldValue.key, 1);
        },
      },
    });
    expect(shieldHits.filter((hits) => hits === 3).length).toBeGreaterThan(1);
  });

  it('that charges at the target never moves backwards', () => {
    const chargeSkills = getActiveSkills().filter(({ script }) =>
      JSON.stringify(script).includes(
        `"actionData":{"varName":"_sourceRole_","moveType":${RoleMove.dashToTarget}`,
      ),
    );
    expect(chargeSkills.length).toBeGreaterThan(10);
    for (const { row } of chargeSkills) {
      for (const target of [1, 'house'] as const) {
        const { distances } = useSkill(row.id, target, /* holdsEnemies */ true);
        const backwardTick = distances.findIndex(
          (distance, i) => i > 0 && distance > distances[i - 1] + 0.01,
        );
        expect([formatSkill(row.id), target, backwardTick, distances.at(-1)! < DEFAULT_RANGE]).toEqual([
          formatSkill(row.id),
          target,
          -1,
          true,
        ]);
      }
    }
  });

  it('hits as many enemies as its description says', () => {
    const targetCounts = getActiveSkills().flatMap(({ row }) => {
      const { id } = row;
      const description = SkillData.describe(row);
      const maxTargets = /(?:至多|最虚弱的)(\d)名敌人/.exec(description);
      return maxTargets && !description.includes('每道')
        ? [[formatSkill(id), Number(maxTargets[1]), useSkill(id, 8).hitTargets]]
        : [];
    });
    expect(targetCounts.length).toBeGreaterThan(5);
    expect(targetCounts.filter(([, maxTargets, hitTargets]) => maxTargets !== hitTargets)).toEqual([]);
  });
});
