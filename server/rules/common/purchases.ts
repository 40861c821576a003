// Limits and effects of purchased products.

import type { DeepReadonly } from '../../../src/base/ids';
import { ActivityDateCheckUtil, OfferDateCheckUtil } from '../../../src/data/activityTime';
import { GenBuyLimitUtils, LimitPeriod, parseBuyLimit } from '../../../src/data/buyLimits';
import { FeatureId } from '../../../src/data/features';
import { diamonds } from '../../../src/data/items';
import { MaterialType } from '../../../src/data/materialType';
import { PackKind, PaidCardType, PlatformPack, ProductKind } from '../../../src/data/products';
import type { ShopProductRow } from '../../../src/data/rows';
import { ActivityData, GemGobletData, LevelGiftData, ShopData } from '../../../src/data/shopData';
import {
  Fashions,
  FirstPay,
  FreePacks,
  type LevelGift,
  LevelGifts,
  PiggyBank,
  PopupOffers,
  PurchaseCounts,
  Purchases,
  WeeklyTarget,
} from '../../../src/data/storedValues';
import { byId, rowsOf, splitList } from '../../../src/data/tables';
import { Clock } from '../../clock';
import { getZones } from '../../content';
import type { RequestContext, TransactionContext } from '../../net/requestContext';
import type { Player } from '../../player/player';
import { addTaskProgress, TaskType } from './counters';
import { grant, joinRewards, parseItems } from './materials';
import { isFeatureUnlocked } from './modules';
import { extendCard } from './paidCards';
import { unlockedTracks, unlockTrack } from './passes';

export const DIAMONDS_PER_YUAN = 10;
/** Profile frame that comes with the monthly card. */
const KNIGHT_FRAME = 206;
/** Number of recent purchases that are stored for players who may not have been notified yet. */
const MAX_RECENT_PURCHASES = 10;
/** A purchased offer is stored as expired this long ago, because the client's clock may be behind. */
const EXPIRY_TOLERANCE_MS = 60_000;

const paidCardRow = byId('monthlyCardBasic');

/** Returns the start of an activity's current period for this player, or null if it isn't active. */
function findPeriodStart(
  player: Player,
  activity: number,
  dateChecker = ActivityDateCheckUtil,
): number | null {
  const serverOpenTime = getZones().find(({ zoneId }) => zoneId === player.zone)?.startTime ?? 0;
  const state = dateChecker.checkUserActivityTime(activity, undefined, {
    serverOpenTime,
    createTime: Clock.clampToNow(player.createdAt),
  });
  return state.isOpen ? state.curLoopStartTime : null;
}

/** Features by pack or kind of pack. These packs are offered only if the feature is unlocked. */
const PACK_FEATURES: Partial<Record<number, FeatureId>> = {
  [PackKind.daily]: FeatureId.GiftDaily,
  [PackKind.weekly]: FeatureId.GiftWeekly,
  [PackKind.monthly]: FeatureId.GiftMonthly,
  [PackKind.heroesWeek]: FeatureId.WeeklyTarget,
  [PackKind.mineWeek]: FeatureId.WeeklyTarget,
  [PlatformPack.sidebar]: FeatureId.EntryReward,
};

/** Whether the player can see and get a pack now. */
export function isOffered(player: Player, packId: number): boolean {
  const kind = ActivityData.getActCfgById(packId)?.activityTypeID ?? 0;
  const feature = PACK_FEATURES[packId] ?? PACK_FEATURES[kind];
  if (feature && !isFeatureUnlocked(player, feature)) return false;
  // Each weekly target has its own kind of packs. Both have the same ID.
  if (feature === FeatureId.WeeklyTarget && player.get(WeeklyTarget.targetId) !== kind) return false;
  const isLimitedInTime = ActivityData.getActivityOpenDataItem(packId) !== undefined;
  return !isLimitedInTime || findPeriodStart(player, packId, OfferDateCheckUtil) !== null;
}

/** Columns of a product, or of a free pack, which has no `functionID2`. */
type LimitedRow = Pick<ShopProductRow, 'id' | 'buyLimit'> & { functionID2?: number };

/**
 * Returns the ID of the counter for purchases in the current period. The ID of the row itself belongs to a counter that never
 * restarts.
 */
function getCounterId(player: Player, row: LimitedRow, period: number, now: number): number {
  const { id } = row;
  if (period !== LimitPeriod.activity) return GenBuyLimitUtils.getDataId(period, id, now) ?? id;
  // A free pack is its own activity.
  const periodStart = findPeriodStart(player, row.functionID2 ?? id);
  return periodStart === null ? id : GenBuyLimitUtils.getDataIdActivity(id, periodStart);
}

