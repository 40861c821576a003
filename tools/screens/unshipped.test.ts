// Tests screens that no button opens yet.

import { expect, it, vi } from 'vitest';
import { startClient } from '../../server/testing/client';
import { createTestGame, getLastLevel } from '../../server/testing/game';
import { click, loadPackages, openScreens } from '../../server/testing/screens';
import { FeatureId } from '../../src/data/features';
import { EquipmentSlots, Level } from '../../src/data/storedValues';
import { GameModuleMgr } from '../../src/game/registry/gameModuleMgr';
import { serviceOf } from '../../src/game/registry/serviceMgr';
import type { EquipSmithingMain } from '../../src/game/ui/EquipSmithing';
import type { HeroInfoMain } from '../../src/game/ui/HeroInfo';
import type { ChallengeRewardBox, LevelAwardMain } from '../../src/game/ui/LevelAward';
import type { PlayerInfoMain } from '../../src/game/ui/PlayerInfo';
import { ImagePathUtils } from '../../src/game/utils/imagePathUtils';
import { UNSHIPPED_DIR } from '../content/paths';
import { playerSetups } from './players';
import { idOf, screenVariantsOf, type UnshippedName } from './screenVariants';
import { addUnshippedScreens } from './unshipped';

const game = createTestGame();
game.change(playerSetups.endgame);
const client = startClient(game);
openScreens(game);
loadPackages(`${UNSHIPPED_DIR}/screens.bin`);
addUnshippedScreens();

const modules = GameModuleMgr.me;
function open<U>(name: UnshippedName, data?: unknown): U {
  modules.closeModuleAll();
  modules.openUntyped(idOf(name), data);
  client.wait();
  return modules.getModule<any>(idOf(name)).cntlr.ui;
}

it('claims the rewards of levels individually or all together', () => {
  const { comp_level: strip } = open<LevelAwardMain>('LevelAward');
  expect([strip.txt_level.text, strip.btn_left.visible, strip.img_ylq.visible]).toEqual([
    'd1g',
    false,
    false,
  ]);
  click((strip.list_reward.getCell(0) as ChallengeRewardBox).btn_reward);
  client.wait();
  expect(game.player.get(Level.claimedStarRewards(0))).toHaveLength(1);
  click(strip.btn_right);
  expect(strip.txt_level.text).toBe('d2g');
  click(strip.btn_gainall);
  client.wait();
  expect([serviceOf('LevelService').haveNoGetReward(false), strip.btn_gainall.grayed]).toEqual([false, true]);
  click(strip.btn_gainall);
  expect(client.toasts.at(-1)).toBe('没有奖励可领取');
  game.change(({ player }) => player.set(Level.lastWonLevel, getLastLevel() - 1));
  const lastLevel = open<LevelAwardMain>('LevelAward').comp_level;
  expect([lastLevel.txt_level.text, lastLevel.comp_star.img_0.grayed]).toEqual([`d${getLastLevel()}g`, true]);
});

it('upgrades the selected equipment', () => {
  open('Equip');
  const page = modules.getModule<any>(idOf('EquipSmithing')).cntlr.ui as EquipSmithingMain;
  click(page.list_equip.getCell(1)!);
  click(page.comp_info.btn_smithing);
  client.wait();
  const levels = [1, 2].map((slot) => game.player.get(EquipmentSlots.byId(slot)).equipmentLevel);
  expect([levels, page.comp_info.txt_curr.text]).toEqual([[1, 2], 'Lv.2']);
  game.change(({ player }) =>
    player.set(EquipmentSlots.byId(2), { ...player.get(EquipmentSlots.byId(2)), equipmentLevel: 60 }),
  );
  client.wait();
  expect(page.comp_info.ctrl.selectedState).toBe('maxLevel');
});

it('shows what the next level of a hero requires, and switches to other heroes', () => {
  const levelUp = vi.spyOn(serviceOf('HeroService'), 'levelUp').mockImplementation((_id, done) => done?.(0));
  const [first, second] = serviceOf('HeroService').currSelectTeamFormationHeroList;
  const ui = open<HeroInfoMain>('HeroInfo', first);
  expect(ui.ctrl.selectedState).toBe('needsQuality');
  click(ui.btn_r);
  expect(ui.lb_name.text).toBe(second.material.name);
  vi.spyOn(second, 'isMaxLevel', 'get').mockReturnValue(false);
  serviceOf('HeroService').fire('UP_HERO_DATA_UPDATE');
  click(ui.btn_lv_up);
  expect([levelUp.mock.calls[0][0], client.toasts.at(-1)]).toEqual([second.gId, '升级成功']);
  click(ui.btn_rebirth);
  expect(modules.isOpen(FeatureId.HeroRebirth)).toBe(true);
});

it('shows another player with their team', () => {
  const [screenVariant] = screenVariantsOf('PlayerInfo');
  modules.closeModuleAll();
  void screenVariant.openScreen!({ service: serviceOf, open: (id, data) => modules.openUntyped(id, data) });
  client.wait();
  const ui = modules.getModule<any>(idOf('PlayerInfo')).cntlr.ui as PlayerInfoMain;
  expect([ui.list_hero.numItems, ui.txt_id.text]).toEqual([8, `ID：${game.player.uid}`]);
  const stranger = open<PlayerInfoMain>('PlayerInfo', {
    userInfo: { nickName: '', level: 1, userUID: 9, headPortrait: '0', headPortraitFrame: '0' },
  });
  const headUrls = [stranger.img_head.url, stranger.img_headF.url];
  expect(headUrls).toEqual([ImagePathUtils.getHeadPath('101'), ImagePathUtils.getHeadFramePath('101')]);
});
