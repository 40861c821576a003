import { afterEach, expect, it } from 'vitest';
import { Player } from './player';

let player: Player;
afterEach(() => player.stop());

it('a startup that times out names its step, and continues when the file loads', async () => {
  player = await Player.start();
  await player.waitForLobby();
  const { page } = player;
  // Shortens the startup timeout of 20 s to 1 s.
  await page.addInitScript(() => {
    const { setInterval } = window;
    Object.assign(window, {
      setInterval: (callback: () => void, ms: number) => setInterval(callback, ms / 20),
    });
  });
  await page.route(/config\.data/, (route) => route.abort());
  await page.reload();
  await player.click('btn_startGame');
  expect(await page.locator('.page-dialog').textContent()).toContain('loadMainCfg');
  expect(player.takeErrors()).toContain('timed out at loadMainCfg');
  await page.unroute(/config\.data/);
  await player.waitForLobby();
  await expect.poll(() => page.locator('.page-dialog').count()).toBe(0);
  player.takeErrors();
});

it('an unreachable server is reported, and the game connects when it is back', async () => {
  let isServerDown = true;
  player = await Player.start({
    prepare: (page) =>
      page.routeWebSocket(/websocket/, (socket) => {
        if (isServerDown) socket.close();
        else socket.connectToServer();
      }),
  });
  const { page } = player;
  expect(await page.locator('.page-dialog').textContent()).toContain('连接不上服务器');
  isServerDown = false;
  await page.locator('.page-dialog').waitFor({ state: 'detached' });
  await player.waitForLobby();
  player.takeErrors();
});

it('a browser that can’t parse the battle code shows a message, and no stamina is spent', async () => {
  let allowLoading = (): void => {};
  const buttonClicked = new Promise<void>((resolve) => {
    allowLoading = resolve;
  });
  player = await Player.start({
    async prepare(page) {
      await page.route(/deferredModules-/, async (route) => {
        const response = await route.fetch();
        await buttonClicked;
        await route.fulfill({ response, body: `new RegExp('(?<');${await response.text()}` });
      });
    },
  });
  const getStamina = async () => (await player.find('comp_money3/txt_num')).text;
  const staminaBefore = await getStamina();
  await player.click('btn_fight');
  allowLoading();
  await player.page.getByText('请更新系统').waitFor();
  expect(player.takeErrors()).toContain('Invalid regular expression');
  expect(await getStamina()).toBe(staminaBefore);
});

it('the game pauses while the WebGL context is lost, and resumes when it is restored', async () => {
  player = await Player.start({ rendersFrames: true });
  await player.waitForLobby();
  const { page } = player;
  const contextLoss = await page.evaluateHandle(
    () => document.querySelector('canvas')!.getContext('webgl')!.getExtension('WEBGL_lose_context')!,
  );
  await contextLoss.evaluate((extension) => extension.loseContext());
  expect(await page.locator('.page-dialog').textContent()).toContain('画面中断');
  await contextLoss.evaluate((extension) => extension.restoreContext());
  await page.locator('.page-dialog').waitFor({ state: 'detached' });
  await player.click('btn_fight');
  await player.find('comp_titleCopy/txt_time');
});

it('a browser without WebGL shows a message', async () => {
  player = await Player.start();
  const { page } = player;
  await page.addInitScript(() => {
    HTMLCanvasElement.prototype.getContext = () => null;
  });
  await page.reload();
  expect(await page.locator('.page-dialog').textContent()).toContain('图形加速');
  // Skips the 15 s until the page says that it is still loading.
  await page.evaluate(() => document.getAnimations().map((animation) => animation.finish()));
  expect(await page.getByText('还在加载').isVisible()).toBe(false);
  expect(player.takeErrors()).toContain('start failed at engine');
});

it('the music of the lobby doesn’t delay the first battle of players who tap the title', async () => {
  const requests: string[] = [];
  let continueLoading = (): void => {};
  const tapped = new Promise<void>((resolve) => {
    continueLoading = resolve;
  });
  player = await Player.start({
    query: 'guide=1',
    async prepare(page) {
      // Disables prefetching.
      await page.addInitScript(() =>
        Object.defineProperty(navigator, 'connection', { value: { saveData: true } }),
      );
      page.on('request', (request) => void requests.push(request.url()));
      await page.route(/\/main-/, (route) => tapped.then(() => route.continue()));
    },
  });
  const soundLibrary = player.page.waitForResponse(/\/lib-/);
  await player.page.mouse.click(1, 1);
  await soundLibrary;
  continueLoading();
  await player.find('comp_titleCopy/txt_time');
  await expect.poll(() => requests.join()).toContain('bgbattle');
  expect(requests.join()).not.toContain('bglobby');
});
