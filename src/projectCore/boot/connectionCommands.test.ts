import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ByteWriter } from '../../base/bytes';
import { DateUtil } from '../../base/dateUtil';
import { SystemType } from '../../base/socketFrames';
import { NetEvent, NetManager } from '../../framework/net/netManager';
import { InMessage, type OutMessage } from '../../framework/net/outMessage';
import { LayerManager } from '../../framework/panels/layerManager';
import { PanelManager } from '../../framework/panels/panelManager';
import { type MessageDialog, SystemPanels } from '../../framework/panels/systemPanels';
import { ZoneUtils } from '../net/zoneUtils';
import { ServiceBaseWithReconnect } from '../services/serviceBaseWithReconnect';
import {
  KeepAliveCommand,
  LoginToLogicCommand,
  ReconnectState,
  WebConnectionLostHandlerCommand,
} from './connectionCommands';
import { ClientHeartBeatCommand } from './optionalCommands';

const net = NetManager.instance;
const state = { connected: true, hasLogin: false };
let sent: string[];
let logins: { succeed: () => void; fail: (code: number, message: string) => void }[];

beforeEach(() => {
  vi.useFakeTimers();
  sent = [];
  logins = [];
  Object.assign(state, { connected: true, hasLogin: false });
  vi.spyOn(net, 'connected', 'get').mockImplementation(() => state.connected);
  vi.spyOn(net, 'hasLogin', 'get').mockImplementation(() => state.hasLogin);
  vi.spyOn(net, 'send').mockImplementation((message: OutMessage, reply) => {
    sent.push(message.toFrame().id);
    reply?.(new InMessage('0_0', new ByteWriter().writeDouble(1e12).toBytes()));
  });
  vi.spyOn(ZoneUtils, 'loginToServer').mockImplementation((succeed, fail) => {
    logins.push({
      succeed: () => {
        state.hasLogin = true;
        succeed();
      },
      fail,
    });
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

function waitSecond(command: LoginToLogicCommand): void {
  command.onEnterFrame(1000);
  vi.advanceTimersByTime(100);
}

it('retries a lost login every second, then lets the services recover', () => {
  const recover = vi.spyOn(net, 'notifyReconnect').mockImplementation((done) => done());
  const command = new LoginToLogicCommand();
  const successes = vi.fn();
  command.on('ACE_SUCCEED', successes);
  command.execute();
  expect([logins.length, command.hasSuccess()]).toEqual([1, false]);
  logins[0].succeed();
  vi.advanceTimersByTime(100);
  expect([successes.mock.calls.length, command.hasSuccess(), sent]).toEqual([2, true, ['0_0']]);
  // Also after the first login, because an earlier attempt may have been interrupted.
  expect(recover).toHaveBeenCalledOnce();
  waitSecond(command);
  expect(logins).toHaveLength(1);

  state.hasLogin = false;
  waitSecond(command);
  waitSecond(command);
  expect(logins).toHaveLength(2);
  logins[1].fail(-1, 'busy');
  waitSecond(command);
  expect(logins).toHaveLength(3);
  // The server has discarded the login that is in progress.
  net.fire(NetEvent.SYSTEM, { sysCmdType: SystemType.LOGIN_REQUIRED });
  waitSecond(command);
  expect(logins).toHaveLength(4);
  logins[3].succeed();
  vi.advanceTimersByTime(100);
  expect(recover).toHaveBeenCalledTimes(2);
  state.hasLogin = false;
  for (let i = 0; i < 5; i++) waitSecond(command);
  expect(logins).toHaveLength(4);
  waitSecond(command);
  expect(logins).toHaveLength(5);
});

it.each(['first', 'renewed'])(
  'completes the %s login although the server first fails to send its time',
  (kind) => {
    const recover = vi.spyOn(net, 'notifyReconnect').mockImplementation((done) => done());
    const command = new LoginToLogicCommand();
    command.execute();
    if (kind === 'renewed') {
      logins[0].succeed();
      vi.advanceTimersByTime(100);
      recover.mockClear();
      state.hasLogin = false;
      vi.spyOn(net, 'needsRecovery', 'get').mockReturnValue(true);
      waitSecond(command);
    }
    const serverError = new InMessage('0_0', new ByteWriter().writeInt(-1).toBytes());
    vi.mocked(net.send).mockImplementationOnce((_message, reply) => reply!(serverError));
    logins.at(-1)!.succeed();
    vi.advanceTimersByTime(100);
    expect(recover).not.toHaveBeenCalled();
    waitSecond(command);
    expect(recover).toHaveBeenCalledOnce();
  },
);

it('reports a lost connection once, and reconnects after the player confirms', () => {
  const texts: string[] = [];
  let confirmDialog = (): void => {};
  const panel = { setCloseFilter: vi.fn(), show: (text: string) => texts.push(text), close: vi.fn() };
  vi.spyOn(PanelManager.instance, 'removeAll').mockImplementation(() => {});
  LayerManager.instance.initLayerManager(['newbie'], 1, 2);
  vi.spyOn(SystemPanels, 'getCommonPanel').mockImplementation((_kind, confirm) => {
    confirmDialog = confirm!;
    return panel as unknown as MessageDialog;
  });
  net.enableReconnect = true;
  new WebConnectionLostHandlerCommand('auto', 'manual').setReconnectState(ReconnectState.MANUAL).execute();
  net.fire(NetEvent.DISCONNECTED);
  net.fire(NetEvent.DISCONNECTED);
  expect([texts, net.enableReconnect]).toEqual([['manual'], false]);
  confirmDialog();
  expect([texts, net.enableReconnect]).toEqual([['manual', 'auto'], true]);
  net.fire(NetEvent.RECONNECTED);
  expect(panel.close).toHaveBeenCalledOnce();
  net.dispose();
});

it('sends heartbeats only while the client runs and is logged in', () => {
  const command = new ClientHeartBeatCommand();
  command.execute();
  command.onEnterFrame(250);
  state.hasLogin = true;
  for (let i = 0; i < 100; i++) command.onEnterFrame(250);
  expect(sent).toEqual(['0_8', '0_8']);
});

it('requests the server time after the device was asleep, and every 5 minutes', () => {
  state.hasLogin = true;
  const command = new KeepAliveCommand();
  const countTimeRequests = (ms = 3000): number => {
    vi.advanceTimersByTime(ms);
    command.onEnterFrame();
    return sent.filter((id) => id === '0_0').length;
  };
  expect([countTimeRequests(), countTimeRequests()]).toEqual([0, 0]);
  vi.setSystemTime(Date.now() + 3_600_000);
  DateUtil.init(5);
  expect([countTimeRequests(), countTimeRequests()]).toEqual([1, 1]);
  expect(DateUtil.getServerTimeInMs()).toBeGreaterThanOrEqual(1e12);
  expect([countTimeRequests(300_000), countTimeRequests()]).toEqual([2, 2]);
});

it("fetches a service's data again after a new login, and ignores late responses to the previous fetch", () => {
  const callbacks: (() => void)[] = [];
  const log: string[] = [];
  class Test extends ServiceBaseWithReconnect {
    protected override startInit(register: (step: (done: () => void) => void) => void): void {
      for (let i = 0; i < 2; i++) register((done) => callbacks.push(done));
    }
    protected override initOKEnd(): void {
      log.push('once');
    }
    protected override onGetAllData(): void {
      log.push('data');
    }
  }
  const service = new Test();
  service.init();
  callbacks[0]();
  service.handleReconnect();
  callbacks[1]();
  callbacks[2]();
  expect([log, service.hasInitSuccess()]).toEqual([[], false]);
  callbacks[3]();
  service.handleReconnect();
  for (const done of callbacks.slice(4)) done();
  expect(log).toEqual(['once', 'data', 'data']);
});
