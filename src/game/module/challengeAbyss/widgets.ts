// Components of the screen before a tower floor.

import { CardKind } from '../../../data/cardData';
import type { CardRow } from '../../../data/rows';
import type { UIComponent } from '../../../engine/ui/uiComponent';
import type { UIList } from '../../../engine/ui/uiList';
import type { GameComponent } from '../../../projectCore/ui/gameComponent';
import { B_BattleHeroLevelComp } from '../../battle/hud/cards';
import { B_BattleRoguelikeItem } from '../../battle/hud/offer';
import { AnimAvatarWrapper } from '../../comp/animAvatarWrapper';
import { CC_HeroBox } from '../../comp/common/heroes';
import { CC_ItemS, CC_MonsterBox } from '../../comp/common/skills';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { type CellClass, createVirtualList } from '../../comp/virtualList';
import {
  AbyssEffectPlusComp,
  AbyssHeroComp,
  AbyssMonsterComp,
  AbyssTitleComp,
  RoguelikeChooseItem,
} from '../../ui/ChallengeAbyss';
import type { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';

/** A selectable card: a hero, or an upgrade for this run. */
export interface Choice {
  itemVO: {
    cfg: CardRow;
    /** Only set on cards of heroes in the team. */
    heroVO?: { quality: number; level: number; star: number; heroId: number; battleLevel: number };
  };
  selected: boolean;
}

/** Title with the number of the current floor. */
class TitleCntlr extends ComponentCntlr<AbyssTitleComp, number> {
  protected override onRefresh(): void {
    this._ui.txt_layer.setVar('count', this._data).flushVars();
  }
}
export class M_AbyssTitleComp extends withCntlr(AbyssTitleComp, TitleCntlr) {}

/** Creates a controller class for components that only contain a list. Its `_data` are the records of the list. */
const createListCntlr = <Data, Component extends UIComponent>(Cell: CellClass<Data, Component, Component>) =>
  class extends ComponentCntlr<GameComponent & { list_role: UIList<Component> }, Data[]> {
    private _list!: CL_ListComp<Data>;
    protected override onInited(): void {
      this._list = createVirtualList(this._ui.list_role, Cell);
    }
    protected override onRefresh(): void {
      this._list.refresh(this._data);
    }
    protected override onDispose(): void {
      this._list.dispose();
    }
  };
export class M_AbyssMonsterComp extends withCntlr(AbyssMonsterComp, createListCntlr(CC_MonsterBox)) {}
export class M_AbyssHeroComp extends withCntlr(AbyssHeroComp, createListCntlr(CC_HeroBox)) {}
export class M_AbyssEffectPlusComp extends withCntlr(AbyssEffectPlusComp, createListCntlr(CC_ItemS)) {}

/** Animation around a selected card. */
const SELECTION_ANIMATION = 'kapaixuanzhong';
/** Layout of the description on hero cards. It is larger than on other cards. */
const HERO_TEXT_LAYOUT = { x: 11, y: 210, width: 176, height: 150, fontSize: 25, leading: 3 };
const STARS_Y = 136;
/** The selection frame is drawn at half the size of the card. */
const FRAME_SCALE = 2;

/** A hero or a card that the player can select. */
class ChoiceCntlr extends ComponentCntlr<RoguelikeChooseItem, Choice> {
  private _shownChoice: Choice | null = null;
  private _frame!: AnimAvatarWrapper;

  protected override onInited(): void {
    const { comp_effect: container } = this._ui;
    const path = ImagePathUtils.getAniMcPath(SELECTION_ANIMATION);
    this._frame = new AnimAvatarWrapper().setAnimAvatar('mc', path, SELECTION_ANIMATION);
    this._frame.scaleX = this._frame.scaleY = FRAME_SCALE;
    this._frame.x = container.width / 2;
    this._frame.y = container.height / 2;
    container.displayObject.addChild(this._frame);
  }
  protected override onRefresh(): void {
    const { comp_card: card, cntrl_select } = this._ui;
    // A click only changes `selected`, so the card needn't be drawn again.
    if (this._shownChoice !== this._data) {
      this._shownChoice = this._data;
      const { cfg, heroVO } = this._data.itemVO;
      B_BattleRoguelikeItem.of(card).refresh({ cfg, heroVO, isSuggest: false });
      if (Number(cfg.cardType) === CardKind.hero) {
        const [_skillName, description] = cfg.des.split('：');
        Object.assign(card.txt_desc, HERO_TEXT_LAYOUT);
        card.txt_desc.text = description;
        card.comp_starNew.y = STARS_Y;
      }
      B_BattleHeroLevelComp.of(card.comp_level).refresh(
        heroVO ? { battleLevel: heroVO.battleLevel, quality: heroVO.quality } : null,
      );
    }
    cntrl_select.selectedState = this._data.selected ? 'selected' : 'unselected';
  }
  protected override onDispose(): void {
    this._frame.destroy();
    this._shownChoice = null;
  }
}
export class M_RoguelikeChooseItem extends withCntlr(RoguelikeChooseItem, ChoiceCntlr) {}
