import { defineConfig } from 'vite';

export default defineConfig({
  publicDir: false,
  optimizeDeps: { include: ['pixi.js', '@pixi/sound', '@tweenjs/tween.js', 'fflate', 'js-md5'] },
  build: { target: 'es2022', outDir: 'dist', assetsDir: 'js' },
});
