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
const withJsonBody =
  (handler: PlatformRoute<Record<string, unknown>>): PlatformRoute =>
  (body, ...cookies) =>
    handler({ ...JSON.parse(body || '{}') }, ...cookies);

export function createPlatformRoutes(
  accounts: Accounts,
  settings: Settings,
  confirmOrder: (orderId: number, paymentProof: string | number) => boolean,
): Record<string, PlatformRoute> {
  const routes: Record<string, PlatformRoute> = {
    guest: withJsonBody((body, ...cookies) => ({
      ...getGuestAccount(accounts, settings, body, ...cookies),
      isOpen: isPublic(settings),
    })),
  };
  const { platform } = settings;
  if (platform)
    routes.pay = async (notice) => {
      const paidOrder = await platform.paidOrder(notice);
      const paid = paidOrder !== null && confirmOrder(Number(paidOrder.orderId), Number(paidOrder.price));
      // The player may have paid, so the operator must be able to find out why nothing was delivered.
      if (!paid)
        logLine(
          'payment not confirmed',
          paidOrder ? `order ${paidOrder.orderId}, ${paidOrder.price} yuan` : 'paidOrder returned null',
        );
      return { paid };
    };
  else if (takesPayments(settings))
    routes.pay = withJsonBody(({ order, sign }) => ({
      paid: confirmOrder(Number(order), String(sign)),
    }));
  if (settings.isDeveloperMode) {
    routes.clock = withJsonBody(({ move }) => {
      if (typeof move === 'number' && Number.isFinite(move)) Clock.move(move);
      return { now: Clock.now() };
    });
  }
  return routes;
}
