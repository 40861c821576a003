// For animated numbers.

/** A value that approaches its target at `speed` units per unit of elapsed time. */
export class ValueChangeHelper {
  constructor(
    public curValue = 0,
    public targetValue = 0,
    public speed = 1,
  ) {}

  get changed(): boolean {
    return this.curValue !== this.targetValue;
  }

  tick(elapsed: number): void {
    const step = elapsed * this.speed;
    if (this.curValue < this.targetValue) this.curValue = Math.min(this.targetValue, this.curValue + step);
    else this.curValue = Math.max(this.targetValue, this.curValue - step);
  }
}
