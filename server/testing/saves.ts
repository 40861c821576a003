// Save data as earlier versions of the game have left them. They are never made anew.

import fs from 'node:fs';
import path from 'node:path';
import { gunzipSync } from 'node:zlib';
import type { Cell } from '../../src/base/ids';
import type { Player } from '../player/player';

/** Of the first version: the account "guest" on level 40, with friends, and what its server left when it was killed. */
export function placeFirstSave(dataDir: string): void {
  const save = fs.readFileSync(path.join(import.meta.dirname, 'first.sqlite.gz'));
  fs.writeFileSync(path.join(dataDir, 'game.sqlite'), gunzipSync(save));
  fs.mkdirSync(path.join(dataDir, 'game.sqlite.lock'));
  fs.writeFileSync(path.join(dataDir, 'game.sqlite.owner'), '1 1');
}

type AllCells = ReturnType<Player['allCells']>;
/** Makes the player's cells what they were when `cells` were read. */
export function restoreCells(player: Player, cells: AllCells): void {
  const now = player.allCells();
  for (const type of Object.keys({ ...now, ...cells }))
    for (const id of Object.keys({ ...now[type], ...cells[type] })) {
      const text = cells[type]?.[id];
      const cell = { type: Number(type), id: Number(id) } as Cell<unknown>;
      if (text !== now[type]?.[id]) player.set(cell, text === undefined ? null : JSON.parse(text));
    }
}
