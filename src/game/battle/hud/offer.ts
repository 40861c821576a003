// Offered cards, and the progress bar for the next offer.

import { isHeroCard } from '../../../data/cardData';
import { HeroData } from '../../../data/heroData';
import { HeroQualityToColorArr } from '../../../data/qualities';
import type { CardRow } from '../../../data/rows';
import { gesture } from '../../../engine/ui/gesture';
import { LayerManager } from '../../../framework/panels/layerManager';
import { Tween } from '../../../framework/utils/tween';
import { AnimAvatarWrapper } from '../../comp/animAvatarWrapper';
import { CC_StarHero, createHeroStars } from '../../comp/common/stars';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { HeroCharacter, ORIGINAL_SIZE } from '../../comp/heroCharacter';
import { createNonVirtualList } from '../../comp/virtualList';
import {
  BattleRoguelikeComp,
  BattleRoguelikeItem,
  BattleRogueTimeComp,
  BattleRogueTimeEffectComp,
} from '../../ui/BattleUI';
import type { CL_ListComp } from '../../utils/clListComp';
import { ColorConstUtils } from '../../utils/colorConstUtils';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { AdTypeEnum, PlatformUtils } from '../../utils/platformUtils';
import { highlightNumbers } from '../../utils/tableText';

/** Data of a displayed card. */
export interface OfferedCard {
  cfg: CardRow;
  /** True if the level recommends this card. */
  isSuggest: boolean;
  /** Hero that the card belongs to, if it takes part in the battle. */
  heroVO?: { heroId: number; star: number; level: number; quality: number };
}

/** Numbers of refreshes, which replace the offered cards. */
export interface RefreshCounts {
  /** Free refreshes that the player has used, out of those allowed. */
  used: number;
  allowed: number;
  /** Remaining refreshes with a rewarded ad. */
  remainingWithAd: number;
}
/** Kinds of refreshes. */
const RefreshKind = { withAd: 0, free: 1 } as const;
type RefreshKind = (typeof RefreshKind)[keyof typeof RefreshKind];
/** Controller of a card. The card creates it, because `withCntlr` doesn't support buttons. */
class OfferItemCntlr {
  private readonly _character: HeroCharacter;

  constructor(private readonly _ui: BattleRoguelikeItem) {
    this._character = new HeroCharacter(_ui.loader_hero, ORIGINAL_SIZE);
  }
  refresh({ cfg, isSuggest, heroVO }: OfferedCard): void {
    const ui = this._ui;
    const isHero = isHeroCard(cfg.cardType);
    const quality = heroVO?.quality ?? cfg.card;
    const color = HeroQualityToColorArr[quality];
    ui.cntlr_job.selectedIndex = Number(cfg.job) - 1; // Careers start at 1.
    ui.cntlr_type.selectedState = isHero ? 'hero' : 'skill';
    ui.cntlr_quality.selectedIndex = color - 1; // Colours start at 1.
    ui.icon = ImagePathUtils.getBattleCard('rogue_card_bg', 1);
    ui.img_banner.icon = ImagePathUtils.getBannercImg(quality);
    ui.img_suggest.visible = isSuggest;
    ui.txt_name.text = cfg.name;
    ui.txt_name.color =
      ColorConstUtils.getColorByQuality(color, /* asText */ true) ?? HeroData.getQualityColor(color);
    ui.txt_desc.text = highlightNumbers(cfg.des);
    // `icon` is the ID of the hero, or the name of the skill's image.
    this._character.show(isHero ? Number(cfg.icon) : undefined);
    ui.loader_skill.url = isHero ? '' : ImagePathUtils.getBattleRogueIcon(cfg.icon);
    if (heroVO) CC_StarHero.of(ui.comp_starNew).refresh(createHeroStars(heroVO.star, quality));
    ui.comp_starNew.visible = Boolean(heroVO);
    ui.comp_level.visible = false; // Offered cards don't show the hero's level.
  }
  clear(): void {
    this._character.clear();
  }
}

