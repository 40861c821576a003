// Imports go one way: a folder may import only what it stands on, so the rules run without a screen. `npm run lint`
// checks it, and what else the linter can't know: how services are asked, that their events are fired, and that code
// which the game doesn't use says so (unusedCode.ts).

import fs from 'node:fs';
import path from 'node:path';
import { applySettingsOrExit } from './cliArguments';
import { findMarkerFaults, withoutUnused } from './unusedCode';

const ROOT = path.resolve(import.meta.dirname, '..');

/** Each folder and what it stands on; what those stand on is below it too. */
const ALLOWED_IMPORTS: Record<string, string[]> = {
  'src/page': [],
  'src/base': [],
  'src/protocol': ['src/base'],
  'src/data': ['src/protocol'],
  'src/battle/core': ['src/data'],
  'src/battle/define': ['src/battle/core'],
  'src/battle/model': ['src/battle/define'],
  'src/battle/rules': ['src/battle/model'],
  'src/battle/actions': ['src/battle/rules'],
  'src/battle/mode': ['src/battle/actions'],
  'src/battle': ['src/battle/mode'],

  'src/engine': ['src/base'],
  'src/framework': ['src/engine', 'src/page'],
  'src/projectCore': ['src/framework', 'src/data'],
  'src/login': ['src/projectCore'],

  'src/game/ui': ['src/login', 'src/battle'],
  'src/game/framework': ['src/game/ui'],
  'src/game/utils': ['src/game/framework'],
  'src/game/popup': ['src/game/utils'],
  'src/game/badges': ['src/game/utils'],
  'src/game/services': ['src/game/popup', 'src/game/badges'],
  'src/game/comp': ['src/game/services', 'src/game/battle'],
  'src/game/battle': ['src/game/comp'],
  'src/game/guide': ['src/game/battle'],
  'src/game/module': ['src/game/guide'],
  'src/game': ['src/game/module'],
  src: ['src/game', 'src/page'],

  'content/words': [],
  content: ['content/words', 'src/battle', 'src/engine'],
  server: ['content/words', 'src/battle'],
  tools: ['src', 'content', 'server'],
  tests: ['tools'],
};
/** Tests and their helpers use whatever helps. */
export const TEST_FILES = /\/testing\/|\.test\./;

const isWithin = (file: string, folder: string): boolean => file.startsWith(`${folder}/`);

/** The deepest folder of the list that holds the file; none for packages and the page. */
const folderOf = (file: string): string | undefined =>
  Object.keys(ALLOWED_IMPORTS)
    .filter((folder) => isWithin(file, folder))
    .sort((a, b) => b.length - a.length)[0];

function reachableFolders(folder: string, found = new Set<string>([folder])): Set<string> {
  for (const next of ALLOWED_IMPORTS[folder]) if (!found.has(next)) reachableFolders(next, found.add(next));
  return found;
}

/** Type imports count too: they tie the layers just as much. */
export function importFaults(file: string, text: string): string[] {
  const faults: string[] = [];
  const from = folderOf(file);
  const below = from ? reachableFolders(from) : null;
  for (const [, , target] of text.matchAll(/(from|import)\s*\(?\s*'([^']+)'/g)) {
    const to = target.startsWith('.') ? path.posix.join(path.posix.dirname(file), target) : target;
    const other = folderOf(to);
    if (other ? below && !below.has(other) : to === 'pixi.js' && below && !below.has('src/engine'))
      faults.push(`${from} may not import ${to}`);
    const feature = /^src\/game\/module\/([^/]+)\//;
    const own = feature.exec(file)?.[1];
    const others = feature.exec(to)?.[1];
    if (own && others && own !== others)
      faults.push(`features meet through services, not by importing ${to}`);
  }
  // The linter can't know that the answer is never null.
  const services = [
    'serviceOf',
    ...[...text.matchAll(/(\w+) = \(\).*=> serviceOf\([^()]*\);/g)].map(([, name]) => name),
  ];
  if (new RegExp(`\\b(${services.join('|')})\\([^()]*\\)\\s*\\?\\.`).test(text))
    faults.push('serviceOf never answers null: leave out the `?.`');
  return faults;
}

