// HTTP requests, retried every 6 s until a response arrives. All callers of a URL share the response.

import { reportError } from '../../base/report';
import { NetManager } from '../../framework/net/netManager';

type Callback = (response: any) => void;
interface PendingRequest {
  request: object;
  callbacks: Callback[];
  timer?: ReturnType<typeof setTimeout>;
}

const RETRY_MS = 6000;
const pendingRequests = new Map<string, PendingRequest>();

export const HttpUtils = {
  /**
   * Sends a request. It replaces a pending one to the same URL if the data differs, such as a login with a new name.
   */
  send(url: string, request: object, callback: Callback | null = null, usesPost = true): void {
    const previous = pendingRequests.get(url);
    const callbacks = previous?.callbacks ?? [];
    if (callback) callbacks.push(callback);
    if (previous && JSON.stringify(previous.request) === JSON.stringify(request)) return;
    clearTimeout(previous?.timer);
    const pending: PendingRequest = { request, callbacks };
    pendingRequests.set(url, pending);
    sendAttempt(url, pending, usesPost);
  },
};

function sendAttempt(url: string, pending: PendingRequest, usesPost: boolean): void {
  pending.timer = setTimeout(() => sendAttempt(url, pending, usesPost), RETRY_MS);
  const net = NetManager.instance;
  const onResponse = (_success: boolean, response: unknown): void => handleResponse(url, pending, response);
  if (!usesPost) net.sendHttpGetJSON(url, onResponse);
  else if (net.connected && !url.includes('://')) net.sendHttpLoginMsg(url, pending.request, onResponse);
  else net.sendHttpRequestJSON(url, pending.request, onResponse);
}

function handleResponse(url: string, pending: PendingRequest, response: unknown): void {
  // Ignore late responses to requests that were replaced or completed.
  if (response === null || response === undefined || pendingRequests.get(url) !== pending) return;
  pendingRequests.delete(url);
  clearTimeout(pending.timer);
  for (const callback of pending.callbacks) {
    try {
      callback(response);
    } catch (error) {
      reportError(`response of ${url.split('?')[0]}`, error);
    }
  }
}
