// Orders, purchases with vouchers, and their rewards.

import { DAY_MS, DateUtil } from '../../src/base/dateUtil';
import { PaidCardType, ProductKind } from '../../src/data/products';
import type { ShopProductRow } from '../../src/data/rows';
import { ActivityData, ConventionShopData, FirstPayData, PayData } from '../../src/data/shopData';
import { FirstPay, FreePacks, LevelGifts, RechargeRewards } from '../../src/data/storedValues';
import { byId } from '../../src/data/tables';
import type { GameServer } from '../game';
import { logLine } from '../log';
import type { RequestContext, TransactionContext } from '../net/requestContext';
import { type RequestHandlers, ResultCode, throwRequestError } from '../net/requestHandler';
import { takesPayments } from '../settings';
import { counterOf } from './common/counters';
import { grant, pay } from './common/materials';
import { claimCardReward } from './common/paidCards';
import { claimPass, startPassRound } from './common/passes';
import {
  DIAMONDS_PER_YUAN,
  findLevelGift,
  findPurchaseError,
  fulfilPurchase,
  getPurchaseLimit,
  isOffered,
} from './common/purchases';

interface PaymentOrder {
  id: number;
  uid: number;
  billId: number;
  /** Price at the time of the order, in 0.01 yuan. Null in orders of early versions. */
  price: number | null;
  fulfilledAt: string | null;
}

/** Two taps on a price within this time are one attempt to pay. */
const DOUBLE_TAP_MS = 2000;
/** Limit of stored unpaid orders per player, so that nobody can fill the disk. */
const MAX_UNPAID_ORDERS = 1000;
const rechargeRow = byId('addRechargeSetting');

const requireProduct = (id: number) => PayData.getCfgById(id) ?? throwRequestError(`no product ${id}`);
/** Returns a product. Throws if the player can't buy it now. */
function requireAvailableProduct(context: RequestContext, id: number): ShopProductRow {
  const row = requireProduct(id);
  const purchaseError = findPurchaseError(context, row);
  if (purchaseError) throwRequestError(purchaseError);
  return row;
}
/** Replaces the row of a product that is no longer sold. Its price is converted to diamonds. */
const DISCONTINUED_PRODUCT = {
  functionID1: ProductKind.diamonds,
  functionID2: 0,
  buyLimit: '-1',
  useProduct: '',
};
/** Track of the monthly pass that costs less than the other one. */
const BASIC_TRACK = 2;

/** Returns the name that is shown before the payment. `functionID2` is the card, track or pack that the product contains. */
function productNameOf({ functionID1: kind, functionID2: contentId, price }: ShopProductRow): string {
  switch (kind) {
    case ProductKind.diamonds:
      return `${(price / 100) * DIAMONDS_PER_YUAN}钻石`;
    case ProductKind.card:
      return contentId === PaidCardType.privilege ? '特权月卡' : '月卡';
    case ProductKind.pass:
      return contentId === BASIC_TRACK ? '勇士通行证' : '王者通行证';
    case ProductKind.piggyBank:
      return '钻石圣杯';
    case ProductKind.levelGift:
      return '庆功礼包';
    case ProductKind.firstPay:
      return '三日豪礼';
    default:
      return ActivityData.getActCfgById(contentId)?.name ?? '礼包';
  }
}

/**
 * Creates an order for each attempt to pay, and returns its ID. Platforms may reject a repeated ID, and a second payment may
 * start before the first one is confirmed. The ID is the time, so that it stays unique after a backup was restored.
 */
function createOrder({ player, now, server }: RequestContext, billId: number, price: number): number {
  const { db } = server.store;
  const doubleTappedOrder = db.get<{ id: number }>(
    `SELECT id FROM orders
    WHERE uid = ? AND fulfilledAt IS NULL AND billId = ? AND ABS(id - ?) < ${DOUBLE_TAP_MS}`,
    player.uid,
    billId,
    now,
  );
  if (doubleTappedOrder) return doubleTappedOrder.id;
  let id = now;
  while (db.get('SELECT 1 FROM orders WHERE id = ?', id)) id++;
  db.run('INSERT INTO orders (id, uid, billId, price) VALUES (?, ?, ?, ?)', id, player.uid, billId, price);
  // Deletes the oldest unpaid orders above the limit.
  db.run(
    `DELETE FROM orders WHERE id IN (
      SELECT id FROM orders WHERE uid = ? AND fulfilledAt IS NULL
      ORDER BY id DESC LIMIT -1 OFFSET ${MAX_UNPAID_ORDERS}
    )`,
    player.uid,
  );
  return id;
}

/** Grants a paid order. `paidAmount` is in yuan. */
function fulfilOrder(context: TransactionContext, order: PaymentOrder, paidAmount: number): void {
  const { id, billId } = order;
  const price = order.price ?? requireProduct(billId).price;
  if (paidAmount !== price / 100) throwRequestError(`${paidAmount} instead of ${price / 100} yuan`);
  context.server.store.db.run('UPDATE orders SET fulfilledAt = CURRENT_TIMESTAMP WHERE id = ?', id);
  const row = PayData.getCfgById(billId) ?? DISCONTINUED_PRODUCT;
  // The price may have changed since the order.
  fulfilPurchase(context, { ...row, id: billId, price }, { orderId: id });
}