/** Returns the purchase limit, and the ID of the counter to compare with it. */
export function getPurchaseLimit(
  player: Player,
  row: LimitedRow,
  now: number,
): { counterId: number; limit: number } {
  const { period, maxCount } = parseBuyLimit(row.buyLimit);
  return { counterId: getCounterId(player, row, period, now), limit: maxCount };
}

/** Counters with this ID or higher count the purchases of a single period. */
const FIRST_PERIOD_ID = 1e9;

/** Deletes the purchase counts of past periods. */
export function removeExpiredPurchaseCounts(player: Player, now: number): void {
  for (const [counters, rows] of [
    [FreePacks, rowsOf('conventionShopItemsSetting')],
    [PurchaseCounts, rowsOf('shopProductSetting')],
  ] as const) {
    const currentIds = rows.map((row) => getPurchaseLimit(player, row, now).counterId);
    for (const id of player.ids(counters))
      if (id >= FIRST_PERIOD_ID && !currentIds.includes(id)) player.set(counters.byId(id), null);
  }
}

export function findLevelGift(
  player: Player,
  packageId: number,
): { id: number; gift: DeepReadonly<LevelGift> } | null {
  for (const [id, gift] of player.entries(LevelGifts)) {
    if (gift.packageId === packageId) return { id, gift };
  }
  return null;
}

/** Returns the pushed offer that contains a product. Products without one are always available. */
const offerOf = (row: ShopProductRow): number | undefined =>
  rowsOf('pushGiftSetting').find(({ productID }) => productID === row.id)?.id;

const containsOwnedFashion = (player: Player, packId: number): boolean =>
  parseItems(ActivityData.getActCfgById(packId)?.reward ?? '').some(
    ({ materialType, materialId }) =>
      materialType === MaterialType.FASHION && player.has(Fashions.byId(materialId)),
  );

/**
 * Returns true if the player already owns the product, or can't get it yet. `functionID1` is its kind, and `functionID2` the
 * ID of the card, track, pack or gift that it contains.
 */
function isUnavailable(
  player: Player,
  { functionID1: kind, functionID2: contentId }: ShopProductRow,
): boolean {
  switch (kind) {
    case ProductKind.pack:
      return containsOwnedFashion(player, contentId);
    case ProductKind.pass:
      return unlockedTracks(player).includes(contentId);
    case ProductKind.piggyBank:
      // Only a full piggy bank can be bought.
      return player.get(PiggyBank.diamondCount) < GemGobletData.basicCfg.limitNum;
    case ProductKind.levelGift:
      // The gift was already bought, or the player hasn't reached its level yet.
      return findLevelGift(player, contentId)?.gift.buyFlag !== 0;
    default:
      return false;
  }
}

/** Returns true if the purchase limit is reached, or the product isn't available to the player. */
function isSoldOut({ player, now }: RequestContext, row: ShopProductRow): boolean {
  const { counterId, limit } = getPurchaseLimit(player, row, now);
  return player.get(PurchaseCounts.byId(counterId)) >= limit || isUnavailable(player, row);
}

/** Returns the reason why a product can't be bought now, or null if it can. */
export function findPurchaseError(context: RequestContext, row: ShopProductRow): string | null {
  const { player, now } = context;
  const { functionID1: kind, functionID2: contentId } = row;
  if (isSoldOut(context, row)) return 'sold out, or not available yet';
  if (kind === ProductKind.pack && !isOffered(player, contentId)) return 'not on offer now';
  const offerId = offerOf(row);
  if (offerId && (player.get(PopupOffers.byId(offerId))?.packageEndTime ?? 0) <= now)
    return 'the offer has ended';
  if (kind === ProductKind.levelGift && findLevelGift(player, contentId)!.gift.endTime <= now)
    return 'the gift has ended';
  return null;
}

const diamondsFor = ({ price }: ShopProductRow): string => diamonds((price / 100) * DIAMONDS_PER_YUAN);

/** Applies the effect of a product, and returns its reward text. */
type ProductEffect = (context: TransactionContext, row: ShopProductRow) => string;

