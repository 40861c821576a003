// For services that call other hosts.

import { reportError } from '../../base/report';
import type { HttpCallback } from '../../framework/net/web';

/** JSON client with custom headers and a custom method. */
export class HttpRequestClient {
  private _headers: [string, string][] = [['Content-type', 'application/json;charset=utf-8']];
  private _method = 'POST';

  /** Replaces all headers. Arguments are alternating names and values. */
  resetHttpHeader(...headerPairs: string[]): void {
    if (headerPairs.length === 0 || headerPairs.length % 2 === 1) {
      reportError(`param count error!${headerPairs.length}`);
      return;
    }
    this._headers = [];
    for (let i = 0; i < headerPairs.length; i += 2) this._headers.push([headerPairs[i], headerPairs[i + 1]]);
  }
  changeHttpMethod(method: string): void {
    this._method = method;
  }

  sendHttpRequest(url: string, body: object | null, callback: HttpCallback, thisArg: unknown = null): void {
    const request = new XMLHttpRequest();
    request.open(this._method, url, true);
    for (const [name, value] of this._headers) request.setRequestHeader(name, value);
    request.onloadend = () => {
      if (request.status !== 200) {
        callback.call(thisArg, false, null, request.status);
        return;
      }
      let response: unknown = null;
      try {
        response = request.responseText ? JSON.parse(request.responseText) : null;
      } catch (error) {
        console.error(error);
      }
      callback.call(thisArg, true, response, 200);
    };
    request.send(body ? JSON.stringify(body) : '');
  }
}
