import { afterEach, expect, it } from 'vitest';
import { Level } from '../src/data/cells';
import { afterOneBattle, buyHurry, enterBattle, fight } from './fighting';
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
  buyHurry(player);
  const gold = await numberOf('comp_money1/txt_num');
  const heard = await listen();
  await enterBattle(player);
  for (let presses = 0; presses < 2; presses++) await player.press('btn_speed');
  await fight(player);
  await player.keepPicture('result');
  expect(Math.max(...(await heard()))).toBeGreaterThan(FANFARE_SECONDS);
  expect((await player.find('txt_time')).text).toMatch(/^0\d:\d\d$/);
  await player.press('btn_yes');
  expect((await player.find('txt_level')).text).toBe('d2g');
  expect(await numberOf('comp_money1/txt_num')).toBeGreaterThan(gold);
  expect(player.data(Level.passed)).toBe(1);
});

it('whoever leaves in the middle of a battle comes back to a clean lobby', async () => {
  player = await Player.start();
  await player.findLobby();
  await player.press('btn_fight');
  await player.find('comp_titleCopy/txt_time');
  await player.page.reload();
  await player.press('btn_startGame');
  expect((await player.find('txt_level')).text).toBe('d1g');
  expect((await player.find('comp_money3/txt_num')).text).toBe(afterOneBattle());
});

it('a result that was on its way when the page was loaded anew is seen in the lobby, once', async () => {
  let isDead = false;
  player = await Player.start({
    prepare: (page) =>
      page.routeWebSocket(/websocket/, (socket) => {
        const server = socket.connectToServer();
        socket.onMessage((message) => isDead || server.send(message));
      }),
  });
  await player.findLobby();
  await player.press('btn_fight');
  await player.find('comp_titleCopy/txt_time');
  isDead = true;
  for (const name of ['btn_pause', 'btn_quit']) await player.press(name);
  await player.pause(500);
  for (const isSeen of [true, false]) {
    await player.page.reload();
    isDead = false;
    await player.press('btn_startGame');
    if (isSeen) await player.press('BattleResultMain/btn_yes');
    else expect(await player.findLobby()).toEqual(['LobbyMain']);
  }
});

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
