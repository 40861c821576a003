// Orders for the publishing platform, vouchers, and the offers around them.

import { randomBytes } from 'node:crypto';
import { DAY_MS, DateUtil } from '../../src/base/dateUtil';
import { ActivityData, ConventionShopData, FirstPayData, PayData } from '../../src/data/activityData';
import { Bills, FirstPay, FreePacks, LevelGifts, Recharges } from '../../src/data/cells';
import { Product } from '../../src/data/products';
import { byId } from '../../src/data/tables';
import type { Game } from '../game';
import { Code, type Rules, refuse } from '../net/rules';
import type { Order, Player } from '../player/player';
import { takesPayments } from '../settings';
import { counterOf } from './common/counters';
import { grant, pay } from './common/materials';
import { claimCardReward } from './common/paidCards';
import { claimPass, startPassRound } from './common/passes';
import {
  DIAMONDS_PER_YUAN,
  fulfilPurchase,
  isOffered,
  levelGiftOf,
  limitOf,
  refusalOf,
} from './common/purchases';

const ORDERS_PER_PLAYER = 10_000;
const rechargeStep = byId('addRechargeSetting');

const requireProduct = (id: number) => PayData.getCfgById(id) ?? refuse(`no product ${id}`);
/** What is no longer sold is worth its money in diamonds. */
const DISCONTINUED_PRODUCT = { functionID1: Product.ingots, functionID2: 0, buyLimit: '-1', useProduct: '' };
/** What the player reads before paying: by product, then by its number, 0 for all others. */
const PRODUCT_NAMES: Record<number, string[]> = {
  [Product.card]: ['月卡', '特权卡'],
  [Product.pass]: ['王者通行证', '', '勇士通行证'],
  [Product.goblet]: ['钻石圣杯'],
  [Product.levelGift]: ['章节礼包'],
  [Product.firstPay]: ['三日豪礼'],
};
const productNameOf = (id: number): string => {
  const row = requireProduct(id);
  const { functionID1: kind, functionID2: target, price } = row;
  if (kind === Product.pack) return ActivityData.getActCfgById(target)?.name ?? '礼包';
  return kind === Product.ingots
    ? `${(price / 100) * DIAMONDS_PER_YUAN}钻石`
    : (PRODUCT_NAMES[kind][target] ?? PRODUCT_NAMES[kind][0]);
};

/** Also true if the order was restored from a backup after it had been carried out. */
const isFulfilled = (player: Player, id: number): boolean =>
  player.get(Bills.last).some(({ orderId }) => orderId === id);

/** A player has one order for each product and price at most: whoever asks again pays the one that waits. */
function getOrCreateOrder(player: Player, billId: number, price: number): Order {
  const { profile, uid } = player;
  const known = profile.orders?.find(
    (each) => each.billId === billId && each.price === price && !isFulfilled(player, each.id),
  );
  if (known) return known;
  const idOf = (number: number): number => uid * ORDERS_PER_PLAYER + (number % ORDERS_PER_PLAYER);
  let number = (profile.lastOrder ?? 0) + 1;
  while (isFulfilled(player, idOf(number))) number++;
  const id = idOf(number);
  const made = { id, billId, price, sign: randomBytes(12).toString('hex') };
  profile.lastOrder = number;
  profile.orders = [...(profile.orders ?? []), made];
  return made;
}

/**
 * A paid order is carried out once, and stays paid when the platform says so again. Its own sign proves it, or the yuan
 * that a platform has got.
 */
export function confirmOrder(game: Game, id: number, proof: string | number): boolean {
  const uid = Math.floor(id / ORDERS_PER_PLAYER);
  const player = Number.isSafeInteger(uid) ? game.player(uid) : null;
  if (!player) return false;
  const { profile } = player;
  if (isFulfilled(player, id)) return true;
  // Whatever was ordered waits until it is paid.
  if (!profile.orders?.some((each) => each.id === id))
    return (id % ORDERS_PER_PLAYER || ORDERS_PER_PLAYER) <= (profile.lastOrder ?? 0);
  let paid = false;
  game.runForPlayer(uid, `order ${id}`, (context) => {
    const { profile } = context.player;
    const order = profile.orders!.find((each) => each.id === id)!;
    const { billId, price = requireProduct(billId).price } = order;
    if (proof !== order.sign && proof !== price / 100) refuse('not paid');
    profile.orders = profile.orders!.filter((each) => each !== order);
    fulfilPurchase(
      context,
      { ...DISCONTINUED_PRODUCT, ...PayData.getCfgById(billId), id: billId, price },
      id,
      false,
    );
    paid = true;
  });
  return paid;
}

