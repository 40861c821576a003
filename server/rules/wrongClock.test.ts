// After one visit with a wrong clock, the game continues as if the player had been absent.

import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { DAY_MS, DateUtil, HOUR_MS } from '../../src/base/dateUtil';
import { FeatureId } from '../../src/data/features';
import { Item } from '../../src/data/items';
import { MaterialType } from '../../src/data/materialType';
import { ProductKind } from '../../src/data/products';
import {
  Items,
  Level,
  LevelGifts,
  Mails,
  Mine,
  PaidCards,
  Passes,
  PopupOffers,
  PurchaseCounts,
  TaskProgress,
  timedMaterials,
  WeeklyTarget,
} from '../../src/data/storedValues';
import { rowsOf } from '../../src/data/tables';
import { MONTHLY_COUNTER_OFFSET, TaskType } from '../../src/data/taskTypes';
import { serviceOf } from '../../src/game/framework/serviceMgr';
import { Clock } from '../clock';
import { getZones } from '../content';
import type { Player } from '../player/player';
import { startScheduler } from '../scheduler';
import { startClient } from '../testing/client';
import { createTestGame } from '../testing/game';
import { clickEverything, openScreens } from '../testing/screens';
import { hasUnclaimedReward, sendMail } from './common/mail';
import { grant } from './common/materials';
import { OfferTrigger, offerPack } from './common/offers';
import { findPublicPlayer, getPublicInfo } from './common/publicProfiles';
import { FIRST_PERIOD_ID, fulfilPurchase } from './common/purchases';

const AHEAD = 400 * DAY_MS;
/** Expiry times of items stay. The player never waits for them. */
const KEPT_TIMES = /^(3|4|41|201|207):.*(expiredTime|endTime)$|^16:.*[ce]t$/;

const FOREVER = 1e14;
/** Rewards that can be claimed at least once a day. */
const DAILY: [Parameters<ReturnType<typeof createTestGame>['ask']>[0], object][] = [
  ['UserSign', {}],
  ['DailyTaskComplete', { taskId: 1 }],
  ['AdventureTakeReward', { adventureId: 1 }],
  ['RefreshMercenaryInfo', {}],
  ['TakeDailyShareReward', {}],
  ['ShopBuy', { shopItemId: 101, buyNum: 1 }],
  ['GenChatSendPublic', { channelType: 1, msg: 'hello', chatType: 0, chatExt: '' }],
];

let game: ReturnType<typeof createTestGame>;
let client: ReturnType<typeof startClient>;
let absentClient: ReturnType<typeof game.join>;
beforeAll(() => {
  // Start on a Tuesday morning.
  Clock.move(DateUtil.getNextWeekZeroTime(Clock.now()) + DAY_MS + 9 * HOUR_MS - Clock.now());
  game = createTestGame();
  game.change((context) => {
    context.player.set(Level.lastWonLevel, 60);
    context.player.set(PaidCards.byId(2), { endTime: Clock.now() + 90 * DAY_MS, lastTakeRewardTime: 0 });
    context.player.set(Mine.recoverTime, context.now);
    grant(context, '1:1:1000000#1:2:1000000');
  });
  absentClient = game.join('sleeper');
  absentClient.ask('GenGetUserInfo');
  game.ask('GenCopyUserGenData', { srcUserId: game.uid, destUserId: absentClient.uid });
  client = startClient(game);
  openScreens(game);
  vi.spyOn(serviceOf('BattleEventService'), 'enterBattle').mockImplementation(() => {});
});
afterAll(() => client.stop());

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

it('after a visit with the clock ahead, nothing waits for a wrong date, and no reward is lost', () => {
  const now = Clock.now();
  game.change(({ player }) => sendMail(player, now, 'a gift', '', '1:1:1'));
  const gift = game.player.ids(Mails).at(-1)!;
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
  game.change(({ player, now }) => sendMail(player, now, 'so late', ''));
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
  expect(game.ask('GenGetMailReward', { mailIds: [gift] })).toMatchObject({ result: 0, bonus: '1:1:1' });
});