export class B_BattleRoguelikeItem extends BattleRoguelikeItem {
  cntlr!: OfferItemCntlr;
  static of(ui: BattleRoguelikeItem): OfferItemCntlr {
    return (ui as B_BattleRoguelikeItem).cntlr;
  }
  override onConstruct(): void {
    super.onConstruct();
    this.cntlr = new OfferItemCntlr(this);
  }
  override dispose(): void {
    this.cntlr?.clear();
    super.dispose();
  }
}

/** Offered cards rise into their place, one after another. */
const CARD_RISE_PX = 40;
const CARD_RISE_MS = 180;
const CARD_DELAY_MS = 60;

/** Offers cards, of which the player picks one. */
class OfferCntlr extends ComponentCntlr<BattleRoguelikeComp, OfferedCard[]> {
  /** 0 in the tutorial battle, where offers can't be refreshed. */
  chapterId = 0;
  private _cardList!: CL_ListComp<OfferedCard, B_BattleRoguelikeItem>;
  /** Remaining refreshes: free ones, and ones with a rewarded ad. */
  private _freeRefreshes = 0;
  private _adRefreshes = 0;
  private _onCardClick: ((card: OfferedCard, index: number) => void) | null = null;
  private _onRefreshClick: ((kind: RefreshKind) => void) | null = null;
  private _onInfoClick: (() => void) | null = null;
  /**
   * True from a choice until the next cards are visible. Taps are ignored meanwhile, so that no one picks an unseen
   * card.
   */
  private _isLocked = true;

  protected override onInited(): void {
    this._cardList = createNonVirtualList(this._ui.list_card, B_BattleRoguelikeItem).onClick(
      (card, _cell, index) => this.lockAndRun(() => this._onCardClick?.(card, index)),
    );
    this._ui.btn_refresh.visible = this._ui.btn_ad.visible = false;
    this._ui.btn_ad.ctrl.selectedState = 'ad';
    this._ui.btn_ad.txt_num.text = 'X'; // A multiplication sign without a number.
    this._ui.btn_refresh.ctrl.selectedState = 'free';
    this._ui.btn_refresh.onClick(() => {
      if (this._freeRefreshes > 0) this.lockAndRun(() => this._onRefreshClick?.(RefreshKind.free));
    });
    const refreshOffer = (): void => {
      // Check again, because another ad may have used the last refresh.
      if (this._adRefreshes > 0) this.lockAndRun(() => this._onRefreshClick?.(RefreshKind.withAd));
    };
    this._ui.btn_ad.onClick(() => {
      if (this._adRefreshes > 0 && !this._isLocked)
        PlatformUtils.playOrSkipAd(refreshOffer, /* onFailure */ null, AdTypeEnum.BATTLE_REFRESH_ROGUE);
    });
    this._ui.btn_helper.onClick(() => this._onInfoClick?.());
  }
  protected override onRefresh(): void {
    this._isLocked = true;
    this._cardList.refresh(this._data);
    const cells = this._cardList.getItemCells();
    // Input stays locked until the last cell is in its final position, so no refresh can start in between. There is
    // always a cell, because the rules skip offers without cards.
    cells.forEach((cell, i) => {
      const isLast = i === cells.length - 1;
      const { y } = cell;
      cell.alpha = 0;
      cell.y = y + CARD_RISE_PX;
      Tween.removeTweens(cell);
      Tween.get(cell)
        .wait(CARD_DELAY_MS * i)
        .to({ alpha: 1, y }, CARD_RISE_MS)
        .call(() => {
          if (!isLast) return;
          // Ignore a tap that began before the card was visible.
          gesture.cancelPress(LayerManager.instance.stage);
          this._isLocked = false;
        });
    });
  }
  private lockAndRun(action: () => void): void {
    if (this._isLocked) return;
    this._isLocked = true;
    action();
  }

