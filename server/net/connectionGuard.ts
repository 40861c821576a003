// Who comes in: pages of other sites don't, and nobody takes all the room.

import type { IncomingMessage } from 'node:http';
import { isIP, isIPv6, type Socket } from 'node:net';
import { logLine } from '../log';
import { isLocalhost, isPublic, type Settings } from '../settings';

/**
 * Connections from one network, when the server is open to strangers. A browser needs six while it loads, and then one:
 * a class may open the game at once.
 */
const MAX_CONNECTIONS = 300;

/** One home has more IPv6 addresses than anybody can count: their first half tells whose they are. */
export function networkOf(address: string): string {
  if (!isIPv6(address) || address.includes('.')) return address;
  const [start, end = []] = address.split('::').map((part) => part.split(':'));
  const zeros = Array(8 - start.length - end.length).fill('0');
  return `${[...start, ...zeros, ...end].slice(0, 4).join(':')}::/64`;
}

export class ConnectionGuard {
  private readonly _inside = new Map<string, number>();

  constructor(private readonly _settings: Settings) {}

  /**
   * Turns away pages of other sites: they could ask in the name of whoever looks at them, also by a name of their own
   * that leads to this machine.
   */
  isAllowedOrigin({ headers: { host = '', origin } }: IncomingMessage): boolean {
    const name = host.replace(/:\d+$/, '').replace(/^\[(.*)\]$/, '$1');
    const isOwn = isPublic(this._settings) || name === 'localhost' || isIP(name) > 0;
    const isAlike = !origin || origin === this._settings.page || origin.replace(/^https?:\/\//, '') === host;
    if (!isOwn || !isAlike) logLine('turned away', `a page of ${origin} that asks ${host}`);
    return isOwn && isAlike;
  }

  /** A proxy on this machine tells for whom it asks, some with the port: "1.2.3.4:5678", "[2001:db8::1]:5678". */
  clientAddress({ socket, headers }: IncomingMessage): string {
    const told = String(headers['x-forwarded-for'] ?? '')
      .split(',')
      .pop()!
      .trim();
    const address = isIP(told) ? told : told.replace(/:\d+$/, '').replace(/^\[(.*)\]$/, '$1');
    return (this.isProxy(socket) && address) || (socket.remoteAddress ?? '');
  }
  isProxy({ remoteAddress = '' }: Socket): boolean {
    return this._settings.page !== undefined && isLocalhost(remoteAddress);
  }

  /** Counts a connection until it closes; one too many is closed without a word. */
  enter(socket: Socket, address = socket.remoteAddress ?? ''): void {
    const network = networkOf(address);
    const count = (this._inside.get(network) ?? 0) + 1;
    if (isPublic(this._settings) && count > MAX_CONNECTIONS) {
      logLine('too many connections', `from ${network}`);
      socket.destroy();
      return;
    }
    this._inside.set(network, count);
    socket.once('close', () => {
      const left = this._inside.get(network)! - 1;
      if (left > 0) this._inside.set(network, left);
      else this._inside.delete(network);
    });
  }
}
