// Project-specific lint rules, part of `npm run lint`: layered imports, use of services, and events that are never fired.

import fs from 'node:fs';
import path from 'node:path';
import { applySettingsOrExit } from './cliArguments';

const ROOT_DIR = path.resolve(import.meta.dirname, '..');

/** Folder → folders that it may import from. The relation is transitive. */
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

  // These two import each other: text nodes use the text layout, which creates quads of the display tree.
  'src/engine/text': ['src/engine/display'],
  'src/engine/display': ['src/engine/text', 'src/base'],
  'src/engine': ['src/engine/display'],
  'src/framework': ['src/engine', 'src/page'],
  'src/projectCore': ['src/framework', 'src/data'],
  'src/login': ['src/projectCore'],

  'src/game/ui': ['src/login', 'src/battle'],
  'src/game/registry': ['src/game/ui'],
  'src/game/utils': ['src/game/registry'],
  'src/game/popup': ['src/game/utils'],
  'src/game/badges': ['src/game/utils'],
  'src/game/services': ['src/game/popup', 'src/game/badges'],
  // Components show animations of the battle, and the battle UI consists of components.
  'src/game/comp': ['src/game/services', 'src/game/battle'],
  'src/game/battle': ['src/game/comp'],
  'src/game/tutorial': ['src/game/battle'],
  'src/game/module': ['src/game/tutorial'],
  'src/game': ['src/game/module'],
  src: ['src/game', 'src/page'],
  // Move a file to its layer before the game uses it.
  'src/unshipped': ['src/game'],

  'content/loginTexts': [],
  content: ['content/loginTexts', 'src/battle', 'src/engine'],
  server: ['content/loginTexts', 'src/battle'],
  tools: ['src', 'src/unshipped', 'content', 'server'],
  tests: ['tools'],
};
/** Tests and their helpers may import everything. */
const TEST_FILES = /\/testing\/|\.test\./;

const isWithin = (file: string, folder: string): boolean => file.startsWith(`${folder}/`);

/** Returns the innermost listed folder of a file, or undefined for npm packages. */
const folderOf = (file: string): string | undefined =>
  Object.keys(ALLOWED_IMPORTS)
    .filter((folder) => isWithin(file, folder))
    .sort((a, b) => b.length - a.length)[0];

function findReachableFolders(folder: string, reachableFolders = new Set<string>([folder])): Set<string> {
  for (const imported of ALLOWED_IMPORTS[folder])
    if (!reachableFolders.has(imported)) findReachableFolders(imported, reachableFolders.add(imported));
  return reachableFolders;
}

/** Matches the folder name of a feature. */
const FEATURE_PATTERN = /^src\/game\/module\/([^/]+)\//;
/** Reports forbidden imports. Type imports count, too, because they also couple the layers. */
export function findForbiddenImports(file: string, text: string): string[] {
  const errors: string[] = [];
  const importingFolder = folderOf(file);
  const allowedFolders = importingFolder ? findReachableFolders(importingFolder) : null;
  for (const [, , importPath] of text.matchAll(/(from|import)\s*\(?\s*'([^']+)'/g)) {
    const resolvedPath = importPath.startsWith('.')
      ? path.posix.join(path.posix.dirname(file), importPath)
      : importPath;
    const targetFolder = folderOf(resolvedPath);
    // PixiJS counts as a part of the display tree.
    const requiredFolder = resolvedPath === 'pixi.js' ? 'src/engine/display' : targetFolder;
    if (allowedFolders && requiredFolder && !allowedFolders.has(requiredFolder))
      errors.push(`${importingFolder} may not import ${resolvedPath}`);
    const ownFeature = FEATURE_PATTERN.exec(file)?.[1];
    const targetFeature = FEATURE_PATTERN.exec(resolvedPath)?.[1];
    if (ownFeature && targetFeature && ownFeature !== targetFeature)
      errors.push(`features can't import each other (${resolvedPath}). Use a service`);
  }
  // serviceOf never returns null, but the linter can't know this.
  const services = [
    'serviceOf',
    ...[...text.matchAll(/(\w+) = \(\).*=> serviceOf\([^()]*\);/g)].map(([, name]) => name),
  ];
  if (new RegExp(`\\b(${services.join('|')})\\([^()]*\\)\\s*\\?\\.`).test(text))
    errors.push('serviceOf never returns null: remove the `?.`');
  return errors;
}

/** Reports events that are declared, but never fired. */
export function findUnfiredEvents(texts: Map<string, string>): string[] {
  // Names that follow `fire(`.
  const firedEvents = new Set(
    [...texts].flatMap(([file, text]) =>
      TEST_FILES.test(file) ? [] : (text.match(/(?<=\bfire\(\s*')\w+/g) ?? []),
    ),
  );
  return [...texts].flatMap(([file, text]) =>
    [...text.matchAll(/declare readonly eventTypes:[^;]*\{[^}]*\}/g)]
      .flatMap(([declaration]) => declaration.match(/\b[A-Z]\w*_\w+(?=\??:)/g) ?? [])
      // A second occurrence in the file is a table of events, through which it is fired.
      .filter((name) => !firedEvents.has(name) && text.split(name).length < 3)
      .map((name) => `${file}: ${name} is never fired`),
  );
}

if (process.argv[1]?.endsWith('imports.ts')) {
  applySettingsOrExit();
  const texts = new Map<string, string>();
  for (const folder of ['src', 'content', 'server', 'tools', 'tests'])
    for (const file of fs.readdirSync(path.join(ROOT_DIR, folder), { recursive: true, encoding: 'utf8' }))
      if (/\.tsx?$/.test(file))
        texts.set(
          `${folder}/${file.replaceAll('\\', '/')}`,
          fs.readFileSync(path.join(ROOT_DIR, folder, file), 'utf8'),
        );
  const errors = [...texts].flatMap(([name, text]) =>
    TEST_FILES.test(name) ? [] : findForbiddenImports(name, text).map((error) => `${name}: ${error}`),
  );
  for (const error of [...errors, ...findUnfiredEvents(texts)]) {
    console.error(error);
    process.exitCode = 1;
  }
}
