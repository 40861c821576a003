// How a soldier chooses whom to strike: every other tick, and whenever somebody comes or falls, this plugin looks for
// the nearest enemy, the nearest one whose job is weaker, and the enemy house. Taunts, skills and blows name others.
// Which of them counts is decided by the order of `LockType` in `define/info/sceneRoleLockCntlr.ts`.

import { RoleJob } from '../../define/info/roleRecord';
import type { SceneRoleInfo } from '../../define/info/sceneRoleInfo';
import type { BattleSceneRole } from '../../define/object/battleSceneRole';
import { BattlePluginModels } from '../battlePluginModels';

/** ms of logic time between two searches, when nothing happens. */
const INTERVAL = 100;
/** A house this near, measured up and down the field, is something to go for when there is nothing else. */
const HOUSE_NEAR_Y = 300;

export class SceneRoleTargetChangePlugin extends BattlePluginModels {
  private _needsUpdate = true;
  private _lastTime = 0;

  override onActive(): void {
    this.updateAll();
    super.onActive();
  }

  protected override setListeners(_isOn: boolean, method: 'on' | 'off' = 'on'): void {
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
    if (!this._needsUpdate && now - this._lastTime < INTERVAL) return;
    this._lastTime = now;
    this.updateAll();
    this._needsUpdate = false;
  }

  private updateAll(): void {
    for (const campId of this._infoModel.getCampTypeList()) {
      const camp = this._infoModel.getCampInfo(campId)!;
      const own = this._roleModel.aliveOfCamp(campId);
      const enemies = this._roleModel.aliveOfOtherTeams(camp.teamId || campId);
      const house = this._roleModel.getHouseEnemy(campId)?.getInfo();
      for (const role of own) {
        const info = role.getInfo();
        this.checkCanLockHouse(info, house);
        this.findTarget(info, enemies, own);
      }
    }
  }

  private checkCanLockHouse(info: SceneRoleInfo, house: SceneRoleInfo | undefined): void {
    if (info.isHouse) return;
    let nearHouse = 0;
    let houseInReach = 0;
    if (house) {
      const from = info.getPosition();
      const to = house.getPosition();
      const dx = to.x - from.x;
      const dy = to.y - from.y;
      const lockRange = info.getDefineInfo()?.lockRange ?? 0;
      if (dx * dx + dy * dy < lockRange * lockRange) houseInReach = house.id;
      if (Math.abs(dy) < HOUSE_NEAR_Y) nearHouse = house.id;
    }
    info.lockCntlr.setHouseTarget(nearHouse);
    info.lockCntlr.setHouseSkillTarget(houseInReach);
  }

  private findTarget(
    info: SceneRoleInfo,
    enemies: readonly BattleSceneRole[],
    own: readonly BattleSceneRole[],
  ): void {
    const lock = info.lockCntlr;
    const targetId = lock.getLockRole();
    const type = lock.getLockType(false);
    if (targetId !== 0 && type < lock.findAgainType) {
      if (this._roleModel.getAliveRoleById(targetId)) return;
      lock.clearLockType(type);
    }
    const state = info.getBuffState();
    if (state.isSneer()) return;
    const candidates = state.bewitch.isLock() ? own : enemies;
    if (candidates.length > 0) this.selectRepression(info, candidates);
  }

  /** The nearest one within sight, and the nearest one of a weaker job. Of two as near the first to come. */
  private selectRepression(info: SceneRoleInfo, candidates: readonly BattleSceneRole[]): void {
    const { x, y } = info.getPosition();
    const sight = info.lookRange;
    const weakerJobs = info.getDefineInfo()?.repression?.damageAdd;
    let weaker2 = sight * sight;
    let nearest2 = weaker2;
    let weakerId = 0;
    let nearestId = 0;
    for (const role of candidates) {
      const other = role.getInfo();
      const place = other.getPosition();
      const dx = place.x - x;
      const dy = place.y - y;
      const d2 = dx * dx + dy * dy;
      // Most are farther away than the best so far, whoever they are.
      if (!(d2 < weaker2 || d2 < nearest2)) continue;
      const job = other.roleJob;
      if (job === RoleJob.house || other === info || other.getBuffState().isCannotBeTarget()) continue;
      if (d2 < weaker2 && weakerJobs?.[job]) {
        weaker2 = d2;
        weakerId = other.id;
      }
      if (d2 < nearest2) {
        nearest2 = d2;
        nearestId = other.id;
      }
    }
    info.lockCntlr.setRestraintTarget(weakerId);
    info.lockCntlr.setLookTarget(nearestId);
  }
}
