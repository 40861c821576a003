// Settings of the server, from the environment.

import { randomBytes } from 'node:crypto';
import fs from 'node:fs';
import path from 'node:path';

export interface Settings {
  port: number;
  /** Address to listen at; without one nobody comes in from other machines. */
  host?: string;
  /** Where players open the page when another server hands it out: "https://game.example". */
  page?: string;
  /** Holds the save data and the key that signs accounts. */
  dataDir: string;
  /** Allows what players must not do: moving the clock, cheats, copying players. */
  developer: boolean;
  /** Whoever knows it may log in to any account; without a key nobody may. */
  superLoginKey?: string;
  version: string;
}

export const THIS_MACHINE = '127.0.0.1';

export const isThisMachine = (address: string): boolean =>
  /^(localhost|(::ffff:)?127\.[\d.]+|::1)$/.test(address);

/** Strangers can come in. */
export const isOpen = ({ host = THIS_MACHINE, page }: Settings): boolean =>
  page !== undefined || !isThisMachine(host);

export function readSettings(env: NodeJS.ProcessEnv = process.env): Settings {
  const port = Number(env.PORT ?? 8080);
  if (!Number.isInteger(port) || port < 0 || port > 65535)
    throw new Error(`PORT must be a port number, not "${env.PORT}"`);
  return {
    port,
    // Names of the game's own: other programs set "HOST" too.
    host: env.GAME_HOST || undefined,
    page: env.GAME_PAGE ? new URL(env.GAME_PAGE).origin : undefined,
    dataDir: path.resolve(env.DATA_DIR ?? 'data'),
    developer: env.DEVELOPER === '1',
    superLoginKey: env.SUPER_LOGIN_KEY,
    version: '1.0.11',
  };
}

const KEY_LENGTH = 32;

/** The key is made at the first start and stays with the data. */
export function readSecret(dataDir: string): Buffer {
  fs.mkdirSync(dataDir, { recursive: true });
  const file = path.join(dataDir, 'secret.key');
  // One that was cut short while it was written could be guessed.
  if (fs.statSync(file, { throwIfNoEntry: false })?.size !== KEY_LENGTH)
    fs.writeFileSync(file, randomBytes(KEY_LENGTH), { mode: 0o600 });
  return fs.readFileSync(file);
}
