// Save data of earlier versions of the game. Never regenerate them.

import fs from 'node:fs';
import path from 'node:path';
import { gunzipSync } from 'node:zlib';
import type { StoredCell } from '../../src/base/ids';
import type { Player } from '../player/player';

/** Copies save data of the first version: the account "guest" on level 40 with friends. */
export function copyFirstSave(dataDir: string): void {
  const save = fs.readFileSync(path.join(import.meta.dirname, 'first.sqlite.gz'));
  fs.writeFileSync(path.join(dataDir, 'game.sqlite'), gunzipSync(save));
}

type AllCells = ReturnType<Player['allCells']>;
/** Restores the player's cells to an earlier state. */
export function restoreCells(player: Player, cells: AllCells): void {
  const currentCells = player.allCells();
  for (const type of Object.keys({ ...currentCells, ...cells }))
    for (const id of Object.keys({ ...currentCells[type], ...cells[type] })) {
      const savedText = cells[type]?.[id];
      const cell = { type: Number(type), id: Number(id) } as StoredCell<unknown>;
      if (savedText !== currentCells[type]?.[id])
        player.set(cell, savedText === undefined ? null : JSON.parse(savedText));
    }
}
