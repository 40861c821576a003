import { Tactics, TaskProgress, Teams } from '../../../data/cells';
import { HeroTacticsData, ModuleOpenData } from '../../../data/featureData';
import { ModuleId } from '../../../data/features';
import { gameState } from '../../../data/gameState';
import { MaterialType } from '../../../data/materialType';
import type { FightSkillBasicSettingRow, FightSkillItemsRow } from '../../../data/rows';
import { splitList } from '../../../data/tables';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { getUserGenData, serviceOf } from '../../framework/serviceMgr';
import { PopupModuleMgr } from '../../popup/popupModuleMgr';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { showPlainTip } from '../../utils/tips';
import {
  onDone,
  onReward,
  type ResultCallback,
  type RewardCallback,
  setOptimistically,
  showAward,
} from '../featureService';
import type { HeroService } from '../hero/heroService';
import { isModuleOpen } from '../moduleOpenService';
import { type ItemKind, UniqueItemService } from '../uniqueItemService';
import { type HeroTacticsMaterial, slotState, TacticsInfo, UserHeroTacticsMaterial } from './tacticsInfo';

const kind: ItemKind = {
  moduleId: ModuleId.HeroTactics,
  materialType: MaterialType.TACTICS,
  dataType: Tactics.type,
  table: 'fightSkillItems',
  icon: ImagePathUtils.getMiddleSkillItemPath,
};
export interface TacticsSlot {
  tacticsInfo: TacticsInfo | undefined;
  unlock: boolean;
  unlockTips: string;
}

/** The tactics: skills that a team takes into battle. */
export class HeroTacticsService extends UniqueItemService<HeroTacticsMaterial, UserHeroTacticsMaterial> {
  declare readonly fires: UniqueItemService<any, any>['fires'] & { HeroTactics_UPDATA_INFO: null };
  private _infos: TacticsInfo[] | null = null;
  private _owned1 = new Set<number>();

  protected override get kind(): ItemKind {
    return kind;
  }
  protected override basicOf({ id }: FightSkillItemsRow): FightSkillBasicSettingRow | undefined {
    return HeroTacticsData.getHeroTacticsCfg(id);
  }
  override buildUserUniqueMaterial(material: HeroTacticsMaterial, gId: number): UserHeroTacticsMaterial {
    return new UserHeroTacticsMaterial(material, gId);
  }
  /** The id of a tactic's cell is the tactic's own. */
  override createUserUniqueMaterial(_materialId: number, gId: number): UserHeroTacticsMaterial | null {
    return super.createUserUniqueMaterial(gId, gId);
  }
  override childInit(): void {
    super.childInit();
    this._owned1 = this.ownedIds();
  }
  override syncSevData(): void {
    super.syncSevData();
    this._infos = null;
  }
  private ownedIds(): Set<number> {
    return new Set(this.getMyMaterials().flatMap(({ level, skillId }) => (level > 0 ? skillId : [])));
  }

  protected override onData(type: number): void {
    if (type !== kind.dataType && type !== TaskProgress.type && type !== Teams.type) return;
    this._infos = null;
    const before = this._owned1;
    this._owned1 = this.ownedIds();
    const won = [...this._owned1].findLast((id) => !before.has(id));
    if (won !== undefined) this.showNewTactic(won);
    this.fire('HeroTactics_UPDATA_INFO');
  }
  private showNewTactic(id: number): void {
    const info = this.tacticsInfoMap[id];
    // A skill that comes with an outfit is shown in the window of that outfit.
    if (info.isLearnt || !serviceOf('FashionService').teaches(id))
      PopupModuleMgr.me.showAnnouncement(ModuleId.HeroTacticsSucc, info);
    if (this.battleTacticsIds.includes(id)) showPlainTip('上阵成功');
  }

  private get heroes(): HeroService {
    return serviceOf('HeroService');
  }
  get tacticsMatList(): HeroTacticsMaterial[] {
    return [...this._materials.values()];
  }
  /** All tactics, also those that the player doesn't have. */
  get tacticsInfoList(): TacticsInfo[] {
    this._infos ??= this.tacticsMatList.map((material) => {
      const owned = this._owned.get(material.id) ?? new UserHeroTacticsMaterial(material, material.id);
      return new TacticsInfo(owned, (skill) => (this._owned.get(skill)?.level ?? 0) > 0);
    });
    return this._infos;
  }
  get tacticsInfoMap(): Record<number, TacticsInfo> {
    return Object.fromEntries(this.tacticsInfoList.map((info) => [info.id, info]));
  }
  /** The tactics of the active team. Empty places are left out, as in the battle. */
  get battleTacticsIds(): number[] {
    return this.heroes.currSelectTeamFormationInfo.skillList.filter((id) => id !== 0);
  }
  /** The tactics of the active team with this one added; null when no place is free. */
  withTactic(id: number): number[] | null {
    const ids = this.battleTacticsIds;
    if (ids.includes(id)) return ids;
    return this.emptySlot > 0 ? [...ids, id] : null;
  }
  get tacticsInfoOutBattleList(): TacticsInfo[] {
    const inTeam = this.battleTacticsIds;
    return this.tacticsInfoList.filter(({ id }) => !inTeam.includes(id));
  }
  get battleTacticsList(): TacticsSlot[] {
    const ids = this.battleTacticsIds;
    const infos = this.tacticsInfoMap;
    return splitList(HeroTacticsData.heroTacticConstantCfg?.condition).map((condition, i) => ({
      tacticsInfo: infos[ids[i]],
      ...slotState(condition),
    }));
  }
  /** The places for tactics as a battle shows them. `desc` is told when an empty place is tapped. */
  get tacticsSlotInfoList(): { unlock: boolean; desc: string }[] {
    const canPay = gameState.canPay();
    const hasNone = !this.tacticsInfoList.some(({ unlock }) => unlock);
    const closed = isModuleOpen(ModuleId.HeroTactics)
      ? ''
      : ModuleOpenData.getInfoById(ModuleId.HeroTactics)?.show;
    return this.battleTacticsList.map(({ tacticsInfo, unlock, unlockTips }, i) => {
      const isOpen = unlock && (!closed || Boolean(tacticsInfo));
      let desc = '未上阵技能';
      if (!isOpen) desc = canPay ? closed || unlockTips : '技能未解锁';
      else if (i === 0 && hasNone) desc = '完成技能任务获得技能';
      return { unlock: isOpen, desc };
    });
  }
  get emptySlot(): number {
    return this.battleTacticsList.filter((slot) => slot.unlock && !slot.tacticsInfo).length;
  }
  checkState(): boolean {
    return this.tacticsInfoList.some((info) => info.canLevelUp || info.canTask);
  }

  SkillTaskComplete(task: number, callback: RewardCallback = null): void {
    ProtoSendHelper.instance.SkillTaskComplete(
      task,
      onReward('SkillTaskComplete error ', (reward) => {
        showAward(reward);
        callback?.(0, reward);
      }),
    );
  }
  SkillLevelUp(skill: number, callback: ResultCallback = null): void {
    const cell = Tactics.at(skill);
    const { level, exp, ...others } = getUserGenData().get(cell);
    const raised = { ...others, level: level + 1, exp: exp - this.tacticsInfoMap[skill].proficiencyCost };
    ProtoSendHelper.instance.SkillLevelUp(
      skill,
      setOptimistically(cell, raised, onDone('SkillLevelUp error ', callback)),
    );
  }
}
