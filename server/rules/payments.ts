// Orders, purchases with vouchers, and their rewards.

import { DAY_MS, DateUtil } from '../../src/base/dateUtil';
import { ProductKind } from '../../src/data/products';
import { ActivityData, ConventionShopData, FirstPayData, PayData } from '../../src/data/shopData';
import { FirstPay, FreePacks, LevelGifts, RechargeRewards } from '../../src/data/storedValues';
import { byId } from '../../src/data/tables';
import type { GameServer } from '../game';
import { logLine } from '../log';
import type { RequestContext } from '../net/requestContext';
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
/** Replaces the row of a product that is no longer sold. Its price is converted to diamonds. */
const DISCONTINUED_PRODUCT = {
  functionID1: ProductKind.diamonds,
  functionID2: 0,
  buyLimit: '-1',
  useProduct: '',
};
/** Names that are shown before the payment, by kind of product and `functionID2`. Index 0 is the default. */
const PRODUCT_NAMES: Record<number, string[]> = {
  [ProductKind.card]: ['月卡', '特权月卡'],
  [ProductKind.pass]: ['王者通行证', '', '勇士通行证'],
  [ProductKind.piggyBank]: ['钻石圣杯'],
  [ProductKind.levelGift]: ['庆功礼包'],
  [ProductKind.firstPay]: ['三日豪礼'],
};
const productNameOf = (id: number): string => {
  const row = requireProduct(id);
  const { functionID1: kind, functionID2: target, price } = row;
  if (kind === ProductKind.pack) return ActivityData.getActCfgById(target)?.name ?? '礼包';
  return kind === ProductKind.diamonds
    ? `${(price / 100) * DIAMONDS_PER_YUAN}钻石`
    : (PRODUCT_NAMES[kind][target] ?? PRODUCT_NAMES[kind][0]);
};

/**
 * Creates an order for each attempt to pay, and returns its ID. Platforms may reject a repeated ID, and a second payment may
 * start before the first one is confirmed. The ID is the time, so that it stays unique after a backup was restored.
 */
function createOrder({ player, now, server }: RequestContext, billId: number, price: number): number {
  const { db } = server.store;
  const unpaidOrders = 'SELECT id FROM orders WHERE uid = ? AND fulfilledAt IS NULL';
  const doubleTappedSql = `${unpaidOrders} AND billId = ? AND ABS(id - ?) < ${DOUBLE_TAP_MS}`;
  const doubleTappedOrder = db.get<{ id: number }>(doubleTappedSql, player.uid, billId, now);
  if (doubleTappedOrder) return doubleTappedOrder.id;
  let id = now;
  while (db.get('SELECT 1 FROM orders WHERE id = ?', id)) id++;
  db.run('INSERT INTO orders (id, uid, billId, price) VALUES (?, ?, ?, ?)', id, player.uid, billId, price);
  const excessOrders = `${unpaidOrders} ORDER BY id DESC LIMIT -1 OFFSET ${MAX_UNPAID_ORDERS}`;
  db.run(`DELETE FROM orders WHERE id IN (${excessOrders})`, player.uid);
  return id;
}

/**
 * Fulfils an order for which the platform has received `paidAmount`, in yuan. Returns true if the player has received the
 * purchase, also when it is confirmed again.
 */
export function confirmOrder(game: GameServer, id: number, paidAmount: number): boolean {
  const { db } = game.store;
  const order = db.get<PaymentOrder>('SELECT * FROM orders WHERE id = ?', id);
  if (order?.fulfilledAt) return true;
  const error = order
    ? game.runForPlayer(order.uid, `order ${id}`, (context) => {
        const { billId } = order;
        const price = order.price ?? requireProduct(billId).price;
        if (paidAmount !== price / 100) throwRequestError(`${paidAmount} instead of ${price / 100} yuan`);
        db.run('UPDATE orders SET fulfilledAt = CURRENT_TIMESTAMP WHERE id = ?', id);
        fulfilPurchase(
          context,
          { ...DISCONTINUED_PRODUCT, ...PayData.getCfgById(billId), id: billId, price },
          { orderId: id },
        );
      }).error
    : new Error('unknown order');
  // The player may have paid, so the operator must be able to find out why nothing was delivered.
  if (error) logLine('payment not confirmed', `order ${id}, ${paidAmount} yuan: ${(error as Error).message}`);
  return !error;
}

export const paymentHandlers = {
  GenGetOrderInfo(context, { billId }) {
    const { server } = context;
    if (!takesPayments(server.settings)) throwRequestError('no platform to confirm payments');
    const row = requireProduct(billId);
    const purchaseError = findPurchaseError(context, row);
    if (purchaseError) throwRequestError(purchaseError);
    return {
      payParam: JSON.stringify({
        orderId: createOrder(context, billId, row.price),
        price: row.price / 100,
        productName: productNameOf(billId),
        billId,
      }),
    };
  },
  /** Buys a product for vouchers. `useProduct` is the price, and empty or "-1" if only money is accepted. */
  GenBuyByVoucher(context, { billId }) {
    const row = requireProduct(billId);
    const purchaseError = findPurchaseError(context, row);
    if (purchaseError || !row.useProduct || row.useProduct === '-1')
      throwRequestError(purchaseError ?? 'only for money');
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
    if (payTime === 0 || claimedDays >= availableRewards || !row)
      return throwRequestError('nothing to claim today');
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
      return throwRequestError(`no gift ${packageId}`);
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
    if (!row || !offer || row.typeParameter > 0) return throwRequestError(`no free pack ${packageId}`);
    if (!isOffered(player, packageId)) throwRequestError('not on offer now', ResultCode.UNAVAILABLE);
    const { counterId, limit } = getPurchaseLimit(player, offer.buyLimit, packageId, packageId, now);
    const claimedCount = player.get(FreePacks.byId(counterId));
    if (claimedCount >= limit) throwRequestError('purchase limit reached');
    player.set(FreePacks.byId(counterId), claimedCount + 1);
    return { rewards: grant(context, row.reward) };
  },
} satisfies RequestHandlers;
