// Bundles each unit test with everything that it imports, because loading hundreds of modules takes longer than most
// tests. Bundles don't share modules, so one process can run many tests without isolation. Source maps locate errors.

import fs from 'node:fs';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import * as esbuild from 'esbuild';
import type { Plugin } from 'vitest/config';
import { ROOT_DIR, writeFile } from '../tools/content/paths.ts';

const TEST_FILE = /\.test\.ts$/;

/** Tests that mock modules. They aren't bundled, and run in separate processes. */
export const MOCKING_TESTS = ['src', 'server', 'tools', 'content'].flatMap((folder) =>
  (fs.readdirSync(path.join(ROOT_DIR, folder), { recursive: true }) as string[])
    // Some editors create hidden files for unsaved changes.
    .filter((name) => TEST_FILE.test(name) && !path.basename(name).startsWith('.'))
    .map((name) => `${folder}/${name.replaceAll('\\', '/')}`)
    .filter((file) =>
      /\bvi\.(mock|doMock|resetModules)\b/.test(fs.readFileSync(path.join(ROOT_DIR, file), 'utf8')),
    ),
);

/** PixiJS as a single file, which Node.js loads five times faster than the package's 700 modules. */
const PIXI_FILE = path.join(ROOT_DIR, 'node_modules/pixi.js/dist/pixi.mjs');

/** Replaces `import.meta` paths by those of the source file. */
const importMetaPlugin: esbuild.Plugin = {
  name: 'import-meta',
  setup(build) {
    build.onResolve({ filter: /^pixi\.js/ }, () => ({
      path: pathToFileURL(PIXI_FILE).href,
      external: true,
    }));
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

export const bundledTests = (): Plugin => ({
  name: 'bundled-tests',
  enforce: 'pre',
  config: () => ({
    // For tests that aren't bundled. The pattern includes paths such as 'pixi.js/filters'.
    resolve: { alias: [{ find: /^pixi\.js.*/, replacement: PIXI_FILE }] },
    server: { watch: { ignored: ['**/.cache/**'] } },
    test: { server: { deps: { external: [/\/\.cache\/tests\//] } } },
  }),
  async load(id) {
    if (!TEST_FILE.test(id) || MOCKING_TESTS.some((file) => id.endsWith(`/${file}`))) return;
    const { outputFiles, metafile } = await esbuild.build({
      absWorkingDir: ROOT_DIR,
      entryPoints: [id],
      outdir: '.cache/tests',
      outbase: ROOT_DIR,
      outExtension: { '.js': '.mjs' },
      bundle: true,
      packages: 'external',
      platform: 'node',
      format: 'esm',
      // Each bundle contains its own copy of the server's clock, which must be set.
      inject: ['tests/startClock.ts'],
      define: { 'import.meta.hot': 'undefined', 'import.meta.env': 'process.env' },
      sourcemap: 'linked',
      sourcesContent: false,
      plugins: [importMetaPlugin],
      metafile: true,
      write: false,
      logLevel: 'silent',
    });
    for (const { path, contents } of outputFiles) writeFile(path, contents);
    // For watch mode.
    for (const source of Object.keys(metafile.inputs)) this.addWatchFile(path.join(ROOT_DIR, source));
    const bundle = outputFiles.find((file) => file.path.endsWith('.mjs'))!;
    // Lets Node.js apply the source maps, also to errors that are only logged.
    return `process.setSourceMapsEnabled(true);
      Error.prepareStackTrace = undefined;
      await import(${JSON.stringify(bundle.path.replaceAll('\\', '/'))});`;
  },
});
