import {
  getModeIcon,
  heroTacticsService,
  showTactic,
  showTacticSlot,
  showUndeployedTactic,
} from '../../comp/tacticsCells';
import { createVirtualList } from '../../comp/virtualList';
import { GameCntlr } from '../../registry/gameCntlr';
import { screenModule } from '../../registry/screenModule';
import type { TacticsInfo } from '../../services/growth/tacticsInfo';
import { HeroTacticsBinder, type HeroTacticsItem, HeroTacticsMain } from '../../ui/HeroTactics';
import type { CL_ListComp } from '../../utils/clListComp';
import { showPlainToast } from '../../utils/toasts';
import {
  buildTacticIdsReplacing,
  buildTacticIdsWith,
  buildTacticIdsWithout,
  deployTactics,
  levelUp,
} from './deploy';
import { showOnlyIcon, TacticDetail } from './tacticDetail';

/** The page with all tactics: the team's at the top, the others below, and the details of the selected one. */
export class HeroTacticsCntlr extends GameCntlr<HeroTacticsMain> {
  private _tacticList!: CL_ListComp<TacticsInfo, HeroTacticsItem>;
  private _detail!: TacticDetail;
  private _selectedId = 0;
  /** List index of the selected tactic, -1 if it is one of the team's. */
  private _selectedIndex = 0;

  constructor() {
    super(HeroTacticsMain);
  }
  protected override hasMask(): boolean {
    return false;
  }
  protected override fullScreenPanel(): boolean {
    return true;
  }
  protected override onBindGCompents(): void {
    HeroTacticsBinder.bindAll();
  }
  private get slots(): HeroTacticsItem[] {
    const { ui } = this;
    return [ui.sp_skill0, ui.sp_skill1, ui.sp_skill2];
  }
  protected override onBuildComplete(): void {
    const { ui } = this;
    this._tacticList = createVirtualList(ui.list_skill, (tactic: TacticsInfo, cell) => {
      cell.ctrl_loc.selectedState = 'list';
      showUndeployedTactic(cell, tactic);
    });
    this._tacticList.onClick((tactic, _cell, index) => {
      this._selectedIndex = index;
      this.selectTactic(tactic.id);
    });
    this._detail = new TacticDetail(ui);
    this.slots.forEach((cell, i) => {
      cell.onClick(() => this.onSlotClick(i));
    });
    ui.btn_up.onClick(this.onDeploy, this);
    ui.btn_down.onClick(() => this.deploy(buildTacticIdsWithout(this._selectedId)));
    ui.btn_upgrade.onClick(() => levelUp(this._selectedId));
    ui.btn_close.onClick(this.closeMe, this);
    ui.sp_content.onClick(() => this.highlightSlots(false));
  }
  protected override onShow(): void {
    this.highlightSlots(false);
    this.refreshView();
    // Restores the selection, because the screen is rebuilt each time it opens.
    const isInList = this._selectedIndex >= 0 && this._selectedIndex < this._tacticList.data.length;
    const firstId = heroTacticsService().tacticsInfoList[0]?.id ?? 0;
    if (isInList) this._tacticList.selected(this._selectedIndex);
    else this.selectTactic(this._selectedId || firstId);
  }
  refreshView(): void {
    this._tacticList.refresh(heroTacticsService().tacticsInfoOutBattleList);
    const teamSlots = heroTacticsService().battleTacticsList;
    this.slots.forEach((cell, i) => {
      showTacticSlot(cell, teamSlots[i]);
    });
    this.showSelected();
  }
  private selectTactic(id: number): void {
    this._selectedId = id;
    this.showSelected();
  }
  private showSelected(): void {
    const { ui } = this;
    const tactic = heroTacticsService().tacticsInfoMap[this._selectedId];
    if (!tactic) return;
    const cell = ui.sp_skill;
    showTactic(cell, tactic);
    cell.ctrl.selectedState = 'unlocked';
    cell.ctrl_loc.selectedState = 'detail';
    showOnlyIcon(cell);
    ui.img_action.url = getModeIcon(tactic);
    ui.btn_upgrade.cost_icon.visible = false;
    ui.btn_upgrade.txt_num.text = `x${tactic.proficiencyCost}`;
    this._detail.refresh(tactic);
  }

  private get isReplacing(): boolean {
    return this.ui.gp_mask.visible;
  }
  /** Dims everything but the team's slots, while the player selects the tactic to replace. */
  private highlightSlots(isHighlighted: boolean): void {
    this.ui.gp_mask.visible = isHighlighted;
  }
  private onDeploy(): void {
    const ids = buildTacticIdsWith(this._selectedId);
    if (ids) {
      this.deploy(ids);
      return;
    }
    // No slot is free, so the player selects a tactic to replace.
    this.highlightSlots(true);
    showPlainToast('请选择已上阵替换技能');
  }
  private onSlotClick(index: number): void {
    this.slots.forEach((cell, i) => {
      cell.selected = i === index;
    });
    const { tacticsInfo, unlock, unlockTips } = heroTacticsService().battleTacticsList[index];
    if (!unlock) {
      showPlainToast(unlockTips);
      return;
    }
    if (!tacticsInfo) return;
    if (this.isReplacing) {
      this.deploy(buildTacticIdsReplacing({ oldId: tacticsInfo.id, newId: this._selectedId }));
      return;
    }
    this._selectedIndex = -1;
    this.ui.list_skill.selectedIndex = -1;
    this.selectTactic(tacticsInfo.id);
  }
  /** Sets the team's tactics, of which the selected one was added or removed. */
  private deploy(ids: number[]): void {
    const isRemoved = !ids.includes(this._selectedId);
    deployTactics(ids, (result) => {
      if (this.isShow) this.highlightSlots(false);
      if (result === 0) showPlainToast(isRemoved ? '已卸下技能' : '上阵成功');
    });
  }
}
export const HeroTacticsModule = screenModule(HeroTacticsCntlr, [
  ['HeroTacticsService', 'HeroTactics_UPDATA_INFO', 'refreshView'],
]);
