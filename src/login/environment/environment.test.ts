import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { FloatTipsManager } from '../../framework/panels/floatTips';
import { HostEnvironment, type PlatformOrder } from '../../projectCore/starter/environment';
import { setupEnvironment } from './environment';

vi.mock('./pageUpdate', () => ({ watchForUpdates() {}, reloadForVersion() {} }));
beforeEach(() => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  vi.spyOn(console, 'error').mockImplementation(() => {});
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

/** Loads the page, and returns the session with which it logs in. */
function openPage(search: string): unknown {
  vi.stubGlobal('location', { search, protocol: 'https:', host: 'game.example' });
  vi.stubGlobal('game_js_vars', undefined);
  setupEnvironment();
  HostEnvironment.callFunc('funcInitUserInfo', () => {});
  return HostEnvironment.callFunc('funcGetLoginInfo')?.sessionKey;
}
const receiveSession = (sessionInfo: string): unknown =>
  HostEnvironment.callFunc('funcGetMineZoneInfo', { sessionInfo });

it('a reload keeps the session of a platform, but another account in the same tab has its own', () => {
  const stored = new Map<string, string>();
  vi.stubGlobal('sessionStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
  });
  expect(openPage('?username=1&token=a')).toBe('');
  receiveSession('first');
  expect(openPage('?username=1&token=a')).toBe('first');
  expect(openPage('?username=2&token=b')).toBe('');
  receiveSession('second');
  expect(['?username=1&token=a', '?username=2&token=b'].map(openPage)).toEqual(['first', 'second']);
});

it('a platform session works until the next reload if the browser denies storage', () => {
  const deny = (): never => {
    throw new DOMException('denied', 'SecurityError');
  };
  vi.stubGlobal('sessionStorage', { getItem: deny, setItem: deny });
  openPage('?username=1');
  receiveSession('first');
  expect(HostEnvironment.callFunc('funcGetLoginInfo')).toMatchObject({ sessionKey: 'first' });
});

it.each([
  ['is missing', undefined],
  ['rejects', () => Promise.reject(new Error('no payment'))],
])('players learn that a payment could not start if the platform function %s', async (_, gamePay) => {
  const showTip = vi.spyOn(FloatTipsManager.instance, 'addCustomTips').mockImplementation(() => {});
  vi.stubGlobal('QZN_SDK', { gamePay });
  openPage('');
  HostEnvironment.callFunc('funcPlatformPay', {} as PlatformOrder);
  await Promise.resolve();
  expect(showTip).toHaveBeenCalledOnce();
});
