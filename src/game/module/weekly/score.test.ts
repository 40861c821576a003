import { expect, it } from 'vitest';
import { addOrePoints } from '../../../../server/rules/weekly';
import { startClient } from '../../../../server/testing/client';
import { createTestGame } from '../../../../server/testing/game';
import { openScreens } from '../../../../server/testing/screens';
import { playerSetups } from '../../../../tools/screens/players';
import { BonusWrapper } from '../../../base/bonus';
import { FeatureId } from '../../../data/features';
import { Item } from '../../../data/items';
import { MaterialType } from '../../../data/materialType';
import { WeeklyTargetKind } from '../../../data/products';
import { WeeklyTarget } from '../../../data/storedValues';
import { PanelManager } from '../../../framework/panels/panelManager';
import { PopupModuleMgr } from '../../popup/popupModuleMgr';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import type { WeeklyTargetScoreMain } from '../../ui/WeeklyTargetScore';

const HIT_MS = 300;
const FRAME_MS = 16;
const SUN_IRON = `${MaterialType.ITEM}:${Item.sunIron}:1`;

const game = createTestGame();
game.change(playerSetups.endgame);
game.change(({ player }) => player.set(WeeklyTarget.targetId, WeeklyTargetKind.mine));
const client = startClient(game);
openScreens(game);

it('adds up the points of 40 hits in one message, which blocks neither rewards nor "back"', () => {
  const modules = GameModuleMgr.me;
  const advanceTime = (ms: number): void => client.frames(Math.ceil(ms / FRAME_MS));
  const messages = new Set<string>();
  for (let hit = 1; hit <= 40; hit++) {
    game.change((context) => addOrePoints(context, SUN_IRON));
    expect(modules.isOpen(FeatureId.WeeklyTargetScore)).toBe(true);
    if (hit % 10 === 0) {
      PopupModuleMgr.me.showAnnouncement(FeatureId.GetAward, BonusWrapper.parseFromString(SUN_IRON, true));
      expect(modules.isOpen(FeatureId.GetAward)).toBe(true);
      PanelManager.instance.handleBackButton();
      expect(modules.isOpen(FeatureId.GetAward)).toBe(false);
    }
    advanceTime(HIT_MS);
    const { c1, txt_name } = modules.getModule(FeatureId.WeeklyTargetScore)!.cntlr!
      .ui as WeeklyTargetScoreMain;
    messages.add(`${txt_name.text} ${c1.selectedState}`);
  }
  expect([...messages]).toEqual([
    '挖矿获得20积分 counting',
    '挖矿获得20积分 reached',
    '挖矿获得50积分 counting',
  ]);
  advanceTime(2000);
  expect(modules.isOpen(FeatureId.WeeklyTargetScore)).toBe(false);
});
