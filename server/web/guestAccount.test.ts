import { randomBytes } from 'node:crypto';
import { expect, it } from 'vitest';
import { Accounts } from '../accounts';
import { getGuestAccount } from './guestAccount';

it('a browser without stored accounts gets them back, each from its own save data', () => {
  const cookies = new Map<string, string>();
  const createServer = () => {
    const accounts = new Accounts(randomBytes(32));
    const settings = { port: 8080, dataDir: '', isDeveloperMode: false };
    return (body: object) =>
      getGuestAccount(accounts, settings, { ...body }, [...cookies.values()].join('; '), (cookie) =>
        cookies.set(cookie.split('=')[0], cookie.split('; ')[0]),
      );
  };
  const [visit, visitOther] = [createServer(), createServer()];
  const visitAll = () => [visit({}), visit({ guest: 'Анна=; ' }), visitOther({}), visitOther({ guest: 'a' })];
  const created = visitAll();
  expect(new Set(created.map(({ username }) => username)).size).toBe(4);
  expect(visitAll()).toEqual(created);

  // The account of the page has priority, and is the one that the cookie contains from then on.
  expect(visit({ ...created[1], guest: '' })).toEqual(created[1]);
  expect(visit({})).toEqual(created[1]);
  // Accounts of other servers are unknown.
  expect(visit(created[2])).toEqual(created[1]);
});
