// The campaigns besides the main levels: the tower, which other names call the abyss, and an announced one.

import { BonusItem } from '../../../base/bonus';
import type { AppEvent } from '../../../base/events';
import { FeatureId } from '../../../data/features';
import { ChallengeAbyssData } from '../../../data/levelData';
import { RoleData } from '../../../data/roleData';
import { RankType } from '../../../data/social';
import { Tower, TowerState } from '../../../data/storedValues';
import { FloatTipsManager } from '../../../framework/panels/floatTips';
import { CC_TopMoneyComp, DIAMOND_SLOT, GOLD_SLOT, STAMINA_SLOT } from '../../comp/common/amounts';
import {
  ComponentCntlr,
  getNumberedChildren,
  registerComponents,
  withCntlr,
} from '../../comp/componentCntlr';
import { HeroCharacter, ORIGINAL_SIZE } from '../../comp/heroCharacter';
import { createVirtualList } from '../../comp/virtualList';
import { GameCntlr } from '../../registry/gameCntlr';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { screenModule } from '../../registry/screenModule';
import { ServiceMgr, serviceOf } from '../../registry/serviceMgr';
import type { DataChange } from '../../services/player/userDataService';
import { CampaignBinder, CampaignCellComp, CampaignMain } from '../../ui/Campaign';
import { setButtonAvailable } from '../../utils/buttonState';
import type { CL_ListComp } from '../../utils/clListComp';
import { formatCount } from '../../utils/counts';
import { ImagePathUtils } from '../../utils/imagePathUtils';

/** `COMING_SOON` announces a future campaign. */
const Campaign = { TOWER: 0, COMING_SOON: 1 } as const;
const COMING_SOON_HEIGHT_PX = 62;
const MONSTER_COUNT = 3;
/** Sum of the vertical gaps between and around the cells. */
const TOTAL_GAP_PX = 52;

/** Row with one campaign. */
class CampaignCellCntlr extends ComponentCntlr<CampaignCellComp, number> {
  private _monsters: HeroCharacter[] = [];

  /** Price of a run, such as "type:id:1". */
  private get price(): string {
    return ChallengeAbyssData.constantCfg.item;
  }
  private get ticketCount(): number {
    const ticket = BonusItem.parseFromString(this.price);
    return ticket ? ServiceMgr.me.getMaterialCount(ticket.materialType, ticket.materialId) : 0;
  }
  protected override onInited(): void {
    const { img_bg, btn_enter, btn_desc, btn_rank } = this._ui;
    this._monsters = getNumberedChildren(this._ui, 'gp_monster', MONSTER_COUNT).map(
      (container) => new HeroCharacter(container, ORIGINAL_SIZE),
    );
    img_bg.onClick(this.enter, this);
    btn_enter.onClick(this.enter, this);
    btn_desc.onClick(() => GameModuleMgr.me.openModule(FeatureId.Rule, FeatureId.ChallengeAbyss));
    btn_rank.onClick(() => serviceOf('RankService').openRankModule(RankType.tower));
  }
  private enter(): void {
    if (this._data !== Campaign.TOWER) return;
    if (serviceOf('ChallengeAbyssService').checkState())
      GameModuleMgr.me.openModule(FeatureId.ChallengeAbyss);
    else FloatTipsManager.instance.itemNotEnough(this.price);
  }
  protected override onRefresh(): void {
    this._ui.c1.selectedIndex = this._data; // The states are in the order of `Campaign`.
    this._ui.img_bg.icon = ImagePathUtils.getCampaignBg(this._data);
    if (this._data === Campaign.TOWER) this.showTower();
  }
  /** Shows the next floor with its monsters, and the tickets for a run. */
  private showTower(): void {
    const { btn_enter, txt_layer, txt_count } = this._ui;
    const tower = serviceOf('ChallengeAbyssService');
    const canEnter = tower.checkState();
    setButtonAvailable(btn_enter, canEnter);
    // Only a new run costs a ticket.
    btn_enter.lb_num.text = `x${tower.playState === TowerState.idle ? 1 : 0}`;
    txt_layer.setVar('count', tower.floor).flushVars();
    const max = ChallengeAbyssData.constantCfg.challengeTimes;
    txt_count.setVar('value', formatCount(this.ticketCount)).setVar('maxValue', max).flushVars();
    const monsterIds = ChallengeAbyssData.getCommonMonsters(tower.chapterId).slice(0, MONSTER_COUNT);
    monsterIds.forEach((id, i) => {
      this._monsters[i].showAvatar(RoleData.getRoleCfg(id)?.avatarPath ?? '');
    });
  }
  protected override onDispose(): void {
    for (const monster of this._monsters) monster.clear();
  }
}
export class M_CampaignCellComp extends withCntlr(CampaignCellComp, CampaignCellCntlr) {}

/** The page with all campaigns besides the main levels. */
export class CampaignCntlr extends GameCntlr<CampaignMain> {
  private _campaignList!: CL_ListComp<number>;

  constructor() {
    super(CampaignMain);
  }
  protected override hasMask(): boolean {
    return false;
  }
  protected override fullScreenPanel(): boolean {
    return true;
  }
  protected override onBindGCompents(): void {
    CampaignBinder.bindAll();
    registerComponents(M_CampaignCellComp);
  }
  protected override onBuildComplete(): void {
    const { ui } = this;
    ui.img_top.url = ImagePathUtils.getFGuiBg('common', 'topDi1');
    ui.img_bottom.url = ImagePathUtils.getFGuiBg('common', 'DiBuDi1');
    const money = CC_TopMoneyComp.of(ui.money_comp);
    money.moduleId = FeatureId.Campaign;
    money.topInfo = [GOLD_SLOT, DIAMOND_SLOT, STAMINA_SLOT];
    this._campaignList = createVirtualList<number, CampaignCellComp>(ui.list_act, (type, cell) => {
      // The tower takes the remaining height.
      cell.height =
        type === Campaign.TOWER
          ? ui.list_act.height - COMING_SOON_HEIGHT_PX - TOTAL_GAP_PX
          : COMING_SOON_HEIGHT_PX;
      M_CampaignCellComp.of(cell).refresh(type);
    }).refresh(Object.values(Campaign));
    ui.btn_close.onClick(this.closeMe, this);
    this.refreshView();
  }
  refreshView(): void {
    this._campaignList.refresh();
  }
  onStoredValueChanged({ data }: AppEvent<DataChange>): void {
    if (data.type === Tower.type) this.refreshView();
  }
}
export const CampaignModule = screenModule(CampaignCntlr, [
  ['UserDataService', 'UDE_pushUserGenDataChanged', 'onStoredValueChanged'],
  ['BasicItemService', 'ME_MATERIAL_UPDATE', 'refreshView'],
]);
