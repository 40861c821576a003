// After one visit with a wrong clock, the game continues as if the player had been absent.

import { expect, it, vi } from 'vitest';
import { DAY_MS, DateUtil, HOUR_MS } from '../../src/base/dateUtil';
import { FeatureId } from '../../src/data/features';
import { Item } from '../../src/data/items';
import { ProductKind } from '../../src/data/products';
import {
  Items,
  Level,
  Mine,
  PaidCards,
  Passes,
  TaskProgress,
  WeeklyTarget,
} from '../../src/data/storedValues';
import { rowsOf } from '../../src/data/tables';
import { serviceOf } from '../../src/game/registry/serviceMgr';
import { Clock } from '../clock';
import type { Player } from '../player/player';
import { sendMail } from '../rules/common/mail';
import { grant } from '../rules/common/materials';
import { findPublicPlayer, getPublicInfo } from '../rules/common/publicProfiles';
import { fulfilPurchase } from '../rules/common/purchases';
import { startScheduler } from '../scheduler';
import { startClient } from '../testing/client';
import { createTestGame, getLastLevel, type TestGame } from '../testing/game';
import { openScreens } from '../testing/screens';
import { clickEverything } from '../testing/screenTour';

const AHEAD = 400 * DAY_MS;
/** Expiry times of items stay, and order IDs. The player never waits for them. */
const KEPT_TIMES = /^(3|4|41|201|207):.*(expiredTime|endTime)$|^16:.*[ce]t$|orderId$/;

const FOREVER = 1e14;
/** Rewards that can be claimed at least once a day. */
const DAILY: [Parameters<TestGame['ask']>[0], object][] = [
  ['UserSign', {}],
  ['DailyTaskComplete', { taskId: 1 }],
  ['AdventureTakeReward', { adventureId: 1 }],
  ['RefreshMercenaryInfo', {}],
  ['TakeDailyShareReward', {}],
  ['ShopBuy', { shopItemId: 101, buyNum: 1 }],
  ['GenChatSendPublic', { channelType: 1, msg: 'hello', chatType: 0, chatExt: '' }],
];

// Start on a Tuesday morning.
Clock.move(DateUtil.getNextWeekZeroTime(Clock.now()) + DAY_MS + 9 * HOUR_MS - Clock.now());
const game = createTestGame();
game.change((context) => {
  context.player.set(Level.lastWonLevel, getLastLevel());
  context.player.set(PaidCards.byId(2), { endTime: Clock.now() + 90 * DAY_MS, lastTakeRewardTime: 0 });
  context.player.set(Mine.recoverTime, context.now);
  grant(context, '1:1:1000000#1:2:1000000');
});
const absentClient = game.join('sleeper');
absentClient.ask('GenGetUserInfo');
game.ask('GenCopyUserGenData', { srcUserId: game.uid, destUserId: absentClient.uid });
const client = startClient(game);
openScreens(game);
vi.spyOn(serviceOf('BattleEventService'), 'enterBattle').mockImplementation(() => {});

/** Returns the stored values and fields with times later than the rules allow. */
function findFutureTimes(player: Player, now: number): string[] {
  const found: string[] = [];
  const search = (value: unknown, path: string): void => {
    if (typeof value === 'number' && value > now + 31 * DAY_MS && value < FOREVER) found.push(path);
    if (typeof value === 'object' && value)
      for (const [name, part] of Object.entries(value)) search(part, `${path}.${name}`);
  };
  for (const [type, values] of Object.entries(player.serializeValues()))
    for (const [id, text] of Object.entries(values)) search(JSON.parse(text), `${type}:${id}`);
  return found;
}

