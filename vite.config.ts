import fs from 'node:fs';
import path from 'node:path';
import { defineConfig, type Plugin } from 'vite';
import { firstFiles } from './tools/firstFiles.ts';

const HOUR = 3_600_000;

/**
 * A page that is open still asks for files of the build before: they stay for an hour. Those of today have no date, so
 * that it begins when they aren't part of the build any more.
 */
const clearOld: Plugin = {
  name: 'clear-old',
  writeBundle({ dir }, bundle) {
    const now = new Date();
    const folder = path.join(dir!, 'js');
    for (const name of fs.readdirSync(folder)) {
      const file = path.join(folder, name);
      const { mtimeMs } = fs.statSync(file);
      if (`js/${name}` in bundle) fs.utimesSync(file, 0, 0);
      else if (mtimeMs === 0) fs.utimesSync(file, now, now);
      else if (mtimeMs < now.getTime() - HOUR) fs.rmSync(file);
    }
  },
};

/** "platform" is for pages that a publishing platform opens, everything else for this project's own server. */
export default defineConfig(({ mode }) => {
  const platform = mode === 'platform';
  return {
    // Whatever folder the page lies in.
    base: './',
    publicDir: false,
    define: { LOCAL_HOST: JSON.stringify(!platform) },
    optimizeDeps: { include: ['pixi.js', '@pixi/sound', '@tweenjs/tween.js', 'fflate', 'js-md5'] },
    plugins: [clearOld, firstFiles(path.join(import.meta.dirname, 'res'))],
    build: {
      // Phones of the last five years.
      target: ['es2021', 'safari15'],
      emptyOutDir: false,
      assetsDir: 'js',
      chunkSizeWarningLimit: 4000,
      // Play-throughs and error reports name classes.
      rolldownOptions: { output: { keepNames: !platform }, checks: { pluginTimings: false } },
    },
  };
});
