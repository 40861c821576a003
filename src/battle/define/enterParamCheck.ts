// Whatever enters a battle is checked here. One value that is no number would turn hit points and places into NaN, and
// spread from there into every distance and the record. So numbers are put right once, and the rules trust them.

import { ModeType } from '../../data/modeType';
import { ENEMY, PLAYER } from './camps';
import type { RoleInfoRecord } from './info/roleRecord';
import { SkillType } from './info/roleRecord';
import { SceneObjectType } from './info/sceneObjectInfo';

type Section = Record<string, any>;
/** Fields, each with the value that it gets when it is missing or damaged. With `undefined` it is left out. */
type FieldDefaults = Record<string, number | undefined>;

const MAX_NUMBER = 1e12;
const isSection = (value: unknown): value is Section => typeof value === 'object' && value !== null;
const isNumber = (value: unknown): value is number =>
  typeof value === 'number' && value >= -MAX_NUMBER && value <= MAX_NUMBER;

const BASE_FIELDS: FieldDefaults = {
  campId: undefined,
  x: 0,
  y: 0,
  aiType: 0,
  teamId: undefined,
  vx: undefined,
  vy: undefined,
  z: undefined,
  vz: undefined,
  speed: undefined,
  deepOffset: undefined,
  atkTargetId: undefined,
  roleLevel: undefined,
  battleLevel: undefined,
};
const DEFINE_FIELDS: FieldDefaults = {
  defineId: -1,
  defineType: SceneObjectType.role,
  height: 0,
  quality: 1,
  roleJob: 0,
  maxSpeed: 0,
  attackRange: undefined,
  bornTime: undefined,
  hitLastTime: undefined,
  monsterId: undefined,
  lockRange: undefined,
};
const SKILL_FIELDS: FieldDefaults = {
  skillType: SkillType.normal,
  skillCD: 1000,
  initSkillCD: undefined,
  skillLevel: undefined,
  skillAwaken: undefined,
  effectType: undefined,
  triggerType: undefined,
  attackRange: undefined,
};
const HERO_FIELDS: FieldDefaults = {
  id: 0,
  defineId: 0,
  quality: 1,
  level: 1,
  star: 0,
  dispatchTime: 0,
  dispatchNum: 0,
};
const PARAM_FIELDS: FieldDefaults = {
  modeType: ModeType.chapter,
  battleId: 0,
  timeLimit: undefined,
  frameRate: undefined,
  viewFrameRate: undefined,
  battleScreenSizeScale: undefined,
  battleSceneUIWidth: undefined,
  battleSceneUIHeight: undefined,
  battleSceneInitWidth: undefined,
  battleSceneInitHeight: undefined,
};
const TEXT_FIELDS = ['avatarPath', 'avatarType', 'qualityParams', 'cardParams'];
/** Each engine frame runs that many steps; more would only freeze the page. */
const MAX_TIME_SCALE = 100;

function fixNumbers(section: Section, fields: FieldDefaults, where: string, faults: string[]): void {
  for (const field of Object.keys(fields)) {
    const value = section[field];
    if (isNumber(value)) continue;
    const fallback = fields[field];
    const missing = value === undefined || value === null;
    if (!missing || fallback !== undefined) faults.push(`${where}.${field} is ${JSON.stringify(value)}`);
    if (fallback === undefined) delete section[field];
    else section[field] = fallback;
  }
}

function fixTexts(section: Section, fields: readonly string[], where: string, faults: string[]): void {
  for (const field of fields) {
    const value = section[field];
    if (value === undefined || typeof value === 'string') continue;
    if (value !== null) faults.push(`${where}.${field} is no text`);
    delete section[field];
  }
}

function list(section: Section, field: string, where: string, faults: string[]): any[] | undefined {
  const value = section[field];
  if (value === undefined || Array.isArray(value)) return value;
  if (value !== null) faults.push(`${where}.${field} is no list`);
  delete section[field];
  return undefined;
}

function filterInPlace(items: any[], test: (item: any, i: number) => boolean): void {
  let kept = 0;
  for (const [i, item] of items.entries()) if (test(item, i)) items[kept++] = item;
  items.length = kept;
}

