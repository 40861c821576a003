import { afterEach, expect, it } from 'vitest';
import { post } from '../server/testing/rawClient';
import { Player } from './player';

let player: Player;
afterEach(() => player.stop());

it.each([
  ['a small phone', 360, 640],
  ['a long phone', 390, 844],
  ['a desktop', 1280, 800],
])('a player who comes back finds the zone and the start on %s', async (_name, width, height) => {
  player = await Player.start({ width, height });
  await player.findLobby();
  await player.page.reload();
  const start = await player.find('btn_startGame');
  expect(start.x).toBeGreaterThan(0);
  expect(start.x + start.width).toBeLessThan(640);
  expect((await player.find('txt_zoneName')).text).toMatch(/./);
});

it('a game that is opened in two tabs at once begins with one player', async () => {
  let other = { username: '' };
  player = await Player.start({
    async prepare(page, server) {
      other = await post(server.port, 'host/guest', {});
      const tell = (account: object): void => localStorage.setItem('host_account_', JSON.stringify(account));
      await page.route('**/host/guest', async (route) => {
        await page.evaluate(tell, other);
        await route.continue();
      });
    },
  });
  await player.findLobby();
  const { game } = player.server;
  expect(game.player(game.onlineUids[0])!.account).toBe(other.username);
});

it('the title travels in 0.7 megabytes, and what comes packed opens the lobby', async () => {
  player = await Player.start();
  await player.findLobby();
  const network = await player.page.context().newCDPSession(player.page);
  await network.send('Network.enable');
  await network.send('Network.clearBrowserCache');
  // Here, as for players, files come packed.
  await player.page.setExtraHTTPHeaders({});
  const title = new Set<string>();
  /** The page that was opened last. The lobby of the one before goes on loading until then. */
  let opened = '';
  let isComplete = false;
  network.on('Network.requestWillBeSent', ({ requestId, loaderId, request, type }) => {
    if (type === 'Document') opened = loaderId;
    if (loaderId !== opened) return;
    // From the main part on, everything is loaded for the lobby.
    isComplete ||= /\/js\/main-/.test(request.url);
    if (!isComplete) title.add(requestId);
  });
  let bytes = 0;
  network.on('Network.loadingFinished', ({ requestId, encodedDataLength }) => {
    if (title.has(requestId)) bytes += encodedDataLength;
  });
  await player.page.reload();
  await player.find('btn_startGame');
  expect(bytes).toBeGreaterThan(100_000);
  expect(bytes).toBeLessThan(700_000);
  await player.press('btn_startGame');
  await player.findLobby();
});
