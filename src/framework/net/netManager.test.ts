import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { AppEvent } from '../../base/events';
import { setErrorSink } from '../../base/report';
import { Channel, type Frame, FrameKind, readFrame, SystemType, writeFrame } from '../../base/socketFrames';
import { markDataReceived } from '../../page/fetchFile';
import { NetEvent, NetManager, SERVER_TIME_REQUEST } from './netManager';
import { type InMessage, OutMessage } from './outMessage';

/** Server side of a connection. */
class FakeSocket {
  static readonly all: FakeSocket[] = [];
  readyState = 0;
  readonly frames: Frame[] = [];
  onopen = () => {};
  onclose = () => {};
  onmessage = (_event: { data: unknown }) => {};

  constructor() {
    FakeSocket.all.push(this);
  }
  send(bytes: Uint8Array): void {
    this.frames.push(readFrame(bytes));
  }
  close(): void {
    this.readyState = 3;
    this.onclose();
  }
  open(): void {
    this.readyState = 1;
    this.onopen();
  }
  receive(frame: Partial<Frame>): void {
    const defaults = {
      kind: FrameKind.MESSAGE,
      channel: 0,
      seq: -1,
      key: 0,
      id: '0_0',
      body: new Uint8Array(),
    };
    const bytes = writeFrame({ ...defaults, ...frame });
    this.onmessage({ data: bytes.buffer.slice(0, bytes.length) });
  }
}

let net: NetManager;
const events: string[] = [];
const request = (id: string) => OutMessage.fromPool().formatForLogicMessage(id);
const socket = () => FakeSocket.all.at(-1)!;
const ids = () => socket().frames.map((frame) => frame.id);
function connect(): void {
  net.connectToServer('ws://game/websocket');
  socket().open();
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('WebSocket', FakeSocket);
  events.length = 0;
  net = new NetManager();
  for (const type of Object.values(NetEvent)) net.on(type, () => events.push(type));
  net.on(NetEvent.CONNECTED, () => net.resetSeqNumber(null));
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  setErrorSink(null);
});

it('resends requests after a reconnect, once the services have recovered, and calls their handlers once', () => {
  const callback = vi.fn();
  net.send(request('_1'), callback);
  connect();
  expect(ids()).toEqual([]);
  net.markLogin();
  const firstSocket = socket();
  expect(ids()).toEqual(['_1']);
  firstSocket.close();
  net.send(request('_2'));

  connect();
  net.markLogin();
  net.send(request('_3'));
  net.send(request(SERVER_TIME_REQUEST));
  // Also if the services don't recover soon.
  vi.advanceTimersByTime(60_000);
  expect(ids()).toEqual([SERVER_TIME_REQUEST]);
  net.setRecoveryCallback(() => net.send(request('state')));
  const recovered = vi.fn();
  net.notifyReconnect(recovered);
  expect(recovered).toHaveBeenCalledTimes(1);
  expect(ids()).toEqual([SERVER_TIME_REQUEST, 'state', '_1', '_2', '_3']);
  const resent = socket().frames[2];
  expect(resent.key).toBe(firstSocket.frames[0].key);
  for (const source of [firstSocket, socket(), socket()]) source.receive({ id: '_1', seq: resent.seq });
  expect(callback).toHaveBeenCalledTimes(1);
  expect(events).toEqual([
    NetEvent.CONNECTED,
    NetEvent.LOGIN,
    NetEvent.DISCONNECTED,
    NetEvent.CONNECTED,
    NetEvent.LOGIN,
    NetEvent.RECONNECTED,
  ]);
});

it('resends requests after a new login, and sends chat messages only after the chat login', () => {
  connect();
  net.markLogin();
  net.send(request('_1'));
  net.send(OutMessage.fromPool().formatForChatMessage('talk'));
  socket().receive({ kind: FrameKind.SYSTEM, id: String(SystemType.LOGIN_REQUIRED) });
  expect(net.hasLogin).toBe(false);
  net.markLogin();
  net.markChatLogin();
  expect(ids()).toEqual(['_1']);
  net.notifyReconnect(() => {});
  expect(ids()).toEqual(['_1', '_1', 'talk']);
});

it('calls back once for each web request, also if it fails', () => {
  const callback = vi.fn();
  net.sendHttpLoginMsg('zone/get.do', {}, callback);
  vi.advanceTimersByTime(1);
  expect(callback).toHaveBeenLastCalledWith(false, null, 0);
  connect();
  for (let i = 0; i < 3; i++) net.sendHttpLoginMsg('zone/get.do', { i }, callback);
  const body = (text: string) => new TextEncoder().encode(text);
  setErrorSink(() => {});
  socket().receive({ kind: FrameKind.HTTP, seq: 1, id: 'zone/get.do', body: body('{"a":1}') });
  expect(callback).toHaveBeenLastCalledWith(true, { a: 1 }, 200);
  socket().receive({ kind: FrameKind.HTTP, seq: 2, id: 'zone/get.do', body: body('<html>') });
  expect(callback).toHaveBeenLastCalledWith(false, null, 200);
  socket().close();
  expect(callback).toHaveBeenCalledTimes(4);
});

it.each([
  { files: 'have stopped', seconds: 15 },
  { files: 'arrive', seconds: 21 },
])(
  'drops a silent connection after $seconds s if files $files, but not because the page was asleep',
  ({ files, seconds }) => {
    setErrorSink(() => {});
    const ping = () => net.send(OutMessage.fromPool().formatForSocketKeepAliveMessage());
    connect();
    ping();
    vi.advanceTimersByTime(60_000);
    ping();
    expect(net.connected).toBe(true);
    socket().receive({ kind: FrameKind.CONTROL, id: 'alive' });
    for (let second = 3; second <= seconds; second += 3) {
      expect(net.connected).toBe(true);
      vi.advanceTimersByTime(3000);
      if (files === 'arrive') markDataReceived();
      ping();
    }
    expect(events).toEqual([NetEvent.CONNECTED, NetEvent.DISCONNECTED]);
  },
);

it('dispatches pushes to both kinds of listeners, and reports corrupt frames', () => {
  const report = vi.fn();
  setErrorSink(report);
  connect();
  const values: number[] = [];
  for (const type of [NetEvent.PUSH, 'g_1_21'])
    net.addEventListener(type, ({ data }: AppEvent<InMessage>) => values.push(data.readInt()));
  socket().receive({ id: 'g_1_21', channel: Channel.LOGIC, body: new Uint8Array([0, 0, 0, 7]) });
  expect(values).toEqual([7, 7]);
  for (const data of ['text', new ArrayBuffer(3), new Uint8Array(40).fill(255).buffer])
    socket().onmessage({ data });
  expect(report).toHaveBeenCalledTimes(3);
  expect(net.connected).toBe(true);
});

it('drops a duplicate of a `skipIfPending` message until its reply arrives, also after a reconnect', () => {
  const buy = (productId: number): void => {
    const message = request('_28_1').writeInt(productId) as OutMessage;
    message.skipIfPending = true;
    net.send(message);
  };
  connect();
  net.markLogin();
  for (const productId of [1, 1, 2]) buy(productId);
  expect(ids()).toHaveLength(2);
  socket().close();
  buy(1);
  connect();
  net.markLogin();
  net.notifyReconnect(() => {});
  expect(ids()).toHaveLength(2);
  const [{ seq, id }] = socket().frames;
  socket().receive({ seq, id });
  buy(1);
  expect(ids()).toHaveLength(3);
});
