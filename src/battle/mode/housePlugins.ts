import type { AppEvent } from '../../base/events';
import type { CampId } from '../../base/ids';
import { PLAYER_CAMP } from '../define/camps';
import type { RoleDeathNotice } from '../define/damage/damageRecords';
import { type RoleInfoRecord, SpecialJob } from '../define/info/roleRecord';
import type { BattleSceneRole } from '../define/object/battleSceneRole';
import { AnimState } from '../define/object/roleStateHelper';
import { getHousePosition } from '../model/battleGeneralUtils';
import { BattlePluginModels } from '../rules/battlePluginModels';
import { InputQueue, InputType } from './playerInputs';

/** Adds the player's house in the first tick. When any house is destroyed, all roles stop. */
export class PveHouseRolePlugin extends BattlePluginModels {
  /** True after the first tick, which adds the roles. */
  private _isAddRole = false;
  private _effectEntityId = '';

  // Hooks that select the roles to add, by their job and camp.
  protected getAddRoleJob(): number {
    return SpecialJob.house;
  }
  protected getCampTypes(): CampId {
    return PLAYER_CAMP;
  }
  protected onAddTargetRoleComplete(roleInfo: RoleInfoRecord): void {
    this.dispatcher.fire('RME_houseAdded', roleInfo);
  }

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('CE_tickEvent', this.onTick, this);
    this.dispatcher[method]('RE_roleBeforeDead', this.onBeforeDead, this);
  }

  protected onTick(): void {
    if (this._isAddRole) return;
    this._isAddRole = true;
    const campId = this.getCampTypes();
    for (const role of this._infoModel.getCampInfo(campId)?.roleInfoList ?? []) {
      if (role.defineData.roleJob !== this.getAddRoleJob()) continue;
      Object.assign(role.baseInfo, getHousePosition(campId));
      this._roleModel.notifyAddRole(role);
      this.onAddTargetRoleComplete(role);
    }
  }

  private onBeforeDead({ data }: AppEvent<RoleDeathNotice>): void {
    const { sceneRole } = data;
    if (this.hasDisposed() || !sceneRole.getInfo().isHouse) return;
    this.stopRoles();
    this.showExplosion(sceneRole);
  }
  private stopRoles(): void {
    for (const role of this._roleModel.aliveRoles()) {
      const info = role.getInfo();
      info.setSpeed(0);
      info.canUseSkill = false;
    }
  }
  /** The house ("jidi") shakes, and disappears in an explosion ("baozha"). */
  private showExplosion(house: BattleSceneRole): void {
    house.animState = AnimState.die;
    this._effectEntityId = this._roleModel.buildEffectEntityId();
    this.dispatcher.fire('EE_afterBuffAdded', {
      entityId: this._effectEntityId,
      avatarType: 'spn',
      avatarPath: 'res/battle/role/effect/jidi/jidi.json',
      targetRoleId: house.getInfo().id,
      targetRoleLayer: 'layer_roleEffect',
      fixedDir: true,
      aniName: 'JD_baozha',
      isLoop: false,
    });
  }

  override dispose(): void {
    if (this.hasDisposed()) return;
    if (this._effectEntityId) this.dispatcher.fire('EE_afterBuffRemoved', this._effectEntityId);
    super.dispose();
  }
}

/**
 * Adds the leader, and forwards the player's requests for tactics. Inherits the reaction to a destroyed house, so two
 * explosions are drawn on top of each other.
 */
export class PveLeaderRolePlugin extends PveHouseRolePlugin {
  private readonly _skillInputs = new InputQueue(this.model, InputType.leaderSkill);

  protected override getAddRoleJob(): number {
    return SpecialJob.leader;
  }
  /** Overridden, because the base class fires `RME_houseAdded`, which is only for houses. */
  protected override onAddTargetRoleComplete(): void {}

  protected override setListeners(isOn: boolean, method: 'on' | 'off'): void {
    super.setListeners(isOn, method);
    this._skillInputs.listen(method);
  }
  protected override onTick(): void {
    super.onTick();
    for (const input of this._skillInputs.takeAll()) {
      const request = this._skillModel.readSkillUseParamData(String(input.btnParam));
      this.dispatcher.fire('SE_useLeaderSkill', request);
      this._skillInputs.confirm(input);
    }
  }
}
