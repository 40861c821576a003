import { afterEach, expect, test, vi } from 'vitest';
import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import { FeatureId } from '../../data/features';
import { AsyncLoadPanel } from '../../framework/panels/asyncPanels';
import { GameModuleMgr } from '../registry/gameModuleMgr';
import { ServiceKit } from '../services/testing/serviceKit';
import { PopupModuleMgr } from './popupModuleMgr';

afterEach(() => vi.restoreAllMocks());

test('announcements come first, then offers by priority, and offers that do not open are skipped', () => {
  const row = (id: FeatureId, push: string) => ({ id, push });
  const kit = new ServiceKit({
    moduleOpenSetting: [
      row(FeatureId.GiftDaily, '5'),
      row(FeatureId.FirstPay, '20'),
      row(FeatureId.LevelGift, '20'),
      row(FeatureId.GemGoblet, '9'),
      row(FeatureId.EntryReward, ''),
    ],
  });
  kit.lockedFeatures.add(FeatureId.GemGoblet);
  for (const id of [
    FeatureId.GiftDaily,
    FeatureId.FirstPay,
    FeatureId.LevelGift,
    FeatureId.GemGoblet,
    FeatureId.EntryReward,
    FeatureId.PushGift,
  ])
    kit.fakeService(id, { needPopup: true, popupModule() {} });
  const battles = kit.fakeService(FeatureId.BattleEvent, {
    stage: 'over',
    hasBattleForeground: () => battles.stage !== 'none',
  });
  const research = kit.fakeService(FeatureId.FurnaceBattle, { hasEndedResearch: true });
  const openIds = new Set<FeatureId>();
  const openedIds: FeatureId[] = [];
  vi.spyOn(GameModuleMgr.me, 'isOpen').mockImplementation((id) => openIds.has(id));
  vi.spyOn(GameModuleMgr.me, 'openModule').mockImplementation((id) => {
    openedIds.push(id);
    if (id !== FeatureId.LevelGift) openIds.add(id);
    return true;
  });
  const close = (id: FeatureId): void => {
    openIds.delete(id);
    GameModuleMgr.me.fire('GME_closeModule', id);
    EnterFrameDispatcher.instance.tick(0);
  };

  PopupModuleMgr.me.startPopup();
  expect(openedIds).toEqual([]);
  battles.stage = 'none';
  PopupModuleMgr.me.startPopup();
  expect(openedIds).toEqual([]);

  research.hasEndedResearch = false;
  const panels: AsyncLoadPanel[] = [];
  class AnnouncementPanel extends AsyncLoadPanel {
    protected load(): void {
      panels.push(this);
    }
  }
  PopupModuleMgr.me.showAnnouncement(() => new AnnouncementPanel());
  // A battle starts before the panel has loaded.
  battles.stage = 'fighting';
  panels[0].dispose();
  EnterFrameDispatcher.instance.tick(0);
  expect(panels).toHaveLength(1);
  battles.stage = 'none';
  PopupModuleMgr.me.startPopup();
  expect([openedIds, panels.length]).toEqual([[], 2]);
  panels[1].dispose();
  EnterFrameDispatcher.instance.tick(0);
  // The limited-time gift comes first, but has nothing to show. So the first payment follows.
  expect(openedIds).toEqual([10344]);
  close(FeatureId.Challenge);
  expect(openedIds).toEqual([10344]);
  close(FeatureId.FirstPay);
  expect(openedIds).toEqual([10344, 10348, 701]);
  close(FeatureId.GiftDaily);
  expect(PopupModuleMgr.me.hasTask).toBe(false);

  // The next offer doesn't cover the page to which the last one has led, not even in the lobby.
  const lobby = { parentModuleID: FeatureId.Lobby, child: { moduleID: FeatureId.Challenge } };
  vi.spyOn(GameModuleMgr.me, 'getModule').mockReturnValue(lobby as never);
  PopupModuleMgr.me.startPopup();
  const previousCount = openedIds.length;
  const moduleList = vi
    .spyOn(GameModuleMgr.me, 'getModuleList')
    .mockReturnValue([FeatureId.Lobby, FeatureId.Shop]);
  close(FeatureId.FirstPay);
  const { hasTask, isShowingOffer } = PopupModuleMgr.me;
  expect([openedIds.length, hasTask, isShowingOffer]).toEqual([previousCount, true, false]);
  moduleList.mockRestore();
  PopupModuleMgr.me.startPopup();
  while (PopupModuleMgr.me.hasTask) close(PopupModuleMgr.me.headTask!.moduleId!);
});

test('five rewards at once are shown one after another, each with its own items', () => {
  new ServiceKit({ moduleOpenSetting: [] });
  const shown: unknown[] = [];
  let isOpen = false;
  vi.spyOn(GameModuleMgr.me, 'isOpen').mockImplementation(() => isOpen);
  // An open dialog ignores new data.
  vi.spyOn(GameModuleMgr.me, 'openModule').mockImplementation((_id: unknown, data?: unknown) => {
    if (!isOpen) shown.push(data);
    return (isOpen = true);
  });
  for (let reward = 1; reward <= 5; reward++)
    PopupModuleMgr.me.showAnnouncement(FeatureId.GetAward, reward as never);
  for (let count = 1; count <= 5; count++) {
    expect([shown.length, PopupModuleMgr.me.isShowingAnnouncement]).toEqual([count, true]);
    isOpen = false;
    GameModuleMgr.me.fire('GME_closeModule', FeatureId.GetAward);
    EnterFrameDispatcher.instance.tick(0);
  }
  expect(shown).toEqual([1, 2, 3, 4, 5]);
  expect(PopupModuleMgr.me.isShowingAnnouncement).toBe(false);
});
