import type { CardRow } from '../../../data/rows';
import { bindBattleComponents } from '../../battle/hud/binder';
import { B_BattleRoguelikeItem } from '../../battle/hud/offer';
import { CC_ItemB } from '../../comp/common/items';
import { PopupCntlr } from '../../comp/popup';
import { createVirtualList } from '../../comp/virtualList';
import { screenModule } from '../../registry/screenModule';
import type { RogueSkillInfo, TreeCard } from '../../services/battle/towerServices';
import {
  BattleRogueSkillTreeBinder,
  type BattleRogueSkillTreeItem,
  BattleRogueSkillTreeMain,
} from '../../ui/BattleRogueSkillTree';
import type { CL_ListComp } from '../../utils/clListComp';
import { battleRogueSkillService } from './rogueSkills';

/** Position of a card in the tree, relative to the card that the dialog is about. */
type RelationState = BattleRogueSkillTreeItem['ctrl_type']['selectedState'];
/** States of the three lists, from top to bottom. */
const LIST_STATES = ['required', 'excluded', 'next'] as const;
const CARD_WIDTH = 185;
const CARD_GAP = 28;
/** Space below the last card. */
const BOTTOM_MARGIN = 24;
/** Height of the tree, with or without the list of cards that this one makes available. */
const TREE_HEIGHT = { withNextCards: 1830, withoutNextCards: 1136 } as const;

/** Shows a card in a cell. `relationState` is how it relates to the card that the dialog is about. */
function showCard(
  cell: BattleRogueSkillTreeItem,
  relationState: RelationState,
  selected: boolean,
  cfg: CardRow | undefined,
): void {
  cell.ctrl_type.selectedState = relationState;
  cell.ctrl.selectedState = selected ? 'picked' : 'unknown';
  if (cfg) B_BattleRoguelikeItem.of(cell.sp_item).refresh({ cfg, isSuggest: false });
}

/** The dialog about one card: the cards before and after it, and the reward for its first use. */
export class BattleRogueSkillTreeCntlr extends PopupCntlr<BattleRogueSkillTreeMain, RogueSkillInfo> {
  private _cardLists!: CL_ListComp<TreeCard, BattleRogueSkillTreeItem>[];

  constructor() {
    super(BattleRogueSkillTreeMain, { binder: BattleRogueSkillTreeBinder, ignoresTapsInOtherLayers: true });
  }
  /** Component with the cards, within the scrollable area. Its `sp_check` contains the card that the dialog is about. */
  private get tree() {
    return this.ui.comp.sp_content.comp;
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
    const { tree } = this;
    this._cardLists = [tree.list1, tree.list2, tree.list3].map((list, i) =>
      createVirtualList(list, ({ selected, rogueCfg }: TreeCard, cell) =>
        showCard(cell, LIST_STATES[i], selected, rogueCfg),
      ),
    );
    CC_ItemB.of(tree.comp_item).hasClick = false;
    tree.comp_item.onClick(this.onClaim, this);
    gp_close.onClick(this.closeMe, this);
  }
  protected override onShow(): void {
    this.updateView();
    // Scrolls to the card that the dialog is about.
    const { comp: treeView } = this.ui;
    const { y, height } = this.tree.sp_check;
    treeView.scrollPane?.setPos(0, Math.max(0, y + (height - treeView.height) / 2));
  }
  updateView(): void {
    const { tree } = this;
    const {
      frontSkillTreeInfos: previousCards,
      exclusionSkillTreeInfos: excludedCards,
      nextSkillTreeInfos: nextCards,
      selected,
      rewarded,
      rogueCfg,
      bonusItem,
    } = this._data;
    const hasNextCards = nextCards.length > 0;
    // `ctrl` has a state per number of previous cards, and `ctrlb` per number of next cards.
    tree.ctrl.selectedIndex = previousCards.length;
    tree.ctrlb.selectedIndex = nextCards.length;
    tree.ctrlc.selectedState = hasNextCards ? 'some' : 'none';
    tree.height = hasNextCards ? TREE_HEIGHT.withNextCards : TREE_HEIGHT.withoutNextCards;
    const lastElement = hasNextCards ? tree.list3 : tree.sp_check;
    this.ui.comp.sp_content.height = lastElement.y + lastElement.height + BOTTOM_MARGIN;
    [previousCards, excludedCards, nextCards].forEach((cards, i) => {
      const width = CARD_WIDTH * cards.length + CARD_GAP * (cards.length - 1);
      if (cards.length > 0) this._cardLists[i].owner.width = width;
      this._cardLists[i].refresh(cards);
    });
    tree.list1.visible = previousCards.length > 0;
    tree.gp_mutex.visible = excludedCards.length > 0; // Cards that can't be picked together with this one.
    showCard(tree.sp_item, 'current', selected, rogueCfg);
    if (bonusItem) CC_ItemB.of(tree.comp_item).setBonusItem(bonusItem);
    tree.comp_item.visible = tree.comp_item_tip.visible = !rewarded;
    tree.red.visible = selected && !rewarded;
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
