// Bundles and imports content modules. A new bundle for each build bypasses the module cache of Node.js.

import { randomUUID } from 'node:crypto';
import fs from 'node:fs';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import * as esbuild from 'esbuild';
import { CACHE_DIR, ROOT_DIR } from './paths';
import { ContentError, ContentErrors, formatProblem } from './report';
import { recordInputFiles } from './stepFiles';

/** Excludes npm packages from the bundle, but not the "#…" imports of this project. */
const externalPackages: esbuild.Plugin = {
  name: 'external',
  setup(build) {
    build.onResolve({ filter: /^[^./#]/ }, ({ path }) => ({ path, external: true }));
  },
};

/**
 * Returns the exports of each module. `Exports` declares the ones that the caller uses. Throws `ContentError` if a module
 * throws or can't be compiled.
 */
export async function loadModules<Exports = Record<string, unknown>>(
  files: string[],
): Promise<Map<string, Exports>> {
  if (files.length === 0) return new Map();
  const outfile = path.join(CACHE_DIR, 'modules', `${randomUUID()}.mjs`);
  const { metafile } = await bundle(files, outfile);
  recordInputFiles(...Object.keys(metafile.inputs).map((file) => path.join(ROOT_DIR, file)));
  try {
    const { modules }: { modules: Exports[] } = await import(pathToFileURL(outfile).href).catch(
      rethrowWithLocation,
    );
    return new Map(files.map((file, i) => [file, modules[i]]));
  } finally {
    fs.rmSync(outfile, { force: true });
  }
}

interface StackFrame {
  fileName: string;
  lineNumber: number;
}

/** Returns the lines of the project's source files in a stack trace, innermost first. */
function parseStack(stack: string): StackFrame[] {
  const frames: StackFrame[] = [];
  // Each part starts with a path in the project, such as "content/world/heroes.ts:12:5) at …".
  const parts = stack.replaceAll('\\', '/').split(`${ROOT_DIR.replaceAll('\\', '/')}/`);
  for (const part of parts) {
    const [, fileName, line] = /^((?:content|src)\/.+?):(\d+)/.exec(part) ?? [];
    if (fileName) frames.push({ fileName, lineNumber: Number(line) });
  }
  return frames;
}

/** Returns the line of the content that caused an error. Without one, returns the outermost line of the game's code. */
function findCause({ name, stack }: Error): StackFrame | undefined {
  const frames = parseStack(String(stack));
  const contentFrames = frames.filter(({ fileName }) => fileName.startsWith('content'));
  if (contentFrames.length === 0) return frames.at(-1);
  // Errors such as a `TypeError` are bugs in the innermost line.
  if (name !== 'Error') return contentFrames[0];
  // Helpers throw plain errors to report wrong arguments, so that the first line outside of their file is the cause.
  const caller = contentFrames.find(({ fileName }) => fileName !== frames[0].fileName);
  return caller ?? contentFrames.at(-1);
}

/** Rethrows an error as `ContentError`, with the line that caused it. */
function rethrowWithLocation(error: Error): never {
  const cause = findCause(error);
  throw cause ? new ContentError(formatProblem(error.message, cause)) : error;
}

/** Bundles all modules into one file, because Node.js loads many files slowly. */
async function bundle(files: string[], outfile: string) {
  // The entry point imports all files, and exports them as a list in the same order.
  const names = files.map((_file, i) => `m${i}`);
  const imports = files.map((file, i) => {
    const modulePath = `./${path.relative(ROOT_DIR, file).replaceAll('\\', '/')}`;
    return `import * as ${names[i]} from ${JSON.stringify(modulePath)};`;
  });
  try {
    return await esbuild.build({
      stdin: {
        contents: `${imports.join('\n')}\nexport const modules = [${names.join()}];`,
        resolveDir: ROOT_DIR,
        sourcefile: import.meta.filename,
      },
      absWorkingDir: ROOT_DIR,
      outfile,
      bundle: true,
      platform: 'node',
      format: 'esm',
      jsx: 'automatic',
      jsxDev: true,
      jsxImportSource: '#screen',
      sourcemap: 'inline',
      sourcesContent: false,
      metafile: true,
      plugins: [externalPackages],
      logLevel: 'silent',
    });
  } catch (failure) {
    const errors = new ContentErrors();
    for (const { text, location } of (failure as esbuild.BuildFailure).errors)
      errors.add(text, location ? { fileName: location.file, lineNumber: location.line } : undefined);
    errors.throwIfAny();
    throw failure;
  }
}
