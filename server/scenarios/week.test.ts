import { afterEach, beforeEach, expect, it } from 'vitest';
import { DAY_MS, DateUtil, HOUR_MS } from '../../src/base/dateUtil';
import { BuyStaminaData } from '../../src/data/featureData';
import { Item } from '../../src/data/items';
import { Buffs, Level, Mails, Money, Settings, SignIn, TaskProgress } from '../../src/data/storedValues';
import { Clock } from '../clock';
import { setQuiet } from '../log';
import { countOf, parseItems } from '../rules/common/materials';
import { spendStamina } from '../rules/common/stamina';
import { createTestGame, type TestGame } from '../testing/game';

let game: TestGame;
beforeEach(() => {
  setQuiet(true);
  // Start on a Monday morning.
  Clock.move(DateUtil.getNextWeekZeroTime(Clock.now()) + 9 * HOUR_MS - Clock.now());
  game = createTestGame();
  game.ask('GenGetUserInfo');
});
afterEach(() => {
  game.close();
  setQuiet(false);
});

/** Returns the player's data as a client knows them that has only received pushes. */
function clientView(): Record<string, Record<string, string>> {
  const view: Record<string, Record<string, string>> = {};
  for (const { dataType, dataId, dataValue } of game.pushes('on_PushUserGenDataChange')) {
    view[dataType] ??= {};
    if (dataValue === '') delete view[dataType][dataId];
    else view[dataType][dataId] = dataValue;
  }
  return Object.fromEntries(Object.entries(view).filter(([, values]) => Object.keys(values).length > 0));
}
const ask: typeof game.ask = (name, request = {}) => {
  const reply = game.ask(name, request);
  expect(clientView()).toEqual(game.player.serializeValues());
  return reply;
};
const isSuccess = (name: Parameters<typeof game.ask>[0], request: object = {}): boolean =>
  ask(name, request).result === 0;
const stamina = (): number => countOf(game.player, 2, Item.stamina);
const spend = (count: number): void => game.change((context) => spendStamina(context, count));
const wait = (ms: number): void => {
  Clock.move(ms);
  ask('EnergyCheckAndRecover');
};

it('stamina regenerates up to its limit, and more can be bought', () => {
  const { staminaToplimit: limit, restoreTime, purchaseRestore } = BuyStaminaData.basicCfg;
  const periodMs = restoreTime * 60_000;
  spend(40);
  expect(stamina()).toBe(limit - 40);
  wait(30 * periodMs);
  expect(stamina()).toBe(limit - 10);
  // Partial regeneration periods aren't lost.
  wait(periodMs / 2);
  wait(periodMs / 2);
  expect(stamina()).toBe(limit - 9);
  wait(DAY_MS / 2);
  expect(stamina()).toBe(limit);
  // No time is saved up while stamina is full.
  spend(1);
  wait(1000);
  expect(stamina()).toBe(limit - 1);

  expect(ask('EnergyBuyReward', { adFlag: 0 }).reward).toBe(purchaseRestore);
  const max = limit - 1 + parseItems(purchaseRestore)[0].count;
  wait(HOUR_MS);
  expect(stamina()).toBe(max);
  spend(max + 1);
  expect(stamina()).toBe(max);
  expect(game.player.state.level).toBeGreaterThan(1);
});

it('a week: daily resets run, rewards come once, settings stay, rented items expire', () => {
  expect(ask('GenGetMailReward', { mailIds: [1] }).bonus).toContain('1:2:100');
  expect(isSuccess('GenGetMailReward', { mailIds: [1] })).toBe(false);
  expect(isSuccess('GenUserChangeSettingItem', { settingKey: 1, item: '{"music":"30\\"%"}' })).toBe(true);
  game.player.set(Level.lastWonLevel, 10);
  game.player.set(Money.byId(2), 100_000);
  const weekly = { shopItemId: 109, buyNum: 1 };
  expect(isSuccess('ShopBuy', weekly)).toBe(true);

  for (let day = 1; day <= 7; day++) {
    expect([day, isSuccess('UserSign'), isSuccess('UserSign')]).toEqual([day, true, false]);
    expect([
      day,
      isSuccess('DailyTaskComplete', { taskId: 1 }),
      isSuccess('DailyTaskComplete', { taskId: 1 }),
    ]).toEqual([day, true, false]);
    const gift = { shopItemId: 101, buyNum: 1 };
    expect([isSuccess('ShopBuy', gift), isSuccess('ShopBuy', gift), isSuccess('ShopBuy', gift)]).toEqual([
      true,
      true,
      false,
    ]);
    expect(isSuccess('ShopBuy', weekly)).toBe(false);
    expect(isSuccess('TakeDailyShareReward')).toBe(true);
    // The daily buff has expired or continues, but there is never a second one.
    expect(game.player.ids(Buffs)).toHaveLength(1);
    if (day === 4) game.restart();
    wait(DAY_MS);
  }
  expect(isSuccess('ShopBuy', weekly)).toBe(true);
  expect(game.player.get(SignIn.weekNumber)).toBe(2);

  wait(DAY_MS);
  expect(isSuccess('GenUserTimeMatExpired', { materialType: 8 })).toBe(true);
  expect(game.player.ids(Buffs)).toEqual([]);
  game.restart();
  expect(game.player.get(Settings.byId(1))).toBe('{"music":"30\\"%"}');
});

it('several days of absence count as one', () => {
  game.player.set(Level.lastWonLevel, 10);
  game.player.set(Money.byId(2), 100_000);
  for (let i = 0; i < 5; i++) ask('EnergyBuyReward', { adFlag: 0 });
  expect(isSuccess('EnergyBuyReward', { adFlag: 0 })).toBe(false);
  const mailIds = game.player.ids(Mails);
  wait(45 * DAY_MS);
  expect(isSuccess('EnergyBuyReward', { adFlag: 0 })).toBe(true);
  // Logged in on two days, and the monthly counter has restarted.
  expect([
    game.player.get(TaskProgress.byId(1)),
    game.player.get(TaskProgress.byId(101)),
    game.player.get(TaskProgress.byId(201)),
  ]).toEqual([2, 1, 1]);
  // Mails expire after 30 days.
  expect(isSuccess('GenGetMailReward', { mailIds })).toBe(false);
});