function checkSkills(record: Section, where: string, faults: string[]): void {
  if (record.skillInfo === undefined) return;
  const skills = isSection(record.skillInfo)
    ? list(record.skillInfo, 'skillInfoList', where, faults)
    : undefined;
  if (!skills) {
    delete record.skillInfo;
    return;
  }
  filterInPlace(skills, (skill, i) => {
    const at = `${where}.skill[${i}]`;
    if (!isSection(skill) || !isNumber(skill.skillId)) {
      faults.push(`${at} has no id and is left out`);
      return false;
    }
    fixNumbers(skill, SKILL_FIELDS, at, faults);
    fixTexts(skill, ['timelinePath', 'skillParams', 'job'], at, faults);
    return true;
  });
}

function checkRepression(define: Section, where: string, faults: string[]): void {
  const { repression } = define;
  if (isSection(repression)) {
    for (const side of ['damageAdd', 'damageReduce']) {
      if (!isSection(repression[side])) repression[side] = {};
      const jobs = Object.keys(repression[side]);
      fixNumbers(
        repression[side],
        Object.fromEntries(jobs.map((job) => [job, 0])),
        `${where}.${side}`,
        faults,
      );
    }
  } else delete define.repression;
}

/** Puts a role's record right. False: it can't be a role. */
export function sanitizeRoleRecord(record: any, where: string, faults: string[]): record is RoleInfoRecord {
  const usable =
    isSection(record) &&
    isSection(record.baseInfo) &&
    isSection(record.defineData) &&
    isNumber(record.baseInfo.id);
  if (!usable) {
    faults.push(`${where} has no id or sections and is left out`);
    return false;
  }
  const { baseInfo, defineData } = record;
  fixNumbers(baseInfo, BASE_FIELDS, where, faults);
  fixNumbers(defineData, DEFINE_FIELDS, where, faults);
  fixTexts(defineData, TEXT_FIELDS, where, faults);
  checkRepression(defineData, where, faults);
  if (!isSection(record.propInfo)) record.propInfo = {};
  if (!isSection(record.propInfo.propValues)) record.propInfo.propValues = {};
  const values = record.propInfo.propValues;
  for (const id of Object.keys(values)) {
    if (isNumber(values[id]) && Number.isInteger(Number(id))) continue;
    // A mode may name a property without giving it.
    if (values[id] !== undefined) faults.push(`${where}.propValues[${id}] is ${JSON.stringify(values[id])}`);
    delete values[id];
  }
  checkSkills(record, where, faults);
  if (isSection(record.heroInfo)) fixNumbers(record.heroInfo, HERO_FIELDS, `${where}.heroInfo`, faults);
  else delete record.heroInfo;
  return true;
}

/**
 * Puts the parameter right in place and returns what was wrong with it. Throws when no battle can be made of it.
 */
export function sanitizeEnterParam(param: any): string[] {
  const faults: string[] = [];
  if (!isSection(param)) throw new Error('there is no enter parameter');
  const { randInfo, campInfo } = param;
  if (!isSection(randInfo) || !['a', 'c', 'm', 's'].every((part) => isNumber(randInfo[part])))
    throw new Error('the enter parameter has no random seed');
  if (!isSection(campInfo) || !isSection(campInfo[PLAYER]) || !isSection(campInfo[ENEMY]))
    throw new Error('the enter parameter lacks a camp');
  fixNumbers(param, PARAM_FIELDS, 'param', faults);
  if (!(param.timeScale > 0 && param.timeScale <= MAX_TIME_SCALE)) delete param.timeScale;
  if (param.modeData !== undefined && !isSection(param.modeData)) delete param.modeData;
  list(param, 'specialRuleList', 'param', faults);
  for (const key of Object.keys(campInfo)) {
    const camp = campInfo[key];
    const where = `camp ${key}`;
    if (!Number.isInteger(Number(key)) || !isSection(camp)) {
      faults.push(`${where} is no camp and is left out`);
      delete campInfo[key];
      continue;
    }
    fixNumbers(camp, { teamId: Number(key), userId: undefined }, where, faults);
    for (const field of ['rogueEventList', 'pickedRogueEventList']) {
      const ids = list(camp, field, where, faults);
      if (ids) filterInPlace(ids, isNumber);
    }
    const roles = list(camp, 'roleInfoList', where, faults);
    if (roles) filterInPlace(roles, (role, i) => sanitizeRoleRecord(role, `${where}, role ${i}`, faults));
  }
  return faults;
}

/** One line for a report, however much is wrong. */
export function describeFaults(faults: readonly string[]): string {
  const rest = faults.length > 5 ? ` and ${faults.length - 5} more` : '';
  return faults.slice(0, 5).join('; ') + rest;
}
