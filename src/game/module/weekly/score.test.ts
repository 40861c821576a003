import { afterAll, beforeAll, expect, it } from 'vitest';
import { scoreOre } from '../../../../server/rules/weekly';
import { startClient } from '../../../../server/testing/client';
import { testGame } from '../../../../server/testing/game';
import { openScreens } from '../../../../server/testing/screens';
import { playerSetups } from '../../../../tools/film/players';
import { BonusWrapper } from '../../../base/bonus';
import { Weekly } from '../../../data/cells';
import { ModuleId } from '../../../data/features';
import { Item } from '../../../data/items';
import { MaterialType } from '../../../data/materialType';
import { PackKind } from '../../../data/products';
import { PanelManager } from '../../../framework/panels/panelManager';
import { GameModuleMgr } from '../../framework/gameModuleMgr';
import { PopupModuleMgr } from '../../popup/popupModuleMgr';
import type { WeeklyTargetScoreMain } from '../../ui/WeeklyTargetScore';

const BLOW_MS = 300;
const FRAME_MS = 16;
const SUN_IRON = `${MaterialType.ITEM}:${Item.sunIron}:1`;

let client: ReturnType<typeof startClient>;
let game: ReturnType<typeof testGame>;
beforeAll(() => {
  game = testGame();
  game.change(playerSetups.late);
  game.change(({ player }) => player.set(Weekly.activity, PackKind.mineWeek));
  client = startClient(game);
  openScreens(game);
});
afterAll(() => client.stop());

it('points of 40 blows go on in one tip, which holds up neither rewards nor "back"', () => {
  const modules = GameModuleMgr.me;
  const pass = (ms: number): void => client.frames(Math.ceil(ms / FRAME_MS));
  const seen = new Set<string>();
  for (let blow = 1; blow <= 40; blow++) {
    game.change((context) => scoreOre(context, SUN_IRON));
    expect(modules.isOpen(ModuleId.WeeklyTargetScore)).toBe(true);
    if (blow % 10 === 0) {
      PopupModuleMgr.me.showAnnouncement(ModuleId.GetAward, BonusWrapper.parseFromString(SUN_IRON, true));
      expect(modules.isOpen(ModuleId.GetAward)).toBe(true);
      PanelManager.instance.back();
      expect(modules.isOpen(ModuleId.GetAward)).toBe(false);
    }
    pass(BLOW_MS);
    const { c1, txt_name } = modules.getModule(ModuleId.WeeklyTargetScore)!.cntlr.ui as WeeklyTargetScoreMain;
    seen.add(`${txt_name.text} ${c1.selectedPage}`);
  }
  expect([...seen]).toEqual(['挖矿获得20积分 counting', '挖矿获得20积分 reached', '挖矿获得50积分 counting']);
  pass(2000);
  expect(modules.isOpen(ModuleId.WeeklyTargetScore)).toBe(false);
});
