import type { CampId } from '../../base/ids';
import { reportError } from '../../base/report';
import { Attr } from '../../data/props';
import { BattleModelBase } from '../core/scene/battleModel';
import { ENEMY, otherCamp, PLAYER } from '../define/camps';
import type { DamageInfo, RoleDeathNotice } from '../define/damage/damageRecords';
import type { BattleEnterParam } from '../define/enterParam';
import { type RoleInfoRecord, RoleJob } from '../define/info/roleRecord';
import type { SceneRoleDieInfo } from '../define/info/sceneRoleDieInfo';
import type { BattleSceneRole } from '../define/object/battleSceneRole';

/** 0 takes every job, -1 every one but the house. */
export const matchesJob = (wanted: number, job: number): boolean =>
  wanted === 0 || (wanted === -1 ? job !== RoleJob.house : job === wanted);

const DEFAULT_REFRESH_TIME = 10000;

/**
 * All roles on the field, dead ones until they are taken away. The order in which they were added decides who acts
 * first and who wins a tie. Leaders stand beside the fight: of all lists only `getRoles` has them.
 */
export class RoleModel extends BattleModelBase<BattleEnterParam> {
  private readonly _roles = new Map<number, BattleSceneRole>();
  private readonly _houses = new Map<number, BattleSceneRole>();
  private readonly _leaders = new Map<number, BattleSceneRole>();
  private readonly _dieInfos = new Map<number, SceneRoleDieInfo>();
  private readonly _entityIds = new Map<number, number>();
  private _effectIds = 0;
  private _refreshTime = DEFAULT_REFRESH_TIME;
  /** Made anew after every birth, death and removal; a list once handed out is never changed. */
  private _living: readonly BattleSceneRole[] | null = null;
  private readonly _livingByCamp = new Map<number, readonly BattleSceneRole[]>();
  private readonly _livingByOtherTeam = new Map<number, readonly BattleSceneRole[]>();

  constructor() {
    super('roleModel');
  }

  override init(_param: BattleEnterParam): void {
    this._entityIds.set(PLAYER, 1000).set(ENEMY, -1000);
  }

  /** Ids of the two sides never meet: they count away from each other. */
  buildEntityId(campId: CampId): number {
    const id = (this._entityIds.get(campId) ?? 0) + (campId === PLAYER ? 1 : -1);
    this._entityIds.set(campId, id);
    return id;
  }
  buildEffectEntityId(): string {
    return `effect_${++this._effectIds}`;
  }
  /** How long monsters come, in battle record time. */
  get roleRefreshTime(): number {
    return this._refreshTime;
  }
  setRoleRefreshTime(time: number): void {
    this._refreshTime = time;
  }

  /** Leaders and dead roles too. */
  getRoles(): IterableIterator<BattleSceneRole> {
    return this._roles.values();
  }

  /** Living roles, to be read only. Who dies while you walk is still in your list: ask again before you act. */
  aliveRoles(): readonly BattleSceneRole[] {
    this._living ??= this.select((role) => role.getInfo().isAlive());
    return this._living;
  }
  aliveOfCamp(campId: CampId): readonly BattleSceneRole[] {
    let list = this._livingByCamp.get(campId);
    if (!list) {
      list = this.aliveRoles().filter((role) => role.getInfo().campId === campId);
      this._livingByCamp.set(campId, list);
    }
    return list;
  }
  aliveOfOtherTeams(teamId: number): readonly BattleSceneRole[] {
    let list = this._livingByOtherTeam.get(teamId);
    if (!list) {
      list = this.aliveRoles().filter((role) => role.getInfo().teamId !== teamId);
      this._livingByOtherTeam.set(teamId, list);
    }
    return list;
  }
  getAllDeadRoles(out: BattleSceneRole[] = []): BattleSceneRole[] {
    return append(
      out,
      this.select((role) => !role.getInfo().isAlive()),
    );
  }
  /** Stops when the visitor returns true. */
  traversalRoles(visitor: (role: BattleSceneRole) => unknown, aliveOnly = true): void {
    for (const role of aliveOnly ? this.aliveRoles() : this.select(() => true)) {
      if ((!aliveOnly || role.getInfo().isAlive()) && visitor(role) === true) return;
    }
  }
  getCampRoles(campId: CampId, out: BattleSceneRole[] = [], aliveOnly = true): BattleSceneRole[] {
    return append(
      out,
      aliveOnly ? this.aliveOfCamp(campId) : this.select((role) => role.getInfo().campId === campId),
    );
  }