it('after a visit with the clock ahead, nothing waits for a wrong date', () => {
  const now = Clock.now();
  client.wait(AHEAD);
  clickEverything(
    FeatureId.Lobby,
    () => client.wait(),
    (_name, _button, press) => {
      press();
      client.wait();
    },
  );
  for (const [name, request] of DAILY) game.ask(name, request);
  for (const { id } of rowsOf('forgeSetting')) game.ask('ForgeUpgradeTechnology', { techId: id });
  game.change(({ player, now }) => sendMail(player, now, { title: 'so late', text: '' }));
  const newPlayer = game.game.createPlayer('young', 1, 'young');
  expect(findFutureTimes(game.player, now).length).toBeGreaterThan(5);

  Clock.move(-AHEAD);
  game.restart();
  clearInterval(startScheduler(game.game));
  game.ask('GenGetUserInfo');
  expect(findFutureTimes(game.player, now).filter((path) => !KEPT_TIMES.test(path))).toEqual([]);
  expect(getPublicInfo(findPublicPlayer(game.game, newPlayer)!).registTime).toBeLessThanOrEqual(Clock.now());
  const { msgList } = game.ask('GenChatGetPublicOfflineMsg', { channel: 1 });
  expect(msgList).toHaveLength(1);
  expect(msgList[0].sendTime).toBeLessThan(Clock.now());
});

it('the days after such a visit are the same as after an absence', () => {
  const absentPlayer = game.game.player(absentClient.uid)!;
  game.change(({ player }) => {
    for (const each of [player, absentPlayer])
      for (const id of [Item.stamina, Item.pickaxe]) each.set(Items.byId(id), 0);
  });
  const recovered = (who: Pick<typeof game, 'ask' | 'player'>): unknown[] => {
    // Any request updates both, even without opening the mine.
    who.ask('GenGetUserInfo');
    return [Item.stamina, Item.pickaxe].map((id) => who.player.get(Items.byId(id)));
  };
  const claimDaily = (who: Pick<typeof game, 'ask' | 'player'>): unknown[] => [
    who.player.get(WeeklyTarget.endTime),
    ...DAILY.map(([name, request]) => [name, who.ask(name, request).result]),
  ];
  const runForBoth = <T>(look: (who: Pick<typeof game, 'ask' | 'player'>) => T): [T, T] => [
    look(game),
    look({ ask: absentClient.ask, player: game.game.player(absentClient.uid)! }),
  ];
  Clock.move(HOUR_MS);
  const [afterWrongClock, afterAbsence] = runForBoth(recovered);
  expect(afterWrongClock).toEqual(afterAbsence);
  expect(afterWrongClock).not.toContain(0);
  for (const wait of [DAY_MS, DAY_MS, 7 * DAY_MS]) {
    Clock.move(wait);
    const [one, other] = runForBoth(claimDaily);
    expect(one).toEqual(other);
    expect(one.slice(1)).toEqual(DAILY.map(([name]) => [name, 0]));
  }
});

/** Moves to a month that the player hasn't visited yet, further away than any wrong clock before. */
function goToNewMonth(): void {
  Clock.move(DateUtil.getNextMonthZeroTime(Clock.now() + 1500 * DAY_MS) + HOUR_MS - Clock.now());
}

it('a clock that is corrected around midnight starts a month and its first day only once', () => {
  const pass = rowsOf('shopProductSetting').find(({ functionID1 }) => functionID1 === ProductKind.pass)!;
  goToNewMonth();
  Clock.move(DateUtil.getNextMonthZeroTime(Clock.now()) - HOUR_MS / 2 - Clock.now());
  game.ask('GenGetUserInfo');
  Clock.move(HOUR_MS);
  game.change((context) => fulfilPurchase(context, pass));
  const claim = (): number => game.ask('DailyTaskComplete', { taskId: 1 }).result;
  expect(claim()).toBe(0);
  for (const ms of [-HOUR_MS, HOUR_MS]) {
    Clock.move(ms);
    expect(claim()).not.toBe(0);
    expect(game.player.get(Passes.byId(1)).passportActiveList).toEqual([pass.functionID2]);
  }
  Clock.move(31 * DAY_MS);
  expect(claim()).toBe(0);
  expect(game.player.get(Passes.byId(1)).passportActiveList).toBeUndefined();
});

it('months start as usual after a clock that was ahead at the end of one', () => {
  const points = TaskProgress.byId(Number(rowsOf('energyPassportBasic')[0].resetNeed.split(':')[0]));
  goToNewMonth();
  for (const days of [27, 400, -390, 31]) {
    game.change(({ player }) => player.set(points, 1000));
    Clock.move(days * DAY_MS);
    game.ask('GenGetUserInfo');
  }
  expect(game.player.get(points)).toBe(0);
});
