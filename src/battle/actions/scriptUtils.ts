// Functions that scripts call by name: "util.random()".

import type { CampId } from '../../base/ids';
import { PointUtils } from '../../base/pointUtils';
import type { BattleEvents } from '../core/scene/battleDispatcher';
import type { BattleModel } from '../core/scene/battleModel';
import type { TimelineUtil, UtilFunction } from '../core/timeline/utilFunc';
import { type OneOf, StatSource } from '../define/actions';
import { BattleLog } from '../define/battleLog';
import type { XY } from '../define/geometry/mathUtil';
import type { SceneRoleInfo } from '../define/info/sceneRoleInfo';
import type { SceneRoleSkillInfo } from '../define/info/sceneRoleSkillInfo';
import type { BattleSceneRole } from '../define/object/battleSceneRole';
import type { BattleSceneSnare } from '../define/object/sceneObjects';
import type { BattleBuff } from '../model/battleBuff';
import { BattleGeneralUtils, FIELD_HEIGHT, FIELD_WIDTH } from '../model/battleGeneralUtils';
import type { BuffModel } from '../model/buffModel';
import type { ItemsModel, SkillItem } from '../model/itemsModel';
import type { RoleModel } from '../model/roleModel';
import { BattleAttackUtils } from '../rules/target/range';
import { positionOf, scriptEnv } from './battleAction';

type Role = BattleSceneRole;

const modelOf = (util: TimelineUtil): BattleModel => scriptEnv.model(util.timelinePlayer);
const sourceOf = (util: TimelineUtil): Role => scriptEnv.source(util.timelinePlayer);
const skillOf = (util: TimelineUtil): SceneRoleSkillInfo => scriptEnv.skill(util.timelinePlayer);
const rolesOf = (util: TimelineUtil): RoleModel => modelOf(util).getModel('roleModel');
const buffsOf = (util: TimelineUtil): BuffModel => modelOf(util).getModel('buffModel');
const itemsOf = (util: TimelineUtil): ItemsModel => modelOf(util).getModel('itemModel');
const fire = <K extends keyof BattleEvents>(util: TimelineUtil, event: K, data: BattleEvents[K]): void =>
  modelOf(util).dispatcher.dispatchEventWith(event, data);

const aliveInfoOf = (role: Role | undefined): SceneRoleInfo | null => {
  const info = role?.getInfo();
  return info?.isAlive() ? info : null;
};
const taggedBuffsOf = (util: TimelineUtil, role: Role, tag: number): readonly BattleBuff[] =>
  buffsOf(util).getRoleTagBuffList(role.getInfo().id, tag) ?? [];
/** Key of a variable in a bullet or snare. It contains the role's ID, so that each role has separate variables. */
const getRoleVarKey = (util: TimelineUtil, name: string): string => `${sourceOf(util).getInfo().id}_${name}`;

/** Sets a variable of a role that the scripts of all its skills can read. */
function setSharedVar(util: TimelineUtil, role: Role, name: string, value: unknown): unknown {
  const info = role.getInfo();
  info.shareObj.set(name, value);
  fire(util, 'RE_sharedObjUpdated', { sceneRole: role, key: name, value, updateRole: role });
  return value || 0;
}
/** Returns 0 for variables that were never set, so that scripts can add to them. */
const sharedVarOf = (role: Role, name: string): unknown => role.getInfo().shareObj.get(name) || 0;

/** Returns only snares whose owner is alive and in the role's camp. */
const filterByCamp = (util: TimelineUtil, snares: BattleSceneSnare[], role: Role): BattleSceneSnare[] =>
  snares.filter((snare) => {
    const owner = rolesOf(util).getAliveRoleById(snare.getInfo().ownerId);
    return owner?.getInfo().campId === role.getInfo().campId;
  });

/** Creates a function that adds a unit. */
function createSummonFunction(masterType: OneOf<typeof StatSource>): UtilFunction {
  return function (fromRole: Role, roleDefineId, propExtendPercent, x, y, roleId) {
    fire(this, 'RE_addRoleByRoleProp', {
      fromRole,
      roleDefineId,
      propExtendPercent,
      x,
      y,
      roleId,
      masterType,
    });
  };
}
/** Creates a function that moves a point to the far edge of the field. It refuses roles and other objects. */
const createEdgeSetter =
  (axis: 'x' | 'y', max: number): UtilFunction =>
  (point?: XY) => {
    if (!point) return;
    // Scripts also pass roles and bullets, whose position is a separate object.
    const isPlainPoint = positionOf(point) === point;
    if (isPlainPoint) point[axis] = max;
    else console.error(`${axis} can only be set of a point`);
  };

let lastUniqueKey = 0;

