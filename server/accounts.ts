// Guest accounts and login sessions, signed with the server's secret key.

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

const USERNAME_PATTERN = /^guest-[\da-f]{18}$/;
/** Lifetime of a session, so that pages that stay open for days can log in again. */
const SESSION_MS = 30 * DAY_MS;
/** Length of the signing key in bytes. */
const KEY_LENGTH = 32;

/** Returns the key that signs accounts. It is stored in the database, because players can't log in with another one. */
export function ensureSigningKey(store: Store): Buffer {
  const storedKey = store.getSharedValue<string>('accounts', 'key');
  if (storedKey) return Buffer.from(storedKey, 'hex');
  const key = importOrCreateKey(store);
  store.saveSharedValue('accounts', 'key', key.toString('hex'));
  return key;
}

/** Imports the key from the separate file of earlier versions, or creates one if there are no players yet. */
function importOrCreateKey({ db, hasPlayers }: Store): Buffer {
  const file = path.join(path.dirname(db.file), 'secret.key');
  const key = fs.existsSync(file) ? fs.readFileSync(file) : null;
  if (key?.length === KEY_LENGTH) return key;
  if (!hasPlayers) return randomBytes(KEY_LENGTH);
  throw new Error(
    `${file} is missing or truncated. Existing players can't log in without it: restore it from a backup, or start a new game in another DATA_DIR`,
  );
}

/** Compares in constant time, to prevent timing attacks on the secret. */
export function constantTimeEquals(input: string, secret: string): boolean {
  const [inputBytes, secretBytes] = [Buffer.from(input), Buffer.from(secret)];
  return inputBytes.length === secretBytes.length && timingSafeEqual(inputBytes, secretBytes);
}

export class Accounts {
  constructor(private readonly _secret: Buffer) {}

  /** Public ID of the signing key. Identifies the save data, because each has its own key and accounts. */
  get keyId(): string {
    return this.sign('key ID').slice(0, 8);
  }

  /** Whether the account is from `createGuest`, not from a publishing platform. */
  isGuest(account: string): boolean {
    return USERNAME_PATTERN.test(account);
  }
  createGuest(): Account {
    const username = `guest-${randomBytes(9).toString('hex')}`;
    return { username, token: this.sign(username) };
  }

  verifyToken(username: unknown, token: unknown): username is string {
    if (typeof username !== 'string' || typeof token !== 'string' || !this.isGuest(username)) return false;
    return constantTimeEquals(token, this.sign(username));
  }

  /** Creates a session, with which an account can log in again without asking the platform. */
  createSession(account: string): string {
    const payload = `${Clock.now()} ${account}`;
    return `${this.signSession(payload)} ${payload}`;
  }
  /** Returns the account of a session, or null if the session is invalid or has expired. */
  verifySession(session: unknown): string | null {
    const match = /^(?<signature>\w+) (?<payload>(?<time>\d+) (?<account>.+))$/s.exec(String(session));
    if (!match) return null;
    const { signature, payload, time, account } = match.groups!;
    const isSigned = constantTimeEquals(signature, this.signSession(payload));
    const hasExpired = Clock.now() >= Number(time) + SESSION_MS;
    return isSigned && !hasExpired ? account : null;
  }

  /** Signs with a prefix that no username has, so that account tokens aren't valid sessions. */
  private signSession(payload: string): string {
    return this.sign(`session\n${payload}`);
  }
  private sign(payload: string): string {
    return createHmac('sha256', this._secret).update(payload).digest('hex');
  }
}
