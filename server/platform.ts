// Interface to a publishing platform, which authenticates players and confirms payments. The module in `GAME_PLATFORM`
// implements it.

import fs from 'node:fs';
import path from 'node:path';
import { pathToFileURL } from 'node:url';

export interface Platform {
  /** Returns the account name for the query parameters of the page, or null if they are forged. It must be a single line. */
  accountOf(login: Record<string, unknown>): Promise<string | null>;
  /**
   * Verifies a notification that was posted to `/host/pay`. Returns the `orderId` that was passed to `gamePay` and the
   * price in yuan, or null if the notification is forged. The platform gets status 200 if the player has received the
   * product, and should repeat the notification after any other status.
   */
  paidOrder(notice: string): Promise<{ orderId: number | string; price: number | string } | null>;
}

export async function loadPlatform(file: string): Promise<Platform> {
  if (!fs.existsSync(file)) throw new Error(`GAME_PLATFORM: file not found: ${path.resolve(file)}`);
  const platform: Partial<Platform> = await import(pathToFileURL(path.resolve(file)).href);
  const { accountOf, paidOrder } = platform;
  if (!accountOf || !paidOrder) throw new Error(`${file} must export the functions accountOf and paidOrder`);
  return { accountOf, paidOrder };
}