/**
 * Fulfils an order for which the platform has received `paidAmount`, in yuan. Returns true if the player has received the
 * purchase, also when it is confirmed again.
 */
export function confirmOrder(game: GameServer, id: number, paidAmount: number): boolean {
  const order = game.store.db.get<PaymentOrder>('SELECT * FROM orders WHERE id = ?', id);
  if (order?.fulfilledAt) return true;
  const error = order
    ? game.runForPlayer(order.uid, `order ${id}`, (context) => fulfilOrder(context, order, paidAmount)).error
    : new Error('unknown order');
  // The player may have paid, so the operator must be able to find out why nothing was delivered.
  if (error) logLine('payment not confirmed', `order ${id}, ${paidAmount} yuan: ${(error as Error).message}`);
  return !error;
}

export const paymentHandlers = {
  GenGetOrderInfo(context, { billId }) {
    const { server } = context;
    if (!takesPayments(server.settings)) throwRequestError('no platform to confirm payments');
    const row = requireAvailableProduct(context, billId);
    return {
      payParam: JSON.stringify({
        orderId: createOrder(context, billId, row.price),
        price: row.price / 100,
        productName: productNameOf(row),
        billId,
      }),
    };
  },
  /** Buys a product for vouchers. `useProduct` is the price, and empty or "-1" if only money is accepted. */
  GenBuyByVoucher(context, { billId }) {
    const row = requireAvailableProduct(context, billId);
    if (!row.useProduct || row.useProduct === '-1') throwRequestError('only for money');
    pay(context, row.useProduct);
    fulfilPurchase(context, row, { useProduct: true });
  },

  TakeMonthCardDailyReward(context, { monthCardType }) {
    const reward = claimCardReward(context.player, monthCardType, context.now);
    return { reward: grant(context, reward ?? throwRequestError('no card reward today')) };
  },

  PassportTakeReward(context, { passportId }) {
    return {
      reward: grant(context, claimPass(context.player, passportId) || throwRequestError('nothing to claim')),
    };
  },
  PassportReset({ player }, { passportId }) {
    if (!startPassRound(player, passportId)) throwRequestError('no new round yet');
  },

  /** After the first payment, there is one reward per day. */
  FirstPayTakeReward(context) {
    const { player, now } = context;
    const payTime = player.get(FirstPay.payTime);
    const claimedDays = player.get(FirstPay.claimedDays);
    const availableRewards =
      (DateUtil.getLocalDayStartTime(now) - DateUtil.getLocalDayStartTime(payTime)) / DAY_MS + 1;
    const row = FirstPayData.firstPayBasicCfg[claimedDays];
    if (payTime === 0 || claimedDays >= availableRewards || !row) throwRequestError('nothing to claim today');
    player.set(FirstPay.claimedDays, claimedDays + 1);
    return { reward: grant(context, row.itemId) };
  },
  TakeAccumulateRechargeReward(context, { rewardId }) {
    const { player } = context;
    const row = rechargeRow(rewardId) ?? throwRequestError(`no reward ${rewardId}`);
    const claimedIds = player.get(RechargeRewards.byId(row.activityID));
    const paidAmount = counterOf(player, ActivityData.getRechargeCfg(row.activityID)!.taskType);
    if (claimedIds.includes(rewardId) || paidAmount < row.need)
      throwRequestError(`reward ${rewardId} can't be claimed`);
    player.set(RechargeRewards.byId(row.activityID), [...claimedIds, rewardId]);
    return { reward: grant(context, row.reward) };
  },
  /** Stores which reward a gift will contain. The protocol limits `rewardIndex` to the five choices. */
  ChooseChapterRewardIndex({ player, now }, { packageId, rewardIndex }) {
    const levelGift = findLevelGift(player, packageId);
    if (levelGift?.gift.buyFlag !== 0 || levelGift.gift.endTime <= now)
      throwRequestError(`no gift ${packageId}`);
    player.set(LevelGifts.byId(levelGift.id), {
      ...levelGift.gift,
      rewardIndex,
    });
  },

  /** Grants packs that are free or require a rewarded ad. */
  BuyCommonPackage(context, { packageId }) {
    const { player, now } = context;
    const row = ActivityData.getActCfgById(packageId);
    const offer = ConventionShopData.getConventionShopItem(packageId);
    // `typeParameter` is the price in yuan.
    if (!row || !offer || row.typeParameter > 0) throwRequestError(`no free pack ${packageId}`);
    if (!isOffered(player, packageId)) throwRequestError('not on offer now', ResultCode.UNAVAILABLE);
    const { counterId, limit } = getPurchaseLimit(player, offer, now);
    const claimedCount = player.get(FreePacks.byId(counterId));
    if (claimedCount >= limit) throwRequestError('purchase limit reached');
    player.set(FreePacks.byId(counterId), claimedCount + 1);
    return { rewards: grant(context, row.reward) };
  },
} satisfies RequestHandlers;