  setClickCB(callback: (card: OfferedCard, index: number) => void): void {
    this._onCardClick = callback;
  }
  /** Sets the callback for refreshes. */
  setClickRefreshRogueCB(callback: (kind: RefreshKind) => void): void {
    this._onRefreshClick = callback;
  }
  setHelperClick(callback: () => void): void {
    this._onInfoClick = callback;
  }
  /** Shows the button for free refreshes, and after these the one for refreshes with a rewarded ad. */
  refreshBtn({ used, allowed, remainingWithAd }: RefreshCounts): void {
    if (this.chapterId <= 0) return;
    this._freeRefreshes = allowed - used;
    this._adRefreshes = remainingWithAd;
    const hasFreeRefresh = this._freeRefreshes > 0;
    this._ui.btn_refresh.visible = hasFreeRefresh;
    // Used and allowed refreshes, in the same format as the dice.
    this._ui.btn_refresh.txt_num.text = `X（${used}-${allowed}）`;
    this._ui.btn_ad.visible = remainingWithAd > 0 && !hasFreeRefresh;
  }
  showDiceNum(current: number, max: number): void {
    this._ui.txt_diceNum.text = `(${current}-${max})`;
  }
  clearAni(): void {
    for (const cell of this._cardList.getItemCells()) cell.cntlr.clear();
  }
  protected override onDispose(): void {
    for (const cell of this._cardList.getItemCells()) Tween.removeTweens(cell);
    this._cardList.dispose();
  }
}
export class B_BattleRoguelikeComp extends withCntlr(BattleRoguelikeComp, OfferCntlr) {}

/** Height of the progress bar, which fills from the bottom. */
const BAR_HEIGHT_PX = 463;
/** Distance by which the animation at the top of the filled part overlaps it. */
const HEAD_OVERLAP_PX = 5;

/** Glow on the filled part of the progress bar. */
class TimeEffectCntlr extends ComponentCntlr<BattleRogueTimeEffectComp> {
  private _glow: AnimAvatarWrapper | null = null;

  playEffect(): void {
    if (this._glow) return;
    this._glow = new AnimAvatarWrapper().setAnimAvatar(
      'mc',
      ImagePathUtils.getAniMcPath('rougejindu'),
      'rougejindu',
    );
    this._ui.ani_effect.displayObject.addChild(this._glow);
  }
  setEffectHeight(height: number, seconds = 0): void {
    const mask = this._ui.gp_mask;
    Tween.removeTweens(mask);
    if (seconds > 0) Tween.get(mask).to({ height }, seconds * 1000);
    else mask.height = height;
  }
  protected override onDispose(): void {
    Tween.removeTweens(this._ui.gp_mask);
    this._glow?.destroy();
  }
}
export class B_BattleRogueTimeEffectComp extends withCntlr(BattleRogueTimeEffectComp, TimeEffectCntlr) {}

/** Progress bar for the next offer. */
class OfferTimeCntlr extends ComponentCntlr<BattleRogueTimeComp> {
  /** Animation at the top edge of the filled part. */
  private _head: AnimAvatarWrapper | null = null;

  /** Progress in percent. */
  set value(value: number) {
    this.tweenValue(value, /* seconds */ 0);
  }
  /** Moves the bar to a value. 0 seconds mean without animation. */
  tweenValue(value: number, seconds: number): void {
    if (!this._head) this.createAnimations();
    const filledHeight = (BAR_HEIGHT_PX * value) / 100;
    const y = BAR_HEIGHT_PX - filledHeight + HEAD_OVERLAP_PX;
    const head = this._ui.gp_headEff;
    Tween.removeTweens(head);
    if (seconds > 0) {
      Tween.get(head).to({ y }, seconds * 1000);
      this._ui.bar_rogueTime.tweenValue(value, seconds * 1000);
    } else {
      head.y = y;
      this._ui.bar_rogueTime.value = value;
    }
    B_BattleRogueTimeEffectComp.of(this._ui.comp_effect).setEffectHeight(filledHeight, seconds);
  }
  private createAnimations(): void {
    const path = ImagePathUtils.getAniMcPath('jindutoubu');
    this._head = new AnimAvatarWrapper().setAnimAvatar('mc', path, 'jindutoubu');
    this._ui.gp_headEff.displayObject.addChild(this._head);
    B_BattleRogueTimeEffectComp.of(this._ui.comp_effect).playEffect();
  }
  protected override onDispose(): void {
    Tween.removeTweens(this._ui.gp_headEff);
    this._head?.destroy();
  }
}
export class B_BattleRogueTimeComp extends withCntlr(BattleRogueTimeComp, OfferTimeCntlr) {}
