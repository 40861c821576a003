// Parses command-line arguments. Settings can be arguments, as in "npm start PORT=8090", because this works in every shell.

const SETTING_NAMES = [
  'PORT',
  'GAME_HOST',
  'GAME_PAGE',
  'GAME_PLATFORM',
  'DATA_DIR',
  'DEVELOPER',
  'SUPER_LOGIN_KEY',
  'CHROMIUM',
];

/** Returns the arguments without settings, which are copied to the environment. */
export function parseArguments(): string[] {
  return process.argv.slice(2).filter((argument) => {
    const [name, ...value] = argument.split('=');
    const isSetting = value.length > 0 && SETTING_NAMES.includes(name);
    if (isSetting) process.env[name] = value.join('=');
    return !isSetting;
  });
}

/** For commands without other arguments: exits with an error if one isn't a known setting. */
export function applySettingsOrExit(): void {
  const [unknownArgument] = parseArguments();
  if (unknownArgument === undefined) return;
  console.error(
    `Unknown setting "${unknownArgument}". Available: ${SETTING_NAMES.map((name) => `${name}=`).join(', ')}.`,
  );
  process.exit(1);
}

/** Names that are also npm options, and therefore always set. */
const NPM_OPTIONS = ['json', 'browser', 'save'];

/**
 * Exits with an error if npm has consumed one of the command's options, which are listed in `help`. It happens in
 * PowerShell, which removes the first "--" of a command line.
 */
export function checkOptions(help: string): void {
  const { env } = process;
  const consumedOption = [...help.matchAll(/--(\w+)/g)].find(([, name]) => {
    const value = env[`npm_config_${name}`];
    // npm_config_platform may also be set by other programs, for example to "linux".
    return name === 'platform' ? value === 'true' : value && !NPM_OPTIONS.includes(name);
  });
  if (!consumedOption) return;
  const command = `npm run ${env.npm_lifecycle_event}`;
  console.error(
    `npm consumed the option ${consumedOption[0]}. Write "--" twice: ${command} -- -- ${consumedOption[0]} …`,
  );
  process.exit(1);
}
