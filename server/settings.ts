// Settings of the server, from the environment.

import path from 'node:path';
import { rulesVersionOfPage } from './pageVersions';
import type { Platform } from './platform';

export interface Settings {
  port: number;
  /** Address to listen at; without one nobody comes in from other machines. */
  host?: string;
  /** Where players open the page when another server hands it out: "https://game.example". */
  page?: string;
  /** Holds the save data. */
  dataDir: string;
  /** Allows what players must not do: moving the clock, cheats, copying players. */
  developer: boolean;
  /** Whoever knows it may log in to any account; without a key nobody may. */
  superLoginKey?: string;
  /** Knows the players of pages that were published for it, and what they have paid. */
  platform?: Platform;
  /**
   * Version of the rules. Pages with another one stay outside, as all their battles would be refused. Without it every
   * page fits.
   */
  version?: string;
}

export const LOCALHOST = '127.0.0.1';

export const isLocalhost = (address: string): boolean =>
  /^(localhost|(::ffff:)?127\.[\d.]+|::1)$/.test(address);

/** Strangers can come in. */
export const isPublic = ({ host = LOCALHOST, page }: Settings): boolean =>
  page !== undefined || !isLocalhost(host);

/** Without a platform nobody confirms payments: who plays on the own machine is believed, strangers are not. */
export const takesPayments = (settings: Settings): boolean =>
  settings.platform !== undefined || !isPublic(settings);

/** Without its protocol an address would be read as something else. */
function originOf(page: string): string {
  if (!/^https?:\/\/./.test(page))
    throw new Error(`GAME_PAGE must be an address like https://paws.example, not "${page}"`);
  return new URL(page).origin;
}

export function readSettings(env: NodeJS.ProcessEnv = process.env): Settings {
  const port = Number(env.PORT ?? 8080);
  if (!Number.isInteger(port) || port < 0 || port > 65535)
    throw new Error(`PORT must be a port number, not "${env.PORT}"`);
  const settings = {
    port,
    // Names of the game's own: other programs set "HOST" too.
    host: env.GAME_HOST || undefined,
    page: env.GAME_PAGE ? originOf(env.GAME_PAGE) : undefined,
    dataDir: path.resolve(env.DATA_DIR ?? 'data'),
    developer: env.DEVELOPER === '1',
    superLoginKey: env.SUPER_LOGIN_KEY,
    version: rulesVersionOfPage(),
  };
  if (isPublic(settings) && settings.developer)
    throw new Error('DEVELOPER=1 lets everybody cheat: it needs a server that only this machine can reach');
  return settings;
}
