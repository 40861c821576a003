// Rejects requests from pages of other sites, and limits the connections of each network.

import type { IncomingMessage } from 'node:http';
import { isIP, isIPv6, type Socket } from 'node:net';
import { logLine } from '../log';
import { isLocalhost, isPublic, type Settings } from '../settings';

/**
 * Limit per network on public servers. A browser uses six connections while it loads, so a whole school class can start
 * at the same time.
 */
const MAX_CONNECTIONS = 300;

/**
 * Returns the /64 prefix of an IPv6 address, because each household has a whole /64. IPv4 addresses stay as they are.
 */
export function networkOf(address: string): string {
  if (!isIPv6(address) || address.includes('.')) return address;
  const [start, end = []] = address.split('::').map((part) => part.split(':'));
  const zeros = Array(8 - start.length - end.length).fill('0');
  return `${[...start, ...zeros, ...end].slice(0, 4).join(':')}::/64`;
}

export class ConnectionGuard {
  private readonly _connectionCounts = new Map<string, number>();

  constructor(private readonly _settings: Settings) {}

  /**
   * Rejects requests from pages of other sites (CSRF). Local servers also check the host name, against domains that
   * resolve to this computer (DNS rebinding).
   */
  isAllowedOrigin({ headers: { host = '', origin } }: IncomingMessage): boolean {
    const name = host.replace(/:\d+$/, '').replace(/^\[(.*)\]$/, '$1');
    const isOwnHost = isPublic(this._settings) || name === 'localhost' || isIP(name) > 0;
    const isSameOrigin =
      !origin || origin === this._settings.page || origin.replace(/^https?:\/\//, '') === host;
    if (!isOwnHost || !isSameOrigin) {
      const { page = 'not set' } = this._settings;
      logLine('request rejected', `origin ${origin}, host ${host}, GAME_PAGE ${page}`);
    }
    return isOwnHost && isSameOrigin;
  }

  /**
   * Returns the client's IP address. Behind a local proxy it comes from `X-Forwarded-For`, where it may have a port.
   */
  clientAddress({ socket, headers }: IncomingMessage): string {
    const forwarded = String(headers['x-forwarded-for'] ?? '')
      .split(',')
      .pop()!
      .trim();
    const address = isIP(forwarded) ? forwarded : forwarded.replace(/:\d+$/, '').replace(/^\[(.*)\]$/, '$1');
    return (this.isProxy(socket) && address) || (socket.remoteAddress ?? '');
  }
  isProxy({ remoteAddress = '' }: Socket): boolean {
    return this._settings.page !== undefined && isLocalhost(remoteAddress);
  }

  /** Counts a connection until it closes. Closes it immediately if its network has too many. */
  enter(socket: Socket, address = socket.remoteAddress ?? ''): void {
    const network = networkOf(address);
    const count = (this._connectionCounts.get(network) ?? 0) + 1;
    if (isPublic(this._settings) && count > MAX_CONNECTIONS) {
      logLine('too many connections', `from ${network}`);
      socket.destroy();
      return;
    }
    this._connectionCounts.set(network, count);
    socket.once('close', () => {
      const remaining = this._connectionCounts.get(network)! - 1;
      if (remaining > 0) this._connectionCounts.set(network, remaining);
      else this._connectionCounts.delete(network);
    });
  }
}
