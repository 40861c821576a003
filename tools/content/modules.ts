// Loads content modules anew at every build: they are bundled together, so that what they share runs once.

import fs from 'node:fs';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import * as esbuild from 'esbuild';
import { CACHE, hashOf, ROOT } from './paths';

/** Packages of npm stay outside; "#…" names of our own are bundled. */
const external: esbuild.Plugin = {
  name: 'external',
  setup(build) {
    build.onResolve({ filter: /^[^./#]/ }, (args) =>
      args.kind === 'entry-point' ? null : { path: args.path, external: true },
    );
  },
};

let runs = 0;

export async function loadModules(files: string[]): Promise<Map<string, Record<string, any>>> {
  const loaded = new Map<string, Record<string, any>>();
  if (files.length === 0) return loaded;
  const outdir = path.join(CACHE, 'modules', hashOf(String(process.pid), String(runs++), ...files));
  const result = await esbuild.build({
    entryPoints: files,
    outdir,
    outbase: ROOT,
    bundle: true,
    splitting: true,
    platform: 'node',
    format: 'esm',
    jsx: 'automatic',
    jsxDev: true,
    jsxImportSource: '#screen',
    outExtension: { '.js': '.mjs' },
    metafile: true,
    plugins: [external],
    logLevel: 'error',
  });
  try {
    for (const [output, meta] of Object.entries(result.metafile.outputs)) {
      if (!meta.entryPoint) continue;
      const module = await import(pathToFileURL(path.resolve(output)).href);
      loaded.set(path.resolve(meta.entryPoint), module);
    }
  } finally {
    fs.rmSync(outdir, { recursive: true, force: true });
  }
  return loaded;
}

export function filesIn(folder: string, pattern: RegExp): string[] {
  if (!fs.existsSync(folder)) return [];
  return fs
    .readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter((name) => pattern.test(name) && !/\.test\.tsx?$/.test(name))
    .map((name) => path.join(folder, name))
    .sort();
}
