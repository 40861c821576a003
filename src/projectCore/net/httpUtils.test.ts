import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { setErrorSink } from '../../base/report';
import { NetManager } from '../../framework/net/netManager';
import type { HttpCallback } from '../../framework/net/web';
import { HttpUtils } from './httpUtils';
import { ZoneUtils } from './zoneUtils';

interface SentRequest {
  path: string;
  request: any;
  respond(value: object | null): void;
}
let sentRequests: SentRequest[];
let responses: unknown[];
const onResponse = (response: unknown): void => void responses.push(response);

beforeEach(() => {
  sentRequests = [];
  responses = [];
  vi.useFakeTimers();
  setErrorSink(() => {});
  vi.spyOn(NetManager.instance, 'sendHttpRequestJSON').mockImplementation(
    (path: string, request: object, callback: HttpCallback | null = null) => {
      sentRequests.push({
        path,
        request,
        respond: (value) => callback?.(value !== null, value, value ? 200 : 0),
      });
    },
  );
});
afterEach(() => {
  setErrorSink(null);
  vi.useRealTimers();
  vi.restoreAllMocks();
});

it('retries a request until it gets a response, which equal requests share', () => {
  HttpUtils.send('notice/get.do', {}, (response) => responses.push(['first', response]));
  HttpUtils.send('notice/get.do', {}, (response) => responses.push(['second', response]));
  expect(sentRequests).toHaveLength(1);
  sentRequests[0].respond(null);
  vi.advanceTimersByTime(6000);
  expect(sentRequests).toHaveLength(2);
  sentRequests[1].respond({ result: -1 });
  vi.advanceTimersByTime(60_000);
  expect(sentRequests).toHaveLength(2);
  expect(responses).toEqual([
    ['first', { result: -1 }],
    ['second', { result: -1 }],
  ]);
});

it('ignores the response to a login that was replaced by one with another name', () => {
  HttpUtils.send('user/login.do', { nickname: 'old' }, onResponse);
  HttpUtils.send('user/login.do', { nickname: 'new' }, onResponse);
  expect(sentRequests.map(({ request }) => request.nickname)).toEqual(['old', 'new']);
  sentRequests[0].respond({ result: -10008 });
  expect(responses).toEqual([]);
  vi.advanceTimersByTime(6000);
  expect(sentRequests.slice(2).map(({ request }) => request.nickname)).toEqual(['new']);
  sentRequests[2].respond({ result: 0 });
  expect(responses).toEqual([{ result: 0 }, { result: 0 }]);

  // A late response to the previous login doesn't complete the next one.
  HttpUtils.send('user/login.do', { nickname: 'new' }, onResponse);
  sentRequests[1].respond({ result: -1 });
  expect(responses).toHaveLength(2);
  sentRequests[3].respond({ result: 0 });
  expect(responses).toHaveLength(3);
});

it('requests the zones again after an error', async () => {
  const done = vi.fn();
  ZoneUtils.updateZoneInfo({}, done);
  await vi.advanceTimersByTimeAsync(0);
  sentRequests[0].respond({ result: -1, message: 'bad request' });
  expect(sentRequests).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(1000);
  sentRequests[1].respond({ zoneResult: { lastZoneId: 2 } });
  expect(sentRequests[2]).toMatchObject({ path: 'zone/get.do', request: { startZoneId: 1, endZoneId: 2 } });
  sentRequests[2].respond({ zoneInfos: [{ zoneId: 2 }, { zoneId: 1 }] });
  expect(done).toHaveBeenCalledOnce();
  expect(ZoneUtils.zoneList!.map(({ zoneId }) => zoneId)).toEqual([1, 2]);
});
