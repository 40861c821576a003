// Group commit: requests that arrive together share one commit, because waiting for the disk is the expensive part.
// Replies are sent after the commit, so that they never confirm changes that could still be lost.

import { logError } from '../log';
import type { Sqlite } from './sqlite';

interface PendingReply {
  send(): void;
  /** Called instead of `send` if the commit failed. */
  discard(): void;
}

export class GroupCommit {
  private _pendingReplies: PendingReply[] = [];
  private _scheduledCommit: NodeJS.Immediate | undefined;

  constructor(private readonly _db: Sqlite) {}

  /** Runs `callback` atomically: its changes are rolled back if it throws. Otherwise they are committed soon. */
  savepoint<T>(callback: () => T): T {
    if (!this._db.isInTransaction) {
      this._db.exec('BEGIN IMMEDIATE');
      // Further requests that have already arrived are handled before.
      this._scheduledCommit = setImmediate(() => this.commit());
    }
    this._db.exec('SAVEPOINT work');
    try {
      const result = callback();
      this._db.exec('RELEASE work');
      return result;
    } catch (error) {
      if (this._db.isInTransaction) {
        this._db.exec('ROLLBACK TO work');
        this._db.exec('RELEASE work');
      } else {
        // A disk error has rolled back the whole transaction, with the changes of other requests.
        this.discardReplies();
      }
      throw error;
    }
  }

  /** Sends a reply after the next commit, or immediately if no transaction is open. */
  sendAfterCommit(reply: PendingReply): void {
    this._pendingReplies.push(reply);
    if (!this._db.isInTransaction) this.sendReplies();
  }

  commit(): void {
    clearImmediate(this._scheduledCommit);
    if (!this._db.isInTransaction) return;
    try {
      this._db.exec('COMMIT');
    } catch (error) {
      logError('commit', error);
      if (this._db.isInTransaction) this._db.exec('ROLLBACK');
      this.discardReplies();
      return;
    }
    this.sendReplies();
  }

  private sendReplies(): void {
    for (const reply of this._pendingReplies.splice(0))
      try {
        reply.send();
      } catch (error) {
        logError('reply', error);
        reply.discard();
      }
  }
  private discardReplies(): void {
    for (const reply of this._pendingReplies.splice(0)) reply.discard();
  }
}
