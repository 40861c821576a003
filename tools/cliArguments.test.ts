import { afterEach, expect, it, vi } from 'vitest';
import { checkOptions } from './cliArguments';

afterEach(() => {
  vi.unstubAllEnvs();
  vi.restoreAllMocks();
});

it.each([
  { name: 'platform', value: 'true', consumed: '--platform' },
  { name: 'files', value: 'https://cdn.example/', consumed: '--files' },
  // Set by npm or other programs.
  { name: 'platform', value: 'linux', consumed: null },
  { name: 'json', value: 'true', consumed: null },
])('detects options that npm has consumed: $name is $value', ({ name, value, consumed }) => {
  vi.stubEnv(`npm_config_${name}`, value);
  vi.stubEnv('npm_lifecycle_event', 'publish');
  const errorLog = vi.spyOn(console, 'error').mockReturnValue();
  const exit = vi.spyOn(process, 'exit').mockReturnValue(undefined as never);
  checkOptions('--files ADDRESS, --platform, --json');
  expect(errorLog.mock.calls).toEqual(
    consumed
      ? [[`npm consumed the option ${consumed}. Write "--" twice: npm run publish -- -- ${consumed} …`]]
      : [],
  );
  expect(exit).toHaveBeenCalledTimes(consumed ? 1 : 0);
});
