import path from 'node:path';
import { defineConfig } from 'vite';
import { inlineCode } from './tools/page/inlineCode.ts';
import { pageFiles } from './tools/page/pageFiles.ts';

/** "platform" is for pages that a publishing platform opens, everything else for this project's own server. */
export default defineConfig(({ mode }) => {
  const platform = mode === 'platform';
  return {
    // Whatever folder the page lies in.
    base: './',
    publicDir: false,
    define: { LOCAL_HOST: JSON.stringify(!platform) },
    optimizeDeps: { include: ['pixi.js', '@pixi/sound', '@tweenjs/tween.js', 'fflate', 'js-md5'] },
    plugins: [inlineCode(), pageFiles(path.join(import.meta.dirname, 'res'))],
    build: {
      // Phones of the last five years.
      target: ['es2021', 'safari15'],
      assetsDir: 'js',
      chunkSizeWarningLimit: 4000,
      // Play-throughs and error reports name classes.
      rolldownOptions: { output: { keepNames: !platform }, checks: { pluginTimings: false } },
    },
  };
});
