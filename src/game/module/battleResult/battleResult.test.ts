import { expect, it } from 'vitest';
import { startClient } from '../../../../server/testing/client';
import { createTestGame } from '../../../../server/testing/game';
import { click, openScreens } from '../../../../server/testing/screens';
import { BonusWrapper } from '../../../base/bonus';
import { PLAYER_CAMP } from '../../../battle/define/camps';
import { FeatureId } from '../../../data/features';
import { diamonds } from '../../../data/items';
import { ChapterData } from '../../../data/levelData';
import { Level } from '../../../data/storedValues';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import type { BattleResultMain } from '../../ui/BattleResult';
import type { C_ItemB } from '../../ui/Common';

const game = createTestGame();
const client = startClient(game);
openScreens(game);

const RESULT = {
  type: 1,
  win: true,
  star: 3,
  endTime: 70_200,
  houseHpPer: 100,
  rewards: new BonusWrapper(),
  callback() {},
  rogueJobSkillCards: {},
  record: {},
};

it('shows the same battle time in the result and in the records of the level', () => {
  const userInfo = { userId: 1, nickname: '', headPortrait: '', headPortraitFrame: '' };
  const record = { userInfo, heroInfoList: [], star: 3, fightDuration: RESULT.endTime, battleForce: 1 };
  GameModuleMgr.me.openModule(FeatureId.BattleResult, RESULT);
  GameModuleMgr.me.openModule(FeatureId.LevelHelp, { fastestInfo: [record], minPowerInfo: [] });
  const [result, help] = [FeatureId.BattleResult, FeatureId.LevelHelp].map(
    (id) => GameModuleMgr.me.getModule<any>(id).cntlr.ui,
  );
  expect([result.txt_time.text, help.sp_strategy0.txt_time.text]).toEqual(['01:11', '01:11']);
  GameModuleMgr.me.closeModuleAll();
});

it('shows all rewards of the last level without scrolling', () => {
  const rewards = ChapterData.getChapterReward(Number.POSITIVE_INFINITY);
  GameModuleMgr.me.openModule(FeatureId.BattleResult, { ...RESULT, rewards });
  const { list_reward, list_hurt }: BattleResultMain = GameModuleMgr.me.getModule<any>(FeatureId.BattleResult)
    .cntlr.ui;
  const [row, panel] = [list_reward, list_hurt].map(({ node }) => node.getStageRect());
  const hiddenWidth = list_reward.scrollPane!.maxX;
  GameModuleMgr.me.closeModuleAll();
  expect([hiddenWidth, row.width <= panel.width]).toEqual([0, true]);
});

it('shows the doubled rewards even if another tab was open', () => {
  const rewards = diamonds(30);
  game.change(({ player }) => {
    player.set(Level.lastWonLevel, 10);
    player.state.battle = { id: 1, mode: 1, outcome: { rewards, winCamp: PLAYER_CAMP } };
  });
  GameModuleMgr.me.openModule(FeatureId.BattleResult, {
    ...RESULT,
    rewards: BonusWrapper.parseFromString(rewards, true),
  });
  client.wait();
  const ui: BattleResultMain = GameModuleMgr.me.getModule<any>(FeatureId.BattleResult).cntlr.ui;
  click(ui.btn_skill);
  expect(ui.list_reward.isEffectivelyVisible).toBe(false);
  click(ui.btn_doub);
  client.wait();
  expect(ui.list_reward.isEffectivelyVisible).toBe(true);
  expect((ui.list_reward.children[0] as C_ItemB).lb_num.text).toBe('60');
});
