import type { CampId } from '../../base/ids';
import { reportError } from '../../base/report';
import { Attr } from '../../data/props';
import { BattleModelBase } from '../core/scene/battleModel';
import type { BattleConfig } from '../define/battleConfig';
import { ENEMY_CAMP, otherCamp, PLAYER_CAMP } from '../define/camps';
import type { DamageInfo, RoleDeathNotice } from '../define/damage/damageRecords';
import { type RoleInfoRecord, SpecialJob } from '../define/info/roleRecord';
import type { SceneRoleDieInfo } from '../define/info/sceneRoleDieInfo';
import type { BattleSceneRole } from '../define/object/battleSceneRole';

/** Checks a job filter. 0 matches all jobs, -1 all except houses. */
export function matchesJob(filter: number, job: number): boolean {
  if (filter === 0) return true;
  if (filter === -1) return job !== SpecialJob.house;
  return job === filter;
}

const DEFAULT_REFRESH_TIME_MS = 10000;

/**
 * All roles on the field, including dead ones until they are removed. Their order decides who acts first and who wins
 * ties. Also contains the leaders, which only `getRoles` lists, because they don't fight.
 */
export class RoleModel extends BattleModelBase {
  private readonly _roles = new Map<number, BattleSceneRole>();
  private readonly _houseByCamp = new Map<number, BattleSceneRole>();
  private readonly _leaderByCamp = new Map<number, BattleSceneRole>();
  private readonly _dieInfoByRole = new Map<number, SceneRoleDieInfo>();
  private readonly _lastIdByCamp = new Map<number, number>();
  private _lastEffectId = 0;
  private _refreshTime = DEFAULT_REFRESH_TIME_MS;
  // Cached lists. `invalidateLists` clears them when roles appear, die or are removed. They are never modified.
  private _aliveRoles: readonly BattleSceneRole[] | null = null;
  private readonly _aliveRolesByCamp = new Map<number, readonly BattleSceneRole[]>();
  private readonly _aliveRolesByOtherTeam = new Map<number, readonly BattleSceneRole[]>();

  constructor() {
    super('roleModel');
  }

  override init(_param: BattleConfig): void {
    // IDs from -1000 to 1000 are reserved for the roles with which the battle starts.
    this._lastIdByCamp.set(PLAYER_CAMP, 1000).set(ENEMY_CAMP, -1000);
  }

  /** Creates a unique ID. IDs of the player count up, those of the enemy count down. */
  buildEntityId(campId: CampId): number {
    const id = (this._lastIdByCamp.get(campId) ?? 0) + (campId === PLAYER_CAMP ? 1 : -1);
    this._lastIdByCamp.set(campId, id);
    return id;
  }
  buildEffectEntityId(): string {
    return `effect_${++this._lastEffectId}`;
  }
  /** Time until which monsters appear ("refresh"), on the clock `RecordModel.battleRecordTime`. */
  get roleRefreshTime(): number {
    return this._refreshTime;
  }
  setRoleRefreshTime(time: number): void {
    this._refreshTime = time;
  }

  /** Includes leaders and dead roles. */
  getRoles(): IterableIterator<BattleSceneRole> {
    return this._roles.values();
  }

  /** Returns living roles. Roles that die during your loop stay in the list: check them again before you act. */
  aliveRoles(): readonly BattleSceneRole[] {
    this._aliveRoles ??= this.select((role) => role.getInfo().isAlive());
    return this._aliveRoles;
  }
  aliveRolesOfCamp(campId: CampId): readonly BattleSceneRole[] {
    let roles = this._aliveRolesByCamp.get(campId);
    if (!roles) {
      roles = this.aliveRoles().filter((role) => role.getInfo().campId === campId);
      this._aliveRolesByCamp.set(campId, roles);
    }
    return roles;
  }
  /** Returns the living enemies of a team, which can consist of several camps. */
  aliveRolesOfOtherTeams(teamId: number): readonly BattleSceneRole[] {
    let roles = this._aliveRolesByOtherTeam.get(teamId);
    if (!roles) {
      roles = this.aliveRoles().filter((role) => role.getInfo().teamId !== teamId);
      this._aliveRolesByOtherTeam.set(teamId, roles);
    }
    return roles;
  }
  getAllDeadRoles(out: BattleSceneRole[] = []): BattleSceneRole[] {
    const deadRoles = this.select((role) => !role.getInfo().isAlive());
    return append(out, deadRoles);
  }
  /** Stops if the visitor returns true. */
  traversalRoles(visitor: (role: BattleSceneRole) => unknown, aliveOnly = true): void {
    const roles = aliveOnly ? this.aliveRoles() : this.select(() => true);
    for (const role of roles) {
      // The visitor may have killed it.
      if (aliveOnly && !role.getInfo().isAlive()) continue;
      if (visitor(role) === true) return;
    }
  }

