import { afterEach, expect, it } from 'vitest';
import { grant } from '../server/rules/common/materials';
import { Camps, Level, Outposts, PlayerValues, Settings } from '../src/data/storedValues';
import { rowsOf } from '../src/data/tables';
import type { StageObject } from '../src/login/environment/testApi';
import { findClickPoint } from '../tools/pointer';
import { enterBattle } from './battleHelpers';
import { Player } from './player';

let player: Player;
afterEach(() => player.stop());

/** Goes back without evaluating scripts in between, because browsers would treat those as user input. */
async function goBack(times: number): Promise<void> {
  for (let time = 0; time < times; time++) await player.page.goBack();
}

const RESPONSE_DELAY_MS = 300;
/** Dispatches all taps synchronously, so that a busy machine can't delay them. */
async function tapQuickly(object: StageObject, times: number): Promise<void> {
  const [clientX, clientY] = await findClickPoint(player.page, object);
  await player.page.evaluate(
    ({ times, ...point }) => {
      const canvas = document.querySelector('canvas')!;
      for (let index = 0; index < times; index++)
        for (const type of ['pointerdown', 'pointerup'])
          canvas.dispatchEvent(new PointerEvent(type, { ...point, pointerType: 'touch', bubbles: true }));
    },
    { times, clientX, clientY },
  );
}

async function findFirst(name: string): Promise<StageObject> {
  await player.find(name);
  return (await player.listObjects()).find(({ path }) => path.endsWith(name))!;
}

it('with slow responses, five quick taps upgrade a camp five times, and two taps on a hero send only one', async () => {
  player = await Player.start({
    prepare: (page) =>
      page.routeWebSocket(/websocket/, (socket) => {
        const server = socket.connectToServer();
        server.onMessage((message) => void setTimeout(() => socket.send(message), RESPONSE_DELAY_MS));
      }),
  });
  await player.waitForLobby();
  player.changeData((context) => {
    context.player.set(Level.lastWonLevel, 20);
    const items = rowsOf('basicItems').map(({ id }) => `2:${id}:10000`);
    grant(context, ['1:1:1000000', '6:102:1', '6:202:1', ...items].join('#'));
  });
  await player.find('mc_sd');
  await player.openLobbyPage('CastleMain');
  await player.click('M_CastleItem/txt_lv');
  await tapQuickly(await player.find('CastleUpgradeMain/btn_lv_up'), 5);
  await expect.poll(() => player.getData(Camps.byId(5))).toMatchObject({ campLevel: 6 });
  await goBack(1);

  await player.openLobbyPage('AdventureMain');
  await player.click('comp_fmc/btn_entry');
  await player.clickObject(await findFirst('AdventureBuildingsMain/listHero/CC_HeroBox2'));
  await tapQuickly(await findFirst('AdventureHeroDispatchMain/listHeroAll/CC_HeroBox2'), 2);
  const getSentHeroes = () => Object.keys(player.getData(Outposts.byId(4))!.sendTaskHero);
  await expect.poll(getSentHeroes).toHaveLength(1);
  await player.pause(2 * RESPONSE_DELAY_MS);
  expect(getSentHeroes()).toHaveLength(1);
});

const expectPageLeft = () => expect.poll(() => player.page.url()).toBe('about:blank');

it('"back" closes the top screen, also during tutorial hints, and leaves the page from the title and the lobby', async () => {
  player = await Player.start({ query: 'guide=1' });
  await player.find('GuideMain/img_light');
  // "Back" does nothing during the mandatory part of the tutorial.
  await goBack(2);
  await player.find('GuideMain/img_light');
  player.changeData((context) => {
    context.player.set(Level.lastWonLevel, 3);
    // Ends the battle, which a reload would resume.
    context.player.set(PlayerValues.runningBattle, 0);
    const completedGroups = rowsOf('guidegroupSetting').map(({ id }) => `${id}:999`);
    context.player.set(Settings.tutorialProgress, completedGroups.join('#'));
  });

  await player.page.reload();
  await player.find('btn_startGame');
  await goBack(1);
  await expectPageLeft();
  await player.page.goForward();
  // History entry of an older version.
  await player.page.evaluate(() => history.pushState('battle', ''));
  await player.page.reload();
  await player.click('btn_startGame');

  await player.find('GuideMain/sp_hand');
  for (const name of ['comp_head', 'btn_gxh']) await player.click(name);
  await player.find('PlayerChicMain');
  await goBack(1);
  await player.page.goForward();
  await player.find('PlayerMain');
  await goBack(1);
  await expect.poll(() => player.waitForLobby()).not.toContain('PlayerMain');
  await goBack(1);
  // Button 3 is the back button of a mouse. "Forward" may skip several entries, because some browsers omit those without
  // user input.
  await player.page.evaluate(() => {
    dispatchEvent(new PointerEvent('pointerup', { button: 3 }));
    history.go(5);
  });
  await player.waitForLobby();
  await goBack(1);
  await expectPageLeft();
});

it('a busy page handles every late "back": the first closes a dialog, the second warns, the third leaves', async () => {
  const EARLIER_ENTRIES = 20;
  player = await Player.start({
    prepare: async (page) => {
      await page.goto('data:text/html,before');
      await page.evaluate((count) => {
        for (let entry = 1; entry <= count; entry++) history.pushState(entry, '');
      }, EARLIER_ENTRIES);
    },
  });
  await player.waitForLobby();
  const devTools = await player.page.context().newCDPSession(player.page);
  const goBackWhileBusy = async (times: number) => {
    await player.click('comp_head');
    await player.find('PlayerMain');
    await player.page.evaluate((ms) => {
      const busyUntil = Date.now() + ms;
      setTimeout(() => {
        while (Date.now() < busyUntil);
      });
    }, RESPONSE_DELAY_MS);
    for (let time = 0; time < times; time++) {
      const { currentIndex, entries } = await devTools.send('Page.getNavigationHistory');
      await devTools.send('Page.navigateToHistoryEntry', { entryId: entries[currentIndex - 1].id });
    }
  };

  await goBackWhileBusy(2);
  await expect.poll(() => player.waitForLobby()).not.toContain('PlayerMain');
  await goBackWhileBusy(3);
  await expect.poll(() => player.page.evaluate(() => history.state)).toBe(EARLIER_ENTRIES);
});

it('"back" first cancels a payment, and then closes the shop dialog', async () => {
  player = await Player.start();
  await player.waitForLobby();
  player.changeData((context) => context.player.set(Level.lastWonLevel, 20));
  await player.find('mc_sd');
  await player.click('comp_monthcard');
  await player.click('MonthCardMain/comp_normal/btn_buy');
  const paymentDialog = player.page.locator('.page-dialog');
  await paymentDialog.waitFor();
  await goBack(1);
  await paymentDialog.waitFor({ state: 'detached' });
  await player.find('MonthCardMain');
  await goBack(1);
  await expect.poll(() => player.waitForLobby()).not.toContain('MonthCardMain');
});

it('"back" closes the top screen, but neither the lobby nor a battle', async () => {
  player = await Player.start();
  await player.waitForLobby();
  for (const name of ['comp_head', 'btn_gxh']) await player.click(name);
  await player.find('PlayerChicMain');
  await goBack(2);
  await expect.poll(() => player.waitForLobby()).toEqual(['LobbyMain']);
  await goBack(1);
  await enterBattle(player);
  await goBack(1);
  await player.find('btn_goOn');
  await goBack(2);
  await player.find('btn_goOn');
  await goBack(3);
  await player.click('btn_pause');
  await player.find('btn_goOn');
});
