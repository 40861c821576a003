// Displays prices, and tells the player which materials are missing.

import { BonusItem, BonusWrapper } from '../../base/bonus';
import { FeatureId } from '../../data/features';
import type { UIObject } from '../../engine/ui/uiObject';
import type { UIText } from '../../engine/ui/uiText';
import { GameModuleMgr } from '../registry/gameModuleMgr';
import { ServiceMgr } from '../registry/serviceMgr';
import { formatCount } from './counts';
import { getSmallIcon, getSources } from './materials';
import { showToast } from './toasts';

/** Text such as "1:2:50#2:7:1", with the type, ID and count of each material, or the same in parsed form. */
export type Cost = string | BonusItem | BonusItem[] | BonusWrapper | null | undefined;
/** A cost, or the type, ID and count of one material. */
type CostArgs =
  [cost: Cost, id?: undefined, count?: undefined] | [materialType: number, id: number, count: number];

/** Screens to close when the player leaves to get the missing material. */
export const screensToClose: FeatureId[] = [];

function toBonusItems([cost, id, count]: CostArgs): BonusItem[] {
  if (!cost) return [];
  const isMaterialType = typeof cost === 'number';
  if (isMaterialType) return [BonusItem.parseFromTypeIdCount(cost, id!, count!)];
  if (Array.isArray(cost)) return cost;
  if (cost instanceof BonusItem) return [cost];
  return (cost instanceof BonusWrapper ? cost : BonusWrapper.parseOrEmpty(cost)).getAllBonuses();
}
const findMissingItem = (...cost: CostArgs): BonusItem | undefined =>
  toBonusItems(cost).find(
    ({ materialType, materialId, count }) => ServiceMgr.me.getMaterialCount(materialType, materialId) < count,
  );

/** Text colours of prices on buttons and on light backgrounds. */
export const PriceColors = {
  onButton: { enoughColor: '#ffffff', insufficientColor: '#ff8c7a' },
  onLight: { enoughColor: '#8a4a1c', insufficientColor: '#d9304a' },
};
/** Shows a price, in red if the player can't pay it. */
export function showPrice(
  label: { text: string | null; color: string },
  price: BonusItem,
  { enoughColor, insufficientColor } = PriceColors.onButton,
): void {
  label.text = formatCount(price.count);
  label.color = findMissingItem(price) ? insufficientColor : enoughColor;
}

/** Shows a price with its icon on a button, and centres both. */
export function showIconPrice(icon: UIObject, label: UIText, price: BonusItem): void {
  showPrice(label, price);
  icon.icon = getSmallIcon(price);
  const offset = label.x - icon.x;
  icon.x = Math.round((icon.parent!.width - offset - label.textWidth) / 2);
  label.x = icon.x + offset;
}

/** Checks whether the player can pay a price. Functions that start with `try` also show what is missing. */
export const MatNotEnoughUtil = {
  checkMatEnough: (...cost: CostArgs): boolean => !findMissingItem(...cost),
  /** Returns true if something is missing, and tells the player. */
  tryShowMatNotEnough(...cost: CostArgs): boolean {
    const isMissing = Boolean(findMissingItem(...cost));
    if (isMissing) showToast('物品不足');
    return isMissing;
  },
  /** Like `tryShowMatNotEnough`, but shows where to get the first missing material. */
  tryShowMatWayNotEnough(...cost: CostArgs): boolean {
    const item = findMissingItem(...cost);
    if (!item) return false;
    if (getSources(item)) GameModuleMgr.me.openModule(FeatureId.ItemWay, item);
    else showToast(`${item.material?.name ?? ''}不足`);
    return true;
  },
  /** Like `tryShowMatWayNotEnough`, but also closes these screens when the player leaves to get the material. */
  tryShowMatWayNotEnoughEx(screens: readonly FeatureId[], ...cost: BonusItem[]): boolean {
    screensToClose.length = 0;
    screensToClose.push(...screens);
    const isMissing = MatNotEnoughUtil.tryShowMatWayNotEnough(cost);
    if (!GameModuleMgr.me.isOpen(FeatureId.ItemWay)) screensToClose.length = 0;
    return isMissing;
  },

  // All below is unused so far, meant for prices of several materials.
  tryShowMoreMatNotEnough: (cost: Cost): boolean => MatNotEnoughUtil.tryShowMatNotEnough(cost),
};
