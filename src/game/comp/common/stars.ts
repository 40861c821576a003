// Indicators of strength: rows of stars, and power.

import { HeroData } from '../../../data/heroData';
import type { UIDynamicImage } from '../../../engine/ui/uiDynamicImage';
import { C_PowerNum, C_Star, C_StarHero, C_StarNum } from '../../ui/Common';
import { itemUrl } from '../../utils/itemUrl';
import { StringUtils } from '../../utils/stringUtils';
import { ComponentCntlr, getNumberedChildren, withCntlr } from '../componentCntlr';

export const Star_Type = { Hero: 0, Item: 1 } as const;

interface StarRowData {
  /** Number of lit stars. */
  curr?: number;
  /** Number of visible stars, lit or not. */
  max?: number;
  /** Total stars of the hero, which determine the colour. */
  sum?: number;
  starType?: number;
}

const ITEM_STAR = itemUrl('Common/ZhangJie-XingXing-Liang');
const MAX_STARS = 5;
/** Number of stars from which heroes have another colour of unlit stars. */
const SECOND_COLOR_STARS = 7;
const STAR_WIDTH = 23;
const STAR_OVERLAP = 8;

/**
 * Returns the data for a hero's row of stars. Stars are grouped in tiers with separate icons, and the row only shows the
 * stars of the current tier.
 */
export function createHeroStars(star: number, quality: number): StarRowData {
  const sum = star || 1;
  return { curr: HeroData.getOffsetNewStar(sum, quality), max: HeroData.getNewStarMax(sum), sum };
}
export const NO_STARS: StarRowData = { curr: 0, max: 0 };
interface RowState {
  litCount: number;
  /** Number of visible stars, lit or not. */
  starCount: number;
  /** Icon of lit stars. */
  icon: string;
}
/** Returns the row for an item or a level. Levels can have 0 lit stars, unlike heroes. */
const getItemRow = ({ curr = 1, max = curr }: StarRowData): RowState => ({
  litCount: curr,
  starCount: max,
  icon: ITEM_STAR,
});

/** Base class of star rows. Subclasses define how a record is displayed. */
abstract class StarRowCntlr<U extends C_Star | C_StarHero> extends ComponentCntlr<U, StarRowData> {
  protected _isGrayed = false;
  private _hasAutoWidth = false;

  protected abstract getRowState(record: StarRowData): RowState;
  protected abstract drawStar(image: UIDynamicImage, icon: string, lit: boolean, totalStars: number): void;

  protected override onRefresh(): void {
    const record = this._data ?? NO_STARS;
    const { litCount, starCount, icon } = this.getRowState(record);
    for (const [index, image] of getNumberedChildren(this._ui, 'img_', MAX_STARS).entries()) {
      image.visible = index < starCount;
      if (image.visible) this.drawStar(image, icon, index < litCount, record.sum ?? 0);
    }
    const visibleCount = Math.min(starCount, MAX_STARS);
    if (this._hasAutoWidth) this._ui.width = visibleCount * STAR_WIDTH - (visibleCount - 1) * STAR_OVERLAP;
  }
  /** Whether the width of the row follows the number of stars. */
  set aotoWidth(isOn: boolean) {
    this._hasAutoWidth = isOn;
  }

  // All below is unused so far, meant for grayed out stars.
  set grayed(isGrayed: boolean) {
    if (isGrayed === this._isGrayed) return;
    this._isGrayed = isGrayed;
    if (this._data) this.onRefresh();
  }
}

/** Stars of a hero, whose icon depends on their tier. */
class HeroStarCntlr extends StarRowCntlr<C_StarHero> {
  protected override onInited(): void {
    this.aotoWidth = true;
  }
  protected getRowState(record: StarRowData): RowState {
    if (record.starType === Star_Type.Item) return getItemRow(record);
    const { curr, max, sum = 1 } = record;
    const stars = curr || 1;
    const starCount = max ?? stars;
    const litCount = starCount > 0 ? HeroData.transformNewStarNum(stars, starCount) : 0;
    return { litCount, starCount, icon: itemUrl(`Common/${HeroData.getHeroStarNewUIUrl(sum)}`) };
  }
  protected drawStar(image: UIDynamicImage, icon: string, lit: boolean, totalStars: number): void {
    const unlitIcon = totalStars < SECOND_COLOR_STARS ? 'Common/Star_gray1' : 'Common/Star_gray2';
    image.url = lit ? icon : itemUrl(unlitIcon);
  }
}
/** Stars of a hero, whose icon changes after every five stars. */
class StarCntlr extends StarRowCntlr<C_Star> {
  protected getRowState(record: StarRowData): RowState {
    if (record.starType === Star_Type.Item) return getItemRow(record);
    const stars = record.curr || 1;
    const litCount = HeroData.transformStarNum2UINum(stars);
    const icon = itemUrl(`Common/${HeroData.getHeroStarUIUrl(stars)}`);
    return { litCount, starCount: record.max ?? litCount, icon };
  }
  protected drawStar(image: UIDynamicImage, icon: string, lit: boolean): void {
    image.url = icon;
    image.grayed = this._isGrayed || !lit;
  }
}
/** One star with a number instead of a row. */
class StarNumCntlr extends ComponentCntlr<C_StarNum, StarRowData> {
  protected override onRefresh(): void {
    const { curr, max = MAX_STARS, sum } = this._data;
    this._ui.txt_num.text = `*${HeroData.transformNewStarNum(curr || 1, max)}`;
    this._ui.img_star.url = itemUrl(`Common/${HeroData.getHeroStarNewUIUrl(sum || 1)}`);
  }
}
/** Power of a hero or a team. Large numbers are abbreviated. */
class PowerCntlr extends ComponentCntlr<C_PowerNum, number> {
  protected override onRefresh(): void {
    this._ui.txt_num.text = StringUtils.processCountStr(this._data);
  }
}

export class CC_Star extends withCntlr(C_Star, StarCntlr) {}
export class CC_StarHero extends withCntlr(C_StarHero, HeroStarCntlr) {}
export class CC_StarNum extends withCntlr(C_StarNum, StarNumCntlr) {}
export class CC_PowerNum extends withCntlr(C_PowerNum, PowerCntlr) {}