  getAliveRoleById(id: number): BattleSceneRole | undefined {
    const role = this._roles.get(id);
    return role?.getInfo().isAlive() ? role : undefined;
  }
  /** Returns a role, even if it is dead. */
  getRoleByIdIgnoreAlive(id: number): BattleSceneRole | undefined {
    return this._roles.get(id);
  }
  getHouse(campId: CampId, aliveOnly = true): BattleSceneRole | undefined {
    const house = this._houseByCamp.get(campId);
    if (aliveOnly && !house?.getInfo().isAlive()) return undefined;
    return house;
  }
  /** Returns the house of a camp, even if it was destroyed. */
  getHouseIgnoreAlive(campId: CampId): BattleSceneRole | undefined {
    return this.getHouse(campId, /* aliveOnly */ false);
  }
  /** Returns the house of the opposing camp. */
  getHouseEnemy(campId: CampId, aliveOnly = true): BattleSceneRole | undefined {
    return this.getHouse(otherCamp(campId), aliveOnly);
  }
  getLeader(campId: CampId): BattleSceneRole | undefined {
    return this._leaderByCamp.get(campId);
  }

  addRoleDieInfo(role: BattleSceneRole): void {
    const info = role.getInfo().buildDieInfo();
    this._dieInfoByRole.set(info.id, info);
  }
  getRoleDieInfo(id: number): SceneRoleDieInfo | undefined {
    return this._dieInfoByRole.get(id);
  }

  addRole(sceneRole: BattleSceneRole): void {
    const info = sceneRole.getInfo();
    const existingInfo = this._roles.get(info.id)?.getInfo();
    if (existingInfo) {
      reportError(
        `role has been added!oldCampId:${existingInfo.campId},oldRoleId:${existingInfo.id},oldDefineId:${existingInfo.getDefineId()},` +
          `newCampId:${info.campId},newRoleId:${info.id},newDefineId:${info.getDefineId()}`,
      );
      return;
    }
    this._roles.set(info.id, sceneRole);
    if (info.isLeader) this._leaderByCamp.set(info.campId, sceneRole);
    else if (info.isHouse) this._houseByCamp.set(info.campId, sceneRole);
    this.invalidateLists();
    this.dispatcher.fire('RE_roleAdded', { sceneRole });
    if (info.isBoss) this.dispatcher.fire('RME_bossAdded', { sceneRole });
  }
  removeRole(sceneRole: BattleSceneRole): void {
    const info = sceneRole.getInfo();
    if (this._roles.get(info.id) !== sceneRole) {
      reportError(`role data not match!${info.campId},${info.id}`);
      return;
    }
    this.dispatcher.fire('RE_roleRemoving', { sceneRole });
    this._roles.delete(info.id);
    this.invalidateLists();
    this.dispatcher.fire('RE_roleRemoved', { sceneRole });
  }
  disposeRole(sceneRole: BattleSceneRole): void {
    const sceneRoleId = sceneRole.getInfo().id;
    if (this._roles.has(sceneRoleId)) this.removeRole(sceneRole);
    this.dispatcher.fire('RE_rolePrevDispose', { sceneRole });
    sceneRole.dispose();
    this.dispatcher.fire('RE_roleDisposed', { sceneRoleId });
  }

