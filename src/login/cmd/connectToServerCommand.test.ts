import { afterEach, expect, it, vi } from 'vitest';
import { getTimer } from '../../base/getTimer';
import { NetManager } from '../../framework/net/netManager';
import { ConnectToServerCommand } from './connectToServerCommand';

let answers: (second: number) => boolean;
const second = (): number => Math.round((getTimer() - begun) / 1000);
let begun = 0;
vi.mock('../../page/fetchFile', () => ({
  fetchWithStallTimeout: () =>
    new Promise<void>((done, fail) =>
      answers(second()) ? done() : setTimeout(() => fail(new Error()), 8000),
    ),
}));

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

it.each([
  ['a socket that opens after 20 s is let in at the second try', 'hangs', () => true, [0, 11], 31],
  ['one that never opens has more time with each try', 'hangs', () => true, [0, 11, 32, 73, 114], 115],
  ['a server that refuses is asked again soon', 'closes', () => false, [0, 6, 12], 15],
  ['one that is back is found, though the old try hangs', 'hangs', (at) => at > 20, [0, 11, 25], 35],
] satisfies [string, string, typeof answers, number[], number][])(
  '%s',
  async (_, what, isThere, tries, end) => {
    vi.useFakeTimers();
    vi.stubGlobal('game_js_vars', {});
    begun = getTimer();
    answers = isThere;
    const net = NetManager.instance;
    vi.spyOn(net, 'isConnecting', 'get').mockReturnValue(what === 'hangs');
    const at: number[] = [];
    vi.spyOn(net, 'connectToServer').mockImplementation(() => void at.push(second()));
    net.enableReconnect = true;
    const command = new ConnectToServerCommand();
    command.doConnect();
    while (second() < end) {
      await vi.advanceTimersByTimeAsync(1000);
      command.onEnterFrame();
    }
    expect(at).toEqual(tries);
  },
);
