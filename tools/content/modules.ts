// Loads content modules anew at every build: they are bundled together, so that what they share runs once.

import fs from 'node:fs';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import * as esbuild from 'esbuild';
import { CACHE, hashOf, ROOT } from './paths';
import { ContentErrors } from './report';
import { noteRead } from './trace';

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
  const result = await bundle(files, outdir);
  noteRead(...Object.keys(result.metafile.inputs).map((file) => path.join(ROOT, file)));
  try {
    for (const [output, meta] of Object.entries(result.metafile.outputs)) {
      if (!meta.entryPoint) continue;
      const module = await import(pathToFileURL(path.join(ROOT, output)).href).catch(tellPlace);
      loaded.set(path.join(ROOT, meta.entryPoint), module);
    }
  } finally {
    fs.rmSync(outdir, { recursive: true, force: true });
  }
  return loaded;
}

/** A fault while content is read is told like all others, with the line that made it. */
function tellPlace(error: Error): never {
  const errors = new ContentErrors();
  const place = /([^\s(]*content[\\/][^\s:]+\.tsx?):(\d+)/.exec(error.stack ?? '');
  if (place) errors.add(error.message, { fileName: place[1], lineNumber: Number(place[2]) });
  errors.throwIfAny();
  throw error;
}

async function bundle(files: string[], outdir: string) {
  try {
    return await esbuild.build({
      entryPoints: files,
      absWorkingDir: ROOT,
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
      sourcemap: 'inline',
      sourcesContent: false,
      metafile: true,
      plugins: [external],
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
