// The guest account of a browser. Pages store it, and so does a cookie of the server, because Safari deletes everything
// that scripts have stored if the player stays away for a week.

import type { Account, Accounts } from '../accounts';
import type { Settings } from '../settings';

const COOKIE_SECONDS = 365 * 24 * 3600;

/**
 * Returns the account in `body`, which the page has stored, else the one in `cookies`, else a new one. Renews the cookie.
 * `body.guest` distinguishes the accounts of one browser.
 */
export function getGuestAccount(
  accounts: Accounts,
  { pageOrigin }: Settings,
  { guest = '', username, token }: Record<string, unknown>,
  cookies: string,
  setCookie: (cookie: string) => void,
): Account {
  // Contains the key ID, because other save data and other ports of this host have their own accounts.
  const name = `account_${accounts.keyId}_${Buffer.from(String(guest)).toString('base64url')}`;
  // Format of the cookie: "name=username.token".
  const cookie = cookies.split('; ').find((text) => text.startsWith(`${name}=`));
  const [cookieUsername, cookieToken] = cookie?.slice(name.length + 1).split('.') ?? [];
  const storedAccounts = [
    { username, token },
    { username: cookieUsername, token: cookieToken },
  ];
  const validAccount = storedAccounts.find((stored): stored is Account =>
    accounts.verifyToken(stored.username, stored.token),
  );
  const account = validAccount ?? accounts.createGuest();
  const attributes = `Max-Age=${COOKIE_SECONDS}; Path=/host/guest; HttpOnly; SameSite=Strict`;
  const secure = pageOrigin?.startsWith('https:') ? '; Secure' : '';
  setCookie(`${name}=${account.username}.${account.token}; ${attributes}${secure}`);
  return account;
}
