import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    include: ['{src,server,tools,content}/**/*.test.ts'],
    setupFiles: ['tests/unitSetup.ts'],
    testTimeout: 60_000,
  },
});
