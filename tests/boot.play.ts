import { afterEach, expect, it } from 'vitest';
import { Player } from './player';

let player: Player;
afterEach(() => player.stop());

/** Errors are what these tests are about. */
const takeErrors = (): string => player.errors.splice(0).join('\n');

it('a start that stands still names its step, and goes on when it can', async () => {
  player = await Player.start();
  await player.findLobby();
  const { page } = player;
  // Twenty seconds of patience in one.
  await page.addInitScript(() => {
    const { setInterval } = window;
    Object.assign(window, { setInterval: (call: () => void, ms: number) => setInterval(call, ms / 20) });
  });
  await page.route('**/config.data*', (route) => route.abort());
  await page.reload();
  await player.press('btn_startGame');
  expect(await page.locator('.host-panel').textContent()).toContain('loadMainCfg');
  expect(takeErrors()).toContain('stands still at loadMainCfg');
  await page.unroute('**/config.data*');
  await player.findLobby();
  await expect.poll(() => page.locator('.host-panel').count()).toBe(0);
  takeErrors();
});

it('a server that can’t be reached is told, and found again', async () => {
  let down = true;
  player = await Player.start({
    prepare: (page) =>
      page.routeWebSocket(/websocket/, (socket) => {
        if (down) socket.close();
        else socket.connectToServer();
      }),
  });
  const { page } = player;
  expect(await page.locator('.host-panel').textContent()).toContain('连接不上服务器');
  down = false;
  await page.locator('.host-panel').waitFor({ state: 'detached' });
  await player.findLobby();
  takeErrors();
});

it('whoever loads the page anew without a connection doesn’t end on the browser’s own page', async () => {
  player = await Player.start({
    prepare: (page) => page.routeWebSocket(/websocket/, (socket) => socket.close()),
  });
  const { page } = player;
  await page.route(/test=1/, (route) => route.abort());
  await page.locator('.host-panel button').click();
  await page.getByText('网络不稳定').waitFor();
  const comesAnew = page.waitForEvent('load');
  await page.unrouteAll();
  await comesAnew;
  await page.locator('.host-panel button').waitFor();
  takeErrors();
});

it('what is pressed before its code has come opens when it comes', async () => {
  let tries = 0;
  let release = (): void => {};
  const code = new Promise<void>((resolve) => {
    release = resolve;
  });
  player = await Player.start({
    expected: /ERR_FAILED/,
    async prepare(page) {
      await page.route(/lateParts-|screens\.bin/, async (route) => {
        if (route.request().url().includes('lateParts') && tries++ === 0) return route.abort();
        await code;
        await route.continue();
      });
    },
  });
  await player.press('btn_copy_reward');
  await player.find('LoadingPanelSkin');
  await player.press('btn_fight');
  release();
  await player.find('comp_titleCopy/txt_time');
  expect(tries).toBe(2);
});

it('a phone that can’t read the code of battles tells it, and nobody pays for one', async () => {
  let release = (): void => {};
  const pressed = new Promise<void>((resolve) => {
    release = resolve;
  });
  player = await Player.start({
    async prepare(page) {
      await page.route(/lateParts-/, async (route) => {
        const response = await route.fetch();
        await pressed;
        await route.fulfill({ response, body: `new RegExp('(?<');${await response.text()}` });
      });
    },
  });
  const stamina = async () => (await player.find('comp_money3/txt_num')).text;
  const before = await stamina();
  await player.press('btn_fight');
  release();
  await player.page.getByText('请更新系统').waitFor();
  expect(takeErrors()).toContain('Invalid regular expression');
  expect(await stamina()).toBe(before);
});

it('a page that lost its script or its style sheet on the way tells it, and comes anew', async () => {
  player = await Player.start();
  await player.findLobby();
  const { page } = player;
  for (const file of ['js', 'css']) {
    await page.route(`**/index-*.${file}`, (route) => route.abort());
    await page.route(/test=1/, (route) =>
      route.request().isNavigationRequest() ? route.continue() : route.abort(),
    );
    await page.reload();
    await page.getByText('网络不稳定').waitFor();
    const comesAnew = page.waitForEvent('load');
    await page.unrouteAll();
    await comesAnew;
    await player.find('btn_startGame');
  }
  takeErrors();
});

it('the game stands while the browser takes its graphics away, and goes on when they are back', async () => {
  player = await Player.start();
  await player.findLobby();
  const { page } = player;
  const graphics = await page.evaluateHandle(
    () => document.querySelector('canvas')!.getContext('webgl')!.getExtension('WEBGL_lose_context')!,
  );
  await graphics.evaluate((one) => one.loseContext());
  expect(await page.locator('.host-panel').textContent()).toContain('画面中断');
  await graphics.evaluate((one) => one.restoreContext());
  await page.locator('.host-panel').waitFor({ state: 'detached' });
  await player.press('btn_fight');
  await player.find('comp_titleCopy/txt_time');
});

it('a browser that can’t draw gets a word', async () => {
  player = await Player.start();
  const { page } = player;
  await page.addInitScript(() => {
    HTMLCanvasElement.prototype.getContext = () => null;
  });
  await page.reload();
  expect(await page.locator('.host-panel').textContent()).toContain('图形加速');
  expect(takeErrors()).toContain('start failed at engine');
});
