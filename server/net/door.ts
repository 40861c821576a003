// Who comes in: pages of other sites don't, and nobody takes all the room.

import type { IncomingMessage } from 'node:http';
import { isIP, type Socket } from 'node:net';
import { logLine } from '../log';
import { isOpen, isThisMachine, type Settings } from '../settings';

/**
 * From one address, where strangers play. A browser needs six while it loads, and then one: a class may open the game
 * at once.
 */
const MOST_CONNECTIONS = 300;

export class Door {
  private readonly _inside = new Map<string, number>();

  constructor(private readonly _settings: Settings) {}

  /** Any site could ask in the name of who looks at it, also under a name of its own that leads to this machine. */
  admits({ headers: { host = '', origin } }: IncomingMessage): boolean {
    const name = host.replace(/:\d+$/, '').replace(/^\[(.*)\]$/, '$1');
    const isOwn = isOpen(this._settings) || name === 'localhost' || isIP(name) > 0;
    const isAlike = !origin || origin === this._settings.page || origin.replace(/^https?:\/\//, '') === host;
    if (!isOwn || !isAlike) logLine('turned away', `a page of ${origin} that asks ${host}`);
    return isOwn && isAlike;
  }

  /** A proxy on this machine tells for whom it asks. */
  addressOf({ socket, headers }: IncomingMessage): string {
    const told = String(headers['x-forwarded-for'] ?? '').split(',');
    return (this.isProxy(socket) && told.pop()!.trim()) || (socket.remoteAddress ?? '');
  }
  isProxy({ remoteAddress = '' }: Socket): boolean {
    return this._settings.page !== undefined && isThisMachine(remoteAddress);
  }

  /** Whoever is one too many hears nothing. */
  enter(socket: Socket, address = socket.remoteAddress ?? ''): void {
    const count = (this._inside.get(address) ?? 0) + 1;
    if (isOpen(this._settings) && count > MOST_CONNECTIONS) {
      logLine('too many connections', `from ${address}`);
      socket.destroy();
      return;
    }
    this._inside.set(address, count);
    socket.once('close', () => {
      const left = this._inside.get(address)! - 1;
      if (left > 0) this._inside.set(address, left);
      else this._inside.delete(address);
    });
  }
}
