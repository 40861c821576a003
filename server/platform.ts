// What a page needs that was published for a platform: somebody who knows its players, and who has paid. The file that
// `GAME_PLATFORM` names exports both.

import fs from 'node:fs';
import path from 'node:path';
import { pathToFileURL } from 'node:url';

export interface Platform {
  /** The name of the account that has opened the page, by the parameters of its address; null when they are forged. */
  accountOf(login: Record<string, unknown>): Promise<string | null>;
  /**
   * What the platform's server has posted to `/host/pay`: the paid order, by the `orderId` that `gamePay` was given,
   * and how many yuan were paid; null when it comes from somebody else.
   */
  paidOrder(notice: string): Promise<{ orderId: number; price: number } | null>;
}

export async function loadPlatform(file: string): Promise<Platform> {
  if (!fs.existsSync(file)) throw new Error(`GAME_PLATFORM names no file: ${path.resolve(file)}`);
  const platform: Partial<Platform> = await import(pathToFileURL(path.resolve(file)).href);
  const { accountOf, paidOrder } = platform;
  if (!accountOf || !paidOrder) throw new Error(`${file} must export the functions accountOf and paidOrder`);
  return { accountOf, paidOrder };
}
