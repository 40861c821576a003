// Loads the same tables as the client.

import fs from 'node:fs';
import path from 'node:path';
import { gunzipText } from '../../../src/base/gzipUtils';
import { ActivityData } from '../../../src/data/activityData';
import { ConfigParser } from '../../../src/data/configParser';
import { DataService } from '../../../src/data/tables';

const FILE = path.resolve(import.meta.dirname, '../../../res/config.data');
let loadedMtimeMs = 0;

/** Loads the tables, or reloads them after the content was rebuilt. */
export function loadTables(): void {
  const { mtimeMs } = fs.statSync(FILE);
  if (mtimeMs === loadedMtimeMs) return;
  loadedMtimeMs = mtimeMs;
  const parser = new ConfigParser();
  parser.buildFromString(gunzipText(fs.readFileSync(FILE)));
  DataService.instance.setupData(parser);
  ActivityData.init();
}
