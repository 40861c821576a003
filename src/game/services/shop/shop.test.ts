import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { DAY_MS, DateUtil, HOUR_MS, MINUTE_MS } from '../../../base/dateUtil';
import { setErrorSink } from '../../../base/report';
import { FeatureId } from '../../../data/features';
import { FloatTipsManager } from '../../../framework/panels/floatTips';
import { PlatformEventUtills } from '../../../projectCore/platform/platformEvents';
import { FirstPayService } from '../offers/firstPayService';
import { GiftActivityService } from '../offers/giftActivityService';
import { ServiceKit } from '../testing/serviceKit';
import { BillService } from './billService';
import { PrivilegeCardService } from './privilegeCardService';
import { ShopService } from './shopService';

/** 10:00 in UTC+8, the time zone of the game. */
const NOW = Date.UTC(2026, 0, 15, 2);
beforeEach(() => void vi.spyOn(DateUtil, 'getServerTimeInMs').mockReturnValue(NOW));
afterEach(() => vi.restoreAllMocks());

test('goods: free first, then for an ad, then for gold, with a cooldown and a limit', () => {
  const kit = new ServiceKit(
    {
      shopBasicSetting: [
        { ID: 7, type: 1 },
        { ID: 8, type: 2 },
      ],
      shopItemsSetting: [
        { id: 1, shopId: 7, needItems: '-1#-2#1:1:50', buyLimit: 3, buyRefresh: 30 },
        { id: 2, shopId: 8, needItems: '1:1:50', buyLimit: -1, buyRefresh: 0 },
      ],
    },
    {
      28: {
        7: { shopId: 7, shopItemList: [1, 99], shopItemBuyInfoMap: {} },
        8: { shopId: 8, shopItemList: [2], shopItemBuyInfoMap: {} },
      },
    },
  );
  const shop = kit.start(new ShopService());
  const state = (): unknown[] => [
    shop.checkGoodsIsFree(1),
    shop.checkGoodsIsNeedAd(1),
    shop.getGoodsCoolingTime(1),
    shop.hasReachedLimit(1),
    shop.checkHaveFreeGoods(),
  ];
  const setPurchases = (buyNum: number): void => {
    const purchase = { shopItemId: 1, buyNum, buyTime: NOW - 10 * MINUTE_MS };
    kit.push(28, 7, { shopId: 7, shopItemList: [1], shopItemBuyInfoMap: { 1: purchase } });
  };
  expect(state()).toEqual([true, false, 0, false, true]);
  setPurchases(1);
  expect(state()).toEqual([false, true, 0, false, true]);
  setPurchases(2);
  expect(state()).toEqual([false, false, 20 * MINUTE_MS, false, false]);
  setPurchases(3);
  expect(state()).toEqual([false, false, 20 * MINUTE_MS, true, false]);
  expect(shop.hasReachedLimit(2)).toBe(false);

  const rewards: string[] = [];
  shop.buyShopItem(2, 3, (_result, reward) => rewards.push(reward.bonusWrapperToString()));
  expect(kit.sent[0]).toMatchObject({ id: '_28_1', request: { shopItemId: 2, buyNum: 3 } });
  kit.sent[0].answer({ result: 0, reward: '2:5:3' });
  expect(rewards).toEqual(['2:5:3']);
});

test('players learn that the server has refused an order', () => {
  setErrorSink(() => {});
  const showTip = vi.spyOn(FloatTipsManager.instance, 'addFloatTips').mockImplementation(() => {});
  vi.stubGlobal('game_js_vars', { funcPlatformPay() {} });
  const kit = new ServiceKit({ shopProductSetting: [{ id: 1 }] });
  kit.start(new BillService()).pay(1);
  kit.sent[0].answer({ result: -1 });
  expect(showTip).toHaveBeenCalledOnce();
  vi.unstubAllGlobals();
  setErrorSink(null);
});

