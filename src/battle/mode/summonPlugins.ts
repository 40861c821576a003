import type { AppEvent } from '../../base/events';
import { reportError } from '../../base/report';
import { Attr } from '../../data/props';
import { StatSource } from '../define/actions';
import { PLAYER_CAMP } from '../define/camps';
import type { RoleInfoRecord } from '../define/info/roleRecord';
import type { SceneRoleInfo } from '../define/info/sceneRoleInfo';
import type { BattleSceneRole } from '../define/object/battleSceneRole';
import { BattlePluginModels } from '../rules/battlePluginModels';
import { ObjectLimit } from '../rules/limit';
import { buildUnit, isUnitId } from './monsterRefreshPlugins';

export interface SummonRequest {
  fromRole: BattleSceneRole | null | undefined;
  roleDefineId: number;
  /** Percentage of the stats of the role that `masterType` selects. */
  propExtendPercent: number;
  x?: number;
  y?: number;
  roleId?: number;
  /** A `StatSource`, by default the summoner. */
  masterType?: number;
}

/** Adds units that are summoned by skills. */
export class PveSummonerRefreshPlugin extends BattlePluginModels {
  private readonly _roleLimit = new ObjectLimit(500, 'roles in a camp');

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('RE_addRoleByRoleProp', this.onSummon, this);
  }
  private onSummon({ data }: AppEvent<SummonRequest>): void {
    const { fromRole, roleDefineId, x, y, roleId } = data;
    const summoner = fromRole?.getInfo();
    if (!summoner) return;
    const campSize = this._roleModel.aliveRolesOfCamp(summoner.campId).length;
    if (this._roleLimit.checkReached(campSize)) return;
    if (!isUnitId(roleDefineId)) {
      reportError(`no unit ${roleDefineId} to summon`);
      return;
    }
    const id = roleId || this._roleModel.buildEntityId(summoner.campId);
    const role = buildUnit(roleDefineId, id, summoner.campId, { x: x ?? 0, y: y ?? 0 });
    role.baseInfo.teamId = summoner.teamId;
    role.baseInfo.vx = summoner.faceRight ? 1 : -1;
    role.baseInfo.vy = 1;
    this.scaleStats(role, summoner, data);
    this._roleModel.notifyAddRole(role);
  }
  /** Sets a percentage of the summoner's stats, or of the unit's own ones. */
  private scaleStats(role: RoleInfoRecord, summoner: SceneRoleInfo, request: SummonRequest): void {
    const { propValues } = role.propInfo;
    const { propExtendPercent, masterType } = request;
    const usesSummonerStats = (masterType ?? StatSource.summoner) === StatSource.summoner;
    for (const prop of [Attr.atk, Attr.def, Attr.maxHp]) {
      const value = usesSummonerStats ? summoner.getPropValue(prop) : propValues[prop];
      // An invalid percentage results in 0 instead of NaN.
      propValues[prop] = Math.ceil((value * propExtendPercent) / 100) || 0;
    }
    propValues[Attr.hp] = propValues[Attr.maxHp];
  }
}

/** Heals the player's roles when a boss appears, if a special rule requires it. */
export class PveBossBornPlugin extends BattlePluginModels {
  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('RME_bossAdded', this.onBossAdded, this);
  }
  private onBossAdded(): void {
    const basisPoints = this._rogueModel.specialRule.getData('boss_come_add_unit_hp');
    if (basisPoints <= 0) return;
    for (const role of this._roleModel.aliveRolesOfCamp(PLAYER_CAMP)) {
      const { id, maxHp } = role.getInfo();
      this.dispatcher.fire('RDE_geneCauseHeal', {
        sourceRoleId: id,
        targetRoleId: id,
        heal: (maxHp * basisPoints) / 10000,
        retHealHp: 0,
      });
    }
  }
}
