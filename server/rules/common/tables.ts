// Loads the same content as the client.

import fs from 'node:fs';
import path from 'node:path';
import { gunzipText } from '../../../src/base/gzipUtils';
import { TimelineLibrary } from '../../../src/battle/define/timelineLibrary';
import { ActivityData } from '../../../src/data/activityData';
import { ConfigParser } from '../../../src/data/configParser';
import { DataService } from '../../../src/data/tables';

const readContent = (name: string): string =>
  gunzipText(fs.readFileSync(path.resolve(import.meta.dirname, '../../../res', name)));

export function loadTables(): void {
  const parser = new ConfigParser();
  parser.buildFromString(readContent('config.data'));
  DataService.instance.setupData(parser);
  ActivityData.init();
}
export const loadBattleScripts = (): void =>
  TimelineLibrary.add(Object.fromEntries(JSON.parse(readContent('battle/battlecfg.data'))));
