// What a rule may use while it answers one request.

import type { Reply } from '../../src/protocol/fieldTypes';
import type { Player } from '../player/player';
import type { Store } from '../player/store';
import type { Settings } from '../settings';
import type { protocol } from './rules';

type Protocol = typeof protocol;
export type PushName = Extract<keyof Protocol, `on_${string}`>;

export interface World {
  readonly store: Store;
  readonly settings: Settings;
  /** Any player: what changes of several in one turn is kept together. Null when nobody has this number. */
  player(uid: number): Player | null;
  isOnline(uid: number): boolean;
  push<K extends PushName>(uid: number, name: K, values: Omit<Reply<Protocol[K]>, 'result'>): void;
  pushToAll<K extends PushName>(
    zone: number | null,
    name: K,
    values: Omit<Reply<Protocol[K]>, 'result'>,
  ): void;
  /** A turn of its own, for what is found out after the answer. */
  runForPlayer(uid: number, name: string, work: (context: TransactionContext) => void): void;
}

export interface RequestContext {
  readonly player: Player;
  readonly now: number;
  readonly world: World;
}
/** May pay and give: a request that messages.ts describes as a `deal`, and what the server does by itself. */
export interface TransactionContext extends RequestContext {
  readonly isTransaction: true;
}
