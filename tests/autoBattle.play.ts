import { afterEach, expect, it } from 'vitest';
import { Player } from './player';

let player: Player;
afterEach(() => player.stop());

it('battles fight themselves one after the other, and go the same way when they are repeated', async () => {
  const compared: string[] = [];
  player = await Player.start({
    query: 'debug=1',
    prepare: async (page) => {
      page.on(
        'console',
        (message) => void (message.text().includes('verify') && compared.push(message.text())),
      );
    },
  });
  await player.findLobby();
  for (const name of ['btn_gm', 'btn_battles', 'frameData/btn', 'ai/btn']) await player.press(name);
  await player.press('speedFight', 0.99);
  await player.press('btn_autoBattle');
  await expect.poll(() => compared[0]).toContain('success');
  for (const name of ['AutoBattleMain', 'comp_titleCopy/txt_time']) await player.find(name);
});
