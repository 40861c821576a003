import { HeroTacticsData, ModuleOpenData } from '../../../data/featureData';
import { FeatureId } from '../../../data/features';
import { gameState } from '../../../data/gameState';
import { MaterialType } from '../../../data/materialType';
import type { TacticItemRow, TacticRow } from '../../../data/rows';
import { Tactics, TaskProgress, Teams } from '../../../data/storedValues';
import { splitList } from '../../../data/tables';
import type { MaterialServiceBase } from '../../../framework/services/materialServiceBase';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { PopupModuleMgr } from '../../popup/popupModuleMgr';
import { getUserGenData, serviceOf } from '../../registry/serviceMgr';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { showPlainToast } from '../../utils/toasts';
import {
  createRewardHandler,
  createSuccessHandler,
  type ResultCallback,
  type RewardCallback,
  showAward,
  withOptimisticValue,
} from '../featureService';
import type { HeroService } from '../hero/heroService';
import { type ItemConfig, UniqueItemService } from '../material/uniqueItemService';
import { isFeatureUnlocked } from '../moduleOpenService';
import { getSlotState, type HeroTacticsMaterial, TacticsInfo, UserHeroTacticsMaterial } from './tacticsInfo';

const tacticsConfig: ItemConfig = {
  moduleId: FeatureId.HeroTactics,
  materialType: MaterialType.TACTICS,
  dataType: Tactics.type,
  table: 'fightSkillItems',
  icon: ImagePathUtils.getMiddleSkillItemPath,
};
/** Slot of the team for a tactic. */
export interface TacticsSlot {
  /** Undefined if the slot is empty. */
  tacticsInfo: TacticsInfo | undefined;
  /** True if the player meets the condition of the slot. */
  unlock: boolean;
  unlockTips: string;
}

/** Manages the tactics, which are skills that the player triggers in battle. */
export class HeroTacticsService extends UniqueItemService<HeroTacticsMaterial, UserHeroTacticsMaterial> {
  declare readonly eventTypes: MaterialServiceBase['eventTypes'] & { HeroTactics_UPDATA_INFO: null };
  /** Cached until the player data changes. */
  private _tacticsInfos: TacticsInfo[] | null = null;
  /** Stored to detect new tactics. */
  private _ownedIds = new Set<number>();

  protected override get config(): ItemConfig {
    return tacticsConfig;
  }
  protected override findBasicCfg({ id }: TacticItemRow): TacticRow | undefined {
    return HeroTacticsData.getHeroTacticsCfg(id);
  }
  override buildUserUniqueMaterial(material: HeroTacticsMaterial, gId: number): UserHeroTacticsMaterial {
    return new UserHeroTacticsMaterial(material, gId);
  }
  /** Ignores the material ID, because a tactic's stored value (`gId`) has the same ID as the tactic. */
  override createUserUniqueMaterial(_materialId: number, gId: number): UserHeroTacticsMaterial | null {
    return super.createUserUniqueMaterial(gId, gId);
  }
  override childInit(): void {
    super.childInit();
    this._ownedIds = this.getOwnedIds();
  }
  override syncSevData(): void {
    super.syncSevData();
    this._tacticsInfos = null;
  }
  private getOwnedIds(): Set<number> {
    const ownedTactics = this.getMyMaterials().filter(({ level }) => level > 0);
    return new Set(ownedTactics.map(({ skillId }) => skillId));
  }

  protected override onUserDataChange(type: number): void {
    if (type !== tacticsConfig.dataType && type !== TaskProgress.type && type !== Teams.type) return;
    this._tacticsInfos = null;
    const previousIds = this._ownedIds;
    this._ownedIds = this.getOwnedIds();
    const newId = [...this._ownedIds].findLast((id) => !previousIds.has(id));
    if (newId !== undefined) this.showNewTactic(newId);
    this.fire('HeroTactics_UPDATA_INFO');
  }
  private showNewTactic(id: number): void {
    const info = this.tacticsInfoMap[id];
    // The costume dialog announces the tactics of costumes.
    if (info.isLearnt || !serviceOf('FashionService').hasSkill(id))
      PopupModuleMgr.me.showAnnouncement(FeatureId.HeroTacticsSucc, info);
    if (this.battleTacticsIds.includes(id)) showPlainToast('上阵成功');
  }

