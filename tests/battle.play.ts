import { afterEach, expect, it } from 'vitest';
import { Level } from '../src/data/storedValues';
import { winFirstLevel } from './battleHelpers';
import { Player } from './player';

let player: Player;
afterEach(() => player.stop());

const getNumber = async (name: string): Promise<number> =>
  Number.parseInt((await player.find(name)).text!, 10);

/** The victory sound is longer than the sounds of the battlefield, and shorter than the music. */
const MIN_FANFARE_SECONDS = 4;
const MIN_MUSIC_SECONDS = 20;
/** Records the lengths of all sounds that start from now on, in seconds. Returns a getter without the music. */
async function recordSoundLengths(): Promise<() => Promise<number[]>> {
  const soundLengths = await player.page.evaluateHandle(() => {
    const lengths: number[] = [];
    const { start } = AudioBufferSourceNode.prototype;
    AudioBufferSourceNode.prototype.start = function (...args) {
      lengths.push(this.buffer?.duration ?? 0);
      start.apply(this, args);
    };
    return lengths;
  });
  return async () => (await soundLengths.jsonValue()).filter((length) => length < MIN_MUSIC_SECONDS);
}

it('a new player wins the first level, gets gold and unlocks the second level', async () => {
  player = await Player.start({ rendersFrames: true });
  await player.waitForLobby();
  const goldBefore = await getNumber('comp_money1/txt_num');
  const getSoundLengths = await recordSoundLengths();
  await winFirstLevel(player);
  expect(Math.max(...(await getSoundLengths()))).toBeGreaterThan(MIN_FANFARE_SECONDS);
  expect((await player.find('txt_time')).text).toMatch(/^0\d:\d\d$/);
  await player.click('btn_yes');
  // The bitmap font displays "d2g" as 第2关.
  expect((await player.find('txt_level')).text).toBe('d2g');
  expect(await getNumber('comp_money1/txt_num')).toBeGreaterThan(goldBefore);
  expect(player.getData(Level.lastWonLevel)).toBe(1);
});
