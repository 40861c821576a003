import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { DateUtil } from '../../../base/dateUtil';
import { EnterFrameDispatcher } from '../../../base/enterFrameDispatcher';
import { gameState } from '../../../data/gameState';
import { ActivityData } from '../../../data/shopData';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { ServiceKit } from '../testing/serviceKit';
import { AllActivityOpenService } from './activityOpenService';
import { PermitsService, PermitsRewardState as State } from './permitsService';
import { PushGiftService } from './timedPacks';

const NOW = 1_000_000;
beforeEach(() => {
  vi.useFakeTimers({ now: NOW });
  vi.spyOn(DateUtil, 'getServerTimeInMs').mockImplementation(() => Date.now());
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test('the pass: progress raises the level, and each level pays on the owned tracks', () => {
  const kit = new ServiceKit(
    {
      energyPassportBasic: [{ groupID: 1, resetNeed: '9:30', resetTimes: 1 }],
      energyPassportActivityId: [
        { id: 1, group: 1, shopProductID: 0 },
        { id: 2, group: 1, shopProductID: 70 },
      ],
      energyPassportReward: [10, 25, 45].map((need, i) => ({
        id: i + 1,
        groupID: 1,
        level: i + 1,
        needNum: String(need),
      })),
    },
    { 14: { 9: 30 }, 203: { 1: { passportRewardInfo: { 1: 2 } } } },
  );
  const pass = kit.start(new PermitsService());
  const info = () => pass.getGroupInfo(1)!;
  expect(info()).toMatchObject({ level: 2, currvalue: 5, maxvalue: 20, red: false, canReset: false });
  expect(Object.values(info().rewardState[2])).toEqual([State.Lock, State.Lock, State.Lock]);
  kit.push(203, 1, { passportActiveList: [2], passportRewardInfo: { 1: 2, 2: 1 } });
  expect(Object.values(info().rewardState[2])).toEqual([State.Getted, State.CanGet, State.Unlock]);
  kit.push(14, 9, 75);
  expect(info()).toMatchObject({ level: 3, isMax: true, maxvalue: 30, canReset: true, freeComplete: false });
  kit.push(203, 1, { resetCount: 1, passportRewardInfo: { 1: 3 } });
  expect(info()).toMatchObject({ canReset: false, freeComplete: true, red: false });
  kit.push(14, 9, 0);
  expect(info()).toMatchObject({ level: 0, currvalue: 0, maxvalue: 10 });
});

test('a new gift opens immediately or waits for the lobby, and fires an event when it ends', () => {
  gameState.canPay = () => true;
  const kit = new ServiceKit({
    pushGiftSetting: [
      { id: 1, pushType: 1 },
      { id: 2, pushType: 5 },
    ],
  });
  const openModule = vi.spyOn(GameModuleMgr.me, 'openModule').mockReturnValue(true);
  const gifts = kit.start(new PushGiftService());
  const gift = (packageId: number, durationMs: number) => ({ packageId, packageEndTime: NOW + durationMs });
  kit.push(209, 1, gift(1, 5000));
  kit.push(209, 1, gift(1, 6000));
  expect(openModule.mock.calls).toEqual([[10354, 1]]);
  kit.push(209, 2, gift(2, 9000));
  expect([openModule.mock.calls.length, gifts.needPopup]).toEqual([1, true]);
  gifts.popupModule();
  expect([openModule.mock.lastCall, gifts.needPopup]).toEqual([[10354, 2], true]);
  gifts.onPopupOpened();
  expect(gifts.needPopup).toBe(false);

  const ends: number[] = [];
  gifts.on('GIFT_INFO_CHANGE', () => ends.push(Date.now() - NOW));
  // The server's clock is set back before the third tick.
  for (const [second, time] of [5500, 6500, 5700, 5900, 6100, 9100].entries()) {
    vi.setSystemTime(NOW + time);
    EnterFrameDispatcher.instance.tick(NOW + 1000 * (second + 1));
  }
  expect([ends, gifts.canOpenModule()]).toEqual([[6500, 5700, 6100, 9100], false]);
});

test('a pack in the initial data is offered in the lobby, but not again after a reload', () => {
  const login = (): PushGiftService => {
    const kit = new ServiceKit(
      { pushGiftSetting: [{ id: 3, pushType: 5 }] },
      {
        209: { 3: { packageId: 3, packageEndTime: NOW + 5000 } },
      },
    );
    return kit.start(new PushGiftService());
  };
  const gifts = login();
  expect([gifts.needPopup, login().needPopup]).toEqual([true, true]);
  gifts.onPopupOpened();
  expect(login().needPopup).toBe(false);
});

test('an activity fires events when it appears, opens and closes', () => {
  const times = {
    severOpenTime: 40_000,
    severCloseTime: 100_000,
    clientOpenTime: 40_000,
    clientCloseTime: 100_000,
  };
  const row = {
    ...times,
    id: 990,
    openType: 3,
    type: '',
    severOpen: 1,
    clientDisplayBegin: 1,
    clientDisplayEnd: 10 ** 6,
  };
  const kit = new ServiceKit({ activityOpenTimeSetting: [{ ...row, isLoop: 0 }] });
  ActivityData.init();
  vi.setSystemTime(DateUtil.getCurWeekZeroTime() + 5000);
  const watcher = kit.start(new AllActivityOpenService());
  const events: unknown[] = [];
  watcher.on('AOE_NEW_ACT_CAN_SHOW', ({ data }) => events.push(data));
  watcher.on('AOE_ACT_STATUS_CHANGE', ({ data }) => events.push([data.entryChanged, data.realOpenChanged]));
  const states = [0, 1, 2, 3].map(() => {
    vi.advanceTimersByTime(30_000);
    watcher.onEnterFrame();
    return [watcher.canShowMainBtn(990), watcher.isOpeningShowNow(990), watcher.isOpeningNow(990)];
  });
  expect(states).toEqual([
    [true, false, false],
    [true, true, true],
    [true, true, true],
    [true, false, false],
  ]);
  expect(events).toEqual([{ actType: 990 }, [false, true], [false, true]]);
});
