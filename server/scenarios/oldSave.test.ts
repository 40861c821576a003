// Save data of the first version open in the current one with all progress, and everything can be tapped.

import { expect, it, vi } from 'vitest';
import { DAY_MS } from '../../src/base/dateUtil';
import { setErrorSink } from '../../src/base/report';
import { FeatureId } from '../../src/data/features';
import { getShownProgress } from '../../src/data/levelData';
import { Heroes, Level, Mails, SignIn } from '../../src/data/storedValues';
import { TaskType } from '../../src/data/taskTypes';
import { serviceOf } from '../../src/game/registry/serviceMgr';
import { isFeatureUnlocked } from '../rules/common/modules';
import { startClient } from '../testing/client';
import { createTestGame } from '../testing/game';
import { copyFirstSave } from '../testing/saves';
import { openScreens } from '../testing/screens';
import { clickEverything } from '../testing/screenTour';

const faults: string[] = [];
const game = createTestGame(copyFirstSave);
const client = startClient(game);
openScreens(game);
setErrorSink((title, error) => void faults.push(`${title} ${error}`));
vi.spyOn(serviceOf('BattleEventService'), 'enterBattle').mockImplementation(() => {});

it('opens unchanged', () => {
  const { player } = game;
  expect([player.nickname, player.get(Level.lastWonLevel), player.ids(Heroes).length]).toEqual([
    'veteran',
    40,
    22,
  ]);
  // Level 40 had unlocked this outpost, which now requires a later level.
  expect(isFeatureUnlocked(player, FeatureId.TreasureBay)).toBe(true);
  // Tasks show the last won level until they are complete. This player counts as one on level 73.
  const showProgress = (demand: number) => getShownProgress(player, { type: TaskType.reachLevel, demand });
  expect([showProgress(73), showProgress(74)]).toEqual([73, 40]);
  // Sweeps bring as much as before, although level 40 has smaller rewards now.
  expect(game.ask('MainLevelSweep').reward).toContain('1:1:1260#2:101:25#');
  // The player had claimed no rewards of levels 21 to 40, and of chapters 3 and 4. They contained more than now.
  const mails = player.entries(Mails).map(([, mail]) => mail);
  expect(mails.map(({ t }) => t)).toEqual(['小屋来信', '未领取的通关奖励']);
  expect(mails[1].a.split('#').sort()).toEqual([
    '1:2:2186',
    '2:3:9',
    '3:2:1',
    '3:3:2',
    '6:303:1',
    '6:403:1',
    '6:503:2',
  ]);
  expect(game.ask('GenChatGetPublicOfflineMsg', { channel: 1 }).msgList.map(({ msg }) => msg)).toEqual([
    'hello all',
  ]);
  // The battle that was running during the update, and its refunded stamina.
  expect(game.ask('MainLevelGetLastFightInfo').result).toBe(0);
  expect(player.state.battle!.stamina).toBe(5);
});

it('can be played on, today and tomorrow', () => {
  for (let day = 0; day < 2; day++) {
    const signed = game.player.get(SignIn.totalDays);
    clickEverything(
      FeatureId.Lobby,
      () => client.wait(),
      (name, _button, press) => {
        client.rejected.length = 0;
        press();
        client.wait();
        if (client.rejected.length > 0) faults.push(`${name} is rejected ${client.rejected}`);
      },
    );
    expect(faults).toEqual([]);
    if (day > 0) expect(game.player.get(SignIn.totalDays)).toBe(signed + 1);
    client.wait(DAY_MS);
  }
});
