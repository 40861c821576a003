// The dialog about one card: the cards before and after it, and the reward for its first use.

import type { RogueOptionSettingRow } from '../../../data/rows';
import { bindBattleComponents } from '../../battle/hud/binder';
import { B_BattleRoguelikeItem } from '../../battle/hud/offer';
import { CC_ItemB } from '../../comp/common/items';
import { PopupCntlr } from '../../comp/popup';
import { screenModule } from '../../framework/screenModule';
import type { RogueSkillInfo } from '../../services/battle/towerServices';
import {
  BattleRogueSkillTreeBinder,
  type BattleRogueSkillTreeItem,
  BattleRogueSkillTreeMain,
} from '../../ui/BattleRogueSkillTree';
import { CL_ListComp } from '../../utils/clListComp';
import { battleRogueSkillService } from './rogueSkills';

type TreeCard = RogueSkillInfo['frontSkillTreeInfos'][number];
const RelationPage = { own: 0, front: 1, excluded: 2, next: 3 } as const;
const CARD_WIDTH = 185;
const CARD_GAP = 28;
/** Space below the last card. */
const BOTTOM_MARGIN = 24;
const TREE_HEIGHT = { last: 1136, more: 1830 } as const;

function showCard(
  cell: BattleRogueSkillTreeItem,
  relation: number,
  selected: boolean,
  cfg: RogueOptionSettingRow | undefined,
): void {
  cell.ctrl_type.selectedIndex = relation;
  cell.ctrl.selectedIndex = selected ? 1 : 0; // 1: already picked
  if (cfg) B_BattleRoguelikeItem.of(cell.sp_item).refresh({ cfg, isSuggest: false });
}

export class BattleRogueSkillTreeCntlr extends PopupCntlr<BattleRogueSkillTreeMain, RogueSkillInfo> {
  private _lists!: CL_ListComp<TreeCard, BattleRogueSkillTreeItem>[];

  constructor() {
    super(BattleRogueSkillTreeMain, { binder: BattleRogueSkillTreeBinder, inLayer: true });
  }
  private get comp() {
    return this.ui.sp_tree.sp_ground.comp;
  }
  protected override fullScreenPanel(): boolean {
    return true;
  }
  protected override onBindGCompents(): void {
    super.onBindGCompents();
    bindBattleComponents();
  }
  protected override onBuildComplete(): void {
    const { gp_close } = this.ui;
    const { comp } = this;
    this._lists = [comp.list1, comp.list2, comp.list3].map((list, i) =>
      new CL_ListComp(list, [], this, ({ selected, rogueCfg }: TreeCard, cell) =>
        showCard(cell, i + 1, selected, rogueCfg),
      ).keyedBy(({ rogueCfg }) => rogueCfg?.id),
    );
    CC_ItemB.of(comp.comp_item).hasClick = false;
    comp.comp_item.onClick(this.onClaim, this);
    gp_close.onClick(this.closeMe, this);
  }
  protected override onShow(): void {
    this.updateView();
    const { sp_tree } = this.ui;
    const { y, height } = this.comp.sp_check;
    sp_tree.scrollPane?.setPos(0, Math.max(0, y + (height - sp_tree.height) / 2));
  }
  updateView(): void {
    const { comp } = this;
    const {
      frontSkillTreeInfos: previousCards,
      exclusionSkillTreeInfos: excludedCards,
      nextSkillTreeInfos: nextCards,
    } = this._data;
    const { selected, rewarded, rogueCfg, bonusItem } = this._data;
    // `ctrl` and `ctrlb` have one page per number of cards.
    comp.ctrl.selectedIndex = previousCards.length;
    comp.ctrlb.selectedIndex = nextCards.length;
    comp.ctrlc.selectedIndex = nextCards.length > 0 ? 1 : 0; // 1: has following cards
    comp.height = nextCards.length > 0 ? TREE_HEIGHT.more : TREE_HEIGHT.last;
    const lastElement = nextCards.length > 0 ? comp.list3 : comp.sp_check;
    this.ui.sp_tree.sp_ground.height = lastElement.y + lastElement.height + BOTTOM_MARGIN;
    [previousCards, excludedCards, nextCards].forEach((cards, i) => {
      if (cards.length > 0)
        this._lists[i].owner.width = CARD_WIDTH * cards.length + CARD_GAP * (cards.length - 1);
      this._lists[i].refresh(cards);
    });
    comp.list1.visible = previousCards.length > 0;
    comp.gp_mutex.visible = excludedCards.length > 0;
    showCard(comp.sp_item, RelationPage.own, selected, rogueCfg);
    if (bonusItem) CC_ItemB.of(comp.comp_item).setBonusItem(bonusItem);
    comp.comp_item.visible = comp.comp_item_tip.visible = !rewarded;
    comp.red.visible = selected && !rewarded;
  }
  private onClaim(): void {
    const info = this._data;
    if (!info.unlock || !info.selected || info.rewarded) return;
    battleRogueSkillService().SecretScriptRogueEventReward(Number(info.cfg.rogueSkillId), () => {
      info.rewarded = true;
      info.red = false;
      if (this.isShow && this._data === info) this.updateView();
    });
  }
}
export const BattleRogueSkillTreeModule = screenModule(BattleRogueSkillTreeCntlr);
