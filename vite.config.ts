import { defineConfig } from 'vite';

/** `--mode platform` builds for a publishing platform, everything else for this project's own server. */
export default defineConfig(({ mode }) => ({
  publicDir: false,
  define: { LOCAL_HOST: JSON.stringify(mode !== 'platform') },
  optimizeDeps: { include: ['pixi.js', '@pixi/sound', '@tweenjs/tween.js', 'fflate', 'js-md5'] },
  build: {
    target: 'es2022',
    outDir: 'dist',
    assetsDir: 'js',
    chunkSizeWarningLimit: 4000,
    // Play-throughs and error reports name classes.
    rolldownOptions: { output: { keepNames: mode !== 'platform' } },
  },
}));
