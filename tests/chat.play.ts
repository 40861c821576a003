import { afterEach, expect, it } from 'vitest';
import { Level } from '../src/data/storedValues';
import { Player } from './player';

let player: Player;
afterEach(() => player.stop());

it('a message is typed with a Chinese input method and sent to the chat', async () => {
  player = await Player.start({
    async prepare(page) {
      await page.addInitScript(() => Object.defineProperty(navigator, 'maxTouchPoints', { value: 1 }));
    },
  });
  await player.waitForLobby();
  player.changeData((context) => context.player.set(Level.lastWonLevel, 20));
  await player.click('btn_chat');
  await player.click('txt_content');
  const keyboard = await player.page.context().newCDPSession(player.page);
  for (const text of ['n', 'ni', 'ni hao'])
    await keyboard.send('Input.imeSetComposition', {
      text,
      selectionStart: text.length,
      selectionEnd: text.length,
    });
  const input = player.page.locator('input');
  await expect.poll(() => input.inputValue()).toBe('ni hao');
  // Some browsers shrink the page to make space for the keyboard. The input must stay visible above it, and the canvas
  // keeps its size.
  const { width, height } = player.page.viewportSize()!;
  const canvas = player.page.locator('canvas');
  const { height: canvasHeight } = (await canvas.boundingBox())!;
  await player.page.setViewportSize({ width, height: height / 2 });
  await expect.poll(async () => (await input.boundingBox())!.y).toBeLessThan(height / 2 - 20);
  expect((await canvas.boundingBox())!.height).toBe(canvasHeight);
  await player.page.setViewportSize({ width, height });
  await expect.poll(async () => (await canvas.boundingBox())!.y).toBe(0);
  // Characters that are still being composed don't change the text of the game.
  expect((await player.find('txt_content')).text).toBe('');
  await keyboard.send('Input.insertText', { text: '你好' });
  await expect.poll(async () => (await player.find('txt_content')).text).toBe('你好');
  await player.click('btn_send');
  // The text is only in the chat, because the input has been cleared.
  await expect
    .poll(async () =>
      (await player.listObjects()).filter(({ text }) => text === '你好').map(({ path }) => path),
    )
    .toEqual([expect.stringContaining('PlayerChatItem')]);
});
