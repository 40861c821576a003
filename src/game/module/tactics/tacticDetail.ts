import { BonusItem } from '../../../base/bonus';
import type { FeatureId } from '../../../base/ids';
import { HeroTacticsData, ModuleOpenData } from '../../../data/featureData';
import { gameState } from '../../../data/gameState';
import { lowestGradeOf } from '../../../data/qualities';
import { splitNumbers } from '../../../data/tables';
import type { UIList } from '../../../engine/ui/uiList';
import { CC_ItemB } from '../../comp/common/items';
import { heroTacticsService, isManual, type TacticsCell } from '../../comp/tacticsCells';
import { createVirtualList } from '../../comp/virtualList';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { type TacticsInfo, type TacticsTaskInfo, TacticsTaskState } from '../../services/growth/tacticsInfo';
import { isFeatureUnlocked } from '../../services/moduleOpenService';
import type { HeroTacticsMain, HeroTacticsTaskItem1, HeroTacticsTaskItem2 } from '../../ui/HeroTactics';
import type { TacticsUpgradeMain } from '../../ui/TacticsUpgrade';
import { setButtonAvailable } from '../../utils/buttonState';
import { isClickInside } from '../../utils/clickTarget';
import type { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';

/** The screens that contain this section. */
type DetailScreen = HeroTacticsMain | TacticsUpgradeMain;

/** Hides everything else that a tactic's cell can show. */
export function showOnlyIcon({ bar, gp_level, red, img_action }: TacticsCell): void {
  bar.visible = gp_level.visible = red.visible = img_action.visible = false;
}

/** Returns whether tasks unlock the tactic. All others are unlocked by events. */
const hasTasks = ({ type }: TacticsInfo): boolean => type !== 0;

/** The section about one tactic, which two screens share: its effects, or how to get it. */
export class TacticDetail {
  private readonly _sourceList: CL_ListComp<FeatureId, HeroTacticsTaskItem1>;
  private readonly _taskList: CL_ListComp<TacticsTaskInfo, HeroTacticsTaskItem2>;

  constructor(
    private readonly _ui: DetailScreen,
    /** Text before the cooldown in seconds. */
    private readonly _cooldownLabel = '',
    /** Called when the player taps the link to a source of the tactic, even if that feature is locked. */
    private readonly _onLeave: (() => void) | null = null,
  ) {
    this._sourceList = createVirtualList(_ui.list1, (id: FeatureId, cell) => {
      cell.ctrl.selectedState = 'way';
      cell.txt_name.text = ModuleOpenData.getInfoById(id)?.name ?? '';
      cell.img_icon.url = ImagePathUtils.getFunIcon(id);
    });
    this._sourceList.onClick((id, cell, _index, event) => {
      if (isClickInside(event, cell.btn)) this.openSource(id);
    });
    this._taskList = createVirtualList(_ui.list2, (task: TacticsTaskInfo, cell) =>
      this.renderTask(task, cell),
    ).keyedBy(({ cfg }) => cfg.id);
    this._taskList.onClick((task, cell, _index, event) => {
      // Each state has its own button.
      if (task.state === TacticsTaskState.running && isClickInside(event, cell.btn))
        this.openSource(task.cfg.jump);
      if (task.state === TacticsTaskState.claimable && isClickInside(event, cell.btn_get))
        heroTacticsService().SkillTaskComplete(task.cfg.id);
    });
  }

  /** Returns the list that shows how to get the tactic: a source or tasks. */
  listOf(tactic: TacticsInfo): UIList {
    return hasTasks(tactic) ? this._ui.list2 : this._ui.list1;
  }
  refresh(tactic: TacticsInfo): void {
    const ui = this._ui;
    ui.skill_state.selectedState = tactic.unlock ? 'unlocked' : 'locked';
    ui.task_type.selectedState = hasTasks(tactic) ? 'tasks' : 'event';
    // Tactics have a quality, but the icons are named by grade, of which each quality has several.
    ui.img_quality.url = ImagePathUtils.getHeroQualityIcon(lowestGradeOf(tactic.basicCfg?.quality ?? 1));
    if (tactic.unlock) this.showUnlockedTactic(tactic);
    else this.showSources(tactic);
  }
  private showUnlockedTactic(tactic: TacticsInfo): void {
    const ui = this._ui;
    // Four labels in a row: how the tactic is triggered, its level, and up to two tags.
    const tags = splitNumbers(tactic.basicCfg?.fightSkillTag).map(
      (id) => HeroTacticsData.getFightSkillTagCfg(id)?.des ?? '',
    );
    ui.title0.txt.text = isManual(tactic) ? '手动' : '自动';
    ui.title1.txt.text = `${tactic.level}级`;
    ui.title2.txt.text = tags[0] ?? '';
    ui.title3.txt.text = tags[1] ?? '';
    this.showEffect(ui.info0, tactic.isMax ? tactic.textAtMaxLevel : tactic.currentText);
    ui.level_state.selectedState = tactic.isMax ? 'maxLevel' : 'upgradable';
    setButtonAvailable(ui.btn_upgrade, tactic.canLevelUp);
    if (tactic.nextText) this.showEffect(ui.info1, tactic.nextText);
    // `btn_up` adds the tactic to the team, `btn_down` removes it.
    const isInTeam = heroTacticsService().battleTacticsIds.includes(tactic.id);
    ui.btn_down.visible = isInTeam;
    ui.btn_up.visible = !isInTeam;
  }
  /** Shows the description (`des`) of a tactic's effect, and its cooldown (`cd`) in seconds. */
  private showEffect(row: HeroTacticsMain['info0'], { des, cd }: TacticsInfo['textAtMaxLevel']): void {
    row.txt_desc.text = des;
    row.txt_cd.text = `${this._cooldownLabel}${cd}秒`;
  }
  private showSources(tactic: TacticsInfo): void {
    const ui = this._ui;
    const { basicCfg, textAtMaxLevel, lastUnlock: ownsPrerequisite, taskInfos } = tactic;
    ui.txt_desc.text = textAtMaxLevel.des;
    ui.txt_cd.text = `${textAtMaxLevel.cd}秒`;
    if (!hasTasks(tactic)) {
      ui.txt_name.text = '运营活动获取';
      const source = Number(basicCfg?.unlockWay) as FeatureId;
      this._sourceList.refresh(gameState.canPay() && source > 0 ? [source] : []);
      return;
    }
    // `condition` is the ID of the tactic that the player must own first.
    const requiredTactic = HeroTacticsData.getHeroTacticsCfg(Number(basicCfg?.condition));
    ui.txt_name.text = ownsPrerequisite
      ? '完成以下任务解锁'
      : `${requiredTactic?.name ?? ''}解锁后，才可以解锁`;
    this._taskList.refresh(taskInfos);
  }
  private renderTask(
    { cfg, progressNum, conditionNum, state, red: hasBadge }: TacticsTaskInfo,
    cell: HeroTacticsTaskItem2,
  ): void {
    cell.ctrl.selectedIndex = state; // The states are in the order of `TacticsTaskState`.
    cell.txt_name.text = `${cfg.name}(${progressNum}/${conditionNum})`;
    cell.btn_get.comp_redPoint.visible = hasBadge;
    const reward = BonusItem.parseFromString(cfg.reward);
    if (reward) CC_ItemB.of(cell.sp_item).setBonusItem(reward);
  }
  private openSource(id: FeatureId): void {
    if (isFeatureUnlocked(id)) GameModuleMgr.me.openUntyped(id);
    this._onLeave?.(); // Also called if the feature is locked.
  }
}
