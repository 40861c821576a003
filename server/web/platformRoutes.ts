// Web requests below /host/: guest accounts, payment notifications, and the clock in developer mode.

import type { Accounts } from '../accounts';
import { Clock } from '../clock';
import { logLine } from '../log';
import { isPublic, type Settings, takesPayments } from '../settings';
import { getGuestAccount } from './guestAccount';

/** `cookies` is the header of the request. `setCookie` adds a header to the response. */
type PlatformRoute<Body = string> = (
  body: Body,
  cookies: string,
  setCookie: (cookie: string) => void,
) => object | Promise<object>;
/** Adapts a handler that gets the parsed body to a route that gets the text. */
const withJsonBody =
  (handler: PlatformRoute<Record<string, unknown>>): PlatformRoute =>
  (body, ...cookies) =>
    handler({ ...JSON.parse(body || '{}') }, ...cookies);

export function createPlatformRoutes(
  accounts: Accounts,
  settings: Settings,
  confirmOrder: (orderId: number, paidAmount: number) => boolean,
): Record<string, PlatformRoute> {
  const routes: Record<string, PlatformRoute> = {
    guest: withJsonBody((body, ...cookies) => ({
      ...getGuestAccount(accounts, settings, body, ...cookies),
      isOpen: isPublic(settings),
    })),
  };
  const { platform } = settings;
  if (takesPayments(settings))
    routes.pay = async (notice) => {
      // Without a platform, purchases are free: the page confirms them itself.
      const paidOrder = platform ? await platform.paidOrder(notice) : JSON.parse(notice);
      const paid = paidOrder !== null && confirmOrder(Number(paidOrder.orderId), Number(paidOrder.price));
      // Anyone can send forged notifications, so they have their own limit of log lines.
      if (!paidOrder) logLine('payment notification rejected', 'paidOrder returned null');
      return { paid };
    };
  if (settings.isDeveloperMode) {
    routes.clock = withJsonBody(({ move }) => {
      if (typeof move === 'number' && Number.isFinite(move)) Clock.move(move);
      return { now: Clock.now() };
    });
  }
  return routes;
}
