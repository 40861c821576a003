// Checks the marker "// All below is unused so far, meant for …" of API that has no callers yet. It is the first line
// of a file, or precedes the last members of a class or the last exports of a file, and applies to everything below it.
// The check reports unused files without the marker, and marked code that is used.

import path from 'node:path';
import { API } from 'typescript/sync';

const UNUSED_MARKER = /\/\/ All below is unused so far, meant for /.source;
const UNUSED_CODE_PATTERN = new RegExp(`^${UNUSED_MARKER}[^]*|^ +${UNUSED_MARKER}[^]*?(?=^\\})`, 'gm');
/** Replaces unused code by spaces, so that positions in the text stay the same. */
export const removeUnusedCode = (text: string): string =>
  text.replace(UNUSED_CODE_PATTERN, (unused) => unused.replace(/\S/g, ' '));

/** Entry points, and global types, which are never imported. */
const ENTRY_FILES = [
  'src/page/inline.ts',
  'src/main.ts',
  'server/main.ts',
  'server/rules/battle/verifyThread.ts',
  'src/globals.d.ts',
];
/** Generated classes, tests and their helpers. */
const IGNORED_FILES = /^src\/(game|login)\/ui\/|\/testing\/|\.test\./;

/** Module augmentations work without being imported. */
const TYPE_AUGMENTATION = /^declare module '\./m;

/** Matches the imported names, if any, and the relative path. */
const IMPORT_PATTERN = /(?:\{([^{}]*)\}\s*)?(?:from|import)\s*\(?\s*'(\.[^'?]+)/g;

/** Returns all files that are reachable from the entry points, with the names that are imported from each. */
function findUsedFiles(texts: Map<string, string>): Map<string, Set<string>> {
  const typeExtensions = [...texts].flatMap(([file, text]) =>
    TYPE_AUGMENTATION.test(removeUnusedCode(text)) ? file : [],
  );
  const importedNames = new Map([...ENTRY_FILES, ...typeExtensions].map((file) => [file, new Set<string>()]));
  // The loop also visits the files that it adds.
  for (const file of importedNames.keys()) {
    const text = texts.get(file) ?? '';
    // If a used file is marked as unused, its imports count, so that only the wrong marker is reported.
    const activeCode = removeUnusedCode(text).trim() ? removeUnusedCode(text) : text;
    const usedWords = new Set(activeCode.replace(/^import [^;]*;/gm, '').match(/\w+/g));
    for (const [, list, target] of activeCode.matchAll(IMPORT_PATTERN)) {
      const names = list?.replace(/\btype /g, '').match(/\w+/g);
      const usedNames = names?.filter((name) => usedWords.has(name)) ?? [];
      if (names && usedNames.length === 0) continue;
      const importedPath = path.posix.join(path.posix.dirname(file), target);
      for (const name of [`${importedPath}.ts`, `${importedPath}/index.ts`])
        if (texts.has(name))
          importedNames.set(name, new Set([...(importedNames.get(name) ?? []), ...usedNames]));
    }
  }
  return importedNames;
}

/** Matches the name of a class member. */
const MEMBER_PATTERN =
  /^ {2}(?:(?:private|protected|static|readonly|override|async|get|set) )*(\w+)(?=[?!]?(?:[(:<;,]| =))/gm;

/** Returns the names of all class members below the marker. */
const findUnusedMembers = (text: string): string[] =>
  [...text.matchAll(UNUSED_CODE_PATTERN)].flatMap(([unusedPart]) =>
    [...unusedPart.matchAll(MEMBER_PATTERN)].map(([, name]) => name),
  );

const SCRIPT_FUNCTIONS_FILE = 'src/battle/actions/scriptUtils.ts';
/** Reports functions that are marked as unused, but called by skill scripts. Scripts are strings, so no compiler sees it. */
function findScriptErrors(texts: Map<string, string>): string[] {
  const names = findUnusedMembers(texts.get(SCRIPT_FUNCTIONS_FILE) ?? '');
  return [...texts].flatMap(([file, text]) =>
    file.startsWith('content/battle/') && !IGNORED_FILES.test(file)
      ? names
          .filter((name) => text.includes(`util.${name}(`))
          .map((name) => `${SCRIPT_FUNCTIONS_FILE}: ${name} is marked as unused, but ${file} uses it`)
      : [],
  );
}

/** Reports class members that are marked as unused, but used. The type checker resolves which class they belong to. */
function findMemberErrors(root: string, texts: Map<string, string>, files: string[]): string[] {
  const names = files.flatMap((file) => findUnusedMembers(texts.get(file)!));
  if (names.length === 0) return [];
  const uses = new RegExp(`(?<=\\.)(?:${[...new Set(names)].join('|')})\\b`, 'g');
  const api = new API({ cwd: root });
  const [{ checker }] = api
    .createSnapshot({ openProjects: [path.join(root, 'tsconfig.json')] })
    .getProjects();
  // The compiler returns lower-case paths on case-insensitive file systems.
  const filesByLowerCase = new Map([...texts.keys()].map((file) => [file.toLowerCase(), file]));
  const toListedFile = (filePath: string): string | undefined =>
    filesByLowerCase.get(path.relative(root.toLowerCase(), filePath.toLowerCase()).replaceAll('\\', '/'));
  const errors = files.flatMap((usingFile) => {
    const positions = [...removeUnusedCode(texts.get(usingFile)!).matchAll(uses)].map(({ index }) => index);
    return checker.getSymbolAtPosition(path.join(root, usingFile), positions).flatMap((member) => {
      const declaration = member?.valueDeclaration;
      const file = declaration && toListedFile(declaration.path);
      const node = file && declaration.resolve();
      return node && !removeUnusedCode(texts.get(file)!).slice(node.pos, node.end).trim()
        ? `${file}: ${member!.name} is marked as unused, but ${usingFile} uses it`
        : [];
    });
  });
  api.close();
  return [...new Set(errors)];
}

/** Runs all checks of the marker. */
export function findMarkerErrors(root: string, texts: Map<string, string>): string[] {
  const usedFiles = findUsedFiles(texts);
  const fileFaults = [...texts].flatMap(([file, text]) => {
    if (!file.startsWith('src/') || IGNORED_FILES.test(file)) return [];
    const names = usedFiles.get(file);
    const isMarked = text.search(UNUSED_MARKER) === 0;
    if (isMarked && names) return `${file}: the file is marked as unused, but the game uses it`;
    if (!isMarked && !names)
      return `${file}: unused file. Start it with "// All below is unused so far, meant for …", or delete it`;
    // Indented markers are in classes, which `findMemberErrors` checks.
    const [unused = ''] =
      text.match(UNUSED_CODE_PATTERN)?.filter((unusedPart) => unusedPart.startsWith('//')) ?? [];
    return [...unused.matchAll(/^export (?:abstract |async )?[a-z]+ (\w+)/gm)]
      .filter(([, name]) => names?.has(name))
      .map(([, name]) => `${file}: ${name} is marked as unused, but the game uses it`);
  });
  const missingEntryFiles = ENTRY_FILES.filter((file) => !texts.has(file));
  return [
    ...missingEntryFiles.map((file) => `${file}: missing entry point, listed in tools/unusedCode.ts`),
    ...fileFaults,
    ...findScriptErrors(texts),
    ...findMemberErrors(
      root,
      texts,
      [...usedFiles.keys()].filter((file) => texts.has(file)),
    ),
  ];
}
