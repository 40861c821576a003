import { afterEach, expect, it } from 'vitest';
import { Player } from './player';

let player: Player;
afterEach(() => player.stop());

it('a reload while offline doesn’t end on the browser’s error page', async () => {
  player = await Player.start({
    prepare: (page) => page.routeWebSocket(/websocket/, (socket) => socket.close()),
  });
  const { page } = player;
  await page.route(/test=1/, (route) => route.abort());
  await page.locator('.page-dialog button').click();
  await page.getByText('暂时无法加载').waitFor();
  const reload = page.waitForEvent('load');
  await page.unrouteAll();
  await reload;
  await page.locator('.page-dialog button').waitFor();
  player.takeErrors();
});

it('a page without its first script offers to retry', async () => {
  player = await Player.start();
  const { page } = player;
  let requestCount = 0;
  // The first request never gets a response.
  await page.route(/index-/, (route) => (++requestCount === 1 ? undefined : route.continue()));
  await page.reload({ waitUntil: 'commit' });
  const retryButton = page.getByText('重试');
  await retryButton.waitFor({ state: 'attached' });
  expect(await retryButton.isVisible()).toBe(false);
  // Skips the 15 s until the message appears.
  await page.evaluate(() => document.getAnimations().map((animation) => animation.finish()));
  const reload = page.waitForEvent('load');
  await retryButton.click();
  await reload;
  await player.waitForLobby();
  // The game retries lost files itself. A press would only restart it.
  expect(await retryButton.count()).toBe(0);
});

it('the game works and reloads if a content blocker removes its sound library', async () => {
  player = await Player.start({
    expectedErrors: /ERR_FAILED/,
    async prepare(page) {
      await page.route(/\/lib-/, (route) => route.abort());
    },
  });
  const { page } = player;
  await player.waitForLobby();
  const requests: string[] = [];
  page.on('request', (request) => void requests.push(request.url()));
  const TAP_COUNT = 8;
  for (let i = 0; i < TAP_COUNT; i++) {
    await page.mouse.click(1, 1);
    await player.pause(50);
  }
  // On a slow page, other scripts are still loading.
  const countRequests = (url: string): number => requests.filter((other) => other === url).length;
  expect(Math.max(...requests.map(countRequests))).toBeLessThan(3 * TAP_COUNT);
  const reload = page.waitForEvent('load');
  await page.evaluate(() => void reloadPage());
  await reload;
  await player.click('btn_startGame');
  await player.waitForLobby();
});

it('a screen that is opened before its code has loaded opens as soon as it has', async () => {
  let allowLoading = (): void => {};
  const codeRequested = new Promise<void>((resolve) => {
    allowLoading = resolve;
  });
  player = await Player.start({
    async prepare(page) {
      await page.route(/deferredModules-|screens\.bin/, async (route) => {
        await codeRequested;
        await route.continue();
      });
    },
  });
  await player.click('btn_copy_reward');
  await player.find('LoadingPanelSkin');
  await player.click('btn_fight');
  allowLoading();
  await player.find('comp_titleCopy/txt_time');
});
