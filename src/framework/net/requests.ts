// Requests that have no answer yet. They outlive the connection: each is answered once, however often it must be
// sent. Its key stays the same, by which the server knows what it has carried out already.

import { reportError } from '../../base/report';
import { Channel, type Frame, NO_REPLY } from '../../base/wire';
import { InMessage, type OutMessage } from './outMessage';

export type ReplyHandler = (message: InMessage) => void;

interface PendingRequest {
  frame: Frame;
  handler: ReplyHandler | null;
  sent: boolean;
  /** The request waits until the services have recovered from a lost connection. */
  old: boolean;
}

/** Numbers of the requests on one connection. */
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

export class RequestQueue {
  private _requests: PendingRequest[] = [];
  /** Differs between runs of the client, so that keys never meet. */
  private _nextKey = Math.floor(Math.random() * 2 ** 31) * 2 ** 20 + 1;

  constructor(
    private readonly _seq: SeqNumGenerator,
    private readonly _write: (frame: Frame) => void,
    private readonly _mayCarry: (channel: number) => boolean,
  ) {}

  add(message: OutMessage, handler: ReplyHandler | null, old: boolean): void {
    const frame = message.toFrame(NO_REPLY, this._nextKey++);
    const isSame = ({ frame: { id, body } }: PendingRequest) =>
      id === frame.id && String(body) === String(frame.body);
    if (message.once && this._requests.some(isSame)) return;
    const request = { frame, handler, sent: false, old };
    this._requests.push(request);
    if (!old) this.send(request);
  }

  /** Everything that may go now and has not gone yet. */
  sendPending(old: boolean): void {
    for (const request of [...this._requests]) if (old || !request.old) this.send(request);
  }

  /** The server may have carried them out or not: they are sent again. `old` ones wait until they are asked for. */
  markUnsent(test: (channel: number) => boolean, old: boolean): void {
    for (const request of this._requests) {
      if (!test(request.frame.channel)) continue;
      request.sent = false;
      request.old ||= old;
    }
  }

  resolve(frame: Frame): void {
    const at = this._requests.findIndex((request) => request.sent && request.frame.seq === frame.seq);
    if (at < 0) return;
    const [{ handler }] = this._requests.splice(at, 1);
    try {
      handler?.(new InMessage(frame.id, frame.body));
    } catch (error) {
      reportError(`reply handler of ${frame.id}`, error);
    }
  }

  private send(request: PendingRequest): void {
    const { frame } = request;
    if (request.sent || !this._mayCarry(frame.channel)) return;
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
