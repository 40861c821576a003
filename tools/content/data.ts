// Builds tables, message schema, battle scripts and word lists from modules that export data.

import fs from 'node:fs';
import path from 'node:path';
import type { SourceLocation } from '../../content/battle/scriptsCheck';
import type { ReportProblem } from '../../content/tables/tablesCheck';
import { ObjectUtils } from '../../src/base/objectUtils';
import type { Tables } from '../../src/data/rows';
import { writeGzipJson } from './bundle';
import { loadModules } from './modules';
import { CONTENT_DIR, ROOT_DIR, writeRes } from './paths';
import { ContentErrors } from './report';
import { listInputFiles, recordInputFiles } from './stepFiles';

interface TablesModule {
  check?: (tables: Tables, reportProblem: ReportProblem) => void;
  [table: string]: unknown;
}
/** Build step: writes the tables of `content/tables/*.ts`. Each exported list is the table of that name. */
export async function buildTables(): Promise<void> {
  const folder = path.join(CONTENT_DIR, 'tables');
  const modules = await loadModules<TablesModule>(listInputFiles(folder, /\.ts$/));
  const tables: Record<string, object[]> = {};
  const locations: Record<string, SourceLocation> = {};
  const errors = new ContentErrors();
  for (const [fileName, module] of modules) {
    const lines = fs.readFileSync(fileName, 'utf8').split('\n');
    for (const [name, rows] of Object.entries(module)) {
      if (!Array.isArray(rows)) continue;
      const location = {
        fileName,
        lineNumber: lines.findIndex((line) => line.startsWith(`export const ${name}:`)) + 1,
      };
      if (tables[name]) errors.add(`duplicate table ${name}`, location);
      tables[name] = rows;
      locations[name] = location;
    }
  }
  reportMissingTables(tables, errors);
  errors.throwIfAny();
  /** Adds an error such as "items 101: …", or "items row 3: …" for rows without an ID. */
  const reportProblem: ReportProblem = (table, row, message) => {
    let subject = table;
    if (row) subject += 'id' in row ? ` ${row.id}` : ` row ${tables[table].indexOf(row) + 1}`;
    errors.add(`${subject}: ${message}`, locations[table]);
  };
  for (const { check } of modules.values()) check?.(tables as unknown as Tables, reportProblem);
  errors.throwIfAny();
  writeGzipJson('config.data', tables);
}

/** Reports tables that the game expects, but the content doesn't have. `Tables` lists them: "  items: ItemRow;". */
function reportMissingTables(tables: Record<string, object[]>, errors: ContentErrors): void {
  const fileName = path.join(ROOT_DIR, 'src/data/rows.ts');
  recordInputFiles(fileName);
  for (const [i, line] of fs.readFileSync(fileName, 'utf8').split('\n').entries()) {
    const [, name] = /^ {2}(\w+): \w+Row;$/.exec(line) ?? [];
    if (name && !tables[name])
      errors.add(`content/tables has no table ${name}`, { fileName, lineNumber: i + 1 });
  }
}

/** Build step: writes the message schema. */
export async function buildMessages(): Promise<void> {
  const messagesFile = path.join(ROOT_DIR, 'src/protocol/messages.ts');
  // Only loaded because it throws if two stored values have the same ID.
  const storedValuesFile = path.join(ROOT_DIR, 'src/data/storedValues.ts');
  const modules = await loadModules([messagesFile, storedValuesFile]);
  writeRes('proto.json', JSON.stringify(modules.get(messagesFile)!.schema));
}

interface BattleModule {
  /** Values by path. */
  files?: Record<string, unknown>;
  check?: (fail: (message: string, location: SourceLocation) => void) => void;
}
/** Build step: writes the files that the modules in `content/battle/` export. */
export async function buildBattle(): Promise<void> {
  const modules = await loadModules<BattleModule>(listInputFiles(path.join(CONTENT_DIR, 'battle'), /\.ts$/));
  const files = new Map<string, unknown>();
  const errors = new ContentErrors();
  for (const [fileName, module] of modules) {
    for (const [name, value] of Object.entries(module.files ?? {})) {
      if (files.has(name)) errors.add(`duplicate battle file ${name}`, { fileName, lineNumber: 1 });
      files.set(name, value);
    }
    module.check?.((message, location) => errors.add(message, location));
  }
  errors.throwIfAny();
  writeGzipJson('battle/battlecfg.data', [...files]);
}

interface LoginTexts {
  randomNames: string[][];
  badWords: string[];
  documents: object;
}
/** Build step: writes random names, blocked words and legal documents. "!split!" separates the parts of the names. */
export async function buildLoginTexts(): Promise<void> {
  const modules = await loadModules(listInputFiles(path.join(CONTENT_DIR, 'loginTexts'), /\.ts$/));
  const { randomNames, badWords, documents }: LoginTexts = Object.assign({}, ...modules.values());
  const names = randomNames.map((parts) => parts.join('\n')).join('!split!\n');
  writeRes('login/randnames.bin', ObjectUtils.gzip(names));
  writeRes('login/badwords.bin', ObjectUtils.gzip(badWords.join('\n')));
  writeRes('login/documents.json', JSON.stringify(documents));
}
