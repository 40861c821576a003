// Web requests with JSON. The callback gets success, the answer (null when there is none) and the status.

import { reportError } from '../base/report';

export type WebAnswer = (success: boolean, answer: any, status: number) => void;

async function ask(url: string, init: RequestInit): Promise<{ status: number; answer: any }> {
  try {
    const response = await fetch(url, init);
    const text = await response.text();
    if (!response.ok || !text) return { status: response.status, answer: null };
    return { status: response.status, answer: JSON.parse(text) };
  } catch (error) {
    // The address may carry a login: only its path is logged.
    console.warn(`web request ${url.split('?')[0]} failed: ${(error as Error).message}`);
    return { status: 0, answer: null };
  }
}

function deliver(url: string, init: RequestInit, callback: WebAnswer | null, receiver: unknown): void {
  ask(url, init).then(({ status, answer }) => {
    try {
      callback?.call(receiver, answer !== null, answer, status);
    } catch (error) {
      reportError(`answer of ${url.split('?')[0]}`, error);
    }
  });
}

export function postJson(
  url: string,
  data: object,
  callback: WebAnswer | null,
  receiver: unknown = null,
): void {
  const headers = { 'Content-type': 'application/json;charset=utf-8' };
  deliver(url, { method: 'POST', headers, body: JSON.stringify(data) }, callback, receiver);
}

export function getJson(url: string, callback: WebAnswer, receiver: unknown = null): void {
  deliver(url, {}, callback, receiver);
}
