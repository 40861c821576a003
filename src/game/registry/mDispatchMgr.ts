import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { AppEventDispatcher, HasEventTypes } from '../../base/events';
import type { IFrameListener } from '../../base/frameListener';

interface PendingEvent {
  dispatcher: AppEventDispatcher;
  type: string;
  data: unknown;
}
const DISPATCH_INTERVAL_FRAMES = 10;

/** Batches events: fires them every `DISPATCH_INTERVAL_FRAMES` frames, and equal ones only once. */
export class MDispatchMgr implements IFrameListener {
  static readonly me = new MDispatchMgr();
  private _queue: PendingEvent[] = [];

  startUp(): void {
    this._queue = [];
    this.updateListener();
  }
  dispatch<E, K extends keyof E & string>(
    dispatcher: AppEventDispatcher & HasEventTypes<E>,
    type: K,
    data?: E[K],
  ): void {
    // An event without data is also dropped if the same event with data is queued.
    if (!this.hasEvt(dispatcher, type, data)) this._queue.push({ dispatcher, type, data });
    this.updateListener();
  }
  hasEvt(dispatcher: AppEventDispatcher, type: string, data?: unknown): boolean {
    return this.getEvtIndex(dispatcher, type, data) >= 0;
  }
  /** Returns -1 if the event isn't queued. Undefined `data` matches any data. */
  getEvtIndex(dispatcher: AppEventDispatcher, type: string, data?: unknown): number {
    return this._queue.findIndex(
      (pendingEvent) =>
        pendingEvent.dispatcher === dispatcher &&
        pendingEvent.type === type &&
        (data === undefined || pendingEvent.data === data),
    );
  }
  onEnterFrame(): void {
    const events = this._queue;
    // Events that the handlers dispatch are queued for the next call.
    this._queue = [];
    for (const { dispatcher, type, data } of events) dispatcher.dispatchEventWith(type, data);
    this.updateListener();
  }

  private updateListener(): void {
    const frameDispatcher = EnterFrameDispatcher.instance;
    const needsFrames = this._queue.length > 0;
    if (needsFrames === frameDispatcher.hasEventListener(this)) return;
    if (needsFrames) frameDispatcher.on(this, DISPATCH_INTERVAL_FRAMES);
    else frameDispatcher.off(this);
  }
}
