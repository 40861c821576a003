import { reportError } from '../../base/report';

/** The most things at once, far above any need: a script that makes them for ever must not stop the game. */
export class Limit {
  private _reported = false;

  constructor(
    private readonly _most: number,
    private readonly _what: string,
  ) {}

  /** Reports it the first time. */
  isReached(count: number): boolean {
    if (count < this._most) return false;
    if (!this._reported) reportError(`more than ${this._most} ${this._what}`);
    this._reported = true;
    return true;
  }
}
