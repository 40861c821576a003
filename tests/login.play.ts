/*
 * Checks the way from the title screen to the lobby: what is visible at three page sizes, which
 * account wins when two tabs start together, and how many bytes are loaded before the start button
 * shows.
 */
import { afterEach, expect, it } from 'vitest';
import { post } from '../server/testing/rawClient';
import { Player } from './player';

let player: Player;
afterEach(() => player.stop());

it.each([
  ['a small phone', 360, 640],
  ['a long phone', 390, 844],
  ['a desktop', 1280, 800],
])('a returning player sees the zone and the start button on %s', async (_name, width, height) => {
  player = await Player.start({ width, height });
  await player.waitForLobby();
  await player.page.reload();
  const startButton = await player.find('btn_startGame');
  expect(startButton.x).toBeGreaterThan(0);
  expect(startButton.x + startButton.width).toBeLessThan(640);
  expect((await player.find('txt_zoneName')).text).toMatch(/./);
});

it('opening the game in two tabs at the same time creates only one player', async () => {
  let otherAccount = { username: '' };
  player = await Player.start({
    async prepare(page, server) {
      otherAccount = await post(server.port, 'host/guest', {});
      // Runs inside the page, so it can use nothing from this test but its argument.
      const storeAccount = (account: object): void =>
        localStorage.setItem('host_account_', JSON.stringify(account));
      await page.route('**/host/guest', async (route) => {
        // The other tab's account is stored after this page has asked for one and before the
        // answer comes. The page must therefore drop its own answer and log in with the stored
        // account.
        await page.evaluate(storeAccount, otherAccount);
        await route.continue();
      });
    },
  });
  await player.waitForLobby();
  const { game } = player.server;
  expect(game.player(game.onlineUids[0])!.account).toBe(otherAccount.username);
});

it('the title screen loads less than 0.7 MB, and the lobby opens from compressed files', async () => {
  player = await Player.start();
  await player.waitForLobby();
  const network = await player.page.context().newCDPSession(player.page);
  await network.send('Network.enable');
  await network.send('Network.clearBrowserCache');
  // Removes the header with which the other tests disable compression.
  await player.page.context().setExtraHTTPHeaders({});
  const titleRequests = new Set<string>();
  /** Ignores requests of the previous page, whose lobby may still be loading. */
  let currentPage = '';
  let hasTitleLoaded = false;
  network.on('Network.requestWillBeSent', ({ requestId, loaderId, request, type }) => {
    if (type === 'Document') currentPage = loaderId;
    if (loaderId !== currentPage) return;
    // The main script and everything after it are preloaded for the lobby.
    hasTitleLoaded ||= /\/js\/main-/.test(request.url);
    // The main script sets the flag before this check, so neither it nor anything requested later
    // counts for the title.
    if (!hasTitleLoaded) titleRequests.add(requestId);
  });
  let titleBytes = 0;
  network.on('Network.loadingFinished', ({ requestId, encodedDataLength }) => {
    // The length is counted as sent over the network, thus after compression.
    if (titleRequests.has(requestId)) titleBytes += encodedDataLength;
  });
  await player.page.reload();
  await player.find('btn_startGame');
  // Guards the upper limit: if no request were matched, a sum of 0 would pass it.
  expect(titleBytes).toBeGreaterThan(100_000);
  expect(titleBytes).toBeLessThan(700_000);
  await player.click('btn_startGame');
  await player.waitForLobby();
});
