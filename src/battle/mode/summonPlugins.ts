import type { AppEvent } from '../../base/events';
import { reportError } from '../../base/report';
import { Attr } from '../../data/props';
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
  /** Percentage of the stats that `masterType` selects. */
  propExtendPercent: number;
  x?: number;
  y?: number;
  roleId?: number;
  /** 0: stats of the summoner, 1: stats of the unit itself. */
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
    const role = buildUnit(roleDefineId, id, x ?? 0, y ?? 0, summoner.campId);
    role.baseInfo.teamId = summoner.teamId;
    role.baseInfo.vx = summoner.faceRight ? 1 : -1;
    role.baseInfo.vy = 1;
    this.scaleStats(role, summoner, data);
    this._roleModel.notifyAddRole(role);
  }
  /** Sets a percentage of the summoner's stats, or of the unit's own ones. */
  private scaleStats(
    { propInfo: { propValues } }: RoleInfoRecord,
    summoner: SceneRoleInfo,
    { propExtendPercent, masterType }: SummonRequest,
  ): void {
    const usesSummonerStats = (masterType ?? 0) === 0;
    const { atk, def, maxHp } = usesSummonerStats
      ? { atk: summoner.atk, def: summoner.arm, maxHp: summoner.maxHp }
      : { atk: propValues[Attr.atk], def: propValues[Attr.def], maxHp: propValues[Attr.maxHp] };
    // An invalid percentage results in 0 instead of NaN.
    const applyPercentage = (value: number): number => Math.ceil((value * propExtendPercent) / 100) || 0;
    propValues[Attr.atk] = applyPercentage(atk);
    propValues[Attr.def] = applyPercentage(def);
    propValues[Attr.maxHp] = applyPercentage(maxHp);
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
        mustCrit: false,
        skillInfo: null,
        retHealHp: 0,
      });
    }
  }
}
