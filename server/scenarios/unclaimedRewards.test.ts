// Rewards that a player has earned or paid for aren't lost when their time expires, and are granted once.

import { expect, it, vi } from 'vitest';
import { DAY_MS, DateUtil, MINUTE_MS } from '../../src/base/dateUtil';
import { Currency } from '../../src/data/items';
import { PaidCardType, PermitsGroup, ProductKind } from '../../src/data/products';
import { Level, Mails, Money, PaidCards, Passes, Purchases, TaskProgress } from '../../src/data/storedValues';
import { rowsOf } from '../../src/data/tables';
import type { LeafName } from '../../src/game/badges/badges';
import { Clock } from '../clock';
import { hasUnclaimedReward } from '../rules/common/mail';
import { joinRewards } from '../rules/common/materials';
import { fulfilPurchase } from '../rules/common/purchases';
import { BADGE_ACTIONS, getBadgeLeaves, isDue } from '../testing/badges';
import { startClient } from '../testing/client';
import { createTestGame, getLastLevel } from '../testing/game';
import { countItems, describeChanges } from '../testing/ownedItems';
import { restoreValues } from '../testing/saves';
import { openScreens } from '../testing/screens';

const HAS_COSTS = 'costs something';
const EXPIRES = 'is only available on that day, or in that week or month';
/** Badges whose actions aren't checked, with the reason. */
const EXCLUDED_BADGES: Partial<Record<LeafName, string>> = {
  HERO_CAN_STAR_UP: HAS_COSTS,
  CASTLE_CAN_LEVEL_UP_ITEM: HAS_COSTS,
  CASTLE_SKILL_CAN_LEVEL_UP_ITEM: HAS_COSTS,
  FURNACE_ECO: HAS_COSTS,
  FURNACE_BATTLE: HAS_COSTS,
  LOTTERY_ITEM: HAS_COSTS,
  LOTTERY_TREASURE_ITEM: HAS_COSTS,
  LOBBY_BTN_BARTENDER: HAS_COSTS,
  EQUIP_SMITHING: HAS_COSTS,
  GEM_INLAY: HAS_COSTS,
  MINECAVE_BTN_ITEM: EXPIRES,
  FREE_GOODS: EXPIRES,
  WEEKLY_TARGET: EXPIRES,
  SIGN_IN: EXPIRES,
  TODAY_SIGN_IN: EXPIRES,
  GIFT_DAILY: EXPIRES,
  GIFT_WEEKLY: EXPIRES,
  GIFT_MONTHLY: EXPIRES,
  LOBBY_BTN_MEDAL: EXPIRES,
  FRIENDPHYSICAL: EXPIRES,
};
/** A year, a month, a week and a day start at the same time. */
const NEW_YEAR = Date.parse('2029-01-01T00:00+08:00');
const COUNTERS = 300;

Clock.move(NEW_YEAR - MINUTE_MS - Clock.now());
const game = createTestGame();
game.change((context) => {
  const { player } = context;
  player.set(Level.lastWonLevel, getLastLevel());
  player.set(Level.stars, Array(getLastLevel()).fill(2));
  for (const row of rowsOf('shopProductSetting')) fulfilPurchase(context, row);
  player.set(Purchases.recentPurchases, []);
  for (let id = 1; id < COUNTERS; id++) player.set(TaskProgress.byId(id), 1000);
});
const client = startClient(game);
openScreens(game);
// Makes the contents of all chests equal.
vi.spyOn(Math, 'random').mockReturnValue(0.5);

function claimAll(): Map<string, number> {
  const before = countItems(game.player);
  for (const leaf of getBadgeLeaves())
    if (!EXCLUDED_BADGES[leaf.name] && isDue(leaf)) BADGE_ACTIONS[leaf.name](leaf.item ?? 0);
  return new Map([...countItems(game.player)].map(([key, count]) => [key, count - (before.get(key) ?? 0)]));
}
const restore = (savedValues: ReturnType<typeof game.player.serializeValues>): void =>
  game.change(({ player }) => restoreValues(player, savedValues));

it.each([
  { when: 'a moment after the end of the year', ms: 2 * MINUTE_MS },
  { when: 'weeks later', ms: 40 * DAY_MS },
])('players who return $when get everything that they could have claimed', ({ ms }) => {
  // Claim half of the tasks.
  for (const taskId of [1, 2, 3]) game.ask('DailyTaskComplete', { taskId });
  game.change(({ player }) => {
    const half = Object.fromEntries(rowsOf('energyPassportActivityId').map(({ id }) => [id, 5 * id]));
    player.set(Passes.byId(1), { ...player.get(Passes.byId(1)), passportRewardInfo: half });
  });
  const savedValues = game.player.serializeValues();
  const before = claimAll();
  expect(before.size).toBeGreaterThan(20);
  restore(savedValues);
  Clock.move(ms);
  client.wait();
  expect(describeChanges(claimAll(), before)).toBe('');
  restore(savedValues);
});

