// Many turns, one commit: the wait for the disk is what a change costs, so all that arrived together waits once. What
// leaves the server waits with it, in its order: nobody is told what could still be lost.

import { logError } from '../log';
import type { Sqlite } from './sqlite';

interface Leaving {
  go(): void;
  /** Called in place of `go` when the changes of which it tells could not be kept. */
  lost(): void;
}

export class Commits {
  private _leaving: Leaving[] = [];
  private _next: NodeJS.Immediate | undefined;

  constructor(private readonly _db: Sqlite) {}

  /** Keeps all changes of the work, or none when it throws. */
  turn<T>(work: () => T): T {
    if (!this._db.inTransaction) {
      this._db.control('BEGIN IMMEDIATE');
      this._next = setImmediate(() => this.commit());
    }
    this._db.control('SAVEPOINT turn');
    try {
      const result = work();
      this._db.control('RELEASE turn');
      return result;
    } catch (error) {
      // A disk that fails takes the whole transaction back.
      if (this._db.inTransaction) {
        this._db.control('ROLLBACK TO turn');
        this._db.control('RELEASE turn');
      } else this.lose();
      throw error;
    }
  }

  /** Lets an answer leave after the next commit, or at once when nothing waits for the disk. */
  leave(leaving: Leaving): void {
    this._leaving.push(leaving);
    if (!this._db.inTransaction) this.release();
  }

  commit(): void {
    clearImmediate(this._next);
    if (!this._db.inTransaction) return;
    try {
      this._db.control('COMMIT');
    } catch (error) {
      logError('commit', error);
      if (this._db.inTransaction) this._db.control('ROLLBACK');
      this.lose();
      return;
    }
    this.release();
  }

  private release(): void {
    for (const each of this._leaving.splice(0))
      try {
        each.go();
      } catch (error) {
        logError('answer', error);
        each.lost();
      }
  }
  private lose(): void {
    for (const each of this._leaving.splice(0)) each.lost();
  }
}
