// Requests without a reply. They survive a lost connection: each is resent until it gets its one reply. Its key stays
// the same, so that the server can detect a request that it has already executed.

import { reportError } from '../../base/report';
import { Channel, type Frame, NO_REPLY } from '../../base/wire';
import { InMessage, type OutMessage } from './outMessage';

export type ReplyHandler = (message: InMessage) => void;

interface PendingRequest {
  frame: Frame;
  handler: ReplyHandler | null;
  sent: boolean;
  /** True if the request waits until the services have recovered from a lost connection. */
  afterRecovery: boolean;
}

/** Numbers the requests of a connection. */
export class SeqNumGenerator {
  private _next = 0;
  nextSeq(): number {
    return this._next++;
  }
  resetGenerator(_from: unknown = null): this {
    this._next = 0;
    return this;
  }
}

/** Sends requests as soon as the login allows it, and keeps them until their replies arrive. */
export class RequestQueue {
  private _requests: PendingRequest[] = [];
  /** Starts at random, so that keys of different sessions don't collide. */
  private _nextKey = Math.floor(Math.random() * 2 ** 31) * 2 ** 20 + 1;

  constructor(
    private readonly _seq: SeqNumGenerator,
    private readonly _write: (frame: Frame) => void,
    private readonly _canSend: (channel: number) => boolean,
  ) {}

  add(message: OutMessage, handler: ReplyHandler | null, afterRecovery: boolean): void {
    const frame = message.toFrame(NO_REPLY, this._nextKey++);
    const isSame = ({ frame: { id, body } }: PendingRequest) =>
      id === frame.id && String(body) === String(frame.body);
    if (message.once && this._requests.some(isSame)) return;
    const request = { frame, handler, sent: false, afterRecovery };
    this._requests.push(request);
    if (!afterRecovery) this.send(request);
  }

  /** Sends all requests that are allowed by now. `isRecovered` includes those that waited for the recovery. */
  sendPending(isRecovered: boolean): void {
    for (const request of [...this._requests]) if (isRecovered || !request.afterRecovery) this.send(request);
  }

  /** Queues requests again after a lost connection, because the server may not have executed them. */
  markUnsent(matches: (channel: number) => boolean, afterRecovery: boolean): void {
    for (const request of this._requests) {
      if (!matches(request.frame.channel)) continue;
      request.sent = false;
      request.afterRecovery ||= afterRecovery;
    }
  }

  resolve(frame: Frame): void {
    const index = this._requests.findIndex((request) => request.sent && request.frame.seq === frame.seq);
    if (index < 0) return;
    const [{ handler }] = this._requests.splice(index, 1);
    try {
      handler?.(new InMessage(frame.id, frame.body));
    } catch (error) {
      reportError(`reply handler of ${frame.id}`, error);
    }
  }

  private send(request: PendingRequest): void {
    const { frame } = request;
    if (request.sent || !this._canSend(frame.channel)) return;
    frame.seq = this._seq.nextSeq();
    request.sent = true;
    try {
      this._write(frame);
    } catch (error) {
      this._requests.splice(this._requests.indexOf(request), 1);
      reportError(`request ${frame.id}`, error);
    }
  }
}

export const isChat = (channel: number): boolean => channel === Channel.CHAT;
