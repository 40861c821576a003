// Loads the same content as the client.

import fs from 'node:fs';
import path from 'node:path';
import { gunzipText } from '../../../src/base/gzipUtils';
import { TimelineLibrary } from '../../../src/battle/define/timelineLibrary';
import { ActivityData } from '../../../src/data/activityData';
import { ConfigParser } from '../../../src/data/configParser';
import { DataService } from '../../../src/data/tables';

/** Returns a function that loads a file, or reloads it after the content was rebuilt. */
function createLoader(name: string, onLoaded: (text: string) => void): () => void {
  const file = path.resolve(import.meta.dirname, '../../../res', name);
  let loadedMtimeMs = 0;
  return () => {
    const { mtimeMs } = fs.statSync(file);
    if (mtimeMs === loadedMtimeMs) return;
    loadedMtimeMs = mtimeMs;
    onLoaded(gunzipText(fs.readFileSync(file)));
  };
}

export const loadTables = createLoader('config.data', (text) => {
  const parser = new ConfigParser();
  parser.buildFromString(text);
  DataService.instance.setupData(parser);
  ActivityData.init();
});
export const loadBattleScripts = createLoader('battle/battlecfg.data', (text) => {
  TimelineLibrary.clear();
  TimelineLibrary.add(Object.fromEntries(JSON.parse(text)));
});
