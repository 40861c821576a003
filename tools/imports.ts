// Project-specific lint rules, part of `npm run lint`: layered imports, use of services, and events that are never fired.

import fs from 'node:fs';
import path from 'node:path';
import { applySettingsOrExit } from './cliArguments';

const ROOT_DIR = path.resolve(import.meta.dirname, '..');

/** Folder → folders that it may import from. The relation is transitive. */
export const ALLOWED_IMPORTS: Record<string, string[]> = {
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

  'src/engine/render': ['src/base'],
  'src/engine/text': ['src/engine/render'],
  'src/engine/display': ['src/engine/text'],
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
  'src/game/avatar': ['src/game/utils'],
  'src/game/comp': ['src/game/services', 'src/game/avatar'],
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
function folderOf(file: string): string | undefined {
  const folders = Object.keys(ALLOWED_IMPORTS).filter((folder) => isWithin(file, folder));
  return folders.sort((a, b) => b.length - a.length)[0];
}

/** Returns a folder and all folders that it may import from, directly or through others. */
export function findReachableFolders(folder: string): Set<string> {
  const reachableFolders = new Set([folder]);
  // The loop also visits the folders that it adds.
  for (const reachable of reachableFolders)
    for (const imported of ALLOWED_IMPORTS[reachable]) reachableFolders.add(imported);
  return reachableFolders;
}

/** Returns the paths of all imported files, such as "src/base/events", and the names of packages. */
function listImports(file: string, text: string): string[] {
  // Matches `from './a'`, `import './a'` and `import('./a')`.
  const matches = text.matchAll(/(?:from|import)\s*\(?\s*'([^']+)'/g);
  const folder = path.posix.dirname(file);
  return [...matches].map(([, target]) =>
    target.startsWith('.') ? path.posix.join(folder, target) : target,
  );
}

/** True if the imported file is in a folder that `ALLOWED_IMPORTS` doesn't allow. */
function isForbiddenFolder(file: string, target: string): boolean {
  const folder = folderOf(file);
  // PixiJS counts as a part of the renderer.
  const targetFolder = target === 'pixi.js' ? 'src/engine/render' : folderOf(target);
  if (!folder || !targetFolder) return false;
  return !findReachableFolders(folder).has(targetFolder);
}

/** Returns the feature that a file belongs to, or undefined for files outside of features. */
const featureOf = (file: string): string | undefined => /^src\/game\/module\/([^/]+)\//.exec(file)?.[1];

/** True if both files belong to features, but not to the same one. */
function areInDifferentFeatures(file: string, target: string): boolean {
  const [feature, targetFeature] = [featureOf(file), featureOf(target)];
  return feature !== undefined && targetFeature !== undefined && feature !== targetFeature;
}

/** Reports forbidden imports. Type imports count, too, because they also couple the layers. */
export function findForbiddenImports(file: string, text: string): string[] {
  const errors: string[] = [];
  for (const target of listImports(file, text)) {
    if (isForbiddenFolder(file, target)) errors.push(`${folderOf(file)} may not import ${target}`);
    if (areInDifferentFeatures(file, target))
      errors.push(`features can't import each other (${target}). Use a service`);
  }
  return errors;
}

/** Reports `?.` after `serviceOf('HeroService')`. Services are never null, but the linter can't know this. */
export function findNeedlessNullChecks(text: string): string[] {
  // Matches functions on a single line, such as `const heroes = () => serviceOf('HeroService');`
  const shortcuts = [...text.matchAll(/(\w+) = \(\).*=> serviceOf\([^()]*\);/g)].map(([, name]) => name);
  // Matches `?.` after a call of `serviceOf` or of a shortcut.
  const functions = ['serviceOf', ...shortcuts].join('|');
  const hasNullCheck = new RegExp(`\\b(${functions})\\([^()]*\\)\\s*\\?\\.`).test(text);
  return hasNullCheck ? ['serviceOf never returns null: remove the `?.`'] : [];
}

/** Returns events that are fired by name, such as `FRIEND_INFO` in `this.fire('FRIEND_INFO')`. */
const listFiredEvents = (text: string): string[] =>
  [...text.matchAll(/\bfire\(\s*'(\w+)/g)].map(([, name]) => name);

/** Returns events such as `FRIEND_INFO` in `declare readonly eventTypes: { FRIEND_INFO: null }`. */
function listDeclaredEvents(text: string): string[] {
  const declarations = text.match(/declare readonly eventTypes:[^;]*\{[^}]*\}/g) ?? [];
  return declarations.join().match(/\b[A-Z]\w*_\w+(?=\??:)/g) ?? [];
}

/** Reports events that are declared, but neither fired by name nor used elsewhere in their file. */
export function findUnfiredEvents(texts: Map<string, string>): string[] {
  const firedEvents = new Set<string>();
  for (const [file, text] of texts)
    if (!TEST_FILES.test(file)) for (const name of listFiredEvents(text)) firedEvents.add(name);

  const errors: string[] = [];
  for (const [file, text] of texts)
    for (const name of listDeclaredEvents(text)) {
      // A second occurrence is usually in a table of events, which are fired through a variable.
      const occurrences = text.split(name).length - 1;
      if (!firedEvents.has(name) && occurrences === 1) errors.push(`${file}: ${name} is never fired`);
    }
  return errors;
}

/** Returns the source code of all files, by paths such as "src/base/events.ts". */
function readSourceFiles(): Map<string, string> {
  const texts = new Map<string, string>();
  for (const folder of ['src', 'content', 'server', 'tools', 'tests'])
    for (const name of fs.readdirSync(path.join(ROOT_DIR, folder), { recursive: true, encoding: 'utf8' })) {
      const file = `${folder}/${name.replaceAll('\\', '/')}`;
      if (/\.tsx?$/.test(file)) texts.set(file, fs.readFileSync(path.join(ROOT_DIR, file), 'utf8'));
    }
  return texts;
}

if (process.argv[1]?.endsWith('imports.ts')) {
  applySettingsOrExit();
  const texts = readSourceFiles();
  const errors = findUnfiredEvents(texts);
  for (const [file, text] of texts) {
    if (TEST_FILES.test(file)) continue;
    for (const error of [...findForbiddenImports(file, text), ...findNeedlessNullChecks(text)])
      errors.push(`${file}: ${error}`);
  }
  for (const error of errors) {
    console.error(error);
    process.exitCode = 1;
  }
}
