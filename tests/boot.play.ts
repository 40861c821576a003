import { afterEach, expect, it } from 'vitest';
import { Player } from './player';

let player: Player;
afterEach(() => player.stop());

it('a start that stands still names its step, and goes on when it can', async () => {
  player = await Player.start();
  await player.findLobby();
  const { page } = player;
  // Twenty seconds of patience in one.
  await page.addInitScript(() => {
    const { setInterval } = window;
    Object.assign(window, { setInterval: (call: () => void, ms: number) => setInterval(call, ms / 20) });
  });
  await page.route(/config\.data/, (route) => route.abort());
  await page.reload();
  await player.press('btn_startGame');
  expect(await page.locator('.host-panel').textContent()).toContain('loadMainCfg');
  expect(player.takeErrors()).toContain('timed out at loadMainCfg');
  await page.unroute(/config\.data/);
  await player.findLobby();
  await expect.poll(() => page.locator('.host-panel').count()).toBe(0);
  player.takeErrors();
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
  player.takeErrors();
});

it('a phone that can’t read the code of battles tells it, and nobody pays for one', async () => {
  let release = (): void => {};
  const pressed = new Promise<void>((resolve) => {
    release = resolve;
  });
  player = await Player.start({
    async prepare(page) {
      await page.route(/deferredParts-/, async (route) => {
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
  expect(player.takeErrors()).toContain('Invalid regular expression');
  expect(await stamina()).toBe(before);
});

it('the game stands while the browser takes its graphics away, and goes on when they are back', async () => {
  player = await Player.start({ draws: true });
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
  expect(player.takeErrors()).toContain('start failed at engine');
});
