import { afterEach, expect, it, vi } from 'vitest';
import { checkOptions } from './cliArguments';

afterEach(() => {
  vi.unstubAllEnvs();
  vi.restoreAllMocks();
});

it.each([
  { name: 'platform', value: 'true', lost: '--platform' },
  { name: 'files', value: 'https://cdn.example/', lost: '--files' },
  // Settings of npm and of other programs.
  { name: 'platform', value: 'linux', lost: null },
  { name: 'json', value: 'true', lost: null },
])('an option that npm has kept for itself is told: $name is $value', ({ name, value, lost }) => {
  vi.stubEnv(`npm_config_${name}`, value);
  vi.stubEnv('npm_lifecycle_event', 'publish');
  const said = vi.spyOn(console, 'error').mockReturnValue();
  const end = vi.spyOn(process, 'exit').mockReturnValue(undefined as never);
  checkOptions('--files ADDRESS, --platform, --json');
  expect(said.mock.calls).toEqual(
    lost ? [[`${lost} has not come through; write "--" twice: npm run publish -- -- ${lost} …`]] : [],
  );
  expect(end).toHaveBeenCalledTimes(lost ? 1 : 0);
});