/** Events that a source promises and nobody fires: whoever listens hears nothing, ever. */
export function unfiredEvents(texts: Map<string, string>): string[] {
  const fired = new Set(
    [...texts].flatMap(([file, text]) =>
      TEST_FILES.test(file) ? [] : (text.match(/(?<=\bfire\(\s*')\w+/g) ?? []),
    ),
  );
  return [...texts].flatMap(([file, text]) =>
    [...text.matchAll(/declare readonly fires:[^;]*\{[^}]*\}/g)]
      .flatMap(([promised]) => promised.match(/\b[A-Z]\w*_\w+(?=\??:)/g) ?? [])
      // Some are fired through a table in the same file.
      .filter((name) => !fired.has(name) && text.split(name).length < 3)
      .map((name) => `${file}: nobody fires ${name}`),
  );
}

/** What a source fires, up to the next member; or the table of battles. */
const EVENT_LISTS =
  /declare readonly fires:[\s\S]*?(?=^ {2}\S(?<!\}))|interface BattleEvents \{[\s\S]*?^ {2}\}/gm;
const UNHANDLED_MARKER = '// No listeners so far: for ';
/** Events that nobody hears say so, below a line of their own at the end of their list, as all that sleeps does. */
export function unhandledEvents(texts: Map<string, string>): string[] {
  const awake = [...texts].flatMap(([file, text]) =>
    TEST_FILES.test(file) ? [] : [[file, withoutUnused(text)]],
  );
  const heard = new Set(
    awake.flatMap(([, text]) => [
      ...(text.match(/(?<!\bfire\(\s*')(?<=')\w+(?=')/g) ?? []),
      // Rules that hear many events have them in a table.
      ...(text.match(/\b\w+(?=: \(\{ data \}\) =>)/g) ?? []),
    ]),
  );
  return awake.flatMap(([file, text]) =>
    [...text.matchAll(EVENT_LISTS)].flatMap(([list]) =>
      [...list.matchAll(/\b[A-Z]\w*_\w+(?=\??:)/g)].flatMap(({ 0: name, index }) => {
        const saysUnheard = list.lastIndexOf(UNHANDLED_MARKER, index) >= 0;
        if (saysUnheard === !heard.has(name)) return [];
        return saysUnheard
          ? `${file}: ${name} has listeners, but is below "${UNHANDLED_MARKER}…"`
          : `${file}: ${name} has no listeners. Move it below a line "${UNHANDLED_MARKER}…", or delete it`;
      }),
    ),
  );
}

const EXPORTED = /^export (?:async )?(?:function|const(?=[^\n]*?= (?:async )?\()|(const)) (\w+)/gm;
/** What is exported for tests alone: what nobody else names, and in `src` also functions of their own file. */
export function exportedForTests(texts: Map<string, string>): string[] {
  const named = new Map<string, number>();
  for (const [file, text] of texts)
    if (!TEST_FILES.test(file))
      for (const name of text.match(/\w+/g) ?? []) named.set(name, (named.get(name) ?? 0) + 1);
  const imported = { tests: new Set<string>(), game: new Set<string>() };
  for (const [file, text] of texts)
    for (const [, names] of text.matchAll(/import (?:type )?\{([^}]*)\}/g))
      for (const name of names.match(/\w+/g) ?? [])
        imported[TEST_FILES.test(file) ? 'tests' : 'game'].add(name);
  return [...texts].flatMap(([file, text]) =>
    TEST_FILES.test(file)
      ? []
      : [...withoutUnused(text).matchAll(EXPORTED)]
          .filter(([, isValue, name]) => {
            const ownFile = file.startsWith('src/') && !isValue;
            return imported.tests.has(name) && !imported.game.has(name) && (ownFile || named.get(name) === 1);
          })
          .map(([, , name]) => `${file}: only tests import ${name}; test it through what the game calls`),
  );
}

if (process.argv[1]?.endsWith('imports.ts')) {
  applySettingsOrExit();
  const texts = new Map<string, string>();
  for (const folder of ['src', 'content', 'server', 'tools', 'tests'])
    for (const file of fs.readdirSync(path.join(ROOT, folder), { recursive: true, encoding: 'utf8' }))
      if (/\.tsx?$/.test(file))
        texts.set(
          `${folder}/${file.replaceAll('\\', '/')}`,
          fs.readFileSync(path.join(ROOT, folder, file), 'utf8'),
        );
  const faults = [...texts].flatMap(([name, text]) =>
    TEST_FILES.test(name) ? [] : importFaults(name, text).map((fault) => `${name}: ${fault}`),
  );
  for (const fault of [
    ...faults,
    ...unfiredEvents(texts),
    ...unhandledEvents(texts),
    ...findMarkerFaults(ROOT, texts),
    ...exportedForTests(texts),
  ]) {
    console.error(fault);
    process.exitCode = 1;
  }
}
