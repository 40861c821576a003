import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { setErrorSink } from '../../base/report';
import { NetManager } from '../../framework/net/netManager';
import type { WebCallback } from '../../framework/net/web';
import { HttpUtils } from './httpUtils';
import { ZoneUtils } from './zoneUtils';

interface Sent {
  path: string;
  request: any;
  answer(value: object | null): void;
}
let sent: Sent[];
let heard: unknown[];
const hear = (answer: unknown): void => void heard.push(answer);

beforeEach(() => {
  sent = [];
  heard = [];
  vi.useFakeTimers();
  setErrorSink(() => {});
  vi.spyOn(NetManager.instance, 'sendHttpRequestJSON').mockImplementation(
    (path: string, request: object, callback: WebCallback | null = null) => {
      sent.push({ path, request, answer: (value) => callback?.(value !== null, value, value ? 200 : 0) });
    },
  );
});
afterEach(() => {
  setErrorSink(null);
  vi.useRealTimers();
  vi.restoreAllMocks();
});

it('asks until there is an answer; equal questions share it', () => {
  HttpUtils.send('notice/get.do', {}, (answer) => heard.push(['first', answer]));
  HttpUtils.send('notice/get.do', {}, (answer) => heard.push(['second', answer]));
  expect(sent).toHaveLength(1);
  sent[0].answer(null);
  vi.advanceTimersByTime(6000);
  expect(sent).toHaveLength(2);
  sent[1].answer({ result: -1 });
  vi.advanceTimersByTime(60_000);
  expect(sent).toHaveLength(2);
  expect(heard).toEqual([
    ['first', { result: -1 }],
    ['second', { result: -1 }],
  ]);
});

it('a login with another name is not answered by what the server says to the old one', () => {
  HttpUtils.send('user/login.do', { nickname: 'old' }, hear);
  HttpUtils.send('user/login.do', { nickname: 'new' }, hear);
  expect(sent.map(({ request }) => request.nickname)).toEqual(['old', 'new']);
  sent[0].answer({ result: -10008 });
  expect(heard).toEqual([]);
  vi.advanceTimersByTime(6000);
  expect(sent.slice(2).map(({ request }) => request.nickname)).toEqual(['new']);
  sent[2].answer({ result: 0 });
  expect(heard).toEqual([{ result: 0 }, { result: 0 }]);

  // The next login is not ended by an answer that was still on its way.
  HttpUtils.send('user/login.do', { nickname: 'new' }, hear);
  sent[1].answer({ result: -1 });
  expect(heard).toHaveLength(2);
  sent[3].answer({ result: 0 });
  expect(heard).toHaveLength(3);
});

it('asks for the zones again when the server could not tell them', async () => {
  const done = vi.fn();
  ZoneUtils.updateZoneInfo({}, done);
  await vi.advanceTimersByTimeAsync(0);
  sent[0].answer({ result: -1, message: 'bad request' });
  expect(sent).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(1000);
  sent[1].answer({ zoneResult: { lastZoneId: 2 } });
  expect(sent[2]).toMatchObject({ path: 'zone/get.do', request: { startZoneId: 1, endZoneId: 2 } });
  sent[2].answer({ zoneInfos: [{ zoneId: 2 }, { zoneId: 1 }] });
  expect(done).toHaveBeenCalledOnce();
  expect(ZoneUtils.zoneList!.map(({ zoneId }) => zoneId)).toEqual([1, 2]);
});
