import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { BadWordChecker } from '../base/badWords';
import { DAY_MS, DateUtil } from '../base/dateUtil';
import { findNameError } from '../data/nameValidation';
import { NetManager } from '../framework/net/netManager';
import { ZoneUtils } from '../projectCore/net/zoneUtils';
import { PlatformEventUtills } from '../projectCore/platform/platformEvents';
import { AppEnvironment } from '../projectCore/starter/environment';
import { NoticeInfoUtil } from '../protocol/records/noticeInfo';
import { UserInfo } from '../protocol/records/userInfo';
import type { ZoneInfo } from '../protocol/webReplies';
import { ConnectToServerCommand } from './cmd/connectToServerCommand';

let host: Record<string, unknown>;
beforeEach(() => {
  host = { funcUseFastBoot: () => false };
  vi.stubGlobal('game_js_vars', host);
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

const createZone = (zoneId: number, options: Partial<ZoneInfo> = {}): ZoneInfo => ({
  zoneId,
  zoneName: `z${zoneId}`,
  zoneStatus: 1,
  zoneType: -1,
  startTime: 0,
  ...options,
});

it.each([
  ['', '玩家昵称不能为空'],
  ['a_b', '玩家昵称不能含有非法字符'],
  ['12345', '玩家昵称不能为纯数字'],
  ['一二三四五六7', '名字不能超过6个字'],
  ['坏话', '您输入的内容包含敏感信息'],
  ['一二三四五六', null],
  ['abcdefghijk1', null],
])('validates the name "%s": %s', (name, expected) => {
  BadWordChecker.init('坏话');
  expect(findNameError(name, '玩家昵称', '名字')).toBe(expected);
});

it('groups zones by 50', () => {
  const groups = [0, 50, 51, 120].map((count) =>
    ZoneUtils.groupZones(Array.from({ length: count }, () => createZone(1))),
  );
  expect(groups.map((group) => group.map(({ label, zones }) => `${label}: ${zones.length}`))).toEqual([
    [],
    ['1-50: 50'],
    ['1-50: 50', '51-100: 1'],
    ['1-50: 50', '51-100: 50', '101-150: 20'],
  ]);
});

it('selects the newest visible zone, hides those of other device types, and passes on update messages', async () => {
  const send = vi.spyOn(NetManager.instance, 'sendHttpRequestJSON');
  const responses: Record<string, object> = {
    'zone/getMine.do': {
      zoneResult: { lastZoneId: 4, mineZones: Array.from({ length: 150 }, () => createZone(1)) },
    },
    'zone/get.do': {
      zoneInfos: [
        createZone(4, { zoneStatus: -1 }),
        createZone(3, { zoneType: 1 }),
        createZone(2, { zoneType: 0 }),
        createZone(1),
      ],
    },
    'user/version.do': {
      version: '1',
      message: 'new heroes',
      splitZone: '1',
      enableCertCheck: '0',
      weakCertCheckZones: '3,15',
    },
  };
  send.mockImplementation((path, _request, callback) => callback?.(true, responses[path], 200));
  vi.spyOn(AppEnvironment, 'getOsName').mockReturnValue('ios');
  await new Promise<void>((done) => ZoneUtils.updateZoneInfo({}, done));
  expect(ZoneUtils.getAvailableZoneList()).toHaveLength(4);
  host.funcReloadGame = vi.fn();
  ZoneUtils.checkClientVersion();
  expect(host.funcReloadGame).toHaveBeenCalledWith('1', expect.any(Promise), 'new heroes');
  expect(ZoneUtils.getAvailableZoneList().map(({ zoneId }) => zoneId)).toEqual([1, 3, 4]);
  expect([ZoneUtils.getLastZoneId(), ZoneUtils.getMyZoneList().length]).toEqual([3, 100]);
  const results = [15, 5].map((subZoneId) => {
    UserInfo.subZoneId = subZoneId;
    return ZoneUtils.isWeakCertCheckEnable();
  });
  expect(results).toEqual([true, false]);
});

it('selects the build of the main code by the version of the zone', () => {
  const versions = [undefined, 'a', '1.2A', 'b', ''];
  ZoneUtils.zoneList = versions.map((zoneVersion, zoneId) => createZone(zoneId, { zoneVersion }));
  const results = [...versions.keys(), 99].map((id) => {
    UserInfo.subZoneId = id;
    return ZoneUtils.usesBuildA();
  });
  expect(results).toEqual([true, true, true, false, false, true]);
});

it('connects to the gateway of the host, unless the login returned a server', () => {
  const connect = vi.spyOn(NetManager.instance, 'connectToServer').mockReturnValue();
  const command = new ConnectToServerCommand();
  Object.assign(host, { gatewayHost: 'game:1', websocketProtocol: 'wss', websocketPath: '' });
  command.doConnect();
  expect(connect).toHaveBeenLastCalledWith('wss://game:1/websocket');
  Object.assign(UserInfo, { serverIp: '10.0.0.1', serverPort: 8 });
  Object.assign(host, { websocketProtocol: '', websocketPath: 'gate' });
  command.doConnect();
  expect(connect).toHaveBeenLastCalledWith('ws://10.0.0.1:8/gate');
  UserInfo.serverIp = '';
});

it('replaces placeholders by list items in order, or by properties', () => {
  const format = NoticeInfoUtil.formatString;
  expect([format('x{0}y{}', ['a', 'b']), format('{n}+{n}{m}', { n: 5 }), format('{0}')]).toEqual([
    'xayb',
    '5+5{m}',
    '{0}',
  ]);
  expect(NoticeInfoUtil.formatHtml('xff0000x#41|x00ff00x#2#34', ['15', ['%3Cb%3E', 7]])).toBe(
    '<span style="color:#ff0000">15名的奖励</span><span style="color:#00ff00">&lt;b&gt;第7名</span>',
  );
});

it('reports each return visit once, and only on certain days', () => {
  const stored = new Map<string, string>();
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
  });
  const events: string[] = [];
  vi.spyOn(PlatformEventUtills, 'postEvent').mockImplementation(
    (event: any) => void events.push(event.event_type),
  );
  const reportVisit = (day: number): void => {
    UserInfo.createTime = DateUtil.getServerTimeInMs() - (day - 1) * DAY_MS;
    PlatformEventUtills.postDouyinEventRetention();
  };
  reportVisit(1);
  AppEnvironment.platformType = 'douyinwx';
  for (const day of [1, 2, 2, 9, 14, 0]) reportVisit(day);
  AppEnvironment.platformType = null;
  expect(events).toEqual(['retention_1d', 'next_day_open', 'retention_14d']);
});
