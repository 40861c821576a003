import { afterEach, expect, it } from 'vitest';
import { Player, TODAY } from './player';

let player: Player;
afterEach(() => player.stop());

it.each([
  { place: 'in the lobby', button: 'btn_confirm' },
  { place: 'on the title', button: 'btn_startGame' },
])('after an update a page that is open $place loads itself anew', async ({ place, button }) => {
  let isOld = true;
  player = await Player.start({ isOld: () => isOld });
  const before = await player.findLobby();
  if (place === 'on the title') {
    await player.page.reload();
    await player.find(button);
  }
  const loaded = player.page.waitForEvent('load');
  isOld = false;
  await player.restartServer(undefined, TODAY);
  await player.press(button);
  await loaded;
  await player.press('btn_startGame');
  expect(await player.findLobby()).toEqual(before);
});

it.each(['on the way to the lobby', 'in the lobby'])(
  'a page %s that doesn’t fit goes on when the update is taken back',
  async (place) => {
    const isInLobby = place === 'in the lobby';
    player = await Player.start({ isOld: () => false, version: isInLobby ? TODAY : 'tomorrow' });
    const { page } = player;
    const window = page.getByText('游戏更新中');
    if (isInLobby) {
      await player.findLobby();
      await player.restartServer(undefined, 'tomorrow');
      await player.press('btn_confirm');
    }
    // The server stands beside the page of today.
    await window.waitFor();
    await page.getByText('重新启动后就能进入').waitFor();
    await player.restartServer(undefined, TODAY);
    await window.waitFor({ state: 'detached' });
    await player.findLobby();
  },
);
