// The part of the publishing platform that the development host needs: accounts and payments; and in developer mode
// the clock.

import type { Accounts } from '../accounts';
import { Clock } from '../clock';
import { isOpen, type Settings } from '../settings';

type HostRoute = (body: Record<string, unknown>) => object;

export function hostRoutes(
  accounts: Accounts,
  settings: Settings,
  confirmOrder: (orderId: number, sign: string) => boolean,
): Record<string, HostRoute> {
  const routes: Record<string, HostRoute> = {
    guest: ({ username, token }) => ({
      ...(accounts.check(username, token) ? { username, token } : accounts.createGuest()),
      isOpen: isOpen(settings),
    }),
  };
  if (!isOpen(settings))
    routes.pay = ({ order, sign }) => ({ paid: confirmOrder(Number(order), String(sign)) });
  if (settings.developer) {
    routes.clock = ({ move }) => {
      if (typeof move === 'number' && Number.isFinite(move)) Clock.move(move);
      return { now: Clock.now() };
    };
  }
  return routes;
}
