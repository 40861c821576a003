// Accounts as the publishing platform would vouch for them: a name, and a token that only the server can make.

import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto';

export interface Account {
  username: string;
  token: string;
}

const NAME = /^[\w-]{1,64}$/;

/** In the same time whatever is given. */
export function isSecret(given: string, secret: string): boolean {
  const [left, right] = [Buffer.from(given), Buffer.from(secret)];
  return left.length === right.length && timingSafeEqual(left, right);
}

export class Accounts {
  constructor(private readonly _secret: Buffer) {}

  createGuest(): Account {
    const username = `guest-${randomBytes(9).toString('hex')}`;
    return { username, token: this.sign(username) };
  }

  check(username: unknown, token: unknown): username is string {
    if (typeof username !== 'string' || typeof token !== 'string' || !NAME.test(username)) return false;
    return isSecret(token, this.sign(username));
  }

  sign(text: string): string {
    return createHmac('sha256', this._secret).update(text).digest('hex');
  }
}
