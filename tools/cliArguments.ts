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
  const otherArguments: string[] = [];
  for (const argument of process.argv.slice(2)) {
    const [, name, value] = /^(\w+)=(.*)$/s.exec(argument) ?? [];
    if (SETTING_NAMES.includes(name)) process.env[name] = value;
    else otherArguments.push(argument);
  }
  return otherArguments;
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
  const optionNames = [...help.matchAll(/--(\w+)/g)].map(([, name]) => name);
  // npm sets a variable for each option that it consumes.
  const consumedOption = optionNames.find((name) => {
    const value = env[`npm_config_${name}`];
    // npm_config_platform may also be set by other programs, for example to "linux".
    if (name === 'platform') return value === 'true';
    return value && !NPM_OPTIONS.includes(name);
  });
  if (!consumedOption) return;
  const command = `npm run ${env.npm_lifecycle_event}`;
  console.error(
    `npm consumed the option --${consumedOption}. Write "--" twice: ${command} -- -- --${consumedOption} …`,
  );
  process.exit(1);
}
