// Web requests below /host/: guest accounts, payment notifications, and the clock in developer mode.

import type { Accounts } from '../accounts';
import { Clock } from '../clock';
import { isPublic, type Settings, takesPayments } from '../settings';

type PlatformRoute = (body: string) => object | Promise<object>;
const withJsonBody =
  (handler: (body: Record<string, unknown>) => object): PlatformRoute =>
  (body) =>
    handler({ ...JSON.parse(body || '{}') });

export function createPlatformRoutes(
  accounts: Accounts,
  settings: Settings,
  confirmOrder: (orderId: number, paymentProof: string | number) => boolean,
): Record<string, PlatformRoute> {
  const routes: Record<string, PlatformRoute> = {
    guest: withJsonBody(({ username, token }) => ({
      ...(accounts.verifyToken(username, token) ? { username, token } : accounts.createGuest()),
      isOpen: isPublic(settings),
    })),
  };
  const { platform } = settings;
  if (platform)
    routes.pay = async (notice) => {
      const paidOrder = await platform.paidOrder(notice);
      return { paid: paidOrder !== null && confirmOrder(paidOrder.orderId, Number(paidOrder.price)) };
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
