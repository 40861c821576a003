import { reportError } from '../../base/report';

/** Upper limit for a kind of object, far above normal use. It stops scripts that create objects endlessly. */
export class ObjectLimit {
  private _isReported = false;

  constructor(
    private readonly _max: number,
    private readonly _description: string,
  ) {}

  /** Returns true if the limit is reached. Reports this once. */
  checkReached(count: number): boolean {
    if (count < this._max) return false;
    if (!this._isReported) reportError(`more than ${this._max} ${this._description}`);
    this._isReported = true;
    return true;
  }
}
