// Tells the player what he lacks for a price.

import { BonusItem, BonusWrapper } from '../../base/bonus';
import type { FeatureId } from '../../base/ids';
import { ModuleId } from '../../data/features';
import type { UIObject } from '../../engine/ui/uiObject';
import type { UIText } from '../../engine/ui/uiText';
import { GameModuleMgr } from '../framework/gameModuleMgr';
import { ServiceMgr } from '../framework/serviceMgr';
import { formatCount } from './counts';
import { smallIcon } from './materials';
import { showTip } from './tips';

export type Cost = string | BonusItem | BonusItem[] | BonusWrapper | null | undefined;
type CostArgs = [cost: Cost, id?: undefined, count?: undefined] | [type: number, id: number, count: number];

/** Screens that close when the player goes to get what is missing. */
export const screensToClose: FeatureId[] = [];

function itemsOf([cost, id, count]: CostArgs): BonusItem[] {
  if (!cost) return [];
  if (typeof cost === 'number') return [BonusItem.parseFromTypeIdCount(cost, id!, count!)];
  if (Array.isArray(cost)) return cost;
  if (cost instanceof BonusItem) return [cost];
  return (cost instanceof BonusWrapper ? cost : BonusWrapper.parseFromString(cost, true)).getAllBonuses();
}
const findMissing = (...cost: CostArgs): BonusItem | undefined =>
  itemsOf(cost).find(
    ({ materialType, materialId, count }) => ServiceMgr.me.getMaterialCount(materialType, materialId) < count,
  );

/**
 * Greys a button while its price can't be paid. It can be pressed all the same, and tells what is missing then. `dot`
 * is shown while the price can be paid; it is null for buttons whose dot has other reasons.
 */
export function setPayable(
  button: { grayed: boolean; comp_redPoint?: { visible: boolean } },
  payable: boolean,
  dot: { visible: boolean } | null | undefined = button.comp_redPoint,
): void {
  button.grayed = !payable;
  if (dot) dot.visible = payable;
}

/** The colours of prices on buttons and on paper. */
export const PriceColors = {
  button: { enough: '#ffffff', short: '#ff8c7a' },
  paper: { enough: '#8a4a1c', short: '#d9304a' },
};
/** Writes a price, which is red while it can't be paid. */
export function showPrice(
  label: { text: string | null; color: string },
  price: BonusItem,
  { enough, short } = PriceColors.button,
): void {
  label.text = formatCount(price.count);
  label.color = findMissing(price) ? short : enough;
}

/** Writes a price on a button, with its icon. Both together stand in the middle. */
export function showIconPrice(icon: UIObject, label: UIText, price: BonusItem): void {
  showPrice(label, price);
  icon.icon = smallIcon(price);
  const gap = label.x - icon.x;
  icon.x = Math.round((icon.parent!.width - gap - label.textWidth) / 2);
  label.x = icon.x + gap;
}

export const MatNotEnoughUtil = {
  checkMatEnough: (...cost: CostArgs): boolean => !findMissing(...cost),
  /** Whether something is missing. If so, the player is told. */
  tryShowMatNotEnough(...cost: CostArgs): boolean {
    const short = Boolean(findMissing(...cost));
    if (short) showTip('物品不足');
    return short;
  },
  /** The same, but the player is shown where to find the first missing material. */
  tryShowMatWayNotEnough(...cost: CostArgs): boolean {
    const item = findMissing(...cost);
    if (!item) return false;
    if (item.material?.defineData?.access) GameModuleMgr.me.openModule(ModuleId.ItemWay, item);
    else showTip(`${item.material?.name ?? ''}不足`);
    return true;
  },
  /** The same, but when the player goes to get it, these screens close too. */
  tryShowMatWayNotEnoughEx(screens: readonly FeatureId[], ...cost: BonusItem[]): boolean {
    screensToClose.splice(0, screensToClose.length, ...screens);
    const short = MatNotEnoughUtil.tryShowMatWayNotEnough(cost);
    if (!GameModuleMgr.me.isOpen(ModuleId.ItemWay)) screensToClose.length = 0;
    return short;
  },

  // Unused so far: for prices of several materials.
  tryShowMoreMatNotEnough: (cost: Cost): boolean => MatNotEnoughUtil.tryShowMatNotEnough(cost),
};
