// On a slow network, responses arrive when the player is on another screen.

import path from 'node:path';
import { expect, it, vi } from 'vitest';
import type { StoredValue } from '../../src/base/ids';
import { setErrorSink } from '../../src/base/report';
import { FeatureId } from '../../src/data/features';
import { Items, Money, TaskProgress } from '../../src/data/storedValues';
import { rowsOf } from '../../src/data/tables';
import type { UIObject } from '../../src/engine/ui/uiObject';
import { LayerManager } from '../../src/framework/panels/layerManager';
import { PopupModuleMgr } from '../../src/game/popup/popupModuleMgr';
import { GameModuleMgr } from '../../src/game/registry/gameModuleMgr';
import { serviceOf } from '../../src/game/registry/serviceMgr';
import { playerSetups } from '../../tools/screens/players';
import { startClient } from '../testing/client';
import { createTestGame } from '../testing/game';
import { nameOf, openScreens, pathOf, visibleObjectsIn } from '../testing/screens';
import { clickEverything } from '../testing/screenTour';

const game = createTestGame();
game.change(playerSetups.endgame);
const client = startClient(game);
openScreens(game);
vi.spyOn(serviceOf('BattleEventService'), 'enterBattle').mockImplementation(() => {});
// Offers open automatically with the lobby, not because of a response.
vi.spyOn(PopupModuleMgr.me, 'startPopup').mockImplementation(() => {});

const getWords = (row: UIObject): string =>
  visibleObjectsIn(row)
    .map(({ text }) => text?.replace(/[\d.%万亿]/g, '') ?? '')
    .join(' ');
/** Increases all counters. Returns unchanged rows that have lost a pending tap. */
function increaseCounters(): string[] {
  const rows = new Map<UIObject, string>();
  const invalidate = vi
    .spyOn(LayerManager.instance.stage.pointer, 'invalidateTarget')
    .mockImplementation(({ owner }) => void rows.set(owner as UIObject, getWords(owner as UIObject)));
  game.change(({ player }) => {
    const add = (storedNumber: StoredValue<number>): void =>
      player.set(storedNumber, player.get(storedNumber) + 1);
    for (const { id } of rowsOf('taskType')) add(TaskProgress.byId(id));
    for (const id of player.ids(Money)) add(Money.byId(id));
    for (const id of player.ids(Items)) add(Items.byId(id));
  });
  client.frames(3);
  invalidate.mockRestore();
  return [...rows]
    .filter(([row, words]) => row.parent && words === getWords(row))
    .map(([row]) => pathOf(row));
}

/** Names of other players are random. */
const OTHER_PLAYER_NAME = /(?<=^已将).+(?=从好友列表中移除)|^.+(?=已被加入黑名单)/;
/** Screens of the lobby, which open when everything else is closed. */
const LOBBY_SCREENS: FeatureId[] = [FeatureId.Lobby, FeatureId.Challenge];
it("updates don't cancel taps on unchanged rows, and late responses have the expected effects", async () => {
  const faults: string[] = [];
  const checkedScreens = new Set<string>();
  const effects = new Set<string>();
  let buttonName = '';
  setErrorSink((title, error) => void faults.push(`${buttonName}: ${title} ${(error as Error)?.stack}`));
  clickEverything(
    FeatureId.Lobby,
    () => client.wait(),
    (name, _button, press) => {
      buttonName = name;
      const open = GameModuleMgr.me.getModuleList().join();
      if (!checkedScreens.has(open))
        for (const row of increaseCounters()) faults.push(`news take the press from ${row}`);
      checkedScreens.add(open);
      let isLate = false;
      client.late(press, () => {
        GameModuleMgr.me.closeModuleAll();
        client.toasts.length = 0;
        isLate = true;
      });
      client.wait();
      const screens = GameModuleMgr.me.getModuleList().filter((id) => !LOBBY_SCREENS.includes(id));
      const toasts = client.toasts.map((toast) => `says ${toast.replace(OTHER_PLAYER_NAME, '…')}`);
      if (isLate && screens.length + toasts.length > 0)
        effects.add([`${name}:`, ...screens.map((id) => `opens ${nameOf(id)}`), ...toasts].join(' '));
    },
  );
  expect(faults).toEqual([]);
  await expect(`${[...effects].join('\n')}\n`).toMatchFileSnapshot(
    path.join(import.meta.dirname, 'lateResponses.txt'),
  );
});
