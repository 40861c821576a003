// Requests that wait for their reply. After a lost connection, they are resent until the reply arrives. Its key stays
// the same, so that the server can detect a request that it has already executed.

import { reportError } from '../../base/report';
import { Channel, type Frame, NO_REPLY } from '../../base/socketFrames';
import { InMessage, type OutMessage } from './outMessage';

export type ReplyHandler = (message: InMessage) => void;

interface PendingRequest {
  frame: Frame;
  handler: ReplyHandler | null;
  isSent: boolean;
}

/** Numbers the requests of a connection. */
export class SeqNumGenerator {
  private _nextSeq = 0;
  nextSeq(): number {
    return this._nextSeq++;
  }
  resetGenerator(_from: unknown = null): this {
    this._nextSeq = 0;
    return this;
  }
}

/** Sends requests as soon as the login allows it, and keeps them until their replies arrive. */
export class RequestQueue {
  private _requests: PendingRequest[] = [];
  /** 31 random bits, so that keys of different sessions don't collide, and 20 bits for the requests of this session. */
  private _nextKey = Math.floor(Math.random() * 2 ** 31) * 2 ** 20 + 1;

  constructor(
    private readonly _seq: SeqNumGenerator,
    private readonly _write: (frame: Frame) => void,
    private readonly _canSend: (frame: Frame) => boolean,
  ) {}

  add(message: OutMessage, handler: ReplyHandler | null): void {
    // `send` replaces `NO_REPLY` by a sequence number, which differs at each attempt.
    const frame = message.toFrame(NO_REPLY, this._nextKey++);
    const isSame = ({ frame: { id, body } }: PendingRequest) =>
      id === frame.id && String(body) === String(frame.body);
    if (message.skipIfPending && this._requests.some(isSame)) return;
    const request = { frame, handler, isSent: false };
    this._requests.push(request);
    this.send(request);
  }

  /** Sends all requests that are allowed by now. */
  sendPending(): void {
    for (const request of [...this._requests]) this.send(request);
  }

  /** Queues requests again after a lost connection, because the server may not have executed them. */
  markUnsent(matchesChannel: (channel: number) => boolean): void {
    for (const request of this._requests) if (matchesChannel(request.frame.channel)) request.isSent = false;
  }

  resolve(frame: Frame): void {
    const index = this._requests.findIndex((request) => request.isSent && request.frame.seq === frame.seq);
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
    if (request.isSent || !this._canSend(frame)) return;
    frame.seq = this._seq.nextSeq();
    request.isSent = true;
    try {
      this._write(frame);
    } catch (error) {
      this._requests.splice(this._requests.indexOf(request), 1);
      reportError(`request ${frame.id}`, error);
    }
  }
}

export const isChat = (channel: number): boolean => channel === Channel.CHAT;
