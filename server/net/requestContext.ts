// The context that request handlers get.

import type { Reply } from '../../src/protocol/fieldTypes';
import type { Player } from '../player/player';
import type { Store } from '../player/store';
import type { Settings } from '../settings';
import type { protocol } from './requestHandler';

type Protocol = typeof protocol;
export type PushName = Extract<keyof Protocol, `on_${string}`>;

/** The server's state, as far as request handlers may use it. */
export interface ServerContext {
  readonly store: Store;
  readonly settings: Settings;
  /** Returns any player, or null if the ID is unknown. Changes are saved with those of the current request. */
  player(uid: number): Player | null;
  isOnline(uid: number): boolean;
  push<K extends PushName>(uid: number, name: K, values: Omit<Reply<Protocol[K]>, 'result'>): void;
  pushToAll<K extends PushName>(
    zone: number | null,
    name: K,
    values: Omit<Reply<Protocol[K]>, 'result'>,
  ): void;
  /** Runs a separate transaction, for results that are known only after the reply. Returns errors, which are logged. */
  runForPlayer(
    uid: number,
    name: string,
    callback: (context: TransactionContext) => void,
  ): { error?: unknown };
}

export interface RequestContext {
  readonly player: Player;
  readonly now: number;
  readonly server: ServerContext;
}
/** Required to take or grant items. Requests marked `transaction` in messages.ts and tasks of the server have it. */
export interface TransactionContext extends RequestContext {
  readonly isTransaction: true;
}
