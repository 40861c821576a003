// Accounts as the publishing platform would vouch for them: a name, and a token that only the server can make.

import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto';
import fs from 'node:fs';
import path from 'node:path';
import { DAY_MS } from '../src/base/dateUtil';
import { Clock } from './clock';
import type { Store } from './player/store';

export interface Account {
  username: string;
  token: string;
}

const NAME = /^guest-[\da-f]{18}$/;
/** A page may stay open, and come back to its player after days. */
const SESSION_MS = 30 * DAY_MS;
const KEY_LENGTH = 32;

/**
 * The key that signs accounts is made at the first start and lies with the players: with another one every browser that
 * comes back would forget its player for good.
 */
export function ensureSigningKey(store: Store): Buffer {
  const kept = store.shared<string>('accounts', 'key');
  const key = kept ? Buffer.from(kept, 'hex') : importOrCreateKey(store);
  if (!kept) store.saveShared('accounts', 'key', key.toString('hex'));
  return key;
}

/** Earlier versions had the key in a file of its own, which only its owner could read. */
function importOrCreateKey({ db, hasPlayers }: Store): Buffer {
  const file = path.join(path.dirname(db.file), 'secret.key');
  const key = fs.existsSync(file) ? fs.readFileSync(file) : null;
  if (key?.length !== KEY_LENGTH) {
    if (!hasPlayers) return randomBytes(KEY_LENGTH);
    throw new Error(
      `${file} is missing or cut short, and without it nobody gets back to their game; put your copy of it there, or begin anew in another DATA_DIR`,
    );
  }
  try {
    fs.chmodSync(db.file, 0o600);
  } catch {
    // Not every disk knows owners.
  }
  return key;
}

/** Takes the same time whatever is given, so that nobody finds out the secret letter by letter. */
export function constantTimeEquals(given: string, secret: string): boolean {
  const [left, right] = [Buffer.from(given), Buffer.from(secret)];
  return left.length === right.length && timingSafeEqual(left, right);
}

export class Accounts {
  constructor(private readonly _secret: Buffer) {}

  createGuest(): Account {
    const username = `guest-${randomBytes(9).toString('hex')}`;
    return { username, token: this.sign(username) };
  }

  verifyToken(username: unknown, token: unknown): username is string {
    if (typeof username !== 'string' || typeof token !== 'string' || !NAME.test(username)) return false;
    return constantTimeEquals(token, this.sign(username));
  }

  /** A session: with it an account comes back for which the platform has vouched once. */
  createSession(account: string): string {
    const text = `${Clock.now()} ${account}`;
    return `${this.signSession(text)} ${text}`;
  }
  verifySession(session: unknown): string | null {
    const [, sign, text, time, account] = /^(\w+) ((\d+) (.+))$/s.exec(String(session)) ?? [];
    const isGood =
      text && constantTimeEquals(sign, this.signSession(text)) && Clock.now() < Number(time) + SESSION_MS;
    return isGood ? account : null;
  }

  /** No account has such a name: nobody can pass the token of one off as a session. */
  private signSession(text: string): string {
    return this.sign(`session\n${text}`);
  }
  private sign(text: string): string {
    return createHmac('sha256', this._secret).update(text).digest('hex');
  }
}
