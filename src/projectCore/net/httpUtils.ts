// Web requests that are sent again until an answer comes. Several callers of one address wait for the same answer.

import { reportError } from '../../framework/base/report';
import { NetManager } from '../../framework/net/netManager';

type Callback = (answer: any) => void;
interface Waiting {
  callbacks: Callback[];
  timer: ReturnType<typeof setTimeout>;
}

const RESEND_MS = 6000;
const waiting = new Map<string, Waiting>();

export const HttpUtils = {
  send(address: string, request: object, callback: Callback | null = null, post = true): void {
    const known = waiting.get(address);
    if (known) {
      if (callback) known.callbacks.push(callback);
      return;
    }
    const entry: Waiting = { callbacks: callback ? [callback] : [], timer: 0 as never };
    waiting.set(address, entry);
    const attempt = (): void => {
      entry.timer = setTimeout(attempt, RESEND_MS);
      const net = NetManager.instance;
      const onAnswer = (_success: boolean, answer: unknown): void => HttpUtils.finish(address, answer);
      if (!post) net.sendHttpGetJSON(address, onAnswer);
      else if (net.connected && !address.includes('://')) net.sendHttpLoginMsg(address, request, onAnswer);
      else net.sendHttpRequestJSON(address, request, onAnswer);
    };
    attempt();
  },

  finish(address: string, answer: unknown): void {
    const entry = waiting.get(address);
    if (answer === null || answer === undefined || !entry) return;
    waiting.delete(address);
    clearTimeout(entry.timer);
    for (const callback of entry.callbacks) {
      try {
        callback(answer);
      } catch (error) {
        reportError(`answer of ${address.split('?')[0]}`, error);
      }
    }
  },
};
