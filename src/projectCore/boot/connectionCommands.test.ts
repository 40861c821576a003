import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ByteWriter } from '../../base/bytes';
import { DateUtil } from '../../base/dateUtil';
import { SystemType } from '../../base/wire';
import { NetEvent, NetManager } from '../../framework/net/netManager';
import { InMessage, type OutMessage } from '../../framework/net/outMessage';
import { LayerManager } from '../../framework/panels/layerManager';
import { PanelManager } from '../../framework/panels/panelManager';
import { type CommonPanel, SystemPanels } from '../../framework/panels/systemPanels';
import { ZoneUtils } from '../net/zoneUtils';
import { ServiceBaseWithReconnect } from '../services/serviceBaseWithReconnect';
import {
  KeepAliveCommand,
  LoginToLogicCommand,
  ReconnectState,
  WebConnectionLostHandlerCommand,
} from './connectionCommands';
import { ClientHeartBeatCommand } from './spareCommands';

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

it('a lost login is renewed once a second until it holds, then the services recover', () => {
  const recover = vi.spyOn(net, 'notifyReconnect').mockImplementation((done) => done());
  const command = new LoginToLogicCommand();
  const successes = vi.fn();
  command.on('ACE_SUCCEED', successes);
  const second = (): void => {
    command.onEnterFrame(1000);
    vi.advanceTimersByTime(100);
  };
  command.execute();
  expect([logins.length, command.hasSuccess()]).toEqual([1, false]);
  logins[0].succeed();
  vi.advanceTimersByTime(100);
  expect([successes.mock.calls.length, command.hasSuccess(), sent]).toEqual([2, true, ['0_0']]);
  // Nothing waits any longer, though an earlier try may have been cut off.
  expect(recover).toHaveBeenCalledOnce();
  second();
  expect(logins).toHaveLength(1);

  state.hasLogin = false;
  second();
  second();
  expect(logins).toHaveLength(2);
  logins[1].fail(-1, 'busy');
  second();
  expect(logins).toHaveLength(3);
  // The server has forgotten the login that is under way.
  net.fire(NetEvent.SYSTEM, { sysCmdType: SystemType.LOGIN_REQUIRED });
  second();
  expect(logins).toHaveLength(4);
  logins[3].succeed();
  vi.advanceTimersByTime(100);
  expect(recover).toHaveBeenCalledTimes(2);
  state.hasLogin = false;
  for (let i = 0; i < 5; i++) second();
  expect(logins).toHaveLength(4);
  second();
  expect(logins).toHaveLength(5);
});

it('the player is told of a lost connection once and decides when it is rebuilt', () => {
  const shown: string[] = [];
  let agree = (): void => {};
  const panel = { setCloseFilter: vi.fn(), show: (text: string) => shown.push(text), close: vi.fn() };
  vi.spyOn(PanelManager.instance, 'removeAll').mockImplementation(() => {});
  LayerManager.instance.initLayerManager(['newbie'], 1, 2);
  vi.spyOn(SystemPanels, 'getCommonPanel').mockImplementation((_kind, confirm) => {
    agree = confirm!;
    return panel as unknown as CommonPanel;
  });
  net.enableReconnect = true;
  new WebConnectionLostHandlerCommand('auto', 'manual').setReconnectState(ReconnectState.MANUAL).execute();
  net.fire(NetEvent.DISCONNECTED);
  net.fire(NetEvent.DISCONNECTED);
  expect([shown, net.enableReconnect]).toEqual([['manual'], false]);
  agree();
  expect([shown, net.enableReconnect]).toEqual([['manual', 'auto'], true]);
  net.fire(NetEvent.RECONNECTED);
  expect(panel.close).toHaveBeenCalledOnce();
  net.dispose();
});

it('the heart beats only while the client runs and is logged in', () => {
  const heart = new ClientHeartBeatCommand();
  heart.execute();
  heart.onEnterFrame(250);
  state.hasLogin = true;
  for (let i = 0; i < 100; i++) heart.onEnterFrame(250);
  expect(sent).toEqual(['0_8', '0_8']);
});

it('a computer that has slept asks for the time, and every other one now and then', () => {
  state.hasLogin = true;
  const command = new KeepAliveCommand();
  const beat = (ms = 3000): number => {
    vi.advanceTimersByTime(ms);
    command.onEnterFrame();
    return sent.filter((id) => id === '0_0').length;
  };
  expect([beat(), beat()]).toEqual([0, 0]);
  vi.setSystemTime(Date.now() + 3_600_000);
  DateUtil.init(5);
  expect([beat(), beat()]).toEqual([1, 1]);
  expect(DateUtil.getServerTimeInMs()).toBeGreaterThanOrEqual(1e12);
  expect([beat(300_000), beat()]).toEqual([2, 2]);
});

it('a service fetches its data again after a renewed login; what comes late of the old pass does not count', () => {
  const steps: (() => void)[] = [];
  const log: string[] = [];
  class Test extends ServiceBaseWithReconnect {
    protected override startInit(register: (step: (done: () => void) => void) => void): void {
      for (let i = 0; i < 2; i++) register((done) => steps.push(done));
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
  steps[0]();
  service.handleReconnect();
  steps[1]();
  steps[2]();
  expect([log, service.hasInitSuccess()]).toEqual([[], false]);
  steps[3]();
  service.handleReconnect();
  for (const done of steps.slice(4)) done();
  expect(log).toEqual(['once', 'data', 'data']);
});
