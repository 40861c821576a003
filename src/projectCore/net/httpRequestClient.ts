// Unused so far: for services that talk to other hosts than the game's.

import { reportError } from '../../base/report';
import type { WebCallback } from '../../framework/net/web';

/** A plain JSON client with headers and a method of its own. */
export class HttpRequestClient {
  private _headers: [string, string][] = [['Content-type', 'application/json;charset=utf-8']];
  private _method = 'POST';

  /** Names and values in turn. */
  resetHttpHeader(...pairs: string[]): void {
    if (pairs.length === 0 || pairs.length % 2 === 1) {
      reportError(`param count error!${pairs.length}`);
      return;
    }
    this._headers = [];
    for (let i = 0; i < pairs.length; i += 2) this._headers.push([pairs[i], pairs[i + 1]]);
  }
  changeHttpMethod(method: string): void {
    this._method = method;
  }

  sendHttpRequest(url: string, body: object | null, callback: WebCallback, receiver: unknown = null): void {
    const request = new XMLHttpRequest();
    request.open(this._method, url, true);
    for (const [name, value] of this._headers) request.setRequestHeader(name, value);
    request.onloadend = () => {
      if (request.status !== 200) {
        callback.call(receiver, false, null, request.status);
        return;
      }
      let answer: unknown = null;
      try {
        answer = request.responseText ? JSON.parse(request.responseText) : null;
      } catch (error) {
        console.error(error);
      }
      callback.call(receiver, true, answer, 200);
    };
    request.send(body ? JSON.stringify(body) : '');
  }
}
