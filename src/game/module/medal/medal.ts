import { BonusWrapper } from '../../../base/bonus';
import { FeatureId } from '../../../data/features';
import { splitList } from '../../../data/tables';
import { ClickOutPanelCloseDecorator } from '../../../framework/panels/panelDecorators';
import type { AnimAvatarWrapper } from '../../comp/animAvatarWrapper';
import { attrIcon } from '../../comp/attrText';
import { CC_ItemB } from '../../comp/common/items';
import { ComponentCntlr, registerComponents, withCntlr } from '../../comp/componentCntlr';
import { addRotatingGlow } from '../../comp/glowEffects';
import { PopupCntlr } from '../../comp/popup';
import { playRewardSound } from '../../comp/successEffects';
import { createVirtualList } from '../../comp/virtualList';
import { GameCntlr } from '../../registry/gameCntlr';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import { type MedalInfo, type MedalTaskInfo, MedalTaskState } from '../../services/growth/medalService';
import { isUnlockedOrShowToast } from '../../services/moduleOpenService';
import type { C_ItemB } from '../../ui/Common';
import { MedalBinder, MedalMain, MedalTaskItem } from '../../ui/Medal';
import { MedalTotalBinder, MedalTotalMain } from '../../ui/MedalTotal';
import { MedalUpgradeSuccBinder, MedalUpgradeSuccMain } from '../../ui/MedalUpgradeSucc';
import { AnimationMgr } from '../../utils/animationMgr';
import type { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { itemUrl } from '../../utils/itemUrl';

/** New medals play the sound of rewards with this quality. */
const REWARD_SOUND_QUALITY = 5;
const medalService = () => serviceOf('MedalService');
const parseRewards = (text: string) => BonusWrapper.parseOrEmpty(text).getAllBonuses();

interface MedalUI {
  img_icon: { url: string };
  txt_level: { text: string | null; font: string };
  sp_item: C_ItemB;
}
/** Shows a medal with its level and its first reward. */
function showMedal({ img_icon, txt_level, sp_item }: MedalUI, { baseCfg, showlevel }: MedalInfo): void {
  img_icon.url = ImagePathUtils.getUIImgPath('medal', `medal_${baseCfg.type}`);
  txt_level.font = itemUrl(`Medal/MedalFont${baseCfg.type}`);
  txt_level.text = String(showlevel);
  const [firstReward] = parseRewards(baseCfg.getReward);
  if (firstReward) CC_ItemB.of(sp_item).setBonusItem(firstReward);
}

/** A task that is required for the medal. */
class TaskRowCntlr extends ComponentCntlr<MedalTaskItem, MedalTaskInfo> {
  protected override onInited(): void {
    this._ui.btn.onClick(() => medalService().MedalTaskComplete(this._data.taskCfg.id));
    this._ui.btn_jump.onClick(() => {
      const target = this._data.taskCfg.jump;
      if (this._data.state === MedalTaskState.locked || !isUnlockedOrShowToast(target)) return;
      GameModuleMgr.me.openUntyped(target);
      GameModuleMgr.me.closeModule(FeatureId.MedalRoot);
    });
  }
  protected override onRefresh(): void {
    const { _ui: ui } = this;
    const { taskCfg, state, progress, needProgress, red: hasBadge } = this._data;
    // 0: locked, 1: running, 2: claimable, 3: claimed.
    ui.ctrl.selectedIndex = state;
    const [firstReward] = parseRewards(taskCfg.reward);
    if (firstReward) CC_ItemB.of(ui.sp_item).setBonusItem(firstReward);
    ui.txt_name.text = taskCfg.des;
    ui.bar.max = needProgress;
    ui.bar.value = Math.min(progress, needProgress);
    ui.btn_jump.grayed = state === MedalTaskState.locked;
    ui.btn.comp_redPoint.visible = hasBadge;
  }
}
export class M_MedalTaskItem extends withCntlr(MedalTaskItem, TaskRowCntlr) {}

/** The medal screen: the tasks for each medal, and its bonuses. */
export class MedalCntlr extends GameCntlr<MedalMain> {
  /** Index of the displayed medal. */
  private _shownIndex = 0;
  /** Index of the next medal to reach. */
  private _nextIndex = 0;
  private _attributeList!: CL_ListComp<string>;
  private _taskList!: CL_ListComp<MedalTaskInfo>;

  constructor() {
    super(MedalMain);
  }
  protected override hasMask(): boolean {
    return false;
  }
  protected override fullScreenPanel(): boolean {
    return true;
  }
  protected override get backgrounds(): string[] {
    return [ImagePathUtils.getFGuiBg('medal', 'BeiJing')];
  }
  protected override onBindGCompents(): void {
    MedalBinder.bindAll();
    registerComponents(M_MedalTaskItem);
  }
  private get medal(): MedalInfo {
    return medalService().getMedalInfo()[this._shownIndex];
  }
  protected override onBuildComplete(): void {
    const { ui } = this;
    ui.img_bg.url = this.backgrounds[0];
    this._attributeList = createVirtualList(ui.list_prop, (text: string, cell, i) => {
      cell.txt.text = text;
      // Attributes of camps come first, as "id:value". Bonuses of outposts follow, whose texts are longer.
      const attribute = splitList(this.medal.baseCfg.heroProps1)[i];
      cell.width = attribute ? cell.designWidth : ui.list_prop.width;
      cell.loader_icon.url = attribute ? attrIcon(attribute.split(':')[0]) : itemUrl('Common/ATTR_ICON_2');
    });
    this._taskList = createVirtualList(ui.list_task, M_MedalTaskItem).keyedBy(({ taskCfg }) => taskCfg.id);
    ui.btn_left.onClick(() => this.navigate(-1));
    ui.btn_right.onClick(() => this.navigate(1));
    ui.btn_reward.onClick(this.onDailyReward, this);
    ui.btn_up.onClick(() => {
      if (this.medal.canUpgrade) medalService().MedalLevelUp();
    });
    ui.btn_total.onClick(() => this.openModule(FeatureId.MedalTotal));
    ui.btn_help.onClick(() => this.openModule(FeatureId.Rule, FeatureId.MedalRoot));
  }
  protected override onShow(): void {
    this.showNextMedal();
  }
  protected override onHide(): void {
    if (this._ui) AnimationMgr.me.removeAni(this._ui.btn_reward);
  }
  /** Keeps the displayed medal, unless the player has just reached one. */
  refreshView(): void {
    if (this.findNextIndex() === this._nextIndex) this.refreshMedal();
    else this.showNextMedal();
  }
  private findNextIndex(): number {
    return medalService().getMedalInfo().indexOf(medalService().getCurrMedalInfo());
  }
  private showNextMedal(): void {
    this._nextIndex = this.findNextIndex();
    this._shownIndex = this._nextIndex;
    this.refreshMedal();
  }
  private navigate(offset: number): void {
    const { length } = medalService().getMedalInfo();
    this._shownIndex = Math.min(Math.max(0, this._shownIndex + offset), length - 1);
    this.refreshMedal();
  }
  private refreshMedal(): void {
    const { ui, medal } = this;
    const { canDaily, canUpgrade, dailyed: isClaimedToday, isHistoryReward: isSurpassed } = medal;
    showMedal(ui, medal);
    ui.btn_reward.visible = !isClaimedToday && !isSurpassed;
    ui.btn_reward.grayed = !canDaily;
    ui.btn_reward.comp_redPoint.visible = canDaily;
    if (canDaily) AnimationMgr.me.addShakeAni(ui.btn_reward);
    else AnimationMgr.me.removeAni(ui.btn_reward);
    ui.bar.max = medal.taskNeedCompleteNum;
    ui.bar.value = medal.taskCompleteNum;
    this._attributeList.refresh(medal.currAttrs);
    this._taskList.refresh(medal.taskCfgs);
    ui.btn_up.visible = !medal.alreadyUp;
    ui.btn_up.grayed = !canUpgrade;
    ui.btn_up.touchable = canUpgrade;
    ui.btn_up.comp_redPoint.visible = canUpgrade;
    const medals = medalService().getMedalInfo();
    const hasDailyReward = (infos: MedalInfo[]): boolean =>
      infos.some((info) => info.canDaily && !info.isHistoryReward);
    ui.btn_left.visible = this._shownIndex > 0;
    ui.btn_right.visible = this._shownIndex < medals.length - 1;
    // The arrows have a badge if the medals on that side have a daily reward.
    ui.btn_left.comp_redPoint.visible = hasDailyReward(medals.slice(0, this._shownIndex));
    ui.btn_right.comp_redPoint.visible = hasDailyReward(medals.slice(this._shownIndex + 1));
  }
  private onDailyReward(): void {
    const { canDaily, level, baseCfg } = this.medal;
    if (canDaily) medalService().MedalTakeDailyReward(level);
    else
      serviceOf('PreviewAwardService').showAward({
        target: this.ui.btn_reward,
        awards: BonusWrapper.parseOrEmpty(baseCfg.dayReward),
      });
  }
}
export const MedalModule = screenModule(MedalCntlr, [['MedalService', 'MEDAL_UPDATA_INFO', 'refreshView']]);

/** Lists the total bonuses of all reached medals. */
export class MedalTotalCntlr extends PopupCntlr<MedalTotalMain> {
  constructor() {
    super(MedalTotalMain, { binder: MedalTotalBinder });
  }
  protected override onShow(): void {
    const { totalAttr } = medalService();
    const texts = totalAttr.length > 0 ? totalAttr : ['晋升勋章后获得加成'];
    createVirtualList(this.ui.list_prop, (text: string, cell) => {
      cell.txt.text = text;
    }).refresh(texts);
    this.fitHeight(this.ui.list_prop);
  }
}
export const MedalTotalModule = screenModule(MedalTotalCntlr);

/** Announces a reached medal. */
export class MedalUpgradeSuccCntlr extends GameCntlr<MedalUpgradeSuccMain, MedalInfo | undefined> {
  private _glow: AnimAvatarWrapper | null = null;

  constructor() {
    super(MedalUpgradeSuccMain);
  }
  protected override onAddDecorators(): void {
    this.addDecorator(new ClickOutPanelCloseDecorator());
  }
  protected override onBindGCompents(): void {
    MedalUpgradeSuccBinder.bindAll();
  }
  protected override onShow(): void {
    const { ui, _data: medal } = this;
    if (!medal) return;
    playRewardSound(REWARD_SOUND_QUALITY);
    showMedal(ui, medal);
    createVirtualList(ui.list_prop, (text: string, cell) => {
      cell.txt.text = text;
    }).refresh(medal.currAttrs);
  }
  protected override onBuildComplete(): void {
    this._glow = addRotatingGlow(this.ui.gp_role3);
  }
  protected override onHide(): void {
    this._glow?.destroy();
  }
}
export const MedalUpgradeSuccModule = screenModule(MedalUpgradeSuccCntlr);
