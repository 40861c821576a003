import { afterEach, expect, it } from 'vitest';
import { Level } from '../src/data/cells';
import { Player } from './player';

let player: Player;
afterEach(() => player.stop());

it('a line is written with a Chinese input method and said to all', async () => {
  player = await Player.start();
  await player.findLobby();
  player.change((turn) => turn.player.set(Level.passed, 20));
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