/** Functions by name. `this` is the `util` object of the calling script, not this table. */
export const SCRIPT_FUNCTIONS: Readonly<Record<string, UtilFunction>> = {
  random() {
    return modelOf(this).random();
  },
  time() {
    return modelOf(this).getModel('clockModel').getLogicTime();
  },
  log(text: string) {
    BattleLog.d(text);
  },

  /** Returns an ID for one of the skill's buffs, which no other skill uses. */
  skillBuffId(index: number, skillId?: number) {
    return 10000 * (skillId ?? skillOf(this).skillId) + index;
  },
  getRoleById(id: number) {
    return rolesOf(this).getRoleByIdIgnoreAlive(id);
  },
  addExtraRole: createSummonFunction(StatSource.summoner),

  changeRoleShareVar(role: Role, name: string, delta: number) {
    return setSharedVar(this, role, name, (sharedVarOf(role, name) as number) + delta);
  },
  setRoleShareVar(role: Role, name: string, value: unknown) {
    setSharedVar(this, role, name, value);
  },
  getRoleShareVar: (role: Role, name: string) => sharedVarOf(role, name),
  removeRoleBuff(role: Role, defineId: number) {
    buffsOf(this).removeRoleBuff(role.getInfo().id, defineId);
  },

  /** Returns the distance between two points ("pt") or objects. */
  ptDistance(a: unknown, b: unknown) {
    return PointUtils.distance(positionOf(a)!, positionOf(b)!);
  },
  getLockTargetId: (role: Role | undefined) => aliveInfoOf(role)?.lockTargetId ?? 0,
  /** Turns the script's role to a target. */
  dirTarget(target: Role | undefined) {
    if (target) sourceOf(this).getInfo().dirLookPos(target.getInfo().getPosition());
  },

  /** Returns true if a target is in range, or if the player has chosen one. */
  checkCanUseSkill() {
    if (this.timelinePlayer.getEnv('_skillTriggerUseParam_')) return true;
    return BattleAttackUtils.isTargetInRange(sourceOf(this), skillOf(this), modelOf(this));
  },
  /**
   * Changes the cooldown of a skill, by default the script's own: in basis points ("a") or in ms ("b"). A later call with
   * the same `slot` replaces the change.
   */
  changeSkillCD(param: string, value: number, skillId = -1, slot = 0) {
    const ownSkill = skillOf(this);
    const roleId = sourceOf(this).getInfo().id;
    const skills = modelOf(this).getModel('skillModel');
    const skill = skillId > 0 ? skills.getRoleSkillInfo(roleId, skillId) : ownSkill;
    const key = `skillChangeSkillCD_${roleId}_${ownSkill.skillId}_${slot}`;
    if (param === 'a') skill?.skillCDProp.setParamA(key, value);
    if (param === 'b') skill?.skillCDProp.setParamB(key, value);
  },

  // All below is unused so far, meant for future skills. Scripts can call these functions, too.
  randomArea(max: number, min = 0, keepFraction = false) {
    return modelOf(this).randomArea(max, min, keepFraction);
  },
  /** Returns an ID for one of the role's buffs, which no other role uses. */
  roleBuffId(index: number, role?: Role) {
    return 1000 * Math.abs((role ?? sourceOf(this)).getInfo().id) + index;
  },
  /** Returns a unique key. */
  getCountNum() {
    return `only_${++lastUniqueKey}`;
  },

  checkSameCamp(a: Role | undefined, b?: Role) {
    return a?.getInfo().campId === (b ?? sourceOf(this)).getInfo().campId;
  },
  getCampRoles(campId: CampId) {
    return rolesOf(this).getCampRoles(campId);
  },
  getFriendOrEnemyRoles(enemy = false) {
    const source = sourceOf(this).getInfo();
    return enemy ? rolesOf(this).getEnemyCampRoles(source.teamId) : rolesOf(this).getCampRoles(source.campId);
  },
  removeRoleById(id: number) {
    const role = rolesOf(this).getRoleByIdIgnoreAlive(id);
    if (role) rolesOf(this).disposeRole(role);
  },
  /** Returns the role with the lowest y for mode 0, otherwise the one with the highest. Job -1 excludes houses. */
  getPosYRole(role: Role, job = -1, mode = 0) {
    const findsLowest = mode === 0;
    let bestTarget: Role | undefined;
    for (const candidate of rolesOf(this).getCampJobRoles(role.getInfo().campId, job)) {
      const y = candidate.getInfo().getPosition().y;
      const bestY = bestTarget?.getInfo().getPosition().y ?? Number.NaN;
      if (!bestTarget || (findsLowest ? y < bestY : y > bestY)) bestTarget = candidate;
    }
    return bestTarget;
  },
  addUnitRole: createSummonFunction(StatSource.unit),
  roleManualCtrl(isCtrl: boolean, role?: Role) {
    fire(this, 'RE_changeManualCtrl', { targetRole: role ?? sourceOf(this), isCtrl });
  },
  setItemShareVar(item: SkillItem, name: string, value: unknown) {
    item.getInfo().shareObj.set(getRoleVarKey(this, name), value);
  },
  getItemShareVar(item: SkillItem, name: string) {
    return item.getInfo().shareObj.get(getRoleVarKey(this, name)) || 0;
  },
  // Other than `…ShareVar`, these variables are the same for all roles.
  setItemSignVar: (item: SkillItem, name: string, value: unknown) =>
    item.getInfo().setCustomParam(name, value),
  getItemSignVar: (item: SkillItem, name: string) => item.getInfo().getCustomParam(name),

  getHaveBuffRoleList(defineId: number) {
    return rolesOf(this)
      .getAllAliveRoles()
      .filter((role) => buffsOf(this).getRoleBuff(role.getInfo().id, defineId));
  },
  getRoleBuff(role: Role, defineId: number) {
    return buffsOf(this).getRoleBuff(role.getInfo().id, defineId);
  },
  hasBuffEffect(role: Role, effectType: number) {
    return buffsOf(this).hasBuffEffect(role.getInfo().id, effectType);
  },
  addConfigBuffToRole(target: Role, buffId: number, owner?: Role) {
    const from = owner ?? sourceOf(this);
    const buffInfo = BattleGeneralUtils.buildConfigBuffData(from, target, buffId, skillOf(this));
    if (buffInfo) fire(this, 'BE_addBuffToRole', { buffInfo });
  },
  getRoleBuffTagCount(role: Role, tag: number) {
    return taggedBuffsOf(this, role, tag).length;
  },
  getRoleBuffTagMaxComposeTimes(role: Role, tag: number) {
    return taggedBuffsOf(this, role, tag).reduce((max, buff) => Math.max(max, buff.composeTimes), 0);
  },
  /** Ends all buffs with a tag, and applies their remaining effects immediately. */
  burstRoleTagBuff(role: Role, tag: number) {
    if (role.hasDisposed() || taggedBuffsOf(this, role, tag).length === 0) return;
    fire(this, 'BE_burstRoleTagBuff', { sourceRole: sourceOf(this), targetRole: role, buffTagType: tag });
  },

  getSnareAll(role?: Role) {
    const snares = itemsOf(this).getSnareAll();
    return role ? filterByCamp(this, snares, role) : snares;
  },
  getSnareBySign(name: string, value: unknown, role?: Role) {
    const snares = itemsOf(this).getSnareBySign(name, value, []);
    return role ? filterByCamp(this, snares, role) : snares;
  },
  /** Returns the distance from a role to its target, or -1 if it has none. */
  ptLockTargetDis(role: Role | undefined) {
    const info = aliveInfoOf(role);
    const target = info && rolesOf(this).getRoleByIdIgnoreAlive(info.lockTargetId);
    return target ? PointUtils.distance(info.getPosition(), target.getInfo().getPosition()) : -1;
  },
  countToHouseDist(role: Role, position: unknown) {
    const house = rolesOf(this).getHouse(role.getInfo().campId);
    if (house) return PointUtils.distance(positionOf(position)!, house.getInfo().getPosition());
    console.warn('没有找到基地');
    return Number.MAX_VALUE;
  },
  getBattleLogicSize: () => ({ width: FIELD_WIDTH, height: FIELD_HEIGHT }),
  setMaxBattleLogicX: createEdgeSetter('x', FIELD_WIDTH),
  setMaxBattleLogicY: createEdgeSetter('y', FIELD_HEIGHT),

  /** Makes the script's own role attack the target. */
  lockTarget(target: Role | undefined, turnsToTarget = true) {
    const info = aliveInfoOf(target);
    if (!info) return;
    const source = sourceOf(this).getInfo();
    source.lockCntlr.setSkillChooseTarget(info.id);
    source.lockCntlr.countLockTarget();
    if (turnsToTarget) source.dirLookPos(info.getPosition());
  },
  getLockTargetPos(role: Role | undefined) {
    const id = aliveInfoOf(role)?.lockTargetId ?? 0;
    return id === 0 ? undefined : rolesOf(this).getRoleByIdIgnoreAlive(id)?.getInfo().getPosClone();
  },
  /** Repeats the attack of a skill in another form, which its script defines. */
  triggerRoleSpecSkill(skillInfo?: SceneRoleSkillInfo, specSkillLoopTimes = 0) {
    const skill = skillInfo ?? skillOf(this);
    if (!skill.player || !skill.effect.tryUseSpecSkillEffect(specSkillLoopTimes)) return;
    fire(this, 'SE_roleUseSpecSkillEffect', {
      sourceRole: skill.sceneRole,
      skillInfo: skill,
      specSkillLoopTimes,
    });
  },
};
