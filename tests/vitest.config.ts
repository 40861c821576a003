import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    root: new URL('..', import.meta.url).pathname,
    include: ['tests/**/*.play.ts'],
    testTimeout: 120_000,
    hookTimeout: 60_000,
    // Pictures are drawn by the processor: games side by side would only slow each other down.
    fileParallelism: false,
  },
});
