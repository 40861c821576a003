// Loads the same content as the client.

import fs from 'node:fs';
import path from 'node:path';
import { gunzipText } from '../../../src/base/gzipUtils';
import { ConfigParser } from '../../../src/data/configParser';
import { ActivityData } from '../../../src/data/shopData';
import { DataService } from '../../../src/data/tables';

/** Reads a file of the built content, which is compressed JSON. */
export const readContent = (name: string): Uint8Array =>
  fs.readFileSync(path.resolve(import.meta.dirname, '../../../res', name));

export function loadTables(): void {
  const parser = new ConfigParser();
  parser.buildFromString(gunzipText(readContent('config.data')));
  DataService.instance.setupData(parser);
  ActivityData.init();
}