it('the days after such a visit are the same as after an absence', () => {
  const absentPlayer = game.game.player(absentClient.uid)!;
  game.change(({ player }) => {
    for (const each of [player, absentPlayer])
      for (const id of [Item.stamina, Item.pickaxe]) each.set(Items.byId(id), 0);
  });
  const recovered = ({ ask, player }: Pick<typeof game, 'ask' | 'player'>): unknown[] => {
    // Any request updates both, even without opening the mine.
    ask('GenGetUserInfo');
    return [Item.stamina, Item.pickaxe].map((id) => player.get(Items.byId(id)));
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

/**
 * Returns everything that the player owns. Expired times are equal, and rewards of cards and passes arrive by mail.
 */
function getPossessions(): Record<string, string> {
  const now = Clock.now();
  const all: Record<string, string> = {
    'the first day': String(getPublicInfo(game.player).registTime),
    'the first day of the zones': JSON.stringify(getZones()),
  };
  for (const [type, values] of Object.entries(game.player.serializeValues()))
    for (const [id, text] of Object.entries(values)) {
      // The visit increases the login counter, mails disappear after their reward is claimed, and offers may return.
      const isExcluded =
        Number(type) === TaskProgress.type
          ? Number(id) < MONTHLY_COUNTER_OFFSET || Number(id) === MONTHLY_COUNTER_OFFSET + TaskType.login
          : Number(type) === Mails.type
            ? !hasUnclaimedReward(JSON.parse(text)) || /^(每日|通行证)奖励$/.test(JSON.parse(text).t)
            : Number(type) === PopupOffers.type ||
              (Number(type) === PurchaseCounts.type && Number(id) >= FIRST_PERIOD_ID);
      if (!isExcluded)
        all[`${type}:${id}`] = text
          .replace(/,"lastTakeRewardTime":\d+,"rewardsLeft":\d+/, '')
          .replace(/\b\d{13}\b/g, (time) => (Number(time) > now ? time : 'over'));
    }
  return all;
}

it.each([400, -400, 40, -40, 3, -3, 1])(
  'items with an expiry date survive a visit %i days away, and tomorrow is a new day',
  (days) => {
    const look = (): void => {
      game.restart();
      game.ask('GenGetUserInfo');
      for (const type of Object.keys(timedMaterials))
        game.ask('GenUserTimeMatExpired', { materialType: Number(type) });
    };
    Clock.move(DAY_MS);
    look();
    game.change((context) => {
      for (const row of rowsOf('shopProductSetting')) fulfilPurchase(context, row);
      for (const { id } of rowsOf('buffItems')) grant(context, `${MaterialType.BUFF}:${id}:5`);
      for (const { id } of rowsOf('chapterActivityBasicSetting'))
        context.player.set(LevelGifts.byId(id), { packageId: id, buyFlag: 0, endTime: context.now + DAY_MS });
      for (const id of Object.values(OfferTrigger)) offerPack(context, id);
      context.player.set(WeeklyTarget.score, 7);
    });
    game.ask('PassportTakeReward', { passportId: 1 });
    const before = getPossessions();
    Clock.move(days * DAY_MS);
    look();
    game.change(({ player, now }) => sendMail(player, now, 'won there', '', '1:1:1'));
    Clock.move(-days * DAY_MS);
    look();
    expect(getPossessions()).toMatchObject(before);
    const mailIds = game.player.entries(Mails).flatMap(([id, { t }]) => (t === 'won there' ? id : []));
    expect(game.ask('GenGetMailReward', { mailIds: mailIds.slice(-1) })).toMatchObject({ result: 0 });
    Clock.move(DAY_MS);
    expect(DAILY.filter(([name, request]) => game.ask(name, request).result !== 0)).toEqual([]);
  },
);

/** Moves to a month that the player hasn't visited yet, further away than any wrong clock before. */
function goToNewMonth(): void {
  Clock.move(DateUtil.getNextMonthZeroTime(Clock.now() + 1500 * DAY_MS) + HOUR_MS - Clock.now());
}

it.each([
  { days: 2, away: -10 },
  { days: 8, away: 30 },
])('a paid month survives $days days under a clock that is off by $away days', ({ days, away }) => {
  const visit = (move: number): void => {
    Clock.move(move * DAY_MS);
    game.restart();
    game.ask('GenGetUserInfo');
  };
  const getMonthlyState = (): unknown[] => [
    game.player.get(Passes.byId(1)),
    game.player.get(TaskProgress.byId(MONTHLY_COUNTER_OFFSET + TaskType.recharge)),
  ];
  goToNewMonth();
  visit(1);
  const pass = rowsOf('shopProductSetting').find(({ functionID1 }) => functionID1 === ProductKind.pass)!;
  game.change((context) => fulfilPurchase(context, pass));
  game.ask('PassportTakeReward', { passportId: 1 });
  const before = getMonthlyState();
  const claimGifts = (): number[] => [
    game.ask('DailyTaskComplete', { taskId: 1 }).result,
    game.ask('TakeDailyShareReward').result,
  ];
  visit(away);
  for (let spent = 1; spent < days; spent++) visit(1);
  claimGifts();
  visit(1 - away);
  expect(getMonthlyState()).toEqual(before);
  expect(claimGifts()).toEqual([0, 0]);
  // Play until the end of the month.
  for (const days of [20, 11]) visit(days);
  expect(getMonthlyState()).toEqual([{}, 0]);
});

it.each([
  { away: -20, had: 0 },
  { away: -20, had: 1 },
  { away: 400, had: 0 },
  { away: 400, had: 1 },
  { away: -20, had: 1, months: 2 },
])(
  'a pass track that is bought while the clock is off by $away days is added to the $had existing ones',
  ({ away, had, months = 1 }) => {
    const passes = rowsOf('shopProductSetting').filter(({ functionID1 }) => functionID1 === ProductKind.pass);
    const points = Number(rowsOf('energyPassportBasic')[0].resetNeed.split(':')[0]);
    const visit = (days: number): void => {
      Clock.move(days * DAY_MS);
      game.ask('GenGetUserInfo');
    };
    const buy = (row: (typeof passes)[0]): void => game.change((context) => fulfilPurchase(context, row));
    goToNewMonth();
    for (let month = 0; month < months; month++) visit(month === 0 ? 1 : 31);
    for (const row of passes.slice(0, had)) buy(row);
    game.change(({ player }) => player.set(TaskProgress.byId(points), 1000));
    visit(away);
    const before = game.player.get(TaskProgress.byId(points));
    buy(passes[had]);
    const addedPoints = game.player.get(TaskProgress.byId(points)) - before;
    expect(addedPoints).toBeGreaterThan(0);
    // The week has ended, too, and the next clock is also wrong.
    visit(7);
    visit(1000);
    visit(-1007 - away);
    expect(game.player.get(Passes.byId(1)).passportActiveList).toEqual(
      passes.slice(0, had + 1).map((row) => row.functionID2),
    );
    expect(game.player.get(TaskProgress.byId(points))).toBe(1000 + addedPoints);
    expect(game.ask('GenGetOrderInfo', { billId: passes[had].id }).result).not.toBe(0);
  },
);

it('a pass that is bought while the clock is behind survives the end of the month', () => {
  const pass = rowsOf('shopProductSetting').find(({ functionID1 }) => functionID1 === ProductKind.pass)!;
  const visit = (days: number): void => {
    Clock.move(days * DAY_MS);
    game.ask('GenGetUserInfo');
  };
  goToNewMonth();
  visit(27);
  visit(-40);
  game.change((context) => fulfilPurchase(context, pass));
  visit(45);
  expect(game.player.get(Passes.byId(1)).passportActiveList).toEqual([pass.functionID2]);
  visit(31);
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

it('players who started while the clock was ahead own nothing for longer than they should', () => {
  Clock.move(AHEAD);
  const userId = game.game.createPlayer('late', 1, 'late');
  Clock.move(-AHEAD);
  const endTime = Clock.now() + DAY_MS;
  game.game.runForPlayer(userId, 'gift', ({ player }) =>
    player.set(LevelGifts.byId(1), { packageId: 1, buyFlag: 0, endTime }),
  );
  for (const _ of [1, 2, 3]) {
    Clock.move(DAY_MS);
    game.game.runForPlayer(userId, 'visit', () => {});
  }
  expect(game.game.player(userId)!.get(LevelGifts.byId(1))?.endTime).toBe(endTime);
});
