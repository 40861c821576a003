import { afterEach, expect, it, vi } from 'vitest';
import { checkOptions } from './cliArguments';

afterEach(() => {
  vi.unstubAllEnvs();
  vi.restoreAllMocks();
});

it.each([
  { name: 'platform', value: 'true', swallowed: '--platform' },
  { name: 'files', value: 'https://cdn.example/', swallowed: '--files' },
  // Set by npm or other programs.
  { name: 'platform', value: 'linux', swallowed: null },
  { name: 'json', value: 'true', swallowed: null },
])('detects options that npm has swallowed: $name is $value', ({ name, value, swallowed }) => {
  vi.stubEnv(`npm_config_${name}`, value);
  vi.stubEnv('npm_lifecycle_event', 'publish');
  const errorLog = vi.spyOn(console, 'error').mockReturnValue();
  const exit = vi.spyOn(process, 'exit').mockReturnValue(undefined as never);
  checkOptions('--files ADDRESS, --platform, --json');
  expect(errorLog.mock.calls).toEqual(
    swallowed
      ? [[`npm swallowed the option ${swallowed}. Write "--" twice: npm run publish -- -- ${swallowed} …`]]
      : [],
  );
  expect(exit).toHaveBeenCalledTimes(swallowed ? 1 : 0);
});
