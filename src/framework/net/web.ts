// Web requests with JSON, by HTTP or over the socket. The callback gets success, the answer (null when there is none)
// and the status.

import { reportError } from '../../base/report';
import { Channel, type Frame, FrameKind } from '../../base/wire';
import type { SeqNumGenerator } from './requests';

export type WebCallback = (success: boolean, answer: any, status: number) => void;

/** An address may carry a login: only its path is logged. */
const stripQuery = (url: string): string => url.split('?')[0];

function handleResponse(
  url: string,
  text: string,
  status: number,
  callback: WebCallback | null,
  receiver: unknown,
): void {
  let answer: unknown = null;
  try {
    if (text) answer = JSON.parse(text);
  } catch (error) {
    reportError(`answer of ${stripQuery(url)} is not JSON`, error);
  }
  try {
    callback?.call(receiver, answer !== null, answer, status);
  } catch (error) {
    reportError(`answer of ${stripQuery(url)}`, error);
  }
}

async function sendRequest(
  url: string,
  init: RequestInit,
  callback: WebCallback | null,
  receiver: unknown,
): Promise<void> {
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
  handleResponse(url, text, status, callback, receiver);
}

export function postJson(
  url: string,
  data: object,
  callback: WebCallback | null,
  receiver: unknown = null,
): void {
  const headers = { 'Content-type': 'application/json;charset=utf-8' };
  void sendRequest(url, { method: 'POST', headers, body: JSON.stringify(data) }, callback, receiver);
}

export function getJson(url: string, callback: WebCallback, receiver: unknown = null): void {
  void sendRequest(url, {}, callback, receiver);
}

const encoder = new TextEncoder();
const decoder = new TextDecoder();

/** The same requests as frames. A lost connection fails them: whoever asks decides whether to ask again. */
export class WebOverSocket {
  private readonly _waiting = new Map<number, (text: string, status: number) => void>();

  constructor(
    private readonly _seq: SeqNumGenerator,
    private readonly _write: (frame: Frame) => void,
  ) {}

  send(
    path: string,
    data: object,
    callback: WebCallback | null,
    receiver: unknown,
    connected: boolean,
  ): void {
    const answer = (text: string, status: number): void =>
      handleResponse(path, text, status, callback, receiver);
    if (!connected) {
      setTimeout(() => answer('', 0));
      return;
    }
    const seq = this._seq.nextSeq();
    this._waiting.set(seq, answer);
    const body = encoder.encode(JSON.stringify(data));
    this._write({ kind: FrameKind.WEB, channel: Channel.LOGIC, seq, key: 0, id: path, body });
  }

  resolve({ seq, body }: Frame): void {
    const waiting = this._waiting.get(seq);
    this._waiting.delete(seq);
    waiting?.(decoder.decode(body), 200);
  }

  failAll(): void {
    const waiting = [...this._waiting.values()];
    this._waiting.clear();
    for (const answer of waiting) answer('', 0);
  }
}
