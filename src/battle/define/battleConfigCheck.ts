// Validates the configuration of a battle. One invalid number would turn hit points and positions into NaN, and spread to
// all distances and the replay. Numbers are repaired here once, so that the rules can trust them.

import { ModeType } from '../../data/modeType';
import { ENEMY_CAMP, PLAYER_CAMP } from './camps';
import type { RoleInfoRecord } from './info/roleRecord';
import { SkillType } from './info/roleRecord';
import { SceneObjectType } from './info/sceneObjectInfo';

/** The configuration or an object in it, whose fields aren't validated yet. */
type ConfigObject = Record<string, unknown>;
/** Default values for missing or invalid fields. Fields with `undefined` are removed instead. */
type FieldDefaults = Record<string, number | undefined>;

const MAX_NUMBER = 1e12;
const isObject = (value: unknown): value is ConfigObject => typeof value === 'object' && value !== null;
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
const DEFINITION_FIELDS: FieldDefaults = {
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
  skillType: SkillType.basicAttack,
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
const CONFIG_FIELDS: FieldDefaults = {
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
/** Fields of `defineData` that contain strings. */
const STRING_FIELDS = ['avatarPath', 'avatarType', 'qualityParams', 'cardParams'];
/** Upper limit, because each engine frame runs this many steps. */
const MAX_TIME_SCALE = 100;

/** Replaces missing and invalid numbers by their defaults, and reports them. */
function sanitizeNumbers(object: ConfigObject, fields: FieldDefaults, path: string, errors: string[]): void {
  for (const field of Object.keys(fields)) {
    const value = object[field];
    if (isNumber(value)) continue;
    const fallback = fields[field];
    const isOptional = fallback === undefined;
    const isMissing = value === undefined || value === null;
    if (!isMissing || !isOptional) errors.push(`${path}.${field} is ${JSON.stringify(value)}`);
    if (isOptional) delete object[field];
    else object[field] = fallback;
  }
}

/** Removes fields that aren't strings, and reports them. */
function sanitizeStrings(
  object: ConfigObject,
  fields: readonly string[],
  path: string,
  errors: string[],
): void {
  for (const field of fields) {
    const value = object[field];
    if (value === undefined || typeof value === 'string') continue;
    if (value !== null) errors.push(`${path}.${field} is not a string`);
    delete object[field];
  }
}

/** Returns the array in a field. Removes and reports any other value. */
function sanitizeList(
  object: ConfigObject,
  field: string,
  path: string,
  errors: string[],
): unknown[] | undefined {
  const value = object[field];
  if (value === undefined || Array.isArray(value)) return value;
  if (value !== null) errors.push(`${path}.${field} is not an array`);
  delete object[field];
  return undefined;
}

/** Removes the items that don't match from the array itself, because the caller keeps using it. */
function filterInPlace(items: unknown[], predicate: (item: unknown, i: number) => boolean): void {
  let count = 0;
  for (const [i, item] of items.entries()) if (predicate(item, i)) items[count++] = item;
  items.length = count;
}

/** Removes skills without an ID, and repairs the fields of the others. */
function sanitizeSkills(record: ConfigObject, path: string, errors: string[]): void {
  if (record.skillInfo === undefined) return;
  const skills = isObject(record.skillInfo)
    ? sanitizeList(record.skillInfo, 'skillInfoList', path, errors)
    : undefined;
  if (!skills) {
    delete record.skillInfo;
    return;
  }
  filterInPlace(skills, (skill, i) => {
    const skillPath = `${path}.skill[${i}]`;
    if (!isObject(skill) || !isNumber(skill.skillId)) {
      errors.push(`${skillPath} has no ID and is ignored`);
      return false;
    }
    sanitizeNumbers(skill, SKILL_FIELDS, skillPath, errors);
    sanitizeStrings(skill, ['timelinePath', 'skillParams', 'job'], skillPath, errors);
    return true;
  });
}

/** Returns the object in a field. Replaces any other value by an empty one. */
function ensureObject(parent: ConfigObject, field: string): ConfigObject {
  const value = parent[field];
  if (isObject(value)) return value;
  const object: ConfigObject = {};
  parent[field] = object;
  return object;
}

function sanitizeRepression(define: ConfigObject, path: string, errors: string[]): void {
  const { repression } = define;
  if (!isObject(repression)) {
    delete define.repression;
    return;
  }
  for (const field of ['damageAdd', 'damageReduce']) {
    const ratesByJob = ensureObject(repression, field);
    const defaults = Object.fromEntries(Object.keys(ratesByJob).map((job) => [job, 0]));
    sanitizeNumbers(ratesByJob, defaults, `${path}.${field}`, errors);
  }
}

/** Removes properties with an invalid ID or value. */
function sanitizeProps(record: ConfigObject, path: string, errors: string[]): void {
  const values = ensureObject(ensureObject(record, 'propInfo'), 'propValues');
  for (const id of Object.keys(values)) {
    if (isNumber(values[id]) && Number.isInteger(Number(id))) continue;
    // Modes may list a property without a value.
    if (values[id] !== undefined) errors.push(`${path}.propValues[${id}] is ${JSON.stringify(values[id])}`);
    delete values[id];
  }
}

interface RoleSections extends ConfigObject {
  baseInfo: ConfigObject;
  defineData: ConfigObject;
}
const hasRoleSections = (record: unknown): record is RoleSections =>
  isObject(record) && isObject(record.baseInfo) && isObject(record.defineData);

/** Repairs a role record in place. Returns false if no role can be created from it. */
export function sanitizeRoleRecord(
  record: unknown,
  path: string,
  errors: string[],
): record is RoleInfoRecord {
  if (!hasRoleSections(record) || !isNumber(record.baseInfo.id)) {
    errors.push(`${path} has no ID or sections and is ignored`);
    return false;
  }
  const { baseInfo, defineData } = record;
  sanitizeNumbers(baseInfo, BASE_FIELDS, path, errors);
  sanitizeNumbers(defineData, DEFINITION_FIELDS, path, errors);
  sanitizeStrings(defineData, STRING_FIELDS, path, errors);
  sanitizeRepression(defineData, path, errors);
  sanitizeProps(record, path, errors);
  sanitizeSkills(record, path, errors);
  if (isObject(record.heroInfo)) sanitizeNumbers(record.heroInfo, HERO_FIELDS, `${path}.heroInfo`, errors);
  else delete record.heroInfo;
  return true;
}

function sanitizeCamp(camp: ConfigObject, id: number, errors: string[]): void {
  const path = `camp ${id}`;
  sanitizeNumbers(camp, { teamId: id, userId: undefined }, path, errors);
  for (const field of ['rogueEventList', 'pickedRogueEventList']) {
    const eventIds = sanitizeList(camp, field, path, errors);
    if (eventIds) filterInPlace(eventIds, isNumber);
  }
  // Repairs the roles, and removes those that can't be repaired.
  const roles = sanitizeList(camp, 'roleInfoList', path, errors);
  if (roles) filterInPlace(roles, (role, i) => sanitizeRoleRecord(role, `${path}, role ${i}`, errors));
}

/** Repairs the configuration in place, and returns a list of errors. Throws if no battle can be created from it. */
export function sanitizeBattleConfig(config: unknown): string[] {
  const errors: string[] = [];
  if (!isObject(config)) throw new Error('the battle configuration is missing');
  const { randInfo, campInfo } = config;
  if (!isObject(randInfo) || !['a', 'c', 'm', 's'].every((part) => isNumber(randInfo[part])))
    throw new Error('the battle configuration has no random seed');
  if (!isObject(campInfo) || !isObject(campInfo[PLAYER_CAMP]) || !isObject(campInfo[ENEMY_CAMP]))
    throw new Error('the battle configuration lacks a camp');
  sanitizeNumbers(config, CONFIG_FIELDS, 'param', errors);
  const timeScale = Number(config.timeScale);
  // False for NaN.
  const isValidTimeScale = timeScale > 0 && timeScale <= MAX_TIME_SCALE;
  if (!isValidTimeScale) delete config.timeScale;
  if (config.modeData !== undefined && !isObject(config.modeData)) delete config.modeData;
  sanitizeList(config, 'specialRuleList', 'param', errors);
  for (const key of Object.keys(campInfo)) {
    const camp = campInfo[key];
    if (Number.isInteger(Number(key)) && isObject(camp)) {
      sanitizeCamp(camp, Number(key), errors);
    } else {
      errors.push(`camp ${key} is not a camp and is ignored`);
      delete campInfo[key];
    }
  }
  return errors;
}

const MAX_LISTED_ERRORS = 5;
/** Formats errors in one line, such as "a; b; c; d; e and 3 more". */
export function formatErrors(errors: readonly string[]): string {
  const list = errors.slice(0, MAX_LISTED_ERRORS).join('; ');
  const omittedCount = errors.length - MAX_LISTED_ERRORS;
  return omittedCount > 0 ? `${list} and ${omittedCount} more` : list;
}
