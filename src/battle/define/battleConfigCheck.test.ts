import path from 'node:path';
import { expect, it } from 'vitest';
import { createBattleConfig } from '../testing/testBattle';
import type { BattleConfig } from './battleConfig';
import { sanitizeBattleConfig } from './battleConfigCheck';
import { ENEMY_CAMP } from './camps';

/** Parameters with all fields that are checked. */
function createCompleteParam(): BattleConfig {
  const hero = { id: 11, defineId: 501, quality: 3, level: 4, star: 5, dispatchTime: 6, dispatchNum: 7 };
  const define = {
    attackRange: 8,
    hitLastTime: 9,
    monsterId: 10,
    lockRange: 11,
    qualityParams: '1#2',
    cardParams: '3#4',
    repression: { job: 1, damageAdd: { 2: 300 }, damageReduce: { 3: 400 } },
  };
  const skill = { skillId: 7, initSkillCD: 12, skillLevel: 13, skillAwaken: 2, skillParams: '5', job: '1' };
  const param = createBattleConfig([
    { id: 1, define, hero, skills: [{ ...skill, effectType: 1, triggerType: 1, attackRange: 14 }] },
    { id: -1, camp: ENEMY_CAMP },
  ]);
  const [role] = param.campInfo[1].roleInfoList!;
  Object.assign(role.baseInfo, { teamId: 1, vx: 1, vy: 2, z: 3, vz: 4, speed: 5, deepOffset: 6 });
  Object.assign(role.baseInfo, { atkTargetId: -1, roleLevel: 7, battleLevel: 8 });
  Object.assign(param.campInfo[1], { rogueEventList: [101], pickedRogueEventList: [102] });
  return Object.assign(param, {
    modeData: { chapterId: 5 },
    specialRuleList: [3],
    timeLimit: 60_000,
    timeScale: 2,
    frameRate: 15,
    viewFrameRate: 30,
    battleScreenSizeScale: 1,
    battleSceneUIWidth: 586,
    battleSceneUIHeight: 918,
    battleSceneInitWidth: 586,
    battleSceneInitHeight: 918,
  });
}

/** Returns the paths of all fields, including those that contain others. */
const listPaths = (value: unknown, parent: string[] = []): string[][] =>
  typeof value === 'object' && value !== null
    ? Object.entries(value).flatMap(([key, child]) => [
        [...parent, key],
        ...listPaths(child, [...parent, key]),
      ])
    : [];

/** Replaces one field, and returns its value after the repair. */
function repair(fieldPath: string[], damagedValue: unknown): string {
  const param = createCompleteParam();
  const [field, ...parents] = fieldPath.toReversed();
  const findParent = (): any => parents.reduceRight<any>((section, key) => section?.[key], param);
  findParent()[field] = damagedValue;
  try {
    const errors = sanitizeBattleConfig(param);
    return [JSON.stringify(findParent()?.[field]) ?? 'none', ...errors].join(', ');
  } catch (error) {
    return String(error);
  }
}

it('damaged fields are repaired as in the reviewed list', async () => {
  expect(sanitizeBattleConfig(createCompleteParam())).toEqual([]);
  const lines = listPaths(createCompleteParam()).map(
    (fieldPath) =>
      `${fieldPath.join('.').replace('campInfo.1.roleInfoList.0', 'role')}\n  missing: ${repair(fieldPath, undefined)}\n  invalid: ${repair(fieldPath, Number.NaN)}`,
  );
  const file = path.join(import.meta.dirname, '../testing/repairs.txt');
  await expect(`${lines.join('\n')}\n`).toMatchFileSnapshot(file);
});
