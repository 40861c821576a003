// Tables, messages, battle scripts and word lists: modules that export data, written as the game loads them.

import fs from 'node:fs';
import path from 'node:path';
import type { Place } from '../../content/battle/scriptsCheck';
import type { Fail, Rows } from '../../content/tables/tablesCheck';
import { ObjectUtils } from '../../src/base/objectUtils';
import { writeGzipJson } from './bundle';
import { loadModules } from './modules';
import { CONTENT, ROOT, writeRes } from './paths';
import { ContentErrors } from './report';
import { filesIn, noteRead } from './trace';

/** `content/tables/*.ts`: each named export that is a list is the table of that name. */
export async function buildTables(): Promise<void> {
  const folder = path.join(CONTENT, 'tables');
  const modules = await loadModules(filesIn(folder, /\.ts$/));
  const tables: Rows = {};
  const places: Record<string, { fileName: string; lineNumber: number }> = {};
  const errors = new ContentErrors();
  for (const [fileName, module] of modules) {
    const lines = fs.readFileSync(fileName, 'utf8').split('\n');
    for (const [name, rows] of Object.entries(module)) {
      if (!Array.isArray(rows)) continue;
      const place = {
        fileName,
        lineNumber: lines.findIndex((line) => line.startsWith(`export const ${name}:`)) + 1,
      };
      if (tables[name]) errors.add(`the table ${name} stands twice`, place);
      tables[name] = rows;
      places[name] = place;
    }
  }
  const types = path.join(ROOT, 'src/data/rows.ts');
  noteRead(types);
  for (const [i, line] of fs.readFileSync(types, 'utf8').split('\n').entries()) {
    const [, name] = /^ {2}(\w+): \w+Row;$/.exec(line) ?? [];
    if (name && !tables[name])
      errors.add(`content/tables has no table ${name}`, { fileName: types, lineNumber: i + 1 });
  }
  errors.throwIfAny();
  const fail: Fail = (table, row, message) => {
    const at = row ? ` ${row.id ?? `row ${tables[table].indexOf(row) + 1}`}` : '';
    errors.add(`${table}${at}: ${message}`, places[table]);
  };
  for (const { check } of modules.values()) check?.(tables, fail);
  errors.throwIfAny();
  writeGzipJson('config.data', tables);
}

/** The schema of all messages, as the game loads it. The cells are loaded so that a number that is taken is told. */
export async function buildMessages(): Promise<void> {
  const files = ['src/protocol/messages.ts', 'src/data/cells.ts'].map((file) => path.join(ROOT, file));
  const [messages] = (await loadModules(files)).values();
  writeRes('proto.json', JSON.stringify(messages.schema));
}

/** `content/battle/**`: modules export `files`, path to value, and `check`. */
export async function buildBattle(): Promise<void> {
  const modules = await loadModules(filesIn(path.join(CONTENT, 'battle'), /\.ts$/));
  const files = new Map<string, unknown>();
  const errors = new ContentErrors();
  for (const [file, module] of modules) {
    for (const [name, value] of Object.entries(module.files ?? {})) {
      if (files.has(name))
        errors.add(`the battle file ${name} stands twice`, { fileName: file, lineNumber: 1 });
      files.set(name, value);
    }
    module.check?.((message: string, place: Place) => errors.add(message, place));
  }
  errors.throwIfAny();
  writeGzipJson('battle/battlecfg.data', [...files]);
}

/** Word lists of the login: random names in sections, bad words line by line. */
export async function buildWords(): Promise<void> {
  const modules = [...(await loadModules(filesIn(path.join(CONTENT, 'words'), /\.ts$/))).values()];
  const list = (name: string): any => modules.find((module) => module[name])?.[name] ?? [];
  const names = (list('randomNames') as string[][]).map((parts) => parts.join('\n')).join('!split!\n');
  writeRes('login/randnames.bin', ObjectUtils.gzip(names));
  writeRes('login/badwords.bin', ObjectUtils.gzip((list('badWords') as string[]).join('\n')));
  writeRes('login/documents.json', JSON.stringify(list('documents')));
}
