import { RoleJob } from '../../define/info/roleRecord';
import type { SceneRoleInfo } from '../../define/info/sceneRoleInfo';
import type { BattleSceneRole } from '../../define/object/battleSceneRole';
import { BattlePluginModels } from '../battlePluginModels';

/** ms of logic time between two searches, when nothing happens. */
const INTERVAL = 100;
/** A house this near, measured up and down the field, is something to go for when there is nothing else. */
const HOUSE_NEAR_Y = 300;

/** Finds for every role whom it goes for: the enemy house, an enemy it has an edge over, the nearest enemy. */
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
      const own = this._roleModel.livingOfCamp(campId);
      const enemies = this._roleModel.livingOfOtherTeams(camp.teamId || campId);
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
    let houseId = 0;
    let houseSkillId = 0;
    if (house) {
      const from = info.getPosition();
      const to = house.getPosition();
      const dx = to.x - from.x;
      const dy = to.y - from.y;
      const lockRange = info.getDefineInfo()?.lockRange ?? 0;
      if (dx * dx + dy * dy < lockRange * lockRange) houseSkillId = house.id;
      if (Math.abs(dy) < HOUSE_NEAR_Y) houseId = house.id;
    }
    info.lockCntlr.setHouseTarget(houseId);
    info.lockCntlr.setHouseSkillTarget(houseSkillId);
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

  /** The nearest one strictly within sight; of two at the same distance the one who came first. */
  private selectRepression(info: SceneRoleInfo, candidates: readonly BattleSceneRole[]): void {
    const { x, y } = info.getPosition();
    const sight = info.lookRange;
    const edges = info.getDefineInfo()?.repression?.damageAdd;
    let restraint2 = sight * sight;
    let look2 = restraint2;
    let restraintId = 0;
    let lookId = 0;
    for (const role of candidates) {
      const other = role.getInfo();
      const place = other.getPosition();
      const dx = place.x - x;
      const dy = place.y - y;
      const d2 = dx * dx + dy * dy;
      // Most are farther away than the best so far, whoever they are.
      if (!(d2 < restraint2 || d2 < look2)) continue;
      const job = other.roleJob;
      if (job === RoleJob.house || other === info || other.getBuffState().isCannotBeTarget()) continue;
      if (d2 < restraint2 && edges?.[job]) {
        restraint2 = d2;
        restraintId = other.id;
      }
      if (d2 < look2) {
        look2 = d2;
        lookId = other.id;
      }
    }
    info.lockCntlr.setRestraintTarget(restraintId);
    info.lockCntlr.setLookTarget(lookId);
  }

  override dispose(): void {
    this.setListeners(false, 'off');
    super.dispose();
  }
}
