import fs from 'node:fs';
import sharp from 'sharp';
import { afterEach, expect, it } from 'vitest';
import { STAGE_WIDTH } from '../tools/pointer';
import { enterBattle } from './battleHelpers';
import { Player } from './player';

let player: Player;
afterEach(() => player.stop());

/** Stage units per pixel of the stored pictures, which are 160 pixels wide. */
const SCALE = 4;
/** Average difference of colour values, from 0 to 255. Random heroes cause up to 5, and missing texts at least 12. */
const MAX_DIFFERENCE = 8;

const getAverage = (values: Buffer): number => values.reduce((sum, value) => sum + value, 0) / values.length;

/** Compares the page, and one of its texts, with `tests/pictures/NAME.png`. Creates a missing file, but not in CI. */
async function expectPicture(name: string, textName: string): Promise<void> {
  const file = `tests/pictures/${name}.png`;
  const { x, y, width, height } = await player.find(textName);
  const [left, top, textWidth, textHeight] = [x, y, width, height].map((value) => Math.round(value / SCALE));
  const measureDifference = async (): Promise<number> => {
    const picture = sharp(await player.saveScreenshot(name)).resize(STAGE_WIDTH / SCALE);
    if (!fs.existsSync(file) && !process.env.CI) await picture.clone().png({ palette: true }).toFile(file);
    const difference = await picture
      .composite([{ input: file, blend: 'difference' }])
      .removeAlpha()
      .toBuffer();
    const text = sharp(difference).extract({ left, top, width: textWidth, height: textHeight });
    const pixels = await Promise.all([sharp(difference), text].map((area) => area.raw().toBuffer()));
    return Math.max(...pixels.map(getAverage));
  };
  const message = `The page doesn't look like ${file}. After an intended change, delete this file, test again, and look at the new one.`;
  await expect.poll(measureDifference, { message }).toBeLessThan(MAX_DIFFERENCE);
}

it('title, lobby, battle and result look as expected', async () => {
  player = await Player.start({ rendersFrames: true });
  await player.waitForLobby();
  await expectPicture('lobby', 'btn_fight/title');
  await enterBattle(player);
  await expectPicture('battle', 'bar_l/title');
  for (const name of ['btn_pause', 'btn_quit']) await player.click(name);
  await expectPicture('result', 'btn_yes/title');
  await player.page.reload();
  await expectPicture('title', 'btn_startGame/title');
});
