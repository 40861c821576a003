// Reads the words behind a command. Settings stand there, too, "npm start PORT=8090": every shell can write them so.

const SETTINGS = [
  'PORT',
  'GAME_HOST',
  'GAME_PAGE',
  'GAME_PLATFORM',
  'DATA_DIR',
  'DEVELOPER',
  'SUPER_LOGIN_KEY',
  'CHROMIUM',
];

/** Puts the settings where programs look for them, and answers the other words. */
export function applySettings(): string[] {
  return process.argv.slice(2).filter((word) => {
    const [name, ...value] = word.split('=');
    const isSetting = value.length > 0 && SETTINGS.includes(name);
    if (isSetting) process.env[name] = value.join('=');
    return !isSetting;
  });
}

/** For commands that know no words but settings: whoever misspells one is told. */
export function applySettingsOrExit(): void {
  const [strange] = applySettings();
  if (strange === undefined) return;
  console.error(`"${strange}" is no setting; there are ${SETTINGS.map((name) => `${name}=`).join(', ')}.`);
  process.exit(1);
}

/** npm has settings of these names itself. */
const NPM_OPTIONS = ['json', 'browser', 'save'];

/**
 * PowerShell takes the first "--" away before some versions of npm see it. These keep the options behind it for
 * themselves, and the command would do something else. `help` names its options.
 */
export function checkOptions(help: string): void {
  const { env } = process;
  const lost = [...help.matchAll(/--(\w+)/g)].find(([, name]) => {
    const value = env[`npm_config_${name}`];
    // Other programs have one of this name, too: "linux".
    return name === 'platform' ? value === 'true' : value && !NPM_OPTIONS.includes(name);
  });
  if (!lost) return;
  const command = `npm run ${env.npm_lifecycle_event}`;
  console.error(`${lost[0]} has not come through; write "--" twice: ${command} -- -- ${lost[0]} …`);
  process.exit(1);
}