  getAliveRoleById(id: number): BattleSceneRole | undefined {
    const role = this._roles.get(id);
    return role?.getInfo().isAlive() ? role : undefined;
  }
  getRoleByIdIgnoreAlive(id: number): BattleSceneRole | undefined {
    return this._roles.get(id);
  }
  getHouse(campId: CampId, aliveOnly = true): BattleSceneRole | undefined {
    const house = this._houses.get(campId);
    return !aliveOnly || house?.getInfo().isAlive() ? house : undefined;
  }
  getHouseEnemy(campId: CampId, aliveOnly = true): BattleSceneRole | undefined {
    return this.getHouse(otherCamp(campId), aliveOnly);
  }
  getLeader(campId: CampId): BattleSceneRole | undefined {
    const leader = this._leaders.get(campId);
    return leader?.getInfo() ? leader : undefined;
  }

  addRoleDieInfo(role: BattleSceneRole): void {
    const info = role.getInfo().buildDieInfo();
    this._dieInfos.set(info.id, info);
  }
  getRoleDieInfo(id: number): SceneRoleDieInfo | undefined {
    return this._dieInfos.get(id);
  }

  addRole(sceneRole: BattleSceneRole): void {
    const info = sceneRole.getInfo();
    const old = this._roles.get(info.id)?.getInfo();
    if (old) {
      reportError(
        `role has been added!oldCampId:${old.campId},oldRoleId:${old.id},oldDefineId:${old.getDefineId()},` +
          `newCampId:${info.campId},newRoleId:${info.id},newDefineId:${info.getDefineId()}`,
      );
      return;
    }
    this._roles.set(info.id, sceneRole);
    if (info.isLeader) this._leaders.set(info.campId, sceneRole);
    else if (info.isHouse) this._houses.set(info.campId, sceneRole);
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

  causeRoleDamage(record: DamageInfo): void {
    const info = this.getAliveRoleById(record.targetRoleId)?.getInfo();
    if (!info) return;
    const old = info.hp;
    const hp = Math.max(old + ceilOrZero(record.deltHp), 0);
    info.setBaseValue(Attr.hp, hp);
    record.finalDeltHp = hp - old;
    if (record.reason >= 0) this.dispatcher.fire('RE_roleDamage', record);
  }
  causeRoleHeal(record: DamageInfo): void {
    const info = this.getRoleByIdIgnoreAlive(record.targetRoleId)?.getInfo();
    if (!info) return;
    const old = info.hp;
    const hp = Math.min(old + ceilOrZero(record.deltHp), info.maxHp);
    info.setBaseValue(Attr.hp, hp);
    record.finalDeltHp = hp - old;
    if (record.reason >= 0) this.dispatcher.fire('RE_heal', record);
  }
  /** Whoever listens to `RE_roleDying` may still save the role by giving it hit points. */
  notifyRoleDead(notice: RoleDeathNotice): void {
    if (!this._roles.has(notice.deadRoleId)) return;
    this.dispatcher.fire('RE_roleDying', notice);
    if (notice.sceneRole.getInfo().isAlive()) return;
    this.dispatcher.fire('RE_roleBeforeDead', notice);
    this.dispatcher.fire('RE_roleDead', notice);
  }
  /** The role is on the field when this returns. */
  notifyAddRole(roleInfo: RoleInfoRecord): void {
    this.dispatcher.fire('RE_addRoleByInfo', { roleInfo });
  }

  override dispose(): void {
    for (const role of [...this._roles.values()]) this.disposeRole(role);
    for (const map of [this._houses, this._leaders, this._dieInfos]) map.clear();
    super.dispose();
  }

  invalidateLists(): void {
    this._living = null;
    this._livingByCamp.clear();
    this._livingByOtherTeam.clear();
  }
  private select(test: (role: BattleSceneRole) => boolean): BattleSceneRole[] {
    const list: BattleSceneRole[] = [];
    for (const role of this._roles.values()) if (!role.getInfo().isLeader && test(role)) list.push(role);
    return list;
  }

  // Unused so far: for scripts that look for the roles of a side or a job, and for modes in which
  // the dead come back to life.
  getAllAliveRoles(out: BattleSceneRole[] = []): BattleSceneRole[] {
    return append(out, this.aliveRoles());
  }
  traversalDeadRoles(visitor: (role: BattleSceneRole) => unknown): void {
    for (const role of this.getAllDeadRoles()) if (visitor(role) === true) return;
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
      aliveOnly ? this.aliveOfOtherTeams(teamId) : this.select((role) => role.getInfo().teamId !== teamId),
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

/** A change that is no number changes nothing. */
const ceilOrZero = (change: number): number => Math.ceil(change) || 0;
