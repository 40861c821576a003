import { afterEach, expect, test, vi } from 'vitest';
import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { FeatureId } from '../../base/ids';
import { ModuleId } from '../../data/features';
import { AsyncLoadPanel } from '../../framework/panels/asyncPanels';
import { GameModuleMgr } from '../framework/gameModuleMgr';
import { ServiceKit } from '../services/testing/serviceKit';
import { PopupModuleMgr } from './popupModuleMgr';

afterEach(() => vi.restoreAllMocks());

test('news first, then the most important offer, the next after it was closed; none that refuses to open holds the rest', () => {
  const row = (id: FeatureId, push: string) => ({ id, push });
  const kit = new ServiceKit({
    moduleOpenSetting: [
      row(ModuleId.GiftDaily, '5'),
      row(ModuleId.FirstPay, '20'),
      row(ModuleId.LevelGift, '20'),
      row(ModuleId.GemGoblet, '9'),
      row(ModuleId.EntryReward, ''),
    ],
  });
  kit.closed.add(ModuleId.GemGoblet);
  for (const id of [
    ModuleId.GiftDaily,
    ModuleId.FirstPay,
    ModuleId.LevelGift,
    ModuleId.GemGoblet,
    ModuleId.EntryReward,
    ModuleId.PushGift,
  ])
    kit.fake(id, { needPopup: true, popupModule() {} });
  const battles = kit.fake(ModuleId.BattleEvent, {
    stage: 'over',
    hasBattleForeground: () => battles.stage !== 'none',
  });
  const research = kit.fake(ModuleId.FurnaceBattle, { hasEndedResearch: true });
  const open = new Set<FeatureId>();
  const shown: FeatureId[] = [];
  vi.spyOn(GameModuleMgr.me, 'isOpen').mockImplementation((id) => open.has(id));
  vi.spyOn(GameModuleMgr.me, 'openModule').mockImplementation((id) => {
    shown.push(id);
    if (id !== ModuleId.LevelGift) open.add(id);
    return true;
  });
  const close = (id: FeatureId): void => {
    open.delete(id);
    GameModuleMgr.me.fire('GME_closeModule', id);
    EnterFrameDispatcher.instance.tick(0);
  };

  PopupModuleMgr.me.startPopup();
  expect(shown).toEqual([]);
  battles.stage = 'none';
  PopupModuleMgr.me.startPopup();
  expect(shown).toEqual([]);

  research.hasEndedResearch = false;
  const panels: AsyncLoadPanel[] = [];
  class News extends AsyncLoadPanel {
    protected load(): void {
      panels.push(this);
    }
  }
  PopupModuleMgr.me.showAnnouncement(() => new News());
  // A battle begins before the panel is there.
  battles.stage = 'fighting';
  panels[0].dispose();
  EnterFrameDispatcher.instance.tick(0);
  expect(panels).toHaveLength(1);
  battles.stage = 'none';
  PopupModuleMgr.me.startPopup();
  expect([shown, panels.length]).toEqual([[], 2]);
  panels[1].dispose();
  EnterFrameDispatcher.instance.tick(0);
  // The gift that ends soon comes first, but has nothing to show. So the first payment follows.
  expect(shown).toEqual([10344]);
  close(ModuleId.Challenge);
  expect(shown).toEqual([10344]);
  close(ModuleId.FirstPay);
  expect(shown).toEqual([10344, 10348, 701]);
  close(ModuleId.GiftDaily);
  expect(PopupModuleMgr.me.hasTask).toBe(false);

  // What an offer has led to isn't covered by the next one, be it another page of the lobby.
  const home = { parentModuleID: ModuleId.Lobby, child: { moduleID: ModuleId.Challenge } };
  vi.spyOn(GameModuleMgr.me, 'getModule').mockReturnValue(home as never);
  PopupModuleMgr.me.startPopup();
  const seen = shown.length;
  const list = vi.spyOn(GameModuleMgr.me, 'getModuleList').mockReturnValue([ModuleId.Lobby, ModuleId.Shop]);
  close(ModuleId.FirstPay);
  const { hasTask, isShowingOffer } = PopupModuleMgr.me;
  expect([shown.length, hasTask, isShowingOffer]).toEqual([seen, true, false]);
  list.mockRestore();
  PopupModuleMgr.me.startPopup();
  while (PopupModuleMgr.me.hasTask) close(PopupModuleMgr.me.headTask!.moduleId!);
});

test('five rewards at once are shown one after another, each with its own things', () => {
  new ServiceKit({ moduleOpenSetting: [] });
  const shown: unknown[] = [];
  let open = false;
  vi.spyOn(GameModuleMgr.me, 'isOpen').mockImplementation(() => open);
  // An open window takes no new data.
  vi.spyOn(GameModuleMgr.me, 'openModule').mockImplementation((_id: unknown, data?: unknown) => {
    if (!open) shown.push(data);
    return (open = true);
  });
  for (let reward = 1; reward <= 5; reward++)
    PopupModuleMgr.me.showAnnouncement(ModuleId.GetAward, reward as never);
  for (let seen = 1; seen <= 5; seen++) {
    expect([shown.length, PopupModuleMgr.me.isShowingAnnouncement]).toEqual([seen, true]);
    open = false;
    GameModuleMgr.me.fire('GME_closeModule', ModuleId.GetAward);
    EnterFrameDispatcher.instance.tick(0);
  }
  expect(shown).toEqual([1, 2, 3, 4, 5]);
  expect(PopupModuleMgr.me.isShowingAnnouncement).toBe(false);
});
