import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { AppEventDispatcher, FiresEvents } from '../../base/events';
import type { IFrameListener } from '../../base/frameListener';

interface Pending {
  dispatcher: AppEventDispatcher;
  type: string;
  data: unknown;
}
const EVERY_FRAMES = 10;

/** Equal events that are raised close together are fired once, a few frames later. */
export class MDispatchMgr implements IFrameListener {
  static readonly me = new MDispatchMgr();
  private _queue: Pending[] = [];

  startUp(): void {
    this._queue = [];
    this.listen();
  }
  dispatch<E, K extends keyof E & string>(
    dispatcher: AppEventDispatcher & FiresEvents<E>,
    type: K,
    data?: E[K],
  ): void {
    if (!this.hasEvt(dispatcher, type, data)) this._queue.push({ dispatcher, type, data });
    this.listen();
  }
  hasEvt(dispatcher: AppEventDispatcher, type: string, data?: unknown): boolean {
    return this.getEvtIndex(dispatcher, type, data) >= 0;
  }
  getEvtIndex(dispatcher: AppEventDispatcher, type: string, data?: unknown): number {
    return this._queue.findIndex(
      (each) =>
        each.dispatcher === dispatcher && each.type === type && (data === undefined || each.data === data),
    );
  }
  onEnterFrame(): void {
    const now = this._queue;
    // Events that the handlers raise here wait for the next call.
    this._queue = [];
    for (const { dispatcher, type, data } of now) dispatcher.fire(type, data);
    this.listen();
  }

  private listen(): void {
    const frames = EnterFrameDispatcher.instance;
    const wanted = this._queue.length > 0;
    if (wanted === frames.hasEventListener(this)) return;
    if (wanted) frames.on(this, EVERY_FRAMES);
    else frames.off(this);
  }
}