test('the platform hears of payments for any product, but not of vouchers', () => {
  const report = vi.spyOn(PlatformEventUtills, 'postDouyinEventPay').mockReturnValue();
  vi.stubGlobal('game_js_vars', {});
  const purchase = (number: number, orderId: number) => ({ number, billId: 20001, orderId, reward: '' });
  const kit = new ServiceKit(
    { shopProductSetting: [{ id: 20001, price: 3000 }] },
    { 34: { 2: [purchase(1, 0), purchase(2, 77)] } },
  );
  kit.fakeService(FeatureId.GiftActivity, { getPackReward: () => ({ itemCount: 1 }) });
  kit.start(new BillService());
  expect(report.mock.calls).toEqual([[30]]);
  vi.unstubAllGlobals();
});

test('cards: one reward a day until they expire', () => {
  const card = (endTime: number, lastTakeRewardTime: number) => ({ endTime, lastTakeRewardTime });
  const kit = new ServiceKit(
    { monthlyCardBasic: [{ id: 2, buff: '13:500#4:100#13:250' }] },
    {
      201: {
        1: card(NOW + DAY_MS, NOW - 9 * HOUR_MS),
        2: card(NOW + DAY_MS, NOW - 11 * HOUR_MS),
      },
    },
  );
  const cards = kit.start(new PrivilegeCardService());
  expect([1, 2, 3].map((type) => cards.checkCardActived(type))).toEqual([true, true, false]);
  expect([1, 2, 3].map((type) => cards.checkCardHaveReward(type))).toEqual([false, true, false]);
  expect(cards.getCardBuffValue(2, 13)).toBe(750);
  kit.lockedFeatures.add(FeatureId.Shop);
  expect(cards.checkCardHaveReward(2)).toBe(false);
});

test('free packs: on an unlocked page, free for the next purchase, and not used up today', () => {
  const pack = (id: number, buyLimit: string, buyType: string) => ({ id, buyLimit, buyType });
  const kit = new ServiceKit({
    activitySetting: [
      { id: 1, activityTypeID: 1, typeParameter: 0 },
      { id: 2, activityTypeID: 2, typeParameter: 0 },
      { id: 3, activityTypeID: 1, typeParameter: 68 },
    ],
    conventionShopItemsSetting: [pack(1, '1:2', '-1:0#-2:0'), pack(2, '-1', '-2:0'), pack(3, '-1', '-1:0')],
  });
  kit.lockedFeatures.add(FeatureId.GiftWeekly);
  const gifts = kit.start(new GiftActivityService());
  expect([gifts.hasFreePack(1), gifts.hasFreePack(2)]).toEqual([true, false]);
  kit.lockedFeatures.clear();
  kit.push(208, 100 * DateUtil.getLocalDayStartTime(NOW) + 1, 2);
  expect([gifts.hasFreePack(1), gifts.hasFreePack(2)]).toEqual([false, true]);
  expect([gifts.hasBuyActivityGiftFull(1), gifts.hasBuyActivityGiftFull(2)]).toEqual([true, false]);
  vi.mocked(DateUtil.getServerTimeInMs).mockReturnValue(NOW + DAY_MS);
  expect(gifts.hasFreePack(1)).toBe(true);
});

test('first payment: one reward per day, and the popup returns once after a lost battle', () => {
  const payTime = DateUtil.getLocalDayStartTime(NOW) - 10 * MINUTE_MS;
  const kit = new ServiceKit(
    { firstRechargeSetting: [{ id: 1 }, { id: 2 }, { id: 3 }], activitySetting: [], shopProductSetting: [] },
    { 204: { 1: payTime, 2: 1 } },
  );
  const battles = kit.fakeService(FeatureId.BattleEvent);
  const offer = kit.start(new FirstPayService());
  expect([offer.maxGetRewardCount, offer.haveReward]).toEqual([2, true]);
  expect([offer.needPopup, offer.needPopup]).toEqual([true, true]);
  const needsPopupAfter = (isDefeat: boolean): boolean => {
    offer.onPopupOpened();
    battles.dispatchEventWith('BE_AFTER_END_BATTLE_EVENT', { isWin: false, isDefeat });
    return offer.needPopup;
  };
  expect([needsPopupAfter(false), needsPopupAfter(true), needsPopupAfter(true)]).toEqual([
    false,
    true,
    false,
  ]);
  vi.mocked(DateUtil.getServerTimeInMs).mockReturnValue(NOW + 9 * DAY_MS);
  expect(offer.maxGetRewardCount).toBe(3);
  kit.push(204, 2, 3);
  expect(offer.canOpenModule()).toBe(false);
});
