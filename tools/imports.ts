// Imports go one way: each layer may import only what stands below it, and rules without pictures never import the
// screen. Services are there as soon as the game runs. `npm run lint` checks it.

import fs from 'node:fs';
import path from 'node:path';
import { filesIn } from './content/trace';

const ROOT = path.resolve(import.meta.dirname, '..');

/** The lowest first; layers of one line stand side by side and don't know each other. */
const LAYERS = [
  ['src/base'],
  ['src/engine'],
  ['src/framework'],
  ['src/projectCore'],
  ['src/login', 'src/moduleframe', 'src/genlib', 'src/btcore'],
  ['src/game'],
  ['content'],
  ['server'],
  ['tools'],
  ['tests'],
];
/** What also runs in Node. */
const PURE = [
  'src/base',
  'src/btcore',
  'src/game/data',
  'src/game/battle/define',
  'src/game/battle/model',
  'src/game/battle/common',
];
const SCREEN = /^(src\/engine\/|src\/framework\/|pixi\.js)/;

const within = (file: string, folder: string): boolean => file.startsWith(`${folder}/`);

/** Place of the deepest folder that holds the file; -1 for packages and the page. */
function layerOf(file: string): { level: number; folder: string } {
  let best = { level: -1, folder: '' };
  LAYERS.forEach((folders, level) => {
    for (const folder of folders)
      if (within(file, folder) && folder.length > best.folder.length) best = { level, folder };
  });
  return best;
}

/** Type imports count too: they tie the layers just as much. */
export function importFaults(file: string, text: string): string[] {
  const faults: string[] = [];
  const from = layerOf(file);
  for (const [, , target] of text.matchAll(/(from|import)\s*\(?\s*'([^']+)'/g)) {
    const to = target.startsWith('.') ? path.posix.join(path.posix.dirname(file), target) : target;
    if (from.level >= 0) {
      const other = layerOf(to);
      const up = other.level > from.level;
      const aside = other.level === from.level && other.folder !== from.folder;
      if (up || aside) faults.push(`${from.folder} may not import ${to}`);
    }
    if (PURE.some((folder) => within(file, folder)) && SCREEN.test(to))
      faults.push(`${to} needs a screen, this file must run without one`);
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

if (process.argv[1]?.endsWith('imports.ts')) {
  const files = ['src', 'content', 'server', 'tools', 'tests'].flatMap((folder) =>
    filesIn(path.join(ROOT, folder), /\.tsx?$/),
  );
  // Unit tests are not among them: they may use whatever helps.
  for (const file of files) {
    const name = path.relative(ROOT, file).replaceAll('\\', '/');
    for (const fault of importFaults(name, fs.readFileSync(file, 'utf8'))) {
      console.error(`${name}: ${fault}`);
      process.exitCode = 1;
    }
  }
}
