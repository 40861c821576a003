// The screen with the medals: what the next one asks for and what it brings.

import { BonusWrapper } from '../../../base/bonus';
import { ModuleId } from '../../../data/features';
import { splitList } from '../../../data/tables';
import { ClickOutPanelCloseDecorator } from '../../../framework/panels/panelDecorators';
import type { AnimAvatarWrapper } from '../../comp/animAvatarWrapper';
import { attrIcon } from '../../comp/attrText';
import { CC_ItemB } from '../../comp/common/items';
import { CompCntlr, registerComponents, withCntlr } from '../../comp/compCntlr';
import { playRewardSound } from '../../comp/fanfare';
import { addRotatingGlow } from '../../comp/glowEffects';
import { PopupCntlr } from '../../comp/popup';
import { recordList } from '../../comp/recordList';
import { GameCntlr } from '../../framework/gameCntlr';
import { GameModuleMgr } from '../../framework/gameModuleMgr';
import { screenModule } from '../../framework/screenModule';
import { serviceOf } from '../../framework/serviceMgr';
import type { MedalInfo, MedalTaskInfo } from '../../services/growth/medalService';
import { isModuleOpen } from '../../services/moduleOpenService';
import type { C_ItemB } from '../../ui/Common';
import { MedalBinder, MedalMain, MedalTaskItem } from '../../ui/Medal';
import { MedalTotalBinder, MedalTotalMain } from '../../ui/MedalTotal';
import { MedalUpgradeSuccBinder, MedalUpgradeSuccMain } from '../../ui/MedalUpgradeSucc';
import { AnimationMgr } from '../../utils/animationMgr';
import { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { itemUrl } from '../../utils/itemUrl';

/** A new medal sounds like a reward of this quality. */
const PROMOTION_QUALITY = 5;
const medalService = () => serviceOf('MedalService');
const parseRewards = (text: string) => BonusWrapper.parseFromString(text, true).getAllBonuses();

interface MedalUI {
  img_icon: { url: string };
  txt_level: { text: string | null; font: string };
  sp_item: C_ItemB;
}
function showMedal({ img_icon, txt_level, sp_item }: MedalUI, { baseCfg, showlevel }: MedalInfo): void {
  img_icon.url = ImagePathUtils.getUIImgPath('medal', `medal_${baseCfg.type}`);
  txt_level.font = itemUrl(`Medal/MedalFont${baseCfg.type}`);
  txt_level.text = String(showlevel);
  const [first] = parseRewards(baseCfg.getReward);
  if (first) CC_ItemB.of(sp_item).setBonusItem(first);
}

class TaskRowCntlr extends CompCntlr<MedalTaskItem, MedalTaskInfo> {
  protected override onInited(): void {
    this._ui.btn.onClick(() => medalService().MedalTaskComplete(this._data.taskCfg.id));
    this._ui.btn_jump.onClick(() => {
      const target = this._data.taskCfg.jump;
      if (this._data.state === 0 || !isModuleOpen(target, true)) return;
      GameModuleMgr.me.openUntyped(target);
      GameModuleMgr.me.closeModule(ModuleId.MedalRoot);
    });
  }
  protected override onRefresh(): void {
    const { _ui: ui } = this;
    const { taskCfg, state, progress, needProgress, red } = this._data;
    ui.ctrl.selectedIndex = state;
    const [first] = parseRewards(taskCfg.reward);
    if (first) CC_ItemB.of(ui.sp_item).setBonusItem(first);
    ui.txt_name.text = taskCfg.des;
    ui.bar.max = needProgress;
    ui.bar.value = Math.min(progress, needProgress);
    ui.btn_jump.grayed = state === 0;
    ui.btn.comp_redPoint.visible = red;
  }
}
export class M_MedalTaskItem extends withCntlr(MedalTaskItem, TaskRowCntlr) {}

export class MedalCntlr extends GameCntlr<MedalMain> {
  private _place = 0;
  /** The place of the next medal in the list. */
  private _next = 0;
  private _props!: CL_ListComp<string>;
  private _tasks!: CL_ListComp<MedalTaskInfo>;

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
    return medalService().getMedalInfo()[this._place];
  }
  protected override onBuildComplete(): void {
    const { ui } = this;
    [ui.img_bg.url] = this.backgrounds;
    this._props = new CL_ListComp(ui.list_prop, [], this, (text: string, cell, i) => {
      cell.txt.text = text;
      // The attributes for camps come first. Those for outposts follow, which have longer words.
      const attribute = splitList(this.medal.baseCfg.heroProps1)[i];
      cell.width = attribute ? cell.sourceWidth : ui.list_prop.width;
      cell.loader_icon.url = attribute ? attrIcon(attribute.split(':')[0]) : itemUrl('Common/ATTR_ICON_2');
    });
    this._tasks = recordList(ui.list_task, M_MedalTaskItem).keyedBy(({ taskCfg }) => taskCfg.id);
    ui.btn_left.onClick(() => this.turn(-1));
    ui.btn_right.onClick(() => this.turn(1));
    ui.btn_reward.onClick(this.onDaily, this);
    ui.btn_up.onClick(() => {
      if (this.medal.canUpgrade) medalService().MedalLevelUp();
    });
    ui.btn_total.onClick(() => this.openModule(ModuleId.MedalTotal));
    ui.btn_help.onClick(() => this.openModule(ModuleId.Rule, ModuleId.MedalRoot));
  }
  protected override onShow(): void {
    this._next = -1;
    this.refreshView();
  }
  protected override onHide(): void {
    if (this._ui) AnimationMgr.me.removeAni(this._ui.btn_reward);
  }
  refreshView(): void {
    const next = medalService().getMedalInfo().indexOf(medalService().getCurrMedalInfo());
    if (next !== this._next) this._place = this._next = next;
    this.showMedal();
  }
  private turn(by: number): void {
    const { length } = medalService().getMedalInfo();
    this._place = Math.min(Math.max(0, this._place + by), length - 1);
    this.showMedal();
  }
  private showMedal(): void {
    const { ui, medal } = this;
    const { canDaily, canUpgrade } = medal;
    const mark = (button: MedalMain['btn_up'] | MedalMain['btn_reward'], flag: boolean): void => {
      button.comp_redPoint.visible = flag;
    };
    showMedal(ui, medal);
    ui.btn_reward.visible = !medal.dailyed && !medal.isHistoryReward;
    ui.btn_reward.grayed = !canDaily;
    mark(ui.btn_reward, canDaily);
    if (canDaily) AnimationMgr.me.addShakeAni(ui.btn_reward);
    else AnimationMgr.me.removeAni(ui.btn_reward);
    ui.bar.max = medal.taskNeedCompleteNum;
    ui.bar.value = medal.taskCompleteNum;
    this._props.refresh(medal.currAttrs);
    this._tasks.refresh(medal.taskCfgs);
    ui.btn_up.visible = !medal.alreadyUp;
    ui.btn_up.grayed = !canUpgrade;
    ui.btn_up.touchable = canUpgrade;
    mark(ui.btn_up, canUpgrade);
    const all = medalService().getMedalInfo();
    const hasDaily = (infos: MedalInfo[]): boolean =>
      infos.some((info) => info.canDaily && !info.isHistoryReward);
    ui.btn_left.visible = this._place > 0;
    ui.btn_right.visible = this._place < all.length - 1;
    mark(ui.btn_left, hasDaily(all.slice(0, this._place)));
    mark(ui.btn_right, hasDaily(all.slice(this._place + 1)));
  }
  private onDaily(): void {
    const { canDaily, level, baseCfg } = this.medal;
    if (canDaily) medalService().MedalTakeDailyReward(level);
    else
      serviceOf('PreviewAwardService').showAward({
        target: this.ui.btn_reward,
        awards: BonusWrapper.parseFromString(baseCfg.dayReward, true),
      });
  }
}
export const MedalModule = screenModule(MedalCntlr, [['MedalService', 'MEDAL_UPDATA_INFO', 'refreshView']]);

