// Bundles each unit test with everything that it imports, because loading hundreds of modules takes longer than most
// tests. Bundles don't share modules, so one process can run many tests without isolation. Source maps locate errors.

import fs from 'node:fs';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import * as esbuild from 'esbuild';
import type { Plugin } from 'vitest/config';
import type { TestSpecification } from 'vitest/node';
import { LongestFirst } from './longestFirst.ts';

const ROOT_DIR = path.resolve(import.meta.dirname, '..');
const RUNS_DIR = path.join(ROOT_DIR, '.cache/tests');
/** One folder per process, because several test runs may be active. */
const BUNDLES_DIR = path.join(RUNS_DIR, String(process.pid));
const TEST_FILE = /\.test\.ts$/;

/** Tests that mock modules. They aren't bundled, and run in separate processes. */
export const MOCKING_TESTS = ['src', 'server', 'tools', 'content'].flatMap((folder) =>
  (fs.readdirSync(path.join(ROOT_DIR, folder), { recursive: true }) as string[])
    .filter((name) => TEST_FILE.test(name))
    .map((name) => `${folder}/${name.replaceAll('\\', '/')}`)
    .filter((file) =>
      /\bvi\.(mock|doMock|resetModules)\b/.test(fs.readFileSync(path.join(ROOT_DIR, file), 'utf8')),
    ),
);
const isBundled = (id: string): boolean =>
  TEST_FILE.test(id) && !MOCKING_TESTS.some((file) => id.endsWith(`/${file}`));

/** Shared by all bundles, because it is the largest library. */
const PIXI_FILE = path.join(BUNDLES_DIR, 'pixi.mjs');
/** A URL, because Node.js can't import Windows paths with a drive letter. */
const PIXI_URL = pathToFileURL(PIXI_FILE).href;
/** Keeps packages external, and replaces `import.meta` paths by those of the source file. */
const importMetaPlugin: esbuild.Plugin = {
  name: 'import-meta',
  setup(build) {
    build.onResolve({ filter: /^[^./#]/ }, ({ path, kind }) =>
      kind === 'entry-point' ? null : { path: /^pixi\.js/.test(path) ? PIXI_URL : path, external: true },
    );
    // URL of a worker script, which headless tests don't start.
    build.onResolve({ filter: /\?worker&url$/ }, ({ path }) => ({ path, namespace: 'worker-url' }));
    build.onLoad({ filter: /./, namespace: 'worker-url' }, () => ({
      contents: 'export default "worker.js"',
    }));
    build.onLoad({ filter: /[\\/](server|tools|content)[\\/].*\.ts$|\.test\.ts$/ }, ({ path: filename }) => {
      const code = fs.readFileSync(filename, 'utf8');
      const metaValues = { filename, dirname: path.dirname(filename), url: pathToFileURL(filename).href };
      return {
        loader: 'ts',
        contents: code.replace(
          /\bimport\.meta\.(filename|dirname|url)\b/g,
          (_, name: keyof typeof metaValues) => JSON.stringify(metaValues[name]),
        ),
      };
    });
  },
};

const COMMON_OPTIONS = {
  absWorkingDir: ROOT_DIR,
  bundle: true,
  platform: 'node',
  format: 'esm',
  logLevel: 'silent',
} as const;

const buildPixi = () =>
  esbuild.build({
    ...COMMON_OPTIONS,
    stdin: { contents: `export * from 'pixi.js'; import 'pixi.js/filters';`, resolveDir: ROOT_DIR },
    outfile: PIXI_FILE,
  });

const getBundlePath = (test: string): string =>
  path.join(BUNDLES_DIR, path.relative(ROOT_DIR, test)).replace(TEST_FILE, '.test.mjs');

/** Test files by each source file that they include. */
const testsBySource = new Map<string, Set<string>>();

async function build(tests: string[], shouldWrite = true): Promise<void> {
  try {
    const { metafile } = await esbuild.build({
      ...COMMON_OPTIONS,
      entryPoints: tests,
      // Each bundle contains its own copy of the server's clock, which must be set.
      inject: [path.join(ROOT_DIR, 'tests/startClock.ts')],
      outdir: BUNDLES_DIR,
      outbase: ROOT_DIR,
      outExtension: { '.js': '.mjs' },
      define: { 'import.meta.hot': 'undefined', 'import.meta.env': 'process.env' },
      sourcemap: 'linked',
      sourcesContent: false,
      plugins: [importMetaPlugin],
      metafile: true,
      write: shouldWrite,
    });
    for (const { entryPoint, inputs } of Object.values(metafile.outputs))
      for (const source of entryPoint ? Object.keys(inputs) : []) {
        const file = path.resolve(ROOT_DIR, source);
        testsBySource.set(
          file,
          (testsBySource.get(file) ?? new Set()).add(path.resolve(ROOT_DIR, entryPoint!)),
        );
      }
  } catch (error) {
    // A single invalid test makes the whole build fail. Halve the list until only that test is left, and let it fail.
    const middle = tests.length >> 1;
    if (middle)
      await Promise.all([
        build(tests.slice(0, middle), shouldWrite),
        build(tests.slice(middle), shouldWrite),
      ]);
    else if (shouldWrite) {
      fs.mkdirSync(path.dirname(getBundlePath(tests[0])), { recursive: true });
      fs.writeFileSync(getBundlePath(tests[0]), `throw ${JSON.stringify((error as Error).message)};`);
    }
  }
}

/** Deletes the bundles of processes that have ended. */
function deleteOldBundles(): void {
  fs.rmSync(BUNDLES_DIR, { recursive: true, force: true });
  fs.mkdirSync(BUNDLES_DIR, { recursive: true });
  for (const processId of fs.readdirSync(RUNS_DIR)) {
    try {
      process.kill(Number(processId), 0);
    } catch {
      fs.rmSync(path.join(RUNS_DIR, processId), { recursive: true, force: true });
    }
  }
}

/** Limits memory: building all tests at once would take 1.5 GB. */
const MAX_TESTS_PER_BUILD = 24;

/** Builds all bundles before the first test starts. */
export class BundledTestSequencer extends LongestFirst {
  override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    deleteOldBundles();
    const tests = [...new Set(files.map(({ moduleId }) => moduleId))].filter(isBundled);
    await buildPixi();
    for (let start = 0; start < tests.length; start += MAX_TESTS_PER_BUILD)
      await build(tests.slice(start, start + MAX_TESTS_PER_BUILD));
    // Vite builds these tests. This only collects their source files for watch mode.
    if (this.ctx.config.watch) await build(MOCKING_TESTS, false);
    return super.sort(files);
  }
}

export const bundledTests = (): Plugin => ({
  name: 'bundled-tests',
  enforce: 'pre',
  config: () => ({
    server: { watch: { ignored: ['**/.cache/**'] } },
    test: {
      // For watch mode, because Vite doesn't know the source files of the bundles.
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
    if (!isBundled(id)) return;
    // Lets Node.js apply the source maps, also to errors that are only logged.
    return `process.setSourceMapsEnabled(true);
      Error.prepareStackTrace = undefined;
      await import(${JSON.stringify(getBundlePath(id).replaceAll('\\', '/'))});`;
  },
});
