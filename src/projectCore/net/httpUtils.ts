// HTTP requests, retried every `RETRY_MS` until a response arrives. All callers of a URL share the response.

import { reportError } from '../../base/report';
import { NetManager } from '../../framework/net/netManager';
import type { WebReplies } from '../../protocol/webReplies';

type Callback = (response: never) => void;
interface PendingRequest {
  request: object;
  callbacks: Callback[];
  timer?: ReturnType<typeof setTimeout>;
}

const RETRY_MS = 6000;
const pendingRequests = new Map<string, PendingRequest>();

/**
 * Sends a request. It replaces a pending one to the same URL if the data differs, such as a login with a new name. For
 * URLs that aren't in `WebReplies`, the caller declares the type of the response.
 */
function send<P extends keyof WebReplies>(
  path: P,
  request: object,
  callback?: (response: WebReplies[P]) => void,
): void;
function send<T>(url: string, request: object, callback: (response: T) => void, usesPost: boolean): void;
function send(url: string, request: object, callback: Callback | null = null, usesPost = true): void {
  const previousRequest = pendingRequests.get(url);
  const callbacks = previousRequest?.callbacks ?? [];
  if (callback) callbacks.push(callback);
  if (previousRequest && JSON.stringify(previousRequest.request) === JSON.stringify(request)) return;
  clearTimeout(previousRequest?.timer);
  const pendingRequest: PendingRequest = { request, callbacks };
  pendingRequests.set(url, pendingRequest);
  sendAttempt(url, pendingRequest, usesPost);
}

export const HttpUtils = { send };

function sendAttempt(url: string, pendingRequest: PendingRequest, usesPost: boolean): void {
  pendingRequest.timer = setTimeout(() => sendAttempt(url, pendingRequest, usesPost), RETRY_MS);
  const net = NetManager.instance;
  const onResponse = (_success: boolean, response: unknown): void =>
    handleResponse(url, pendingRequest, response);
  if (!usesPost) net.sendHttpGetJSON(url, onResponse);
  else if (net.connected && !url.includes('://'))
    net.sendHttpLoginMsg(url, pendingRequest.request, onResponse);
  else net.sendHttpRequestJSON(url, pendingRequest.request, onResponse);
}

function handleResponse(url: string, pendingRequest: PendingRequest, response: unknown): void {
  // Ignore late responses to requests that were replaced or completed.
  if (response === null || response === undefined || pendingRequests.get(url) !== pendingRequest) return;
  pendingRequests.delete(url);
  clearTimeout(pendingRequest.timer);
  for (const callback of pendingRequest.callbacks) {
    try {
      callback(response as never);
    } catch (error) {
      reportError(`response of ${url.split('?')[0]}`, error);
    }
  }
}
