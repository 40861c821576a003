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
import * as buyLimits from './buyLimits';
import * as careers from './careers';
import * as castleData from './castleData';
import { ConfigParser } from './configParser';
import * as economyEffects from './economyEffects';
import * as equipData from './equipData';
import * as featureData from './featureData';
import * as heroData from './heroData';
import * as levelData from './levelData';
import * as qualities from './qualities';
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
  buyLimits,
  careers,
  economyEffects,
  qualities,
};
/** First arguments. Each table has rows for some of them. */
const NUMBERS = [
  1, 2, 3, 5, 6, 8, 12, 15, 22, 101, 402, 602, 1023, 2101, 6010, 9001, 10000, 10101, 10108, 10331, 40901,
];
const IDS = [...NUMBERS, '3', '1:2:30', '101#201'];
/** Length of the listed results of a function. The first three are always listed. */
const MAX_RESULTS_LENGTH = 90;
const MIN_RESULTS = 3;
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

/** Lists the different results of a function. */
function describeCalls(name: string, callback: (...args: unknown[]) => unknown): string[] {
  const idsByResult = new Map<string, unknown>();
  for (const id of IDS) {
    const result = call(() => callback(id, ...OTHERS));
    if (!idsByResult.has(result)) idsByResult.set(result, id);
  }
  const results = [...idsByResult].map(([result, id]) => `  ${id}: ${result}`);
  const found = results.filter((result) => !/: (nothing|null|\[\]|throws.*)$/s.test(result));
  let length = 0;
  const shown = found.filter(
    (result, i) => (length += result.length) < MAX_RESULTS_LENGTH || i < MIN_RESULTS,
  );
  return [`${name}(…)`, ...(shown.length > 0 ? shown : results.slice(0, 1))];
}

it('functions return the same data as before', async () => {
  const lines: string[] = [];
  for (const [module, members] of Object.entries(MODULES)) {
    lines.push('', `# ${module}`);
    for (const [name, member] of Object.entries<any>(members)) {
      if (typeof member === 'function') lines.push(...describeCalls(name, member));
      else if (typeof member === 'object')
        for (const [key, { get, value }] of Object.entries(Object.getOwnPropertyDescriptors(member))) {
          if (typeof value === 'function') lines.push(...describeCalls(`${name}.${key}`, value.bind(member)));
          else if (get) lines.push(`${name}.${key}: ${call(() => member[key])}`);
        }
    }
  }
  await expect(`${lines.join('\n').trim()}\n`).toMatchFileSnapshot(
    path.join(import.meta.dirname, 'accessors.txt'),
  );
});