export class MedalTotalCntlr extends PopupCntlr<MedalTotalMain> {
  constructor() {
    super(MedalTotalMain, { binder: MedalTotalBinder });
  }
  protected override onShow(): void {
    const { totalAttr } = medalService();
    const texts = totalAttr.length > 0 ? totalAttr : ['晋升勋章后获得加成'];
    new CL_ListComp(this.ui.list_prop, texts, this, (text: string, cell) => {
      cell.txt.text = text;
    });
    this.fitHeight(this.ui.list_prop);
  }
}
export const MedalTotalModule = screenModule(MedalTotalCntlr);

export class MedalUpgradeSuccCntlr extends GameCntlr<MedalUpgradeSuccMain, MedalInfo | undefined> {
  private _light: AnimAvatarWrapper | null = null;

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
    playRewardSound(PROMOTION_QUALITY);
    showMedal(ui, medal);
    new CL_ListComp(ui.list_prop, medal.currAttrs, this, (text: string, cell) => {
      cell.txt.text = text;
    });
  }
  protected override onBuildComplete(): void {
    this._light = addRotatingGlow(this.ui.gp_role3);
  }
  protected override onHide(): void {
    this._light?.destroy();
  }
}
export const MedalUpgradeSuccModule = screenModule(MedalUpgradeSuccCntlr);
