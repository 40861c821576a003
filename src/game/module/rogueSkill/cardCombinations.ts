import { isHeroCard } from '../../../data/cardData';
import type { CardRow } from '../../../data/rows';
import { rowsOf } from '../../../data/tables';
import { CC_ScrollText } from '../../comp/common/panels';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { PopupCntlr } from '../../comp/popup';
import { createVirtualList } from '../../comp/virtualList';
import { screenModule } from '../../registry/screenModule';
import {
  RogueSkillFetterBinder,
  RogueSkillFetterItem,
  RogueSkillFetterMain,
} from '../../ui/RogueSkillFetter';
import type { CL_ListComp } from '../../utils/clListComp';

const TEXT_COLOR = '#6e4727';
/** Cards with this ID or a higher one belong to the tower. */
const FIRST_TOWER_CARD_ID = 10_000;

/** A card, and the other cards that it needs. The layout calls this combination a fetter. */
class CardCombinationCntlr extends ComponentCntlr<RogueSkillFetterItem, CardRow> {
  protected override onInited(): void {
    CC_ScrollText.of(this._ui.skill_desc).setTextStyle(/* fontSize */ 18, TEXT_COLOR);
    CC_ScrollText.of(this._ui.skill_condition).setTextStyle(/* fontSize */ 20, TEXT_COLOR);
  }
  protected override onRefresh(): void {
    const { name, des, combineDescription } = this._data;
    this._ui.skill_name.text = name;
    CC_ScrollText.of(this._ui.skill_desc).refresh(des);
    CC_ScrollText.of(this._ui.skill_condition).refresh(combineDescription ?? '');
  }
}
class M_RogueSkillFetterItem extends withCntlr(RogueSkillFetterItem, CardCombinationCntlr) {}

/** The dialog with the cards of a career that need other cards in the same battle. */
export class RogueSkillFetterCntlr extends PopupCntlr<RogueSkillFetterMain, number> {
  private _cardList!: CL_ListComp<CardRow, M_RogueSkillFetterItem>;

  constructor() {
    super(RogueSkillFetterMain, { binder: RogueSkillFetterBinder, logic: [M_RogueSkillFetterItem] });
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    this._cardList = createVirtualList(this.ui.list, M_RogueSkillFetterItem);
  }
  protected override onShow(): void {
    this._cardList.refresh(
      rowsOf('rogueOptionSetting').filter(
        ({ id, combineDescription, cardType, job }) =>
          id < FIRST_TOWER_CARD_ID &&
          combineDescription &&
          !isHeroCard(cardType) &&
          Number(job) === this._data,
      ),
    );
    this.fitHeight(this.ui.list);
  }
}
export const RogueSkillFetterModule = screenModule(RogueSkillFetterCntlr);
