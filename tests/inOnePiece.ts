// Unit tests come in one piece each, with all that they import: loading hundreds of modules one by one takes longer than
// most tests do. A piece shares no module with others, so that one process runs many of them. Errors are told with their
// places in the source. Who watches instead of running once sees only changes of the tests themselves.

import fs from 'node:fs';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import * as esbuild from 'esbuild';
import type { Plugin } from 'vitest/config';
import { BaseSequencer, type TestSpecification } from 'vitest/node';

const ROOT = path.resolve(import.meta.dirname, '..');
const PIECES = path.join(ROOT, '.cache/tests');
const TEST = /\.test\.ts$/;

/** Tests that replace modules: these must come by themselves, and nobody else may meet them. */
export const REPLACING = ['src', 'server', 'tools', 'content'].flatMap((folder) =>
  (fs.readdirSync(path.join(ROOT, folder), { recursive: true }) as string[])
    .filter((name) => TEST.test(name))
    .map((name) => `${folder}/${name.replaceAll('\\', '/')}`)
    .filter((file) => fs.readFileSync(path.join(ROOT, file), 'utf8').includes('vi.mock(')),
);
const comesWhole = (id: string): boolean =>
  TEST.test(id) && !REPLACING.some((file) => id.endsWith(`/${file}`));

/** The largest library, and all may share it. */
const PIXI = path.join(PIECES, 'pixi.mjs');
/** Modules that ask where they lie are told their old place. */
const places: esbuild.Plugin = {
  name: 'places',
  setup(build) {
    build.onResolve({ filter: /^[^./#]/ }, ({ path, kind }) =>
      kind === 'entry-point' ? null : { path: /^pixi\.js/.test(path) ? PIXI : path, external: true },
    );
    build.onLoad({ filter: /[\\/](server|tools|content)[\\/].*\.ts$/ }, ({ path: filename }) => {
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

async function build(files: string[]): Promise<void> {
  const common = {
    absWorkingDir: ROOT,
    bundle: true,
    platform: 'node',
    format: 'esm',
    logLevel: 'silent',
  } as const;
  const pixi = `export * from 'pixi.js'; import 'pixi.js/filters';`;
  await Promise.all([
    esbuild.build({ ...common, stdin: { contents: pixi, resolveDir: ROOT }, outfile: PIXI }),
    esbuild.build({
      ...common,
      entryPoints: files,
      // Each piece has a clock of its own.
      inject: [path.join(ROOT, 'tests/startClock.ts')],
      outdir: PIECES,
      outbase: ROOT,
      outExtension: { '.js': '.mjs' },
      define: { 'import.meta.hot': 'undefined', 'import.meta.env': '{}' },
      sourcemap: 'linked',
      sourcesContent: false,
      plugins: [places],
    }),
  ]);
}

/** All pieces of a run are made together, before the first one begins. */
export class InOnePiece extends BaseSequencer {
  override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    await build([...new Set(files.map(({ moduleId }) => moduleId))].filter(comesWhole));
    return super.sort(files);
  }
}

export const pieces = (): Plugin => ({
  name: 'pieces',
  enforce: 'pre',
  config: () => ({ test: { server: { deps: { external: [/\/\.cache\/tests\//] } } } }),
  load(id) {
    if (!comesWhole(id)) return;
    const piece = path.join(PIECES, path.relative(ROOT, id)).replace(TEST, '.test.mjs');
    return `import ${JSON.stringify(piece.replaceAll('\\', '/'))};`;
  },
});
