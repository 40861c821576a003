// Tables and scripts straight from their source, so that a changed number shows at the next run.

import fs from 'node:fs';
import path from 'node:path';
import type { Plugin } from 'esbuild';
import { gunzipText } from '../../src/base/gzipUtils';
import type { TimelineConfig } from '../../src/battle/core/timeline/timelinePlayer';
import { loadModules } from '../content/modules';
import { CONTENT, RES } from '../content/paths';
import { filesIn } from '../content/trace';
import { install } from './install';

export interface BattleContent {
  tables: Record<string, object[]>;
  scripts: Record<string, TimelineConfig>;
}

/**
 * Takes tables and scripts as they were built last: nothing is bundled again. Tests put tables of their own over them.
 */
export function installBuiltContent(own: Record<string, object[]> = {}): BattleContent {
  const read = (file: string): any => JSON.parse(gunzipText(fs.readFileSync(path.join(RES, file))));
  const scripts = Object.fromEntries(read('battle/battlecfg.data'));
  const content = { tables: { ...read('config.data'), ...own }, scripts };
  install(content);
  return content;
}

/** Nothing is evened out: what has been weighed would otherwise change what it was weighed with. */
const withoutBalancing: Plugin = {
  name: 'uneven',
  setup({ onLoad }) {
    onLoad({ filter: /worth\.json$/ }, ({ path }) => ({
      contents: fs.readFileSync(path, 'utf8').replace(/("worth": \{)[^}]*/g, '$1'),
      loader: 'json',
    }));
  },
};

export async function installSourceContent(isUneven = false): Promise<BattleContent> {
  const scripts = path.join(CONTENT, 'battle/files.ts');
  const modules = await loadModules(
    [...filesIn(path.join(CONTENT, 'tables'), /\.ts$/), scripts],
    ...(isUneven ? [withoutBalancing] : []),
  );
  const tables: Record<string, object[]> = {};
  for (const module of modules.values())
    for (const [name, rows] of Object.entries(module)) if (Array.isArray(rows)) tables[name] = rows;
  const content = { tables, scripts: modules.get(scripts)!.files };
  install(content);
  return content;
}
