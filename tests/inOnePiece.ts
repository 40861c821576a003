// Unit tests come in one piece each, with all that they import: loading hundreds of modules one by one takes longer than
// most tests do. A piece shares no module with others, so that one process runs many of them. Errors are told with their
// places in the source.

import fs from 'node:fs';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import * as esbuild from 'esbuild';
import type { Plugin } from 'vitest/config';
import type { TestSpecification } from 'vitest/node';
import { LongestFirst } from './longestFirst.ts';

const ROOT = path.resolve(import.meta.dirname, '..');
const RUNS = path.join(ROOT, '.cache/tests');
/** Another run may be going on in this folder. */
const PIECES = path.join(RUNS, String(process.pid));
const TEST = /\.test\.ts$/;

/** Tests that replace modules: these must come by themselves, and nobody else may meet them. */
export const REPLACING = ['src', 'server', 'tools', 'content'].flatMap((folder) =>
  (fs.readdirSync(path.join(ROOT, folder), { recursive: true }) as string[])
    .filter((name) => TEST.test(name))
    .map((name) => `${folder}/${name.replaceAll('\\', '/')}`)
    .filter((file) =>
      /\bvi\.(mock|doMock|resetModules)\b/.test(fs.readFileSync(path.join(ROOT, file), 'utf8')),
    ),
);
const comesWhole = (id: string): boolean =>
  TEST.test(id) && !REPLACING.some((file) => id.endsWith(`/${file}`));

/** The largest library, and all may share it. */
const PIXI = path.join(PIECES, 'pixi.mjs');
/** Node.js imports no path with a drive letter. */
const PIXI_URL = pathToFileURL(PIXI).href;
/** Modules that ask where they lie are told their old place. */
const places: esbuild.Plugin = {
  name: 'places',
  setup(build) {
    build.onResolve({ filter: /^[^./#]/ }, ({ path, kind }) =>
      kind === 'entry-point' ? null : { path: /^pixi\.js/.test(path) ? PIXI_URL : path, external: true },
    );
    build.onLoad({ filter: /[\\/](server|tools|content)[\\/].*\.ts$|\.test\.ts$/ }, ({ path: filename }) => {
      const code = fs.readFileSync(filename, 'utf8');
      const place = { filename, dirname: path.dirname(filename), url: pathToFileURL(filename).href };
      return {
        loader: 'ts',
        contents: code.replace(/\bimport\.meta\.(filename|dirname|url)\b/g, (_, name: keyof typeof place) =>
          JSON.stringify(place[name]),
        ),
      };
    });
  },
};

const common = {
  absWorkingDir: ROOT,
  bundle: true,
  platform: 'node',
  format: 'esm',
  logLevel: 'silent',
} as const;

const buildPixi = () =>
  esbuild.build({
    ...common,
    stdin: { contents: `export * from 'pixi.js'; import 'pixi.js/filters';`, resolveDir: ROOT },
    outfile: PIXI,
  });

const pieceOf = (test: string): string =>
  path.join(PIECES, path.relative(ROOT, test)).replace(TEST, '.test.mjs');

/** Test files by each source file that they include. */
const testsBySource = new Map<string, Set<string>>();

async function build(tests: string[], write = true): Promise<void> {
  try {
    const { metafile } = await esbuild.build({
      ...common,
      entryPoints: tests,
      // Each piece has a clock of its own.
      inject: [path.join(ROOT, 'tests/startClock.ts')],
      outdir: PIECES,
      outbase: ROOT,
      outExtension: { '.js': '.mjs' },
      define: { 'import.meta.hot': 'undefined', 'import.meta.env': '{}' },
      sourcemap: 'linked',
      sourcesContent: false,
      plugins: [places],
      metafile: true,
      write,
    });
    for (const { entryPoint, inputs } of Object.values(metafile.outputs))
      for (const source of entryPoint ? Object.keys(inputs) : []) {
        const file = path.resolve(ROOT, source);
        testsBySource.set(file, (testsBySource.get(file) ?? new Set()).add(path.resolve(ROOT, entryPoint!)));
      }
  } catch (error) {
    // One that can't be made takes all others along: halves find it, and only that one is red.
    const half = tests.length >> 1;
    if (half) await Promise.all([build(tests.slice(0, half), write), build(tests.slice(half), write)]);
    else if (write) {
      fs.mkdirSync(path.dirname(pieceOf(tests[0])), { recursive: true });
      fs.writeFileSync(pieceOf(tests[0]), `throw ${JSON.stringify((error as Error).message)};`);
    }
  }
}

/** Deletes what earlier runs have left. */
function clean(): void {
  fs.rmSync(PIECES, { recursive: true, force: true });
  fs.mkdirSync(PIECES, { recursive: true });
  for (const run of fs.readdirSync(RUNS)) {
    try {
      process.kill(Number(run), 0);
    } catch {
      fs.rmSync(path.join(RUNS, run), { recursive: true, force: true });
    }
  }
}

/** All of them together would need 1.5 GB of memory. */
const MAX_TESTS_PER_BUILD = 24;

/** All pieces of a run are made before the first one begins. */
export class InOnePiece extends LongestFirst {
  override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    clean();
    const tests = [...new Set(files.map(({ moduleId }) => moduleId))].filter(comesWhole);
    await buildPixi();
    for (let i = 0; i < tests.length; i += MAX_TESTS_PER_BUILD)
      await build(tests.slice(i, i + MAX_TESTS_PER_BUILD));
    // Vite builds these tests; only their sources are needed.
    if (this.ctx.config.watch) await build(REPLACING, false);
    return super.sort(files);
  }
}

export const pieces = (): Plugin => ({
  name: 'pieces',
  enforce: 'pre',
  config: () => ({
    server: { watch: { ignored: ['**/.cache/**'] } },
    test: {
      // Vite knows the sources of no piece.
      watchTriggerPatterns: [
        {
          pattern: /\.tsx?$/,
          testsToRun: (file) => {
            const tests = testsBySource.get(path.resolve(file));
            return tests && [...tests];
          },
        },
      ],
      server: { deps: { external: [/\/\.cache\/tests\//] } },
    },
  }),
  load(id) {
    if (!comesWhole(id)) return;
    // Node tells the places in the source, also of errors that are only logged.
    return `process.setSourceMapsEnabled(true);
      Error.prepareStackTrace = undefined;
      await import(${JSON.stringify(pieceOf(id).replaceAll('\\', '/'))});`;
  },
});
