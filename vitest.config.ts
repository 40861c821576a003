import { defineConfig } from 'vitest/config';
import { PATIENCE } from './tests/patience.ts';

export default defineConfig({
  test: {
    include: ['{src,server,tools,content}/**/*.test.ts'],
    setupFiles: ['tests/unitSetup.ts'],
    ...PATIENCE,
    silent: 'passed-only',
  },
});
