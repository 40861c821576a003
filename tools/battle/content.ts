// Loads tables and scripts for simulations, from the last build or directly from their source.

import fs from 'node:fs';
import path from 'node:path';
import { gunzipText } from '../../src/base/gzipUtils';
import type { SkillScript } from '../../src/battle/core/timeline/timelinePlayer';
import type { TableName, Tables } from '../../src/data/rows';
import { loadModules } from '../content/modules';
import { CONTENT_DIR, RES_DIR } from '../content/paths';
import { listInputFiles } from '../content/stepFiles';
import { installContent } from './install';

export interface BattleContent {
  tables: Tables;
  scripts: Record<string, SkillScript>;
}

/** Installs tables and scripts of the last build. Tests can replace tables by `overrides`. */
export function installBuiltContent(
  overrides: Partial<Record<TableName, readonly object[]>> = {},
): BattleContent {
  const readGzipJson = <T>(file: string): T =>
    JSON.parse(gunzipText(fs.readFileSync(path.join(RES_DIR, file))));
  const scripts = Object.fromEntries(readGzipJson<[string, SkillScript][]>('battle/battlecfg.data'));
  const tables = { ...readGzipJson<Tables>('config.data'), ...overrides } as Tables;
  const content = { tables, scripts };
  installContent(content);
  return content;
}

/** Installs tables and scripts from their source, so that changes apply without a build. */
export async function installSourceContent(): Promise<BattleContent> {
  const scriptsFile = path.join(CONTENT_DIR, 'battle/files.ts');
  const tableFiles = listInputFiles(path.join(CONTENT_DIR, 'tables'), /\.ts$/);
  const modules = await loadModules([...tableFiles, scriptsFile]);
  const tables: Record<string, object[]> = {};
  // The modules export each table as a list. Their other exports are constants and functions.
  for (const module of modules.values())
    for (const [name, rows] of Object.entries(module)) if (Array.isArray(rows)) tables[name] = rows;
  const content = { tables, scripts: modules.get(scriptsFile)!.files } as unknown as BattleContent;
  installContent(content);
  return content;
}
