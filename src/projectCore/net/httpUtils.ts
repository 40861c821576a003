// Web requests that are sent again until an answer comes. Several callers of one address wait for the same answer.

import { reportError } from '../../base/report';
import { NetManager } from '../../framework/net/netManager';

type Callback = (answer: any) => void;
interface PendingRequest {
  request: object;
  callbacks: Callback[];
  timer?: ReturnType<typeof setTimeout>;
}

const RETRY_MS = 6000;
const pendingRequests = new Map<string, PendingRequest>();

export const HttpUtils = {
  /** Another request to the same address, such as a login with a new name, takes the place of the older one. */
  send(address: string, request: object, callback: Callback | null = null, post = true): void {
    const older = pendingRequests.get(address);
    const callbacks = older?.callbacks ?? [];
    if (callback) callbacks.push(callback);
    if (older && JSON.stringify(older.request) === JSON.stringify(request)) return;
    clearTimeout(older?.timer);
    const entry: PendingRequest = { request, callbacks };
    pendingRequests.set(address, entry);
    attempt(address, entry, post);
  },
};

function attempt(address: string, entry: PendingRequest, post: boolean): void {
  entry.timer = setTimeout(() => attempt(address, entry, post), RETRY_MS);
  const net = NetManager.instance;
  const onAnswer = (_success: boolean, answer: unknown): void => finish(address, entry, answer);
  if (!post) net.sendHttpGetJSON(address, onAnswer);
  else if (net.connected && !address.includes('://')) net.sendHttpLoginMsg(address, entry.request, onAnswer);
  else net.sendHttpRequestJSON(address, entry.request, onAnswer);
}

function finish(address: string, entry: PendingRequest, answer: unknown): void {
  // Answers to a request that was replaced or answered already may still arrive.
  if (answer === null || answer === undefined || pendingRequests.get(address) !== entry) return;
  pendingRequests.delete(address);
  clearTimeout(entry.timer);
  for (const callback of entry.callbacks) {
    try {
      callback(answer);
    } catch (error) {
      reportError(`answer of ${address.split('?')[0]}`, error);
    }
  }
}
