import { defineConfig } from 'vitest/config';
import { onDay } from './tests/day.ts';
import { PATIENCE } from './tests/patience.ts';

const day = onDay();

export default defineConfig({
  test: {
    include: ['{src,server,tools,content}/**/*.test.ts'],
    ...day,
    setupFiles: [...day.setupFiles, 'tests/unitSetup.ts'],
    ...PATIENCE,
    silent: 'passed-only',
  },
});
