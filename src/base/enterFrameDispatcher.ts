import { FrameListener, type IFrameListener } from './frameListener';
import { getTimer } from './getTimer';
import { reportError } from './report';

/**
 * Calls frame listeners, which drive all animations and timers. The stage calls `tick` `frameRate` times per second.
 */
export class EnterFrameDispatcher {
  static readonly instance = new EnterFrameDispatcher();

  /** Calls of `tick` per second, 60 or 30. The stage adopts this value. */
  frameRate = 60;
  frameCount = 0;
  /** Listener types in calling order. Other types are called last. */
  private _typeOrder: readonly number[] = [];
  /** All current registrations by listener. The arrays below are derived from them for the frame loop. */
  private readonly _registrations = new Map<IFrameListener, FrameListener[]>();
  /** Registrations in calling order. */
  private _listeners: FrameListener[] = [];
  /** New listeners, which are called from the next frame on. */
  private _addedListeners: FrameListener[] = [];
  /** True if listeners were added or removed since the last frame. */
  private _needsListenerUpdate = false;
  private _nextFrameCallbacks: (() => void)[] = [];
  private _frameTime = getTimer();

  /** `_driver` is ignored, because the stage always calls `tick`. */
  init(order: readonly number[], _driver: unknown, frameRate: number): void {
    this._typeOrder = order;
    this._needsListenerUpdate = true;
    this.frameRate = frameRate < 60 ? 30 : 60;
  }

  /** Calls the listener every `frameInterval` frames. */
  addEventListener(listener: IFrameListener, frameInterval = 1, type = 0): void {
    this.add(listener, Math.max(1, Math.floor(frameInterval)), /* timeInterval */ 0, type);
  }

  /** Short form of `addEventListener`. */
  on(listener: IFrameListener, frameInterval = 1, type = 0): void {
    this.addEventListener(listener, frameInterval, type);
  }

  /** Calls the listener every `ms` milliseconds. */
  addTimeListener(listener: IFrameListener, ms: number, type = 0): void {
    this.add(listener, /* frameInterval */ 1, Math.max(1, ms), type);
  }

  /** Removes all registrations of the listener. */
  removeEventListener(listener: IFrameListener): void {
    const registrations = this._registrations.get(listener);
    if (!registrations) return;
    for (const entry of registrations) entry.markDeleted = true;
    this._registrations.delete(listener);
    this._needsListenerUpdate = true;
  }

  /** Short form of `removeEventListener`. */
  off(listener: IFrameListener): void {
    this.removeEventListener(listener);
  }

  hasEventListener(listener: IFrameListener): boolean {
    return this._registrations.has(listener);
  }

  /** Runs the callback once, at the next frame. */
  callNextFrame(callback: () => void): void {
    this._nextFrameCallbacks.push(callback);
  }

  tick(now: number): void {
    this._frameTime = now;
    this.frameCount++;
    if (this._nextFrameCallbacks.length > 0) this.runNextFrameCallbacks();
    if (this._needsListenerUpdate) this.updateListeners();
    for (const entry of this._listeners) if (!entry.markDeleted) entry.onEnterFrame(now);
  }

  private runNextFrameCallbacks(): void {
    const callbacks = this._nextFrameCallbacks;
    this._nextFrameCallbacks = [];
    for (const callback of callbacks) {
      try {
        callback();
      } catch (error) {
        reportError('next frame', error);
      }
    }
  }

  /** Ignores duplicates. Registrations with another interval or type are separate. */
  private add(listener: IFrameListener, frameInterval: number, timeInterval: number, type: number): void {
    const registrations = this._registrations.get(listener) ?? [];
    const isSame = (entry: FrameListener): boolean =>
      entry.frameInterval === frameInterval && entry.timeInterval === timeInterval && entry.type === type;
    if (registrations.some(isSame)) return;
    const entry = new FrameListener().reset(listener, frameInterval, timeInterval, this._frameTime, type);
    registrations.push(entry);
    this._registrations.set(listener, registrations);
    this._addedListeners.push(entry);
    this._needsListenerUpdate = true;
  }

  private updateListeners(): void {
    const getPriority = ({ type }: FrameListener): number => {
      const index = this._typeOrder.indexOf(type);
      return index < 0 ? this._typeOrder.length : index;
    };
    this._listeners = [...this._listeners, ...this._addedListeners]
      .filter((entry) => !entry.markDeleted)
      .sort((a, b) => getPriority(a) - getPriority(b));
    this._addedListeners = [];
    this._needsListenerUpdate = false;
  }
}