it("claimed rewards aren't mailed again", () => {
  const savedValues = game.player.serializeValues();
  claimAll();
  Clock.move(40 * DAY_MS);
  client.wait();
  const mailed = game.player
    .entries(Mails)
    .flatMap(([, mail]) => (mail.et > Clock.now() && hasUnclaimedReward(mail) ? [mail.t, mail.a] : []));
  expect(mailed).toEqual([]);
  restore(savedValues);
});

/** Claims the gold in mails and in the pass. The daily rewards in this test contain none. */
function claimGold(): number {
  const count = (): number => game.player.get(Money.byId(Currency.gold));
  const before = count();
  game.ask('PassportTakeReward', { passportId: PermitsGroup.Physical });
  const mailIds = game.player.entries(Mails).flatMap(([id, mail]) => (hasUnclaimedReward(mail) ? id : []));
  if (mailIds.length > 0) game.ask('GenGetMailReward', { mailIds });
  return count() - before;
}

it.each([{ days: [40] }, { days: [-400] }, { days: [3, 40] }, { days: [-400, -400] }])(
  'a pass with one track grants all rewards once, even if the clock was wrong by $days days',
  ({ days }) => {
    const visit = (move: number): void => {
      Clock.move(move * DAY_MS);
      game.restart();
      game.ask('GenGetUserInfo');
    };
    const points = TaskProgress.byId(Number(rowsOf('energyPassportBasic')[0].resetNeed.split(':')[0]));
    const track = rowsOf('shopProductSetting').find(({ functionID1 }) => functionID1 === ProductKind.pass)!;
    Clock.move(DateUtil.getNextMonthZeroTime(Clock.now()) - Clock.now());
    visit(1);
    game.change((context) => fulfilPurchase(context, track));
    claimGold();
    game.change(({ player }) => {
      player.set(points, 1000);
      for (const id of player.ids(Mails)) player.set(Mails.byId(id), null);
    });
    const savedValues = game.player.serializeValues();
    const expectedGold = claimGold();
    expect(expectedGold).toBeGreaterThan(0);
    restore(savedValues);
    let claimedGold = 0;
    for (const [i, away] of days.entries()) {
      visit(away);
      if (i === days.length - 1) claimedGold += claimGold();
      visit(-away);
    }
    for (const _visit of [1, 2, 3]) {
      visit(25);
      claimedGold += claimGold();
    }
    expect(claimedGold).toBe(expectedGold);
  },
);

it('a monthly card grants 30 rewards, and mails unclaimed ones together', () => {
  const cards = rowsOf('shopProductSetting').filter(({ functionID1 }) => functionID1 === ProductKind.card);
  const getCardMails = (): string[] =>
    game.player
      .entries(Mails)
      .flatMap(([, mail]) => (hasUnclaimedReward(mail) && mail.et > Clock.now() ? mail.a : []));
  const buy = (): void =>
    game.change((context) => {
      for (const row of cards) fulfilPurchase(context, row);
    });
  const claim = (): boolean =>
    game.ask('TakeMonthCardDailyReward', { monthCardType: PaidCardType.month }).result === 0;
  const advanceDays = (days: number): void => {
    Clock.move(days * DAY_MS);
    game.ask('GenGetUserInfo');
  };
  game.change(({ player }) => {
    for (const { id } of rowsOf('monthlyCardBasic')) player.set(PaidCards.byId(id), null);
    for (const id of player.ids(Mails)) player.set(Mails.byId(id), null);
  });
  advanceDays(1);
  buy();
  let claimedCount = 0;
  for (let day = 0; day <= 30; day++) {
    if (day % 10 !== 5 && claim()) claimedCount++;
    advanceDays(day < 30 ? 1 : 0);
  }
  const { cycleReward } = rowsOf('monthlyCardBasic').find(({ id }) => id === PaidCardType.month)!;
  expect([claimedCount, getCardMails()]).toEqual([27, [joinRewards(cycleReward, cycleReward, cycleReward)]]);
  // All rewards of the old card are used up. A new card grants its first reward immediately.
  expect(claim()).toBe(false);
  buy();
  expect(claim()).toBe(true);
  // A clock that is far behind for two days doesn't delete mails.
  for (const days of [-2000, 1, 1999]) advanceDays(days);
  expect(getCardMails()).toHaveLength(1);
});
