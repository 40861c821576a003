import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { DateUtil, MINUTE_MS } from '../../../base/dateUtil';
import { FeatureId } from '../../../data/features';
import { Item } from '../../../data/items';
import { MusicConst } from '../../../framework/sounds/musicConst';
import { HeadService } from '../material/expiringServices';
import { BasicItemService } from '../material/stackableServices';
import { ModuleOpenService } from '../moduleOpenService';
import { MailService } from '../social/mailService';
import { ServiceKit } from '../testing/serviceKit';
import { BuyStaminaService } from './buyStaminaService';
import { GuideService } from './guideService';
import { SettingService } from './settingService';
import { StrategyService } from './strategyService';

const NOW = 1_780_000_000_000;
let now: number;
beforeEach(() => {
  vi.useFakeTimers();
  now = NOW;
  vi.spyOn(DateUtil, 'getServerTimeInMs').mockImplementation(() => now);
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test('settings are saved in one batch with their last values, and unmuting restores the music volume', () => {
  const kit = new ServiceKit(
    {},
    { 11: { 1: JSON.stringify({ fps: 0, sound: 50, music: 80, switchMusic: 1, switchSound: 1 }) } },
  );
  const settings = kit.start(new SettingService());
  expect(settings.getOrDefault(4, 'none')).toBe('none');
  settings.updateSetting(4, 1.5);
  settings.updateMusicSwitch(0);
  settings.updateSetting(4, 2);
  expect([MusicConst.musicVolume, settings.getBasicCfg().music]).toEqual([0, 80]);
  settings.updateMusicSwitch(1);
  expect(MusicConst.musicVolume).toBe(0.8);
  vi.advanceTimersByTime(500);
  expect(
    kit.sent.map(({ request }) => [request.settingKey, JSON.parse(request.item).switchMusic ?? request.item]),
  ).toEqual([
    [1, 1],
    [4, '2'],
  ]);
});

test('tutorial steps that are saved in quick succession do not overwrite each other', () => {
  const kit = new ServiceKit({}, { 0: { 16: 7 }, 11: { 99: '101:3#102:5' } });
  const guide = kit.start(new GuideService());
  guide.setGuideStep(103, 1);
  guide.setGuideStep(101, 4);
  guide.setGuideStep(102, null);
  expect(kit.sent.map(({ request }) => request.item)).toEqual([
    '101:3#102:5#103:1',
    '101:4#102:5#103:1',
    '101:4#103:1',
  ]);
  guide.report(7);
  expect(kit.sent).toHaveLength(3);
});

test('new features are announced one after another, and a full list continues in the next setting', () => {
  const row = (id: number, level: number, param = '') => ({
    id: id as FeatureId,
    conditions: `1:${level}`,
    isRecharge: 0,
    reward: 1,
    param,
  });
  const kit = new ServiceKit(
    { moduleOpenSetting: [row(1, 1), row(20, 2, 'a'), row(21, 2), row(30, 3, 'a'), row(31, 3, 'b')] },
    { 11: { 50: Array(100).fill('9').join(',') } },
  );
  const campaign = kit.fakeService(FeatureId.Level, { level: 1, getReachedLevel: () => campaign.level });
  const modules = kit.start(new ModuleOpenService());
  const events: unknown[] = [];
  modules.on('SHOW_MODULE_OPEN', () => events.push(modules.popupId));
  modules.on('MOE_NEW_MODULE_OPEN', ({ data }: any) => events.push(data.moduleIdList));
  for (const level of [2, 3]) {
    campaign.level = level;
    campaign.dispatchEventWith('MAIN_LEVEL_INFO_CHANGE');
    while (modules.needPopup) modules.dispatchModuleOpen();
  }
  expect(events).toEqual([20, [20, 21], 30, [30], 31, [31]]);
  // The first list had 199 characters, so one more ID fits.
  expect(kit.sent.map(({ request }) => [request.settingKey, request.item.slice(-6)])).toEqual([
    [50, ',9,9,1'],
    [51, '20,21'],
    [51, ',30,31'],
  ]);
});

test('stamina is requested when it is due and below its maximum', () => {
  const kit = new ServiceKit(
    { staminaSetting: [{ timeUnit: 2, restoreTime: 5, staminaToplimit: 60 }] },
    { 2: { [Item.stamina]: 59 }, 19: { 2: NOW } },
  );
  kit.fakeService(FeatureId.PrivilegeCardService, { checkCardActived: () => false });
  const stamina = kit.start(new BuyStaminaService());
  const countRequestsAfter = (time: number): number => {
    now = NOW + time;
    stamina.energyCheckAndRecover();
    return kit.sent.length;
  };
  expect([countRequestsAfter(5 * MINUTE_MS + 999), countRequestsAfter(5 * MINUTE_MS + 1000)]).toEqual([0, 1]);
  kit.push(2, Item.stamina, 60);
  expect(countRequestsAfter(6 * MINUTE_MS)).toBe(1);
});

test('advice appears after a defeat, at most every 5 minutes, and is delayed rather than dropped', () => {
  const kit = new ServiceKit({ strongConstantSetting: [{ time: 300 }] });
  const battles = kit.fakeService(FeatureId.BattleEvent);
  const strategy = kit.start(new StrategyService());
  const needsPopupAfter = (isDefeat: boolean): boolean => {
    battles.dispatchEventWith('BE_AFTER_END_BATTLE_EVENT', { isWin: false, isDefeat });
    return strategy.needPopup;
  };
  expect([needsPopupAfter(false), needsPopupAfter(true), strategy.needPopup]).toEqual([false, true, true]);
  strategy.onPopupOpened();
  expect(needsPopupAfter(true)).toBe(false);
  now += 301_000;
  expect(needsPopupAfter(false)).toBe(true);
});

test('owned items follow the player data, and the server deletes expired ones', () => {
  const kit = new ServiceKit(
    { basicItems: [{ id: 4 }], headItems: [{ id: 101 }, { id: 102 }] },
    {
      2: { 4: 5 },
      3: { 1: { mId: 101, expiredTime: NOW + 10 }, 2: { mId: 102, expiredTime: NOW + 20 }, 3: { mId: 999 } },
    },
  );
  const error = vi.spyOn(console, 'error').mockImplementation(() => {});
  const items = kit.start(new BasicItemService());
  const updates = vi.fn();
  items.on('ME_MATERIAL_UPDATE', updates);
  kit.push(2, 4, 5);
  expect(updates).not.toHaveBeenCalled();
  kit.push(2, 4, null);
  expect([updates.mock.calls.length, items.getMyMaterialById(4)?.count]).toEqual([1, 0]);

  const profilePictures = kit.start(new HeadService());
  expect([profilePictures.getMyMaterials().length, error.mock.calls.length]).toEqual([2, 1]);
  const countRequestsAt = (time: number): number => {
    now = NOW + time;
    profilePictures.onEnterFrame();
    return kit.sent.length;
  };
  expect([countRequestsAt(9), countRequestsAt(30), countRequestsAt(3030), countRequestsAt(3031)]).toEqual([
    0, 1, 1, 2,
  ]);
  kit.push(3, 1, null);
  expect(profilePictures.getMyMaterials().map(({ materialId }) => materialId)).toEqual([102]);
});

test('mails: unread rewards come first, expired mails are hidden, and 30 are read per request', () => {
  const mail = (id: number, sts: number, a = '', et = NOW + 1) => ({ id, sts, a, ct: id, et });
  const kit = new ServiceKit(
    {},
    {
      16: {
        1: mail(11, 1),
        2: mail(12, 0),
        3: mail(13, 0, '1:1:5'),
        4: mail(14, 1, '1:1:5'),
        5: mail(15, 0, '', NOW - 1),
      },
    },
  );
  const mails = kit.start(new MailService());
  const events: string[] = [];
  for (const event of ['GME_mailAdded', 'GME_mailUpdated', 'GME_mailDeleted'] as const)
    mails.on(event, () => events.push(event));
  expect([mails.getMailList().map(({ id }) => id), mails.getMailMap().size]).toEqual([[13, 12, 14, 11], 5]);
  kit.push(16, 9, mail(19, 0, '1:1:5'));
  const countRewards = (): number | undefined => mails.getMailMap().get(19)?.rewardList.itemCount;
  expect(countRewards()).toBe(1);
  kit.push(16, 9, mail(19, 0, '1:1:5#1:2:3'));
  expect(countRewards()).toBe(2);
  kit.push(16, 9, null);
  kit.push(16, 77, null);
  expect(events).toEqual(['GME_mailAdded', 'GME_mailUpdated', 'GME_mailDeleted'] as const);
  mails.readMails(Array.from({ length: 45 }, (_, i) => i));
  expect(kit.sent[0].request.mailIds).toHaveLength(30);
});
