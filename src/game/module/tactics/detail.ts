// The part of a screen that shows one tactic: what it does, or how to get it.

import { BonusItem } from '../../../base/bonus';
import type { FeatureId } from '../../../base/ids';
import { HeroTacticsData, ModuleOpenData } from '../../../data/featureData';
import { gameState } from '../../../data/gameState';
import { firstStep } from '../../../data/qualities';
import { splitNumbers } from '../../../data/tables';
import { CC_ItemB } from '../../comp/common/items';
import { heroTacticsService, isManual } from '../../comp/tacticsCells';
import { GameModuleMgr } from '../../framework/gameModuleMgr';
import { type TacticsInfo, type TacticsTaskInfo, TacticsTaskState } from '../../services/growth/tacticsInfo';
import { isModuleOpen } from '../../services/moduleOpenService';
import type { HeroTacticsMain, HeroTacticsTaskItem1, HeroTacticsTaskItem2 } from '../../ui/HeroTactics';
import type { TacticsUpgradeMain } from '../../ui/TacticsUpgrade';
import { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { setPayable } from '../../utils/matNotEnough';
import { isPressInside } from '../../utils/pressed';

/** The two screens that have such a part. */
type DetailScreen = HeroTacticsMain | TacticsUpgradeMain;

export class TacticDetail {
  private readonly _ways: CL_ListComp<FeatureId, HeroTacticsTaskItem1>;
  private readonly _tasks: CL_ListComp<TacticsTaskInfo, HeroTacticsTaskItem2>;

  constructor(
    private readonly _ui: DetailScreen,
    /** The word before the seconds that the tactic must rest. */
    private readonly _pause = '',
    /** Called when the player goes to get the tactic, even if that feature isn't open yet. */
    private readonly _onLeave: (() => void) | null = null,
  ) {
    this._ways = new CL_ListComp(_ui.list1, [], this, (id: FeatureId, cell) => {
      cell.ctrl.selectedIndex = 1;
      cell.txt_name.text = ModuleOpenData.getInfoById(id)?.name ?? '';
      cell.img_icon.url = ImagePathUtils.getFunIcon(id);
    });
    this._ways.onClick((id, cell, _index, event) => {
      if (isPressInside(event, cell.btn)) this.leave(id);
    });
    this._tasks = new CL_ListComp(_ui.list2, [], this, this.renderTask).keyedBy(({ cfg }) => cfg.id);
    this._tasks.onClick((task, cell, _index, event) => {
      if (task.state === TacticsTaskState.running && isPressInside(event, cell.btn))
        this.leave(task.cfg.jump);
      if (task.state === TacticsTaskState.claimable && isPressInside(event, cell.btn_get))
        heroTacticsService().SkillTaskComplete(task.cfg.id);
    });
  }

  refresh(info: TacticsInfo): void {
    const ui = this._ui;
    ui.skill_state.selectedIndex = info.unlock ? 1 : 0;
    ui.task_type.selectedIndex = info.type;
    ui.img_quality.url = ImagePathUtils.getHeroQualityIcon(firstStep(info.basicCfg?.quality ?? 1));
    if (info.unlock) this.showOwned(info);
    else this.showWays(info);
  }
  private showOwned(info: TacticsInfo): void {
    const ui = this._ui;
    const tags = splitNumbers(info.basicCfg?.fightSkillTag).map(
      (id) => HeroTacticsData.getFightSkillTagCfg(id)?.des ?? '',
    );
    ui.title0.txt.text = isManual(info) ? '手动' : '自动';
    ui.title1.txt.text = `${info.level}级`;
    ui.title2.txt.text = tags[0] ?? '';
    ui.title3.txt.text = tags[1] ?? '';
    this.showEffect(ui.info0, info.isMax ? info.textAtMaxLevel : info.currentText);
    ui.info1.visible = ui.btn_upgrade.visible = !info.isMax;
    setPayable(ui.btn_upgrade, info.canLevelUp);
    if (info.nextText) this.showEffect(ui.info1, info.nextText);
    const inTeam = heroTacticsService().battleTacticsIds.includes(info.id);
    ui.btn_down.visible = inTeam;
    ui.btn_up.visible = !inTeam;
  }
  private showEffect(row: HeroTacticsMain['info0'], { des, cd }: TacticsInfo['textAtMaxLevel']): void {
    row.txt_desc.text = des;
    row.txt_cd.text = `${this._pause}${cd}秒`;
  }
  private showWays(info: TacticsInfo): void {
    const ui = this._ui;
    const { basicCfg, type, textAtMaxLevel, lastUnlock, taskInfos } = info;
    ui.txt_desc.text = textAtMaxLevel.des;
    ui.txt_cd.text = `${textAtMaxLevel.cd}秒`;
    if (type === 0) {
      ui.txt_name.text = '运营活动获取';
      const way = Number(basicCfg?.unlockWay) as FeatureId;
      this._ways.refresh(gameState.canPay() && way > 0 ? [way] : []);
      return;
    }
    const before = HeroTacticsData.getHeroTacticsCfg(Number(basicCfg?.condition));
    ui.txt_name.text = lastUnlock ? '完成以下任务解锁' : `${before?.name ?? ''}解锁后，才可以解锁`;
    this._tasks.refresh(taskInfos);
  }
  private renderTask(
    { cfg, progressNum, conditionNum, state, red }: TacticsTaskInfo,
    cell: HeroTacticsTaskItem2,
  ): void {
    cell.ctrl.selectedIndex = state;
    cell.txt_name.text = `${cfg.name}(${progressNum}/${conditionNum})`;
    if (cell.btn_get.comp_redPoint) cell.btn_get.comp_redPoint.visible = red;
    const reward = BonusItem.parseFromString(cfg.reward);
    if (reward) CC_ItemB.of(cell.sp_item).setBonusItem(reward);
  }
  private leave(id: FeatureId): void {
    if (isModuleOpen(id)) GameModuleMgr.me.openUntyped(id);
    this._onLeave?.();
  }
}
