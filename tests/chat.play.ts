import { afterEach, expect, it } from 'vitest';
import { Level } from '../src/data/cells';
import { Player } from './player';

let player: Player;
afterEach(() => player.stop());

it('a line is written with a Chinese input method and said to all', async () => {
  player = await Player.start({
    async prepare(page) {
      await page.addInitScript(() => Object.defineProperty(navigator, 'maxTouchPoints', { value: 1 }));
    },
  });
  await player.findLobby();
  player.change((context) => context.player.set(Level.passed, 20));
  await player.press('btn_chat');
  await player.press('txt_content');
  const keys = await player.page.context().newCDPSession(player.page);
  for (const text of ['n', 'ni', 'ni hao'])
    await keys.send('Input.imeSetComposition', {
      text,
      selectionStart: text.length,
      selectionEnd: text.length,
    });
  const field = player.page.locator('input');
  await expect.poll(() => field.inputValue()).toBe('ni hao');
  // Some hosts shorten the page for the keyboard: the field is seen above it, in the same size.
  const { width, height } = player.page.viewportSize()!;
  const stage = player.page.locator('canvas');
  const { height: tall } = (await stage.boundingBox())!;
  await player.page.setViewportSize({ width, height: height / 2 });
  await expect.poll(async () => (await field.boundingBox())!.y).toBeLessThan(height / 2 - 20);
  expect((await stage.boundingBox())!.height).toBe(tall);
  await player.page.setViewportSize({ width, height });
  await expect.poll(async () => (await stage.boundingBox())!.y).toBe(0);
  // Letters that are still being composed are not yet the player's text.
  expect((await player.find('txt_content')).text).toBe('');
  await keys.send('Input.insertText', { text: '你好' });
  await expect.poll(async () => (await player.find('txt_content')).text).toBe('你好');
  await player.press('btn_send');
  // The field is empty again: the words stand in the talk.
  await expect
    .poll(async () => (await player.tree()).filter(({ text }) => text === '你好').map(({ path }) => path))
    .toEqual([expect.stringContaining('PlayerChatItem')]);
});
