// Server settings, read from environment variables.

import path from 'node:path';
import { readRulesVersionFromPage } from './pageVersions';
import type { Platform } from './platform';

export interface Settings {
  port: number;
  /** Network address to listen on. By default only this computer can connect. */
  host?: string;
  /** Origin of the page if another server hosts it, for example "https://game.example". */
  pageOrigin?: string;
  /** Folder of the save data. */
  dataDir: string;
  /** Enables cheats, moving the clock and copying players. */
  isDeveloperMode: boolean;
  /** Master key that can log in to any account. Disabled if undefined. */
  superLoginKey?: string;
  /** Publishing platform that authenticates players and confirms payments. `main.ts` loads it from `GAME_PLATFORM`. */
  platform?: Platform;
  /**
   * Rules version. Pages with another one can't log in, because their battles would be rejected. Undefined accepts
   * every page.
   */
  version?: string;
}

export const LOCALHOST = '127.0.0.1';

export const isLocalhost = (address: string): boolean =>
  /^(localhost|(::ffff:)?127\.[\d.]+|::1)$/.test(address);

/** Whether other computers can connect. */
export const isPublic = ({ host = LOCALHOST, pageOrigin }: Settings): boolean =>
  pageOrigin !== undefined || !isLocalhost(host);

/**
 * Whether purchases are possible. Without a platform that confirms payments, they are free, but only on local servers.
 */
export const takesPayments = (settings: Settings): boolean =>
  settings.platform !== undefined || !isPublic(settings);

/** Returns the origin of a URL. Throws if the URL is invalid, or doesn't start with http or https. */
function originOf(page: string): string {
  if (!/^https?:\/\/./.test(page) || !URL.canParse(page))
    throw new Error(`GAME_PAGE must be an address like https://paws.example, not "${page}"`);
  return new URL(page).origin;
}

export function readSettings(env: NodeJS.ProcessEnv = process.env): Settings {
  const port = Number(env.PORT || 8080);
  if (!Number.isInteger(port) || port < 0 || port > 65535)
    throw new Error(`PORT must be a port number, not "${env.PORT}"`);
  const settings = {
    port,
    // "HOST" without a prefix is already set on some systems.
    host: env.GAME_HOST || undefined,
    pageOrigin: env.GAME_PAGE ? originOf(env.GAME_PAGE) : undefined,
    dataDir: path.resolve(env.DATA_DIR || 'data'),
    isDeveloperMode: env.DEVELOPER === '1',
    superLoginKey: env.SUPER_LOGIN_KEY || undefined,
    version: readRulesVersionFromPage(),
  };
  if (isPublic(settings) && settings.isDeveloperMode)
    throw new Error("DEVELOPER=1 enables cheats, and isn't allowed on a public server");
  return settings;
}
