// Save data as earlier versions of the game have left them. They are never made anew.

import fs from 'node:fs';
import path from 'node:path';
import { gunzipSync } from 'node:zlib';

/** Of the first version: the account "guest" on level 40, with friends, and what its server left when it was killed. */
export function placeFirstSave(dataDir: string): void {
  const save = fs.readFileSync(path.join(import.meta.dirname, 'first.sqlite.gz'));
  fs.writeFileSync(path.join(dataDir, 'game.sqlite'), gunzipSync(save));
  fs.mkdirSync(path.join(dataDir, 'game.sqlite.lock'));
  fs.writeFileSync(path.join(dataDir, 'game.sqlite.owner'), '1 1');
}
