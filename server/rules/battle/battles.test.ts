import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { startRun } from '../../../src/game/battle/mode/runBattle';
import { GZipInfoData } from '../../../src/projectCore/info/gzipInfoData';
import { useContent } from '../../../tools/battle/content';
import { CardPlayer } from '../../../tools/battle/level';
import { testGame } from './testGame';

let game: ReturnType<typeof testGame>;
beforeEach(async () => {
  await useContent();
  game = testGame();
});
afterEach(() => game.close());

const packed = (value: object): GZipInfoData => new GZipInfoData().setJsonStr(JSON.stringify(value));

/** Plays as the player's browser does, and gives the end that it would send. */
function playLevel(chapterId: number): any {
  const { result, fightStartParam } = game.ask('MainLevelFightStart', { clientVersion: '', chapterId });
  expect(result).toBe(0);
  const { scene, clock, record } = startRun(JSON.parse(fightStartParam.getJsonStr()));
  const player = new CardPlayer(1);
  for (let tick = 1; !record.hasBattleEnd; tick++) {
    clock.nextLogicTick();
    if (!record.hasBattleEnd) player.act(scene, tick);
  }
  const end = JSON.parse(JSON.stringify(scene.battleEndParam));
  scene.dispose();
  return end;
}
const verdicts = (): any[] => game.pushes('on_PushBattleEnd');
const verdict = (count: number) =>
  vi.waitFor(() => expect(verdicts()).toHaveLength(count), { timeout: 20_000, interval: 20 });

it('a played level is checked, paid once, and opens the next one', async () => {
  expect(game.ask('MainLevelFightStart', { clientVersion: '', chapterId: 2 }).result).not.toBe(0);
  const end = playLevel(1);
  expect(end.winCampId).toBe(1);
  const gold = game.player.get(1, 1, 0);
  game.restart();
  game.ask('PveBattleEnd', { fightEndParam: packed(end) });
  await verdict(1);
  const paid = game.player.get(1, 1, 0);
  expect(paid).toBeGreaterThan(gold);
  expect(game.player.get(30, 1, 0)).toBe(1);

  game.ask('PveBattleEnd', { fightEndParam: packed(end) });
  await verdict(2);
  expect(verdicts()[1]).toEqual(verdicts()[0]);
  expect(game.player.get(1, 1, 0)).toBe(paid);
  expect(game.ask('MainLevelFightStart', { clientVersion: '', chapterId: 2 }).result).toBe(0);
}, 30_000);
