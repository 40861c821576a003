// The page with all tactics: those of the team above, the others below, and one of them in detail.

import {
  heroTacticsService,
  modeIcon,
  showTactic,
  showTacticSlot,
  showUndeployed,
} from '../../comp/tacticsCells';
import { GameCntlr } from '../../framework/gameCntlr';
import { screenModule } from '../../framework/screenModule';
import type { TacticsInfo } from '../../services/growth/tacticsInfo';
import { HeroTacticsBinder, type HeroTacticsItem, HeroTacticsMain } from '../../ui/HeroTactics';
import { CL_ListComp } from '../../utils/clListComp';
import { showPlainTip } from '../../utils/tips';
import { deployTactics, levelUp, withoutTactic, withReplacedTactic } from './deploy';
import { TacticDetail } from './detail';

const DETAIL_PAGE = 2;

export class HeroTacticsCntlr extends GameCntlr<HeroTacticsMain> {
  private _list!: CL_ListComp<TacticsInfo, HeroTacticsItem>;
  private _detail!: TacticDetail;
  private _chosen = 0;
  /** Place of the chosen tactic in the list; -1 when it is one of the team's. */
  private _index = 0;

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
    this._list = new CL_ListComp(ui.list_skill, [], this, (info: TacticsInfo, cell) => {
      cell.ctrl_loc.selectedIndex = 1;
      showUndeployed(cell, info);
    });
    this._list.onClick((info, _cell, index) => {
      this._index = index;
      this.choose(info.id);
    });
    this._detail = new TacticDetail(ui);
    this.slots.forEach((cell, i) => {
      cell.onClick(() => this.onSlot(i));
    });
    ui.btn_up.onClick(this.onUp, this);
    ui.btn_down.onClick(() => this.send(withoutTactic(this._chosen)));
    ui.btn_upgrade.onClick(() => levelUp(this._chosen));
    ui.btn_close.onClick(this.closeMe, this);
    ui.sp_content.onClick(() => this.highlightSlots(false));
  }
  protected override onShow(): void {
    this.highlightSlots(false);
    this.refreshView();
    if (this._index >= 0 && this._index < this._list.data.length) this._list.selected(this._index);
    else this.choose(this._chosen || (heroTacticsService().tacticsInfoList[0]?.id ?? 0));
  }
  refreshView(): void {
    this._list.refresh(heroTacticsService().tacticsInfoOutBattleList);
    const places = heroTacticsService().battleTacticsList;
    this.slots.forEach((cell, i) => {
      showTacticSlot(cell, places[i]);
    });
    this.showChosen();
  }
  private choose(id: number): void {
    this._chosen = id;
    this.showChosen();
  }
  private showChosen(): void {
    const { ui } = this;
    const info = heroTacticsService().tacticsInfoMap[this._chosen];
    if (!info) return;
    const cell = ui.sp_skill;
    showTactic(cell, info);
    cell.ctrl.selectedIndex = 1;
    cell.ctrl_loc.selectedIndex = DETAIL_PAGE;
    cell.gp_level.visible = cell.bar.visible = cell.red.visible = cell.img_action.visible = false;
    ui.img_action.url = modeIcon(info);
    ui.btn_upgrade.cost_icon.visible = false;
    ui.btn_upgrade.txt_num.text = `x${info.proficiencyCost}`;
    this._detail.refresh(info);
  }

  private get replacing(): boolean {
    return this.ui.gp_mask.visible;
  }
  /** Dims all but the team's places while the player is asked for one of them. */
  private highlightSlots(flag: boolean): void {
    this.ui.gp_mask.visible = flag;
  }
  private onUp(): void {
    const ids = heroTacticsService().withTactic(this._chosen);
    if (ids) this.send(ids);
    else {
      this.highlightSlots(true);
      showPlainTip('请选择已上阵替换技能');
    }
  }
  private onSlot(index: number): void {
    this.slots.forEach((cell, i) => {
      cell.selected = i === index;
    });
    const { tacticsInfo, unlock, unlockTips } = heroTacticsService().battleTacticsList[index];
    if (!unlock) showPlainTip(unlockTips);
    else if (tacticsInfo && this.replacing) this.send(withReplacedTactic(tacticsInfo.id, this._chosen));
    else if (tacticsInfo) {
      this._index = this.ui.list_skill.selectedIndex = -1;
      this.choose(tacticsInfo.id);
    }
  }
  private send(ids: number[]): void {
    const left = !ids.includes(this._chosen);
    deployTactics(ids, (result) => {
      if (this.isShow) this.highlightSlots(false);
      if (result === 0) showPlainTip(left ? '已卸下技能' : '上阵成功');
    });
  }
}
export const HeroTacticsModule = screenModule(HeroTacticsCntlr, [
  ['HeroTacticsService', 'HeroTactics_UPDATA_INFO', 'refreshView'],
]);
