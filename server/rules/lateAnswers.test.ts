// On a slow network answers come when the player is elsewhere.

import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { setErrorSink } from '../../src/base/report';
import { ModuleId } from '../../src/data/features';
import { GameModuleMgr } from '../../src/game/framework/gameModuleMgr';
import { serviceOf } from '../../src/game/framework/serviceMgr';
import { players } from '../../tools/film/players';
import { startClient } from '../testing/client';
import { testGame } from '../testing/game';
import { openScreens, pressEverything } from '../testing/screens';

let client: ReturnType<typeof startClient>;
beforeAll(() => {
  const game = testGame();
  game.change(players.late);
  client = startClient(game);
  openScreens(game);
  vi.spyOn(serviceOf('BattleEventService'), 'enterBattle').mockImplementation(() => {});
});
afterAll(() => client.stop());

it('an answer whose screen has gone does no harm', () => {
  const faults: string[] = [];
  let pressed = '';
  setErrorSink((title, error) => void faults.push(`${pressed}: ${title} ${(error as Error)?.stack}`));
  pressEverything(
    ModuleId.Lobby,
    () => client.wait(),
    (name, _button, press) => {
      pressed = name;
      client.late(press, () => GameModuleMgr.me.closeModuleAll());
      client.wait();
    },
  );
  expect(faults).toEqual([]);
});