export const paymentRules = {
  GenGetOrderInfo(context, { billId }) {
    const { player, world } = context;
    if (!takesPayments(world.settings)) refuse('no platform vouches for payments');
    const row = requireProduct(billId);
    const refusal = refusalOf(context, row);
    if (refusal) refuse(refusal);
    const { id: orderId, sign } = getOrCreateOrder(player, billId, row.price);
    return {
      payParam: JSON.stringify({
        orderId,
        sign,
        price: row.price / 100,
        productName: productNameOf(billId),
        billId,
      }),
    };
  },
  GenBuyByVoucher(context, { billId }) {
    const row = requireProduct(billId);
    const refusal = refusalOf(context, row);
    if (refusal || !row.useProduct || row.useProduct === '-1') refuse(refusal ?? 'only for money');
    pay(context, row.useProduct);
    fulfilPurchase(context, row, 0, true);
  },

  TakeMonthCardDailyReward(context, { monthCardType }) {
    const reward = claimCardReward(context.player, monthCardType, context.now);
    return { reward: grant(context, reward ?? refuse('nothing from this card today')) };
  },

  PassportTakeReward(context, { passportId }) {
    return { reward: grant(context, claimPass(context.player, passportId) || refuse('nothing to take')) };
  },
  PassportReset({ player }, { passportId }) {
    if (!startPassRound(player, passportId)) refuse('no new round yet');
  },

  FirstPayTakeReward(context) {
    const { player, now } = context;
    const paid = player.get(FirstPay.payTime);
    const taken = player.get(FirstPay.claimedDays);
    const days = (DateUtil.getLocalDayStartTime(now) - DateUtil.getLocalDayStartTime(paid)) / DAY_MS + 1;
    const row = FirstPayData.firstPayBasicCfg[taken];
    if (paid === 0 || taken >= days || !row) return refuse('nothing to take today');
    player.set(FirstPay.claimedDays, taken + 1);
    return { reward: grant(context, row.itemId) };
  },
  TakeAccumulateRechargeReward(context, { rewardId }) {
    const { player } = context;
    const row = rechargeStep(rewardId) ?? refuse(`no reward ${rewardId}`);
    const taken = player.get(Recharges.at(row.activityID));
    const paid = counterOf(player, ActivityData.getRechargeCfg(row.activityID)!.taskType);
    if (taken.includes(rewardId) || paid < row.need) refuse(`reward ${rewardId} can't be taken`);
    player.set(Recharges.at(row.activityID), [...taken, rewardId]);
    return { reward: grant(context, row.reward) };
  },
  ChooseChapterRewardIndex({ player, now }, { packageId, rewardIndex }) {
    const own = levelGiftOf(player, packageId);
    if (own?.gift.buyFlag !== 0 || own.gift.endTime <= now) return refuse(`no gift ${packageId}`);
    player.set(LevelGifts.at(own.id), {
      ...own.gift,
      rewardIndex,
    });
  },

  /** Packs that cost nothing, or a video. */
  BuyCommonPackage(context, { packageId }) {
    const { player, now } = context;
    const row = ActivityData.getActCfgById(packageId);
    const offer = ConventionShopData.getConventionShopItem(packageId);
    if (!row || !offer || row.typeParameter > 0) return refuse(`no free pack ${packageId}`);
    if (!isOffered(player, packageId)) refuse('not on offer now', Code.CLOSED);
    const { cell, most } = limitOf(player, offer.buyLimit, packageId, packageId, now);
    const taken = player.get(FreePacks.at(cell));
    if (taken >= most) refuse('taken often enough');
    player.set(FreePacks.at(cell), taken + 1);
    return { rewards: grant(context, row.reward) };
  },
} satisfies Rules;