  /** Fires no event if `reason` is negative. Unused so far: all `DamageReason` values are positive. */
  causeRoleDamage(damageInfo: DamageInfo): void {
    const info = this.getAliveRoleById(damageInfo.targetRoleId)?.getInfo();
    if (!info) return;
    const oldHp = info.hp;
    const hp = Math.max(oldHp + ceilOrZero(damageInfo.deltHp), 0);
    info.setBaseValue(Attr.hp, hp);
    damageInfo.finalDeltHp = hp - oldHp;
    if (damageInfo.reason >= 0) this.dispatcher.fire('RE_roleDamage', damageInfo);
  }
  /** Also heals roles without hit points, so that listeners of `RE_roleDying` can save them. */
  causeRoleHeal(damageInfo: DamageInfo): void {
    const info = this.getRoleByIdIgnoreAlive(damageInfo.targetRoleId)?.getInfo();
    if (!info) return;
    const oldHp = info.hp;
    const hp = Math.min(oldHp + ceilOrZero(damageInfo.deltHp), info.maxHp);
    info.setBaseValue(Attr.hp, hp);
    damageInfo.finalDeltHp = hp - oldHp;
    if (damageInfo.reason >= 0) this.dispatcher.fire('RE_heal', damageInfo);
  }
  /** Reports a death. Listeners of `RE_roleDying` can still save the role by restoring hit points. */
  notifyRoleDead(notice: RoleDeathNotice): void {
    if (!this._roles.has(notice.deadRoleId)) return;
    this.dispatcher.fire('RE_roleDying', notice);
    if (notice.sceneRole.getInfo().isAlive()) return;
    this.dispatcher.fire('RE_roleBeforeDead', notice);
    this.dispatcher.fire('RE_roleDead', notice);
  }
  /** Adds a role synchronously. */
  notifyAddRole(roleInfo: RoleInfoRecord): void {
    this.dispatcher.fire('RE_addRoleByInfo', { roleInfo });
  }

  override dispose(): void {
    for (const role of [...this._roles.values()]) this.disposeRole(role);
    for (const map of [this._houseByCamp, this._leaderByCamp, this._dieInfoByRole]) map.clear();
    super.dispose();
  }

  invalidateLists(): void {
    this._aliveRoles = null;
    this._aliveRolesByCamp.clear();
    this._aliveRolesByOtherTeam.clear();
  }
  private select(predicate: (role: BattleSceneRole) => boolean): BattleSceneRole[] {
    const roles: BattleSceneRole[] = [];
    for (const role of this._roles.values())
      if (!role.getInfo().isLeader && predicate(role)) roles.push(role);
    return roles;
  }

  // All below is unused so far, meant for scripts that find roles of a camp or job, and for modes in which roles
  // revive.
  getAllAliveRoles(out: BattleSceneRole[] = []): BattleSceneRole[] {
    return append(out, this.aliveRoles());
  }
  /** Calls the visitor for each dead role, until it returns true. */
  traversalDeadRoles(visitor: (role: BattleSceneRole) => unknown): void {
    for (const role of this.getAllDeadRoles()) if (visitor(role) === true) return;
  }
  getCampRoles(campId: CampId, out: BattleSceneRole[] = [], aliveOnly = true): BattleSceneRole[] {
    return append(
      out,
      aliveOnly ? this.aliveRolesOfCamp(campId) : this.select((role) => role.getInfo().campId === campId),
    );
  }
  getCampJobRoles(
    campId: CampId,
    job: number,
    out: BattleSceneRole[] = [],
    aliveOnly = true,
  ): BattleSceneRole[] {
    for (const role of this.getCampRoles(campId, [], aliveOnly)) {
      if (matchesJob(job, role.getInfo().roleJob)) out.push(role);
    }
    return out;
  }
  getFriendCampRoles(teamId: number, out: BattleSceneRole[] = [], aliveOnly = true): BattleSceneRole[] {
    const roles = aliveOnly ? this.aliveRoles() : this.select(() => true);
    for (const role of roles) if (role.getInfo().teamId === teamId) out.push(role);
    return out;
  }
  getEnemyCampRoles(teamId: number, out: BattleSceneRole[] = [], aliveOnly = true): BattleSceneRole[] {
    return append(
      out,
      aliveOnly
        ? this.aliveRolesOfOtherTeams(teamId)
        : this.select((role) => role.getInfo().teamId !== teamId),
    );
  }
  notifyRoleRevived(sceneRole: BattleSceneRole): void {
    const info = sceneRole.getInfo();
    if (this._roles.get(info.id) === sceneRole && info.isAlive())
      this.dispatcher.fire('RE_roleRevived', { sceneRole });
  }
}

function append(out: BattleSceneRole[], roles: readonly BattleSceneRole[]): BattleSceneRole[] {
  for (const role of roles) out.push(role);
  return out;
}

/** Returns 0 for NaN. */
const ceilOrZero = (change: number): number => Math.ceil(change) || 0;
