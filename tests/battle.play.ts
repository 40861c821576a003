import { afterEach, expect, it } from 'vitest';
import { Level } from '../src/data/cells';
import { winFirstLevel } from './fighting';
import { Player } from './player';

let player: Player;
afterEach(() => player.stop());

const numberOf = async (name: string): Promise<number> =>
  Number.parseInt((await player.find(name)).text!, 10);

/** Sounds between these lengths are fanfares: those of the field are shorter, music is longer. */
const FANFARE_SECONDS = 4;
const MUSIC_SECONDS = 20;
/** The lengths of all sounds that begin from now on. */
async function listen(): Promise<() => Promise<number[]>> {
  const heard = await player.page.evaluateHandle(() => {
    const lengths: number[] = [];
    const { start } = AudioBufferSourceNode.prototype;
    AudioBufferSourceNode.prototype.start = function (...when) {
      lengths.push(this.buffer?.duration ?? 0);
      start.apply(this, when);
    };
    return lengths;
  });
  return async () => (await heard.jsonValue()).filter((length) => length < MUSIC_SECONDS);
}

it('a new player wins the first level, is paid, and finds the second one open', async () => {
  player = await Player.start({ draws: true });
  await player.findLobby();
  const gold = await numberOf('comp_money1/txt_num');
  const heard = await listen();
  await winFirstLevel(player);
  await player.keepPicture('result');
  expect(Math.max(...(await heard()))).toBeGreaterThan(FANFARE_SECONDS);
  expect((await player.find('txt_time')).text).toMatch(/^0\d:\d\d$/);
  await player.press('btn_yes');
  expect((await player.find('txt_level')).text).toBe('d2g');
  expect(await numberOf('comp_money1/txt_num')).toBeGreaterThan(gold);
  expect(player.data(Level.passed)).toBe(1);
});