  private get heroService(): HeroService {
    return serviceOf('HeroService');
  }
  get tacticsMatList(): HeroTacticsMaterial[] {
    return [...this._materials.values()];
  }
  /** All tactics, including those that the player doesn't have. */
  get tacticsInfoList(): TacticsInfo[] {
    const isOwned = (id: number): boolean => (this._ownedItems.get(id)?.level ?? 0) > 0;
    this._tacticsInfos ??= this.tacticsMatList.map((material) => {
      const ownedTactic =
        this._ownedItems.get(material.id) ?? new UserHeroTacticsMaterial(material, material.id);
      return new TacticsInfo(ownedTactic, isOwned);
    });
    return this._tacticsInfos;
  }
  get tacticsInfoMap(): Record<number, TacticsInfo> {
    return Object.fromEntries(this.tacticsInfoList.map((info) => [info.id, info]));
  }
  /** Tactics of the active team, without empty slots, as in battles. */
  get battleTacticsIds(): number[] {
    return this.heroService.currSelectTeamFormationInfo.skillList.filter((id) => id !== 0);
  }
  /** Tactics that aren't in the active team. */
  get tacticsInfoOutBattleList(): TacticsInfo[] {
    const inTeam = this.battleTacticsIds;
    return this.tacticsInfoList.filter(({ id }) => !inTeam.includes(id));
  }
  /** Tactic slots of the active team, with their tactics. */
  get battleTacticsList(): TacticsSlot[] {
    const ids = this.battleTacticsIds;
    const infos = this.tacticsInfoMap;
    return splitList(HeroTacticsData.heroTacticConstantCfg.condition).map((condition, i) => ({
      tacticsInfo: infos[ids[i]],
      ...getSlotState(condition),
    }));
  }
  /** Tactic slots as battles show them. `desc` is shown when the player taps an empty slot. */
  get tacticsSlotInfoList(): { unlock: boolean; desc: string }[] {
    // Platforms without payments hide how a slot is unlocked.
    const canPay = gameState.canPay();
    const hasNoTactics = !this.tacticsInfoList.some(({ unlock }) => unlock);
    const lockedText = isFeatureUnlocked(FeatureId.HeroTactics)
      ? ''
      : ModuleOpenData.getInfoById(FeatureId.HeroTactics)?.show;
    return this.battleTacticsList.map(({ tacticsInfo, unlock, unlockTips }, i) => {
      // A costume can add a tactic to the team before the feature is unlocked.
      const isOpen = unlock && (!lockedText || Boolean(tacticsInfo));
      let desc = '未上阵技能';
      if (!isOpen) desc = canPay ? lockedText || unlockTips : '技能未解锁';
      else if (i === 0 && hasNoTactics) desc = '完成技能任务获得技能';
      return { unlock: isOpen, desc };
    });
  }
  /** Number of unlocked slots without a tactic. */
  get emptySlot(): number {
    return this.battleTacticsList.filter((slot) => slot.unlock && !slot.tacticsInfo).length;
  }
  /** Returns whether any tactic can be upgraded, or has a completed task. */
  checkState(): boolean {
    return this.tacticsInfoList.some((info) => info.canLevelUp || info.canTask);
  }

  /** Completes a task of a tactic, and shows its reward. */
  SkillTaskComplete(taskId: number, callback: RewardCallback = null): void {
    ProtoSendHelper.instance.SkillTaskComplete(
      taskId,
      createRewardHandler('SkillTaskComplete error ', (result, reward) => {
        showAward(reward);
        callback?.(result, reward);
      }),
    );
  }
  /** Upgrades a tactic, which consumes its experience. */
  SkillLevelUp(skillId: number, callback: ResultCallback = null): void {
    const storedValue = Tactics.byId(skillId);
    const { level, exp, ...otherFields } = getUserGenData().get(storedValue);
    const upgradedTactic = {
      ...otherFields,
      level: level + 1,
      exp: exp - this.tacticsInfoMap[skillId].proficiencyCost,
    };
    ProtoSendHelper.instance.SkillLevelUp(
      skillId,
      withOptimisticValue(storedValue, upgradedTactic, createSuccessHandler('SkillLevelUp error ', callback)),
    );
  }
}
