import { expect, it } from 'vitest';
import { startClient } from '../../../server/testing/client';
import { createTestGame } from '../../../server/testing/game';
import { click, openScreens } from '../../../server/testing/screens';
import { FeatureId } from '../../data/features';
import { LevelData, LevelDirection } from '../../data/levelData';
import { Level } from '../../data/storedValues';
import { registerComponents } from '../../game/comp/componentCntlr';
import { GameModuleMgr } from '../../game/registry/gameModuleMgr';
import { serviceOf } from '../../game/registry/serviceMgr';
import type { ChapterRewardMain } from '../../game/ui/ChapterReward';
import type { LobbyMain } from '../../game/ui/Lobby';
import { chapterPanel, listChapters, M_LobbyCopyComp } from './chapterPanel';

const game = createTestGame();
const client = startClient(game);
openScreens(game);

it('shows the levels of a chapter, and grants its chest once', () => {
  const modules = GameModuleMgr.me;
  modules.openModule(FeatureId.Lobby);
  const { ui } = modules.getModule<any>(FeatureId.Lobby).cntlr as { ui: LobbyMain };
  expect(ui.comp_copy.visible).toBe(false);
  registerComponents(...chapterPanel);
  const panel = M_LobbyCopyComp.createInstance()!;
  ui.addChild(panel);
  const chapter = 1;
  const levels = LevelData.getLevelsByChapterId(chapter);
  const show = () =>
    panel.cntlr.refresh({
      chapter,
      levels,
      reward: serviceOf('LevelService').getChapterFinalRewardStatus(chapter),
    });
  game.change(({ player }) => player.set(Level.lastWonLevel, levels.at(-1)!.id));
  client.wait();
  show();
  const { btn_reward, img_Null, list_level, comp_chapter } = panel;
  expect([list_level.numItems, comp_chapter.lb_chapter.text]).toEqual([levels.length, 'd1z']);
  expect([btn_reward.comp_redPoint.visible, img_Null.visible]).toEqual([true, false]);
  click(btn_reward);
  client.wait();
  expect(modules.isOpen(FeatureId.GetAward)).toBe(true);
  show();
  expect([btn_reward.visible, img_Null.visible]).toEqual([false, true]);

  const { list_chapter, list_entry } = ui.comp_right_fun;
  const selected: number[] = [];
  const toggle = listChapters(ui.comp_right_fun, [1, 2], (id) => selected.push(id));
  toggle();
  expect([list_chapter.visible, list_entry.visible, list_chapter.numItems]).toEqual([true, false, 2]);
});

it('describes the reward of the displayed chapter: claimable, claimed or locked', () => {
  game.change(({ player }) => {
    player.set(Level.lastWonLevel, LevelData.getChapterMaxLevel(1)!.id);
    player.set(Level.claimedChapterRewards, []);
  });
  GameModuleMgr.me.openModule(FeatureId.ChapterReward, 1);
  client.wait();
  const { ui } = GameModuleMgr.me.getModule<any>(FeatureId.ChapterReward).cntlr as { ui: ChapterRewardMain };
  const texts = [ui.txt_next.text];
  for (const button of [ui.btn_reward, ui.btn_r]) {
    click(button);
    client.wait();
    texts.push(ui.txt_next.text);
  }
  expect(texts).toEqual(['章节大奖可以领取了', '章节大奖已领取', '还需通关10关，即可领取章节大奖']);
});

it('the arrows beside a level only have a badge for rewards of other levels', () => {
  game.change(({ player }) => {
    player.set(Level.lastWonLevel, 2);
    player.set(Level.stars, [3, 3]);
  });
  client.wait();
  const hasReward = (level: number): boolean[] =>
    [LevelDirection.earlier, LevelDirection.later].map((direction) =>
      serviceOf('LevelService').haveNoGetReward2(level, direction),
    );
  expect([1, 2, 3].map(hasReward)).toEqual([
    [false, true],
    [true, false],
    [true, false],
  ]);
});
