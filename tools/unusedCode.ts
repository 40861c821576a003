// Some code is there for what the game may come to offer. It says so: "// Unused so far: for …" is
// the first line of a file, or stands above the last members of a class or the last exports of a file. All that follows
// sleeps. The line is asked for where the imports of the game don't lead, and refused above what the game uses.

import path from 'node:path';
import { API } from 'typescript/sync';

const UNUSED_MARKER = /\/\/ Unused so far: for /.source;
const UNUSED_CODE = new RegExp(`^${UNUSED_MARKER}[^]*|^ +${UNUSED_MARKER}[^]*?(?=^\\})`, 'gm');
/** The text without what sleeps. Everything else stays in its place. */
export const withoutUnused = (text: string): string =>
  text.replace(UNUSED_CODE, (asleep) => asleep.replace(/\S/g, ' '));

/** The page, the server and its thread begin by themselves; types for all are imported by nobody. */
const ENTRY_FILES = [
  'src/page/inline.ts',
  'src/main.ts',
  'server/main.ts',
  'server/rules/battle/verifyThread.ts',
  'src/globals.d.ts',
];
/** Components of screens, and what tests alone use. */
const IGNORED_FILES = /^src\/(game|login)\/ui\/|\/testing\/|\.test\./;

/** A file that adds to the types of another one acts without being imported. */
const ADDS_TYPES = /^declare module '\./m;

const IMPORT = /(?:\{([^{}]*)\}\s*)?(?:from|import)\s*\(?\s*'(\.[^'?]+)/g;

/** The files to which the game's imports lead, each with the names that are taken from it. */
function filesInUse(texts: Map<string, string>): Map<string, Set<string>> {
  const adding = [...texts].flatMap(([file, text]) => (ADDS_TYPES.test(withoutUnused(text)) ? file : []));
  const found = new Map([...ENTRY_FILES, ...adding].map((file) => [file, new Set<string>()]));
  // Files that are added on the way have their turn too.
  for (const file of found.keys()) {
    const text = texts.get(file) ?? '';
    const awake = withoutUnused(text).trim() ? withoutUnused(text) : text;
    const words = new Set(awake.replace(/^import [^;]*;/gm, '').match(/\w+/g));
    for (const [, list, target] of awake.matchAll(IMPORT)) {
      const names = list?.replace(/\btype /g, '').match(/\w+/g);
      const used = names?.filter((name) => words.has(name)) ?? [];
      if (names && used.length === 0) continue;
      const to = path.posix.join(path.posix.dirname(file), target);
      for (const name of [`${to}.ts`, `${to}/index.ts`])
        if (texts.has(name)) found.set(name, new Set([...(found.get(name) ?? []), ...used]));
    }
  }
  return found;
}

const MEMBER =
  /^ {2}(?:(?:private|protected|static|readonly|override|async|get|set) )*(\w+)(?=[?!]?(?:[(:<;,]| =))/gm;

const unusedMembers = (text: string): string[] =>
  [...text.matchAll(UNUSED_CODE)].flatMap(([part]) => [...part.matchAll(MEMBER)].map(([, name]) => name));

const SCRIPT_FUNCTIONS = 'src/battle/actions/scriptUtils.ts';
/** Functions below the line that skills call all the same: their scripts are texts, which the compiler doesn't know. */
function findScriptFaults(texts: Map<string, string>): string[] {
  const names = unusedMembers(texts.get(SCRIPT_FUNCTIONS) ?? '');
  return [...texts].flatMap(([file, text]) =>
    file.startsWith('content/battle/') && !IGNORED_FILES.test(file)
      ? names
          .filter((name) => text.includes(`util.${name}(`))
          .map((name) => `${SCRIPT_FUNCTIONS}: ${file} uses ${name}, which stands among what nothing uses`)
      : [],
  );
}

/** Members below the line that the game uses all the same: the compiler knows whose they are. */
function findMemberFaults(root: string, texts: Map<string, string>, files: string[]): string[] {
  const names = files.flatMap((file) => unusedMembers(texts.get(file)!));
  if (names.length === 0) return [];
  const uses = new RegExp(`(?<=\\.)(?:${[...new Set(names)].join('|')})\\b`, 'g');
  const api = new API({ cwd: root });
  const [{ checker }] = api
    .createSnapshot({ openProjects: [path.join(root, 'tsconfig.json')] })
    .getProjects();
  // On some systems the compiler knows files by their names in small letters.
  const small = new Map([...texts.keys()].map((file) => [file.toLowerCase(), file]));
  const fileAt = (at: string): string | undefined =>
    small.get(path.relative(root.toLowerCase(), at.toLowerCase()).replaceAll('\\', '/'));
  const faults = files.flatMap((user) => {
    const places = [...withoutUnused(texts.get(user)!).matchAll(uses)].map(({ index }) => index);
    return checker.getSymbolAtPosition(path.join(root, user), places).flatMap((member) => {
      const declared = member?.valueDeclaration;
      const file = declared && fileAt(declared.path);
      const node = file && declared.resolve();
      return node && !withoutUnused(texts.get(file)!).slice(node.pos, node.end).trim()
        ? `${file}: ${user} uses ${member!.name}, which stands among what nothing uses`
        : [];
    });
  });
  api.close();
  return [...new Set(faults)];
}

export function findMarkerFaults(root: string, texts: Map<string, string>): string[] {
  const inUse = filesInUse(texts);
  const ofFiles = [...texts].flatMap(([file, text]) => {
    if (!file.startsWith('src/') || IGNORED_FILES.test(file)) return [];
    const names = inUse.get(file);
    const saysAsleep = text.search(UNUSED_MARKER) === 0;
    if (saysAsleep && names) return `${file}: the game uses it; its first line says the opposite`;
    if (!saysAsleep && !names)
      return `${file}: nothing in the game uses it; its first line says "// Unused so far: for …", or it goes`;
    const [asleep = ''] = text.match(UNUSED_CODE)?.filter((part) => part.startsWith('//')) ?? [];
    return [...asleep.matchAll(/^export (?:abstract |async )?[a-z]+ (\w+)/gm)]
      .filter(([, name]) => names?.has(name))
      .map(([, name]) => `${file}: the game uses ${name}, which stands among what nothing uses`);
  });
  const gone = ENTRY_FILES.filter((file) => !texts.has(file));
  return [
    ...gone.map((file) => `${file}: tools/unusedCode.ts names it as a beginning, but it is gone`),
    ...ofFiles,
    ...findScriptFaults(texts),
    ...findMemberFaults(
      root,
      texts,
      [...inUse.keys()].filter((file) => texts.has(file)),
    ),
  ];
}
