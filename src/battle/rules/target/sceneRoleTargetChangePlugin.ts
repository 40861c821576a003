import { SpecialJob } from '../../define/info/roleRecord';
import type { SceneRoleInfo } from '../../define/info/sceneRoleInfo';
import type { BattleSceneRole } from '../../define/object/battleSceneRole';
import { BattlePluginModels } from '../battlePluginModels';

/** Interval of the search in logic time, unless a role changes. */
const SEARCH_INTERVAL_MS = 100;
/** At this vertical distance, the enemy house becomes a target of the lowest priority. */
const HOUSE_NEAR_DISTANCE_Y = 300;

/**
 * Searches targets for all roles: the nearest enemy, the nearest one with a weaker job, and the enemy house. Runs
 * every 100 ms, and after roles were added, removed or changed. Taunts, skills and hits set other targets. The order
 * of `TargetReason` in `define/info/sceneRoleLockCntlr.ts` decides which target is used.
 */
export class SceneRoleTargetChangePlugin extends BattlePluginModels {
  private _needsUpdate = true;
  private _lastTime = 0;

  override onActive(): void {
    this.updateAll();
    super.onActive();
  }

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    const { dispatcher } = this;
    for (const event of ['RE_roleAdded', 'RE_roleDead', 'RE_roleRemoved', 'RE_roleBuffStateChange'] as const)
      dispatcher[method](event, this.onChange, this);
    dispatcher[method]('CE_tickEvent', this.onTick, this);
  }

  private onChange(): void {
    this._needsUpdate = true;
  }
  private onTick(): void {
    const now = this._clockModel.getLogicTime();
    if (!this._needsUpdate && now - this._lastTime < SEARCH_INTERVAL_MS) return;
    this._lastTime = now;
    this.updateAll();
    this._needsUpdate = false;
  }

  private updateAll(): void {
    for (const campId of this._infoModel.getCampTypeList()) {
      const camp = this._infoModel.getCampInfo(campId)!;
      const allies = this._roleModel.aliveRolesOfCamp(campId);
      const enemies = this._roleModel.aliveRolesOfOtherTeams(camp.teamId || campId);
      const house = this._roleModel.getHouseEnemy(campId)?.getInfo();
      for (const role of allies) {
        const info = role.getInfo();
        this.checkCanLockHouse(info, house);
        this.findTarget(info, enemies, allies);
      }
    }
  }

  /** Sets the enemy's house as a possible target while it is close enough, otherwise removes it. */
  private checkCanLockHouse(info: SceneRoleInfo, house: SceneRoleInfo | undefined): void {
    if (info.isHouse) return;
    const lock = info.lockCntlr;
    if (!house) {
      lock.setHouseTarget(0);
      lock.setHouseSkillTarget(0);
      return;
    }
    const position = info.getPosition();
    const housePosition = house.getPosition();
    const dx = housePosition.x - position.x;
    const dy = housePosition.y - position.y;
    const lockRange = info.getDefineInfo()?.lockRange ?? 0;
    const isNear = Math.abs(dy) < HOUSE_NEAR_DISTANCE_Y;
    const isInRange = dx * dx + dy * dy < lockRange * lockRange;
    lock.setHouseTarget(isNear ? house.id : 0);
    lock.setHouseSkillTarget(isInRange ? house.id : 0);
  }

  private findTarget(
    info: SceneRoleInfo,
    enemies: readonly BattleSceneRole[],
    allies: readonly BattleSceneRole[],
  ): void {
    const lock = info.lockCntlr;
    const targetId = lock.getLockRole();
    // `getLockRole` has just updated the target.
    const reason = lock.getLockType(/* shouldUpdate */ false);
    // Targets for reasons with a higher priority, such as one chosen by a skill, are kept until they die.
    if (targetId !== 0 && reason < lock.findAgainType) {
      if (this._roleModel.getAliveRoleById(targetId)) return;
      lock.clearLockType(reason);
    }
    const state = info.getBuffState();
    // A taunted role keeps its target.
    if (state.isSneer()) return;
    const candidates = state.bewitch.isLock() ? allies : enemies;
    if (candidates.length > 0) this.selectRepression(info, candidates);
  }

  /**
   * Sets the nearest role in sight, and the nearest one with a weaker job ("repression"), as targets. Ties go to the role
   * that was added first.
   */
  private selectRepression(info: SceneRoleInfo, candidates: readonly BattleSceneRole[]): void {
    const { x, y } = info.getPosition();
    const { lookRange } = info;
    const weakerJobs = info.getDefineInfo()?.repression?.damageAdd;
    let weakerDistanceSquared = lookRange * lookRange;
    let nearestDistanceSquared = weakerDistanceSquared;
    let weakerId = 0;
    let nearestId = 0;
    for (const role of candidates) {
      const other = role.getInfo();
      const otherPosition = other.getPosition();
      const dx = otherPosition.x - x;
      const dy = otherPosition.y - y;
      const distanceSquared = dx * dx + dy * dy;
      // Shortcut, because most roles are farther away than the nearest ones so far.
      if (!(distanceSquared < weakerDistanceSquared || distanceSquared < nearestDistanceSquared)) continue;
      const job = other.roleJob;
      if (job === SpecialJob.house || other === info || other.getBuffState().isCannotBeTarget()) continue;
      if (distanceSquared < weakerDistanceSquared && weakerJobs?.[job]) {
        weakerDistanceSquared = distanceSquared;
        weakerId = other.id;
      }
      if (distanceSquared < nearestDistanceSquared) {
        nearestDistanceSquared = distanceSquared;
        nearestId = other.id;
      }
    }
    info.lockCntlr.setRestraintTarget(weakerId);
    info.lockCntlr.setLookTarget(nearestId);
  }
}
