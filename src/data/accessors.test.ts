// Calls every function of the table modules with the same arguments, and compares the results with accessors.txt. The
// tables are a copy, testing/tables.data, so that changes of the content don't affect them. After an intended change:
// npx vitest run src/data/accessors.test.ts -u, and review the difference.

import fs from 'node:fs';
import path from 'node:path';
import { beforeAll, expect, it } from 'vitest';
import { DateUtil } from '../base/dateUtil';
import { gunzipText } from '../base/gzipUtils';
import * as activityData from './activityData';
import * as adventureData from './adventureData';
import * as castleData from './castleData';
import { ConfigParser } from './configParser';
import * as equipData from './equipData';
import * as featureData from './featureData';
import * as heroData from './heroData';
import * as levelData from './levelData';
import * as roleData from './roleData';
import { DataService } from './tables';

const MODULES = {
  activityData,
  adventureData,
  castleData,
  equipData,
  featureData,
  heroData,
  levelData,
  roleData,
};
/** First arguments. Each table has rows for some of them. */
const IDS = [
  1,
  2,
  3,
  101,
  402,
  5,
  602,
  22,
  1023,
  2101,
  6010,
  9001,
  10000,
  10108,
  10101,
  10331,
  40901,
  '1:2:30',
  '101#201',
  '3',
];
const MAX_RESULTS = 3;
/** Further arguments. */
const OTHERS = [2, 1, 3];
const MAX_LENGTH = 120;

function describe(value: unknown): string {
  if (value instanceof Map) return `Map of ${value.size}, ${describe([...value][0])}`;
  if (value instanceof Set) return `Set of ${value.size}, ${describe([...value][0])}`;
  if (Array.isArray(value) && value.length > 2) return `${value.length} × ${describe(value[0])}`;
  const text = typeof value === 'function' ? 'function' : (JSON.stringify(value) ?? 'nothing');
  return text.length > MAX_LENGTH ? `${text.slice(0, MAX_LENGTH)}…` : text;
}
function call(callback: () => unknown): string {
  try {
    return describe(callback());
  } catch (error) {
    return `throws ${(error as Error).message.split('\n')[0]}`;
  }
}

beforeAll(() => {
  DateUtil.init(Date.parse('2026-12-23T02:00Z'));
  const parser = new ConfigParser();
  const file = path.join(import.meta.dirname, 'testing/tables.data');
  parser.addPatchCfg(JSON.parse(gunzipText(fs.readFileSync(file))));
  DataService.instance.setupData(parser);
});

it('tables are read as before', async () => {
  const lines: string[] = [];
  for (const [module, members] of Object.entries(MODULES))
    for (const [name, object] of Object.entries<any>(members)) {
      if (typeof object !== 'object') continue;
      lines.push('', `# ${module}: ${name}`);
      for (const [key, { get }] of Object.entries(Object.getOwnPropertyDescriptors(object))) {
        const value = get ? undefined : object[key];
        if (typeof value !== 'function') {
          lines.push(`${key}: ${call(() => object[key])}`);
          continue;
        }
        const idsByResult = new Map<string, unknown>();
        for (const id of IDS) {
          const result = call(() => value.call(object, id, ...OTHERS));
          if (!idsByResult.has(result)) idsByResult.set(result, id);
        }
        const results = [...idsByResult].map(([result, id]) => `  ${id}: ${result}`);
        const found = results.filter((result) => !/: (nothing|null|\[\]|throws.*)$/s.test(result));
        lines.push(`${key}(…)`, ...(found.length > 0 ? found.slice(0, MAX_RESULTS) : results.slice(0, 1)));
      }
    }
  await expect(`${lines.join('\n').trim()}\n`).toMatchFileSnapshot(
    path.join(import.meta.dirname, 'accessors.txt'),
  );
});
