import { afterEach, expect, it } from 'vitest';
import { Player, RULES_VERSION } from './player';

let player: Player;
afterEach(() => player.stop());

it.each([
  { screen: 'the lobby', button: 'btn_confirm' },
  { screen: 'the title screen', button: 'btn_startGame' },
])('a page that shows $screen reloads after an update', async ({ screen, button }) => {
  let isOutdated = true;
  player = await Player.start({ isOutdated: () => isOutdated });
  const screensBefore = await player.waitForLobby();
  if (screen === 'the title screen') {
    await player.page.reload();
    await player.find(button);
  }
  const reload = player.page.waitForEvent('load');
  isOutdated = false;
  await player.restartServer({ version: RULES_VERSION });
  await player.click(button);
  await reload;
  await player.click('btn_startGame');
  expect(await player.waitForLobby()).toEqual(screensBefore);
});

it.each(['at startup', 'in the lobby'])(
  'an incompatible page %s continues when the update is rolled back',
  async (location) => {
    const isInLobby = location === 'in the lobby';
    player = await Player.start({ isOutdated: () => false, version: isInLobby ? RULES_VERSION : 'tomorrow' });
    const { page } = player;
    const updateDialog = page.getByText('游戏更新中');
    if (isInLobby) {
      await player.waitForLobby();
      await player.restartServer({ version: 'tomorrow' });
      await player.click('btn_confirm');
    }
    // The server requires a version that no page has yet.
    await updateDialog.waitFor();
    await page.getByText('重新启动后就能进入').waitFor();
    await player.restartServer({ version: RULES_VERSION });
    await updateDialog.waitFor({ state: 'detached' });
    await player.waitForLobby();
  },
);
