import { afterEach, expect, it, vi } from 'vitest';
import { getTimer } from '../../base/getTimer';
import { NetManager } from '../../framework/net/netManager';
import { ConnectToServerCommand } from './connectToServerCommand';

let isReachable: (second: number) => boolean;
const getSecond = (): number => Math.round((getTimer() - startedAt) / 1000);
let startedAt = 0;
vi.mock('../../page/fetchFile', () => ({
  fetchWithStallTimeout: () =>
    new Promise<void>((resolve, reject) =>
      isReachable(getSecond()) ? resolve() : setTimeout(() => reject(new Error()), 8000),
    ),
}));

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

it.each([
  ['gives a socket that opens slowly more time at the second attempt', 'hangs', () => true, [0, 11], 31],
  ['doubles the timeout with each attempt', 'hangs', () => true, [0, 11, 32, 73, 114], 115],
  ['retries soon if the server refuses the connection', 'closes', () => false, [0, 6, 12], 15],
  [
    'restarts a pending attempt as soon as the server responds again',
    'hangs',
    (second) => second > 20,
    [0, 11, 25],
    35,
  ],
] satisfies [string, string, typeof isReachable, number[], number][])(
  '%s',
  async (_, socketState, reachable, expected, endSecond) => {
    vi.useFakeTimers();
    vi.stubGlobal('game_js_vars', {});
    startedAt = getTimer();
    isReachable = reachable;
    const net = NetManager.instance;
    vi.spyOn(net, 'isConnecting', 'get').mockReturnValue(socketState === 'hangs');
    const attempts: number[] = [];
    vi.spyOn(net, 'connectToServer').mockImplementation(() => void attempts.push(getSecond()));
    net.enableReconnect = true;
    const command = new ConnectToServerCommand();
    command.doConnect();
    while (getSecond() < endSecond) {
      await vi.advanceTimersByTimeAsync(1000);
      command.onEnterFrame();
    }
    expect(attempts).toEqual(expected);
  },
);
