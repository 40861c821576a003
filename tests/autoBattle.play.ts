import { afterEach, expect, it } from 'vitest';
import { Player } from './player';

let player: Player;
afterEach(() => player.stop());

it('auto battle plays several battles in a row, and their replays have the same result', async () => {
  const verifications: string[] = [];
  player = await Player.start({
    query: 'debug=1',
    async prepare(page) {
      page.on('console', (message) => {
        if (message.text().includes('verify')) verifications.push(message.text());
      });
    },
  });
  await player.waitForLobby();
  for (const name of ['btn_gm', 'btn_battles', 'frameData/btn', 'ai/btn']) await player.click(name);
  await player.click('speedFight', 0.99);
  await player.click('btn_autoBattle');
  await expect.poll(() => verifications[0]).toContain('success');
  for (const name of ['AutoBattleMain', 'comp_titleCopy/txt_time']) await player.find(name);
});
