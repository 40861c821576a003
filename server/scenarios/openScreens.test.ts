// Open screens show what has changed after a while: a new day, offers that expire, money that arrives.

import { expect, it } from 'vitest';
import { BonusItem, BonusWrapper } from '../../src/base/bonus';
import { DAY_MS, DateUtil, HOUR_MS, MINUTE_MS } from '../../src/base/dateUtil';
import { dailyValues } from '../../src/data/defineStoredValues';
import { FeatureId } from '../../src/data/features';
import { Currency } from '../../src/data/items';
import { PaidCardType } from '../../src/data/products';
import {
  Buffs,
  Fashions,
  Level,
  Mails,
  Money,
  PaidCards,
  PlayerValues,
  PopupOffers,
  WeeklyTarget,
} from '../../src/data/storedValues';
import type { UIObject } from '../../src/engine/ui/uiObject';
import { GameModuleMgr } from '../../src/game/registry/gameModuleMgr';
import { serviceOf } from '../../src/game/registry/serviceMgr';
import type { MailItem, MailMain } from '../../src/game/ui/Mail';
import { ImagePathUtils } from '../../src/game/utils/imagePathUtils';
import { Clock } from '../clock';
import { sendMail } from '../rules/common/mail';
import { grant } from '../rules/common/materials';
import { startClient } from '../testing/client';
import { createTestGame, getLastLevel } from '../testing/game';
import { click, openOnly, openScreens, visibleObjectsIn } from '../testing/screens';
import { getStaticText } from '../testing/staleScreens';

/** More than one second, and more than half a minute. */
const CHECK_FRAMES = 80;
const SLOW_CHECK_FRAMES = 2000;

const game = createTestGame();
game.change(({ player }) => player.set(Level.lastWonLevel, getLastLevel()));
const client = startClient(game);
openScreens(game);
// Stays open below the others.
GameModuleMgr.me.openModule(FeatureId.Lobby);
client.wait();

const getTexts = (id: FeatureId): string =>
  visibleObjectsIn(GameModuleMgr.me.getModule(id)!.cntlr!.ui)
    .map((each) => `${getStaticText(each)}${each.grayed ? ' (grey)' : ''}`)
    .join('\n');
/** Checks that an open screen updates to the state of a newly opened one. */
function expectUpdate(id: FeatureId, data: unknown, work: () => void): void {
  openOnly(id, data);
  client.wait();
  const before = getTexts(id);
  work();
  const after = getTexts(id);
  openOnly(id, data);
  client.wait();
  expect(after).toBe(getTexts(id));
  expect(after).not.toBe(before);
}

it('open screens update at the start of a new day', () => {
  const { LevelSweep, BuyStamina, Task, Friend, BattleResult } = FeatureId;
  const result = {
    type: 1,
    rewards: BonusWrapper.parseFromString('1:1:1', true),
    callback() {},
    rogueJobSkillCards: {},
    record: {},
  };
  for (const id of [LevelSweep, BuyStamina, Task, Friend, BattleResult]) {
    game.change(({ player }) => {
      for (const storedValue of dailyValues)
        player.set(storedValue, typeof storedValue.defaultValue() === 'number' ? 1 : [1, 1, 1]);
    });
    expectUpdate(id, result, () => client.wait(DAY_MS));
  }
  game.change(({ player }) => player.set(WeeklyTarget.score, 30));
  expectUpdate(FeatureId.WeeklyTarget, null, () => client.wait(7 * DAY_MS));
});

