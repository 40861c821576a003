// The same tables that the client loads.

import fs from 'node:fs';
import path from 'node:path';
import { gunzipText } from '../../../src/base/gzipUtils';
import { ActivityData } from '../../../src/data/activityData';
import { ConfigParser } from '../../../src/data/configParser';
import { DataService } from '../../../src/data/tables';

const FILE = path.resolve(import.meta.dirname, '../../../res/config.data');
let loaded = 0;

/** Reads them again when the content has been built anew. */
export function loadTables(): void {
  const { mtimeMs } = fs.statSync(FILE);
  if (mtimeMs === loaded) return;
  loaded = mtimeMs;
  const parser = new ConfigParser();
  parser.buildFromString(gunzipText(fs.readFileSync(FILE)));
  DataService.instance.setupData(parser);
  ActivityData.init();
}
