import { reportError } from '../../base/report';

/** So many things at once, far more than any script means: one that makes them without end must not stop the game. */
export class Bound {
  private _reported = false;

  constructor(
    private readonly _most: number,
    private readonly _what: string,
  ) {}

  /** Tells of it once. */
  isReached(count: number): boolean {
    if (count < this._most) return false;
    if (!this._reported) reportError(`more than ${this._most} ${this._what}`);
    this._reported = true;
    return true;
  }
}
