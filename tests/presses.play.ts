// Presses of impatient players: quick ones on a slow network, and "back" everywhere.

import { afterEach, expect, it } from 'vitest';
import { grant } from '../server/rules/common/materials';
import { Camps, Level, Outposts, Settings } from '../src/data/cells';
import { rowsOf } from '../src/data/tables';
import type { StageObject } from '../src/login/environment/testHandle';
import { findClickPoint } from '../tools/pointer';
import { enterBattle } from './fighting';
import { Player } from './player';

let player: Player;
afterEach(() => player.stop());

/** Goes back so many times in a row: to look into the page in between would count as a touch. */
async function goBack(times: number): Promise<void> {
  for (let time = 0; time < times; time++) await player.page.goBack();
}

const LATE_MS = 300;
/** Taps of one finger at one place, however busy the machine is. */
async function tapQuickly(seen: StageObject, times: number): Promise<void> {
  const [clientX, clientY] = await findClickPoint(player.page, seen);
  await player.page.evaluate(
    ({ times, ...at }) => {
      const canvas = document.querySelector('canvas')!;
      for (let tap = 0; tap < times; tap++)
        for (const type of ['pointerdown', 'pointerup'])
          canvas.dispatchEvent(new PointerEvent(type, { ...at, pointerType: 'touch', bubbles: true }));
    },
    { times, clientX, clientY },
  );
}

async function firstRow(name: string): Promise<StageObject> {
  await player.find(name);
  return (await player.tree()).find(({ path }) => path.endsWith(name))!;
}

it('answers come late: five quick taps raise a camp by five levels, two on a row send one hero', async () => {
  player = await Player.start({
    prepare: (page) =>
      page.routeWebSocket(/websocket/, (socket) => {
        const server = socket.connectToServer();
        server.onMessage((message) => void setTimeout(() => socket.send(message), LATE_MS));
      }),
  });
  await player.findLobby();
  player.change((context) => {
    context.player.set(Level.passed, 20);
    const all = rowsOf('basicItems').map(({ id }) => `2:${id}:10000`);
    grant(context, ['1:1:1000000', '6:102:1', '6:202:1', ...all].join('#'));
  });
  await player.find('mc_sd');
  await player.press('group_menu', 4.5 / 6);
  await player.press('M_CastleItem/txt_lv');
  await tapQuickly(await player.find('CastleUpgradeMain/btn_lv_up'), 5);
  await expect.poll(() => player.data(Camps.at(5))).toMatchObject({ campLevel: 6 });
  await goBack(1);

  await player.press('group_menu', 5.5 / 6);
  await player.press('comp_fmc/btn_entry');
  await player.pressAt(await firstRow('AdventureBuildingsMain/listHero/CC_HeroBox2'));
  await tapQuickly(await firstRow('AdventureHeroDispatchMain/listHeroAll/CC_HeroBox2'), 2);
  const sent = () => Object.keys(player.data(Outposts.at(4))!.sendTaskHero);
  await expect.poll(sent).toHaveLength(1);
  await player.pause(2 * LATE_MS);
  expect(sent()).toHaveLength(1);
});

const hasLeft = () => expect.poll(() => player.page.url()).toBe('about:blank');

it('"back" takes away what lies on top, also while the guide reminds, and leaves from title and lobby', async () => {
  player = await Player.start({ query: 'guide=1' });
  await player.find('GuideMain/img_light');
  // While the guide leads the player, "back" takes nothing away.
  await goBack(2);
  await player.find('GuideMain/img_light');
  player.change((context) => {
    context.player.set(Level.passed, 3);
    const groups = rowsOf('guidegroupSetting').map(({ id }) => `${id}:999`);
    context.player.set(Settings.guide, groups.join('#'));
  });

  await player.page.reload();
  await player.find('btn_startGame');
  await goBack(1);
  await hasLeft();
  await player.page.goForward();
  // A step of the history as older versions have left it.
  await player.page.evaluate(() => history.pushState('battle', ''));
  await player.page.reload();
  await player.press('btn_startGame');

  await player.find('GuideMain/sp_hand');
  for (const name of ['comp_head', 'btn_gxh']) await player.press(name);
  await player.find('PlayerChicMain');
  await goBack(1);
  await player.page.goForward();
  await player.find('PlayerMain');
  await goBack(1);
  await expect.poll(() => player.findLobby()).not.toContain('PlayerMain');
  await goBack(1);
  // A mouse may have a button for "back". "Forward" of some browsers passes over steps on which nothing was touched.
  await player.page.evaluate(() => {
    dispatchEvent(new PointerEvent('pointerup', { button: 3 }));
    history.go(5);
  });
  await player.findLobby();
  await goBack(1);
  await hasLeft();
});

it('a busy page counts what it hears late: one "back" closes a window, the next warns, the third leaves', async () => {
  const PAGES_BEFORE = 20;
  player = await Player.start({
    prepare: async (page) => {
      await page.goto('data:text/html,before');
      await page.evaluate((pages) => {
        for (let number = 1; number <= pages; number++) history.pushState(number, '');
      }, PAGES_BEFORE);
    },
  });
  await player.findLobby();
  const browser = await player.page.context().newCDPSession(player.page);
  const goBackMeanwhile = async (times: number) => {
    await player.press('comp_head');
    await player.find('PlayerMain');
    await player.page.evaluate((ms) => {
      const end = Date.now() + ms;
      setTimeout(() => {
        while (Date.now() < end);
      });
    }, LATE_MS);
    for (let time = 0; time < times; time++) {
      const { currentIndex, entries } = await browser.send('Page.getNavigationHistory');
      await browser.send('Page.navigateToHistoryEntry', { entryId: entries[currentIndex - 1].id });
    }
  };

  await goBackMeanwhile(2);
  await expect.poll(() => player.findLobby()).not.toContain('PlayerMain');
  await goBackMeanwhile(3);
  await expect.poll(() => player.page.evaluate(() => history.state)).toBe(PAGES_BEFORE);
});

it('"back" says no to a payment, and closes only then what was to be bought', async () => {
  player = await Player.start();
  await player.findLobby();
  player.change((context) => context.player.set(Level.passed, 20));
  await player.find('mc_sd');
  await player.press('comp_monthcard');
  await player.press('MonthCardMain/comp_normal/btn_buy');
  const payment = player.page.locator('.host-panel');
  await payment.waitFor();
  await goBack(1);
  await payment.waitFor({ state: 'detached' });
  await player.find('MonthCardMain');
  await goBack(1);
  await expect.poll(() => player.findLobby()).not.toContain('MonthCardMain');
});

it('"back" takes away what lies on top, and neither the lobby nor a battle', async () => {
  player = await Player.start();
  await player.findLobby();
  for (const name of ['comp_head', 'btn_gxh']) await player.press(name);
  await player.find('PlayerChicMain');
  await goBack(2);
  await expect.poll(() => player.findLobby()).toEqual(['LobbyMain']);
  await goBack(1);
  await enterBattle(player);
  await goBack(1);
  await player.find('btn_goOn');
  await goBack(2);
  await player.find('btn_goOn');
  await goBack(3);
  await player.press('btn_pause');
  await player.find('btn_goOn');
});
