// Rejects requests from pages of other sites, and limits the connections of each network.

import type { IncomingMessage } from 'node:http';
import { isIP, isIPv6, type Socket } from 'node:net';
import { logLine } from '../log';
import { isLocalhost, isPublic, type Settings } from '../settings';

/**
 * Limit of connections without a player, per network on public servers. A browser uses six while it loads, so a whole
 * school class can start at the same time.
 */
const MAX_CONNECTIONS = 300;

/**
 * Returns the /64 prefix of an IPv6 address, because each household has a whole /64. IPv4 addresses stay as they are.
 */
export function subnetOf(address: string): string {
  // IPv6 addresses with a dot contain an IPv4 address, such as "::ffff:1.2.3.4".
  if (!isIPv6(address) || address.includes('.')) return address;
  const [leadingGroups, trailingGroups = []] = address.split('::').map((half) => half.split(':'));
  // "::" stands for the missing ones of the eight groups.
  const zeroGroups = Array(8 - leadingGroups.length - trailingGroups.length).fill('0');
  return `${[...leadingGroups, ...zeroGroups, ...trailingGroups].slice(0, 4).join(':')}::/64`;
}

/** Returns "::1" for "[::1]:8080", and "localhost" for "localhost:8080". */
const removePort = (host: string): string => host.replace(/:\d+$/, '').replace(/^\[(.*)\]$/, '$1');

/** Logs that a network has reached a limit. */
export function logLimitReached(limit: string, subnet: string): void {
  // All players share the limit of a reverse proxy that hides their addresses.
  const advice = isLocalhost(subnet) ? '. A reverse proxy needs GAME_PAGE and must set X-Forwarded-For' : '';
  logLine(limit, `from ${subnet}${advice}`);
}

export class ConnectionFilter {
  /** Networks of the connections that count towards `MAX_CONNECTIONS`. */
  private readonly _subnets = new Map<Socket, string>();

  constructor(private readonly _settings: Settings) {}

  /**
   * Rejects requests from pages of other sites (CSRF). Local servers also check the host name, against domains that
   * resolve to this computer (DNS rebinding).
   */
  isAllowedOrigin({ headers: { host = '', origin } }: IncomingMessage): boolean {
    const { pageOrigin } = this._settings;
    const hostName = removePort(host);
    // Addresses are safe, because only domains can be made to resolve to this computer.
    const isHostAllowed = isPublic(this._settings) || hostName === 'localhost' || isIP(hostName) > 0;
    // Browsers send no origin when they load the page itself.
    const isOriginAllowed = !origin || origin === pageOrigin || origin.replace(/^https?:\/\//, '') === host;
    if (isHostAllowed && isOriginAllowed) return true;
    const details = `origin ${origin}, host ${host}, GAME_PAGE ${pageOrigin ?? 'not set'}`;
    logLine('request rejected', details);
    return false;
  }

  /**
   * Returns the client's IP address. Behind a local proxy it comes from `X-Forwarded-For`, where it may have a port.
   */
  clientAddress({ socket, headers }: IncomingMessage): string {
    const { remoteAddress = '' } = socket;
    if (!this.isProxy(socket)) return remoteAddress;
    // The proxy appends the address that it has seen. Earlier entries may be forged.
    const forwarded = String(headers['x-forwarded-for'] ?? '')
      .split(',')
      .at(-1)!
      .trim();
    // The end of an IPv6 address without brackets looks like a port.
    const address = isIP(forwarded) ? forwarded : removePort(forwarded);
    return address || remoteAddress;
  }
  isProxy({ remoteAddress = '' }: Socket): boolean {
    return this._settings.pageOrigin !== undefined && isLocalhost(remoteAddress);
  }

  /** Counts a connection until it closes or has a player. Closes it immediately if its network has too many. */
  trackConnection(socket: Socket, address = socket.remoteAddress ?? ''): void {
    if (socket.destroyed || this._subnets.has(socket)) return;
    const subnet = subnetOf(address);
    let connectionCount = 0;
    for (const other of this._subnets.values()) if (other === subnet) connectionCount++;
    if (isPublic(this._settings) && connectionCount >= MAX_CONNECTIONS) {
      logLimitReached('too many connections', subnet);
      socket.destroy();
      return;
    }
    this._subnets.set(socket, subnet);
    socket.once('close', () => this.releaseConnection(socket));
  }
  /** Stops counting a connection that has a player. Thousands of players share the address of a mobile network. */
  releaseConnection(socket: Socket): void {
    this._subnets.delete(socket);
  }
}
