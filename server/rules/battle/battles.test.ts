import { expect, it } from 'vitest';
import { startRun } from '../../../src/game/battle/mode/runBattle';
import { testGame } from './testGame';

it('a fresh player starts the first level', () => {
  const game = testGame();
  const { fightStartParam } = game.ask('MainLevelFightStart', { clientVersion: '1', chapterId: 1 });
  const param = JSON.parse(fightStartParam.getJsonStr());
  const run = startRun(param);
  for (let i = 0; i < 100; i++) run.clock.nextLogicTick();
  expect(run.record.hasBattleEnd).toBe(false);
  run.scene.dispose();
  game.close();
});
