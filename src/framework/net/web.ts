// JSON requests over HTTP or the socket. Callbacks get success, the parsed response (or null) and the HTTP status.

import { reportError } from '../../base/report';
import { Channel, type Frame, FrameKind } from '../../base/socketFrames';
import type { SeqNumGenerator } from './requests';

export type HttpCallback = (success: boolean, response: unknown, status: number) => void;

/** Removes the query from logged URLs, because it may contain a login token. */
const stripQuery = (url: string): string => url.split('?')[0];

/** Parses and passes on a response. `text` is empty if the request has failed. */
function handleResponse(url: string, text: string, status: number, callback: HttpCallback | null): void {
  let reply: unknown = null;
  try {
    if (text) reply = JSON.parse(text);
  } catch (error) {
    reportError(`response of ${stripQuery(url)} is not JSON`, error);
  }
  try {
    callback?.(reply !== null, reply, status);
  } catch (error) {
    reportError(`callback of ${stripQuery(url)}`, error);
  }
}

async function sendRequest(url: string, init: RequestInit, callback: HttpCallback | null): Promise<void> {
  let text = '';
  let status = 0;
  try {
    const response = await fetch(url, init);
    status = response.status;
    if (response.ok) text = await response.text();
    else console.warn(`web request ${stripQuery(url)}: status ${status}`);
  } catch (error) {
    console.warn(`web request ${stripQuery(url)} failed: ${(error as Error).message}`);
  }
  handleResponse(url, text, status, callback);
}

export function postJson(url: string, data: object, callback: HttpCallback | null): void {
  const headers = { 'Content-type': 'application/json;charset=utf-8' };
  void sendRequest(url, { method: 'POST', headers, body: JSON.stringify(data) }, callback);
}

export function getJson(url: string, callback: HttpCallback): void {
  void sendRequest(url, {}, callback);
}

const encoder = new TextEncoder();
const decoder = new TextDecoder();

/** Sends JSON requests over the socket. They fail if the connection is lost, and callers decide about retries. */
export class HttpOverWebSocket {
  private readonly _pendingCallbacks = new Map<number, (text: string, status: number) => void>();

  constructor(
    private readonly _seq: SeqNumGenerator,
    private readonly _write: (frame: Frame) => void,
  ) {}

  send(path: string, data: object, callback: HttpCallback | null, connected: boolean): void {
    const onResponse = (text: string, status: number): void => handleResponse(path, text, status, callback);
    if (!connected) {
      // Asynchronous, like a response from the server.
      setTimeout(() => onResponse('', 0));
      return;
    }
    const seq = this._seq.nextSeq();
    this._pendingCallbacks.set(seq, onResponse);
    const body = encoder.encode(JSON.stringify(data));
    this._write({ kind: FrameKind.HTTP, channel: Channel.LOGIC, seq, key: 0, id: path, body });
  }

  resolve({ seq, body }: Frame): void {
    const handler = this._pendingCallbacks.get(seq);
    this._pendingCallbacks.delete(seq);
    handler?.(decoder.decode(body), 200);
  }

  failAll(): void {
    const handlers = [...this._pendingCallbacks.values()];
    this._pendingCallbacks.clear();
    for (const handler of handlers) handler('', 0);
  }
}
