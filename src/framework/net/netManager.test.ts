import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { setErrorSink } from '../../base/report';
import { Channel, type Frame, FrameKind, readFrame, SystemType, writeFrame } from '../../base/wire';
import { markArrival } from '../../page/fetchFile';
import { NetEvent, NetManager } from './netManager';
import { OutMessage } from './outMessage';

/** The server's end of each connection that the client opens. */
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
  tell(frame: Partial<Frame>): void {
    const whole = { kind: FrameKind.MESSAGE, channel: 0, seq: -1, key: 0, id: '0_0', body: new Uint8Array() };
    const bytes = writeFrame({ ...whole, ...frame });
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

it('requests in a cut connection are answered once, in their order, after the services know the present state', () => {
  const answer = vi.fn();
  net.send(request('_1'), answer);
  connect();
  expect(ids()).toEqual([]);
  net.markLogin();
  const first = socket();
  expect(ids()).toEqual(['_1']);
  first.close();
  net.send(request('_2'));

  connect();
  net.markLogin();
  net.send(request('_3'));
  net.withPriority(() => net.send(request('time')));
  expect(ids()).toEqual(['time']);
  net.setRecovery((done) => {
    net.send(request('state'));
    done();
  });
  const recovered = vi.fn();
  net.notifyReconnect(recovered);
  expect(recovered).toHaveBeenCalledTimes(1);
  expect(ids()).toEqual(['time', 'state', '_1', '_2', '_3']);
  const again = socket().frames[2];
  expect(again.key).toBe(first.frames[0].key);
  for (const from of [first, socket(), socket()]) from.tell({ id: '_1', seq: again.seq });
  expect(answer).toHaveBeenCalledTimes(1);
  expect(events).toEqual([
    NetEvent.CONNECTED,
    NetEvent.LOGIN,
    NetEvent.DISCONNECTED,
    NetEvent.CONNECTED,
    NetEvent.LOGIN,
    NetEvent.RECONNECTED,
  ]);
});

it('requests go again when only the login is gone, chat messages when the chat login is back', () => {
  connect();
  net.markLogin();
  net.send(request('_1'));
  net.send(OutMessage.fromPool().formatForChatMessage('talk'));
  socket().tell({ kind: FrameKind.SYSTEM, id: String(SystemType.LOGIN_REQUIRED) });
  expect(net.hasLogin).toBe(false);
  net.markLogin();
  net.markChatLogin();
  expect(ids()).toEqual(['_1', 'talk']);
  // Nobody recovers here: the request does not wait for ever.
  vi.advanceTimersByTime(10_000);
  expect(ids()).toEqual(['_1', 'talk', '_1']);
});

it('a web request is answered or fails, once', () => {
  const answer = vi.fn();
  net.sendHttpLoginMsg('zone/get.do', {}, answer);
  vi.advanceTimersByTime(1);
  expect(answer).toHaveBeenLastCalledWith(false, null, 0);
  connect();
  for (let i = 0; i < 3; i++) net.sendHttpLoginMsg('zone/get.do', { i }, answer);
  const body = (text: string) => new TextEncoder().encode(text);
  setErrorSink(() => {});
  socket().tell({ kind: FrameKind.WEB, seq: 1, id: 'zone/get.do', body: body('{"a":1}') });
  expect(answer).toHaveBeenLastCalledWith(true, { a: 1 }, 200);
  socket().tell({ kind: FrameKind.WEB, seq: 2, id: 'zone/get.do', body: body('<html>') });
  expect(answer).toHaveBeenLastCalledWith(false, null, 200);
  socket().close();
  expect(answer).toHaveBeenCalledTimes(4);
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
    socket().tell({ kind: FrameKind.CONTROL, id: 'alive' });
    for (let second = 3; second <= seconds; second += 3) {
      expect(net.connected).toBe(true);
      vi.advanceTimersByTime(3000);
      if (files === 'arrive') markArrival();
      ping();
    }
    expect(events).toEqual([NetEvent.CONNECTED, NetEvent.DISCONNECTED]);
  },
);

it('pushes reach both kinds of listeners from their first byte; broken frames are reported', () => {
  const report = vi.fn();
  setErrorSink(report);
  connect();
  const read: number[] = [];
  for (const type of [NetEvent.LOGIC, 'g_1_21']) net.on(type, ({ data }) => read.push(data.readInt()));
  socket().tell({ id: 'g_1_21', channel: Channel.LOGIC, body: new Uint8Array([0, 0, 0, 7]) });
  expect(read).toEqual([7, 7]);
  for (const data of ['text', new ArrayBuffer(3), new Uint8Array(40).fill(255).buffer])
    socket().onmessage({ data });
  expect(report).toHaveBeenCalledTimes(3);
  expect(net.connected).toBe(true);
});

it('sends a deal once while it has no answer, also over a lost connection; another one is not the same', () => {
  const press = (goods: number): void => {
    const message = request('_28_1').writeInt(goods) as OutMessage;
    message.once = true;
    net.send(message);
  };
  connect();
  net.markLogin();
  for (const goods of [1, 1, 2]) press(goods);
  expect(ids()).toHaveLength(2);
  socket().close();
  press(1);
  connect();
  net.markLogin();
  net.notifyReconnect(() => {});
  expect(ids()).toHaveLength(2);
  const [{ seq, id }] = socket().frames;
  socket().tell({ seq, id });
  press(1);
  expect(ids()).toHaveLength(3);
});