it('open screens update when a card or buff expires, even while the device sleeps', () => {
  const { MonthCard, LevelSweep, AdventureQuickDispatch, HeroStarUpgrade } = FeatureId;
  for (const id of [MonthCard, LevelSweep, AdventureQuickDispatch, HeroStarUpgrade]) {
    game.change(({ player, now }) => {
      const end = now + HOUR_MS;
      for (const card of Object.values(PaidCardType))
        player.set(PaidCards.byId(card), { endTime: end, lastTakeRewardTime: now });
      player.set(Buffs.byId(1), { mId: 3, expiredTime: end });
    });
    const limit = serviceOf('BuyStaminaService').physicalMaxValue;
    expect(getTexts(FeatureId.Lobby)).toContain(`/${limit}\n`);
    // Timers don't run while the device sleeps.
    expectUpdate(id, serviceOf('HeroService').allHeroList[0], () => {
      Clock.move(2 * HOUR_MS);
      client.frames(CHECK_FRAMES);
    });
    expect(getTexts(FeatureId.Lobby)).not.toContain(`/${limit}\n`);
  }
});

it('prices update as soon as the player has enough money', () => {
  const goods = { goods: BonusItem.parseFromString('2:3:1'), cost: BonusItem.parseFromString('1:2:80') };
  for (const [id, data] of [
    [FeatureId.RenameConfirm, { type: 0, changeNameCost: '1:2:80' }],
    [FeatureId.BuyGoods, { ...goods, min: 1, max: 1 }],
  ] as const) {
    game.change(({ player }) => {
      player.set(PlayerValues.renameCount, 1);
      player.set(Money.byId(Currency.diamonds), 0);
    });
    expectUpdate(id, data, () => game.change((context) => grant(context, '1:2:80')));
  }
});

it('a mail that expires while it is open says so', () => {
  game.change(({ player, now }) => {
    for (const id of player.ids(Mails)) player.set(Mails.byId(id), null);
    for (const time of [0, HOUR_MS])
      sendMail(player, now - 30 * DAY_MS + HOUR_MS + time, { title: 'letter', text: '', reward: '1:1:1' });
  });
  const ui = openOnly<MailMain>(FeatureId.Mail);
  const getMailTexts = () => (ui.gp_list.children as MailItem[]).map((row) => row.lbl_rest_time.text);
  expect(getMailTexts()).toEqual(['剩余时间：1小时', '剩余时间：2小时']);
  Clock.move(HOUR_MS + MINUTE_MS);
  client.frames(CHECK_FRAMES);
  expect(getMailTexts()).toEqual(['已失效', '剩余时间：59分钟']);
  click(ui.gp_list.children[0]);
  expect([client.toasts.at(-1), GameModuleMgr.me.isOpen(FeatureId.MailDetail)]).toEqual([
    '很遗憾，邮件已失效!',
    false,
  ]);
  client.wait(HOUR_MS);
  expect(ui.btn_gain_all.grayed).toBe(true);
});

it('offers that expire while the device sleeps disappear from the lobby', () => {
  // Sunday evening, so that no other sale follows.
  Clock.move(DateUtil.getNextWeekZeroTime(Clock.now() + HOUR_MS) - HOUR_MS - Clock.now());
  const sale = serviceOf('FashionBuyService');
  // Sold-out costumes can't be on sale.
  game.change(({ player }) => {
    for (const storedValues of [Fashions, PopupOffers])
      for (const id of player.ids(storedValues)) player.set<unknown>(storedValues.byId(id), null);
  });
  game.change(({ player }) =>
    player.set(PopupOffers.byId(1), { packageId: 1, packageEndTime: sale.actEndTime }),
  );
  const lobby = openOnly<UIObject>(FeatureId.Lobby);
  client.wait();
  const offers = [FeatureId.PushGift, FeatureId.FashionBuy].map((id) => ImagePathUtils.getFunIcon(id));
  const seen = (): number => {
    const icons = new Set(visibleObjectsIn(lobby).map(({ icon }) => icon));
    return offers.filter((icon) => icons.has(icon)).length;
  };
  const before = seen();
  Clock.move(sale.actEndTime - Clock.now() + HOUR_MS);
  client.frames(SLOW_CHECK_FRAMES);
  expect([before, seen()]).toEqual([2, 0]);
});
