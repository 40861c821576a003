import { BonusItem } from '../../../base/bonus';
import { FeatureId } from '../../../data/features';
import { TaskCategory } from '../../../data/taskTypes';
import { STATE_CHANGED } from '../../../engine/ui/stateController';
import { bindBadge } from '../../badges/badgeTree';
import { CC_ItemB } from '../../comp/common/items';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { PopupCntlr } from '../../comp/popup';
import { createVirtualList } from '../../comp/virtualList';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import type { TaskInfo } from '../../services/daily/taskService';
import { showAward } from '../../services/featureService';
import { TaskBarComp, TaskBinder, TaskMain } from '../../ui/Task';
import type { CL_ListComp } from '../../utils/clListComp';
import { showToast } from '../../utils/toasts';

/** Time for the task's screen to open before this dialog closes. */
const CLOSE_DELAY_MS = 200;
const taskService = () => serviceOf('TaskService');

/** Opens the screen on which a task can be done. */
function openTaskScreen(featureId: FeatureId | -1): void {
  if (featureId === -1) return; // The task has no screen.
  if (featureId === FeatureId.SoldierStore) serviceOf('SoldierStoreService').showStore();
  else GameModuleMgr.me.openUntyped(featureId);
  setTimeout(GameModuleMgr.me.closeCallback(FeatureId.Task), CLOSE_DELAY_MS);
}

/** A task with its progress and reward. */
class TaskBarCntlr extends ComponentCntlr<TaskBarComp, TaskInfo> {
  category: TaskCategory = TaskCategory.daily;

  protected override onInited(): void {
    this._ui.btn_go.onClick(() => openTaskScreen(this._data.cfg.jump));
    this._ui.btn_get.onClick(this.onClaim, this);
  }
  protected override onRefresh(): void {
    const ui = this._ui;
    const { cfg, progress, isClaimed, haveReward } = this._data;
    ui.txt_task.text = cfg.des;
    ui.txt_progress.text = `${progress}/${cfg.demand}`;
    // Rounded up, so that the first step of a long task is visible. `txt_progress` shows the exact progress.
    ui.bar_progress.value = Math.ceil((progress / cfg.demand) * 100);
    const canGo = progress < cfg.demand && cfg.jump > 0;
    ui.btn_go.visible = canGo;
    ui.btn_get.visible = !isClaimed && !canGo;
    ui.btn_get.grayed = !haveReward;
    ui.btn_get.comp_redPoint.visible = haveReward;
    ui.img_mask.visible = ui.img_finish.visible = isClaimed;
    const reward = BonusItem.parseFromString(cfg.reward);
    if (reward) CC_ItemB.of(ui.comp_item).setBonusItem(reward);
  }
  private onClaim(): void {
    const { id, haveReward } = this._data;
    if (!haveReward) showToast('任务目标尚未达成');
    else if (this.category === TaskCategory.daily)
      taskService().getDailyTaskReward(id, (_result, reward) => showAward(reward));
    else taskService().getAchiveTaskReward(id, (_result, reward) => showAward(reward));
  }
}
/** Row of the task list, with its controller. */
class M_TaskBarComp extends withCntlr(TaskBarComp, TaskBarCntlr) {}

/** Sorts claimable tasks first, and claimed ones last. */
const getSortKey = ({ isClaimed, haveReward }: TaskInfo): number => {
  if (isClaimed) return 2;
  return haveReward ? 0 : 1;
};

/** The dialog with daily tasks and achievements. */
export class TaskCntlr extends PopupCntlr<TaskMain> {
  private _taskList!: CL_ListComp<TaskInfo, M_TaskBarComp>;

  constructor() {
    super(TaskMain, { binder: TaskBinder, logic: [M_TaskBarComp] });
  }
  /** Category of the selected tab. */
  private get category(): TaskCategory {
    return this.ui.c1.selectedState === 'daily' ? TaskCategory.daily : TaskCategory.achievement;
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    const { ui } = this;
    this._taskList = createVirtualList(ui.list_task, (task: TaskInfo, cell: M_TaskBarComp) => {
      cell.cntlr.category = this.category;
      cell.cntlr.refresh(task);
    });
    bindBadge(ui.img_red1, 'DAILY_TASK');
    bindBadge(ui.img_red2, 'ACHIVE_TASK');
    ui.c1.on(STATE_CHANGED, () => {
      this.refreshView();
      ui.list_task.scrollPane?.scrollToTop();
    });
  }
  protected override onShow(): void {
    this.refreshView();
  }
  refreshView(): void {
    const tasks = taskService().getTasks(this.category);
    this._taskList.refresh(tasks.sort((a, b) => getSortKey(a) - getSortKey(b) || a.id - b.id));
    this.ui.gp_empty.visible = tasks.length === 0; // All achievements are claimed.
  }
}
export const TaskModule = screenModule(TaskCntlr, [
  ['TaskService', 'get_award_success', 'refreshView'],
  // Tasks change on a new day.
  ['TaskService', 'TASK_INFO_INIT_OK', 'refreshView'],
  ['ModuleOpenService', 'MOE_NEW_MODULE_OPEN', 'refreshView'],
]);
