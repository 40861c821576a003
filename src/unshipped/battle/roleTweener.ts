// For roles drawn as a single image, which attack by moving and appear by scaling.

import type { Node } from '../../engine/display/node';
import { interpolateValues } from '../../engine/ui/props';
import { pickValues } from '../../framework/utils/tween';
import type { ManualTween } from './tweenAvatar';

/** Values of `type`. Other code may register tweens with these numbers. */
const MOVE_TWEEN = 0;
const SCALE_TWEEN = 1;

/** `duration` is the time of one run in ms, `repeat` the number of further runs. `yoyo` reverses every second run. */
export type RoleTween = { aniName: string; repeat: number; yoyo: boolean; duration: number } & (
  | { type: typeof MOVE_TWEEN; distance: number }
  | { type: typeof SCALE_TWEEN; startScale: number; endScale: number }
);

/** Tweens that replace the clips of single-image roles, by clip name. */
export class FGuiRoleTweenData {
  static readonly me = new FGuiRoleTweenData();
  private readonly _tweens = new Map<string, RoleTween>();

  private constructor() {
    this.register({
      aniName: 'attack',
      type: MOVE_TWEEN,
      repeat: 1,
      yoyo: true,
      distance: 30,
      duration: 500,
    });
    this.register({
      aniName: 'in',
      type: SCALE_TWEEN,
      repeat: 1,
      yoyo: false,
      startScale: 1.5,
      endScale: 1,
      duration: 1, // Reaches the final scale in the first frame.
    });
  }
  register(tween: RoleTween): void {
    this._tweens.set(tween.aniName, tween);
  }
  getAniData(name: string): RoleTween | undefined {
    return this._tweens.get(name);
  }
}

type RepeatOptions = Partial<Pick<RoleTween, 'repeat' | 'yoyo'>>;
/** Disposed tweeners, for reuse. */
const tweenerPool: RoleTweener[] = [];

/** Runs one tween at a time on a node. The caller advances it with `tick`. */
export class RoleTweener implements ManualTween {
  private _tween: ({ from: object; to: object; ms: number } & Required<RepeatOptions>) | null = null;
  private _node: Node | null = null;
  private _time = 0;

  static create(node: Node): RoleTweener {
    const tweener = tweenerPool.pop() ?? new RoleTweener();
    tweener._node = node;
    return tweener;
  }

  /** `angle`: direction of the movement in degrees. */
  play(tween: RoleTween, angle = 0): this {
    if (tween.type === MOVE_TWEEN) return this.moveBy(angle, tween.distance, tween.duration, tween);
    return this.scale(tween.startScale, tween.endScale, tween.duration, tween);
  }
  moveBy(angle: number, distance: number, ms: number, options?: RepeatOptions): this {
    const { x, y } = this._node!;
    const radians = (angle * Math.PI) / 180;
    return this.moveTo(x + distance * Math.cos(radians), y + distance * Math.sin(radians), ms, options);
  }
  moveTo(x: number, y: number, ms: number, options?: RepeatOptions): this {
    return this.start({ x, y }, ms, options);
  }
  scale(from: number, to: number, ms: number, options?: RepeatOptions): this {
    this._node!.scaleX = this._node!.scaleY = from;
    return this.start({ scaleX: to, scaleY: to }, ms, options);
  }
  private start(to: object, ms: number, { repeat = 0, yoyo = false }: RepeatOptions = {}): this {
    this._time = 0;
    this._tween = { from: pickValues(this._node!, to), to, ms, repeat, yoyo };
    return this;
  }

  tick(elapsed: number): void {
    this._time += elapsed;
    if (!this._tween || !this._node || this._node.destroyed) return;
    const { from, to, ms, repeat, yoyo } = this._tween;
    const round = Math.min(repeat, Math.floor(this._time / ms));
    const progress = Math.min(1, this._time / ms - round);
    const isBackwards = yoyo && round % 2 === 1;
    Object.assign(this._node, interpolateValues(from, to, isBackwards ? 1 - progress : progress));
  }
  dispose(): void {
    if (!this._node) return;
    this._node = this._tween = null;
    tweenerPool.push(this);
  }
}