/** Effects by `functionID1`. `functionID2` is the card, track, pack or gift that the product contains. */
const productEffects: Partial<Record<number, ProductEffect>> = {
  [ProductKind.diamonds]({ player }, row) {
    // Each amount has a second product, which grants twice the diamonds.
    const isDoubled = ShopData.getGoldShopItemCfgs().some(
      ({ multipleProductID }) => multipleProductID === row.id,
    );
    if (!isDoubled) return diamondsFor(row);
    const usedBonuses = player.get(Purchases.usedFirstPurchaseBonuses);
    player.set(Purchases.usedFirstPurchaseBonuses, usedBonuses | ShopData.getDoubledBit(row.id));
    return joinRewards(diamondsFor(row), diamondsFor(row));
  },
  [ProductKind.card]({ player, now }, { functionID2: card }) {
    extendCard(player, card, now);
    return joinRewards(
      paidCardRow(card)?.firstReward ?? '',
      card === PaidCardType.month ? `${MaterialType.PROFILE_FRAME}:${KNIGHT_FRAME}:1` : '',
    );
  },
  [ProductKind.pass]({ player }, { functionID2: track }) {
    unlockTrack(player, track);
    return '';
  },
  [ProductKind.pack]({ player, now }, row) {
    // A purchased offer expires immediately.
    const packageId = offerOf(row);
    if (packageId)
      player.set(PopupOffers.byId(packageId), { packageId, packageEndTime: now - EXPIRY_TOLERANCE_MS });
    return ActivityData.getActCfgById(row.functionID2)?.reward ?? '';
  },
  [ProductKind.piggyBank]({ player }) {
    const storedDiamonds = player.get(PiggyBank.diamondCount);
    player.set(PiggyBank.diamondCount, 0);
    return diamonds(storedDiamonds);
  },
  [ProductKind.levelGift]({ player }, { functionID2: packageId }) {
    // The gift exists, because otherwise the product would be sold out.
    const { id, gift } = findLevelGift(player, packageId)!;
    player.set(LevelGifts.byId(id), { ...gift, buyFlag: 1 });
    const row = LevelGiftData.getGiftCfg(packageId);
    if (!row) return '';
    const choices = splitList(row.choiceReward);
    return joinRewards(row.basicReward, choices[gift.rewardIndex ?? 0]);
  },
  [ProductKind.firstPay]({ player, now }) {
    player.set(FirstPay.payTime, now);
    return '';
  },
};
const grantProduct = (context: TransactionContext, row: ShopProductRow): string =>
  productEffects[row.functionID1]?.(context, row) ?? '';

/** Payment for a purchase. Players pay with money, which has an `orderId`, or with a voucher. */
interface Payment {
  orderId?: number;
  /** True if the player has paid with a voucher. */
  useProduct?: boolean;
}

/** Grants a purchased product, counts the purchase and notifies the client. */
export function fulfilPurchase(
  context: TransactionContext,
  row: ShopProductRow,
  { orderId = 0, useProduct = false }: Payment = {},
): void {
  // If the player has received the product since the order, the money is converted to diamonds.
  const productReward = isSoldOut(context, row) ? diamondsFor(row) : grantProduct(context, row);
  countPurchase(context, row);
  const reward = grant(context, productReward);
  addRecentPurchase(context.player, { billId: row.id, orderId, reward });
  if (!useProduct) addTaskProgress(context, TaskType.recharge, Math.floor(row.price / 100));
  pushPurchase(context, row, { orderId, useProduct, reward });
}

function countPurchase({ player, now }: TransactionContext, row: ShopProductRow): void {
  const { counterId } = getPurchaseLimit(player, row, now);
  for (const counter of [Purchases.byId(row.id), PurchaseCounts.byId(counterId)])
    player.set(counter, player.get(counter) + 1);
}

function addRecentPurchase(
  player: Player,
  purchase: { billId: number; orderId: number; reward: string },
): void {
  const recentPurchases = player.get(Purchases.recentPurchases);
  const number = (recentPurchases.at(-1)?.number ?? 0) + 1;
  player.set(
    Purchases.recentPurchases,
    [...recentPurchases, { number, ...purchase }].slice(-MAX_RECENT_PURCHASES),
  );
}

function pushPurchase(
  { player, server }: TransactionContext,
  row: ShopProductRow,
  { orderId, useProduct, reward }: Required<Payment> & { reward: string },
): void {
  server.push(player.uid, 'on_PushBillPaySucc', {
    billId: row.id,
    orderId,
    // Order ID of the platform. This server uses its own.
    tolvOrderId: String(orderId),
    useProduct: Number(useProduct),
  });
  if (!reward) return;
  // Push the reward last, so that it is shown above the purchase confirmation.
  server.push(player.uid, 'on_PushRechargeReward', {
    // Clients use neither ID. The first field is too small for order IDs.
    orderId: 0,
    chargeConfigId: row.functionID1 === ProductKind.diamonds ? row.functionID2 : 0,
    reward,
  });
}
