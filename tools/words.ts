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
export function takeSettings(): string[] {
  return process.argv.slice(2).filter((word) => {
    const [name, ...value] = word.split('=');
    const isSetting = value.length > 0 && SETTINGS.includes(name);
    if (isSetting) process.env[name] = value.join('=');
    return !isSetting;
  });
}

/** For commands that know no words but settings: whoever misspells one is told. */
export function takeOnlySettings(): void {
  const [strange] = takeSettings();
  if (strange === undefined) return;
  console.error(`"${strange}" is no setting; there are ${SETTINGS.map((name) => `${name}=`).join(', ')}.`);
  process.exit(1);
}
