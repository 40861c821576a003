import path from 'node:path';
import { defineConfig } from 'vite';
import { inlineCode } from './tools/page/inlineCode.ts';
import { pageFiles } from './tools/page/pageFiles.ts';

/** The mode "platform" builds the client for a publishing platform, all others for this project's own server. */
export default defineConfig(({ mode }) => {
  const isPlatformBuild = mode === 'platform';
  return {
    // Relative URLs, so that the page can be hosted in any folder.
    base: './',
    publicDir: false,
    define: { SIMULATES_PLATFORM: JSON.stringify(!isPlatformBuild) },
    optimizeDeps: { include: ['pixi.js', '@pixi/sound', 'fflate', 'js-md5'] },
    plugins: [inlineCode(), pageFiles(path.join(import.meta.dirname, 'res'))],
    build: {
      // Supports phones of the last five years.
      target: ['es2021', 'safari15'],
      assetsDir: 'js',
      chunkSizeWarningLimit: 4000,
      // Browser tests and error reports use class names.
      rolldownOptions: { output: { keepNames: !isPlatformBuild }, checks: { pluginTimings: false } },
    },
  };
});
