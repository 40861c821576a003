// Many turns, one commit: the wait for the disk is what a change costs, so all that arrived together waits once. What
// leaves the server waits with it, in its order: nobody is told what could still be lost.

import { logError } from '../log';
import type { Sqlite } from './sqlite';

interface PendingReply {
  send(): void;
  /** Called in place of `send` when the changes of which it tells could not be kept. */
  discard(): void;
}

export class GroupCommit {
  private _leaving: PendingReply[] = [];
  private _next: NodeJS.Immediate | undefined;

  constructor(private readonly _db: Sqlite) {}

  /** Keeps all changes of the work, or none when it throws. */
  savepoint<T>(work: () => T): T {
    if (!this._db.inTransaction) {
      this._db.controlTransaction('BEGIN IMMEDIATE');
      this._next = setImmediate(() => this.commit());
    }
    this._db.controlTransaction('SAVEPOINT turn');
    try {
      const result = work();
      this._db.controlTransaction('RELEASE turn');
      return result;
    } catch (error) {
      // A disk that fails takes the whole transaction back.
      if (this._db.inTransaction) {
        this._db.controlTransaction('ROLLBACK TO turn');
        this._db.controlTransaction('RELEASE turn');
      } else this.discardReplies();
      throw error;
    }
  }

  /** Lets an answer leave after the next commit, or at once when nothing waits for the disk. */
  sendAfterCommit(leaving: PendingReply): void {
    this._leaving.push(leaving);
    if (!this._db.inTransaction) this.sendReplies();
  }

  commit(): void {
    clearImmediate(this._next);
    if (!this._db.inTransaction) return;
    try {
      this._db.controlTransaction('COMMIT');
    } catch (error) {
      logError('commit', error);
      if (this._db.inTransaction) this._db.controlTransaction('ROLLBACK');
      this.discardReplies();
      return;
    }
    this.sendReplies();
  }

  private sendReplies(): void {
    for (const each of this._leaving.splice(0))
      try {
        each.send();
      } catch (error) {
        logError('answer', error);
        each.discard();
      }
  }
  private discardReplies(): void {
    for (const each of this._leaving.splice(0)) each.discard();
  }
}
