// A new player's first session on the screens: real battles, and the features that they unlock in the lobby.

import { expect, it, vi } from 'vitest';
import { PLAYER_CAMP } from '../../src/battle/define/camps';
import { FeatureId } from '../../src/data/features';
import { Attr } from '../../src/data/props';
import { Level, Teams } from '../../src/data/storedValues';
import { FloatTipsManager } from '../../src/framework/panels/floatTips';
import { LayerManager } from '../../src/framework/panels/layerManager';
import type { RoleAvatar } from '../../src/game/avatar/roleAvatar';
import { registerModeFactory } from '../../src/game/battle/modes';
import { PopupModuleMgr } from '../../src/game/popup/popupModuleMgr';
import { GameModuleMgr } from '../../src/game/registry/gameModuleMgr';
import { serviceOf } from '../../src/game/registry/serviceMgr';
import { RewardState } from '../../src/game/services/battle/levelService';
import { GuideMgr } from '../../src/game/tutorial/guideMgr';
import { TutorialOverlay } from '../../src/game/tutorial/overlay';
import type { BattleRoleHpComp } from '../../src/game/ui/BattleCore';
import type { BattleSkillButtonItem } from '../../src/game/ui/BattleUI';
import type { LobbyMain } from '../../src/game/ui/Lobby';
import type { PrivilegeCardMain } from '../../src/game/ui/PrivilegeCard';
import { ProtoSendHelper } from '../../src/projectCore/net/sendHelpers';
import { installBuiltContent } from '../../tools/battle/content';
import { grant } from '../rules/common/materials';
import { teamOf } from '../rules/common/strength';
import { startClient } from '../testing/client';
import { createTestGame } from '../testing/game';
import { click, openScreens } from '../testing/screens';

const PASSED_LEVEL = 5;
const FRAME_MS = 16;
/** Time until the last of three cards has appeared. */
const APPEAR_MS = 300;
const TAP_MS = 60;

for (const method of ['warn', 'error'] as const) vi.spyOn(console, method).mockImplementation(() => {});
installBuiltContent();
const game = createTestGame();
game.change(({ player }) => player.set(Level.lastWonLevel, PASSED_LEVEL));
const client = startClient(game);
openScreens(game, { loadsFiles: true });
registerModeFactory();
GameModuleMgr.me.openModule(FeatureId.Lobby);

const advance = (ms: number): void => client.frames(Math.ceil(ms / FRAME_MS));
async function fight(level: number) {
  const battles = serviceOf('BattleEventService');
  battles.requestBattle((done) => ProtoSendHelper.instance.MainLevelFightStart('', level, done));
  // Wait for the assets.
  await expect
    .poll(() => {
      client.wait();
      return battles.stage === 'fighting';
    })
    .toBe(true);
  const scene = battles.getCurBattleScene()!;
  const clock = scene.battleModel.getModel('clockModel')!;
  const ui = scene.battleModel.getModel('uiModel')!;
  return { scene, clock, ui: ui.getBattleUI()! };
}

it('the speed button offers the card for known levels, and speeds up battles once it is bought', async () => {
  const first = await fight(PASSED_LEVEL + 1);
  const showToast = vi.spyOn(FloatTipsManager.instance, 'addCustomTips').mockReturnValue();
  click(first.ui.btn_speed);
  expect(first.clock.getTimeScale()).toBe(1);
  expect(showToast).toHaveBeenCalledWith('通关且开通特权月卡后开启加速');
  first.scene.leaveBattle();
  client.wait();

  const knownLevel = await fight(PASSED_LEVEL);
  expect(knownLevel.clock.getTimeScale()).toBe(1);
  click(knownLevel.ui.btn_speed);
  expect(GameModuleMgr.me.isOpen(FeatureId.PrivilegeCard)).toBe(true);
  const { ui } = GameModuleMgr.me.getModule(FeatureId.PrivilegeCard)!.cntlr!;
  click((ui as PrivilegeCardMain).btn_buy);
  client.wait();
  expect(GameModuleMgr.me.isOpen(FeatureId.PrivilegeCard)).toBe(false);
  expect(knownLevel.clock.getTimeScale()).toBe(2);
});

it('a tap that starts before the last card has appeared picks none', async () => {
  const { scene, ui } = await fight(PASSED_LEVEL);
  const { pointer } = LayerManager.instance.stage;
  const cards = ui.comp_roguelike.list_card;
  /** Taps a card and returns the number of remaining ones. */
  const tapCard = (): number => {
    const { x, y, width, height } = cards.getChildAt(1)!.node.getStageRect();
    const middle = [x + width / 2, y + height / 2] as const;
    pointer.press(...middle);
    advance(TAP_MS);
    pointer.release(...middle);
    return cards.numItems;
  };
  advance(APPEAR_MS);
  expect(tapCard()).toBe(0);
  while (cards.numItems === 0) advance(FRAME_MS);
  advance(APPEAR_MS - TAP_MS);
  expect([tapCard(), tapCard()]).toEqual([3, 0]);
  scene.leaveBattle();
});

it('bars show the remaining cooldown of tactics, and the hit points of soldiers', async () => {
  game.change((context) => {
    grant(context, '7:9001:1');
    context.player.set(Teams.byId(0), { ...teamOf(context.player), skillList: [9001] });
  });
  const { scene, clock, ui } = await fight(PASSED_LEVEL);
  const cooldowns: number[] = [];
  // Until the tactic is ready, and before the battle pauses for the next cards.
  for (let i = 0; i < 50 && clock.getLogicTime() < 6000; i++) {
    advance(APPEAR_MS);
    const [card] = ui.comp_roguelike.list_card.children;
    const [tactic] = ui.list_skill.children as BattleSkillButtonItem[];
    if (card) click(card);
    else cooldowns.push(tactic.btn_skill.img_mask.fillAmount);
  }
  expect([cooldowns[0] > 0, cooldowns.at(-1)]).toEqual([true, 0]);
  expect(cooldowns).toEqual([...cooldowns].sort((a, b) => b - a));

  const soldiers = scene.battleModel.getModel('roleModel')!.aliveRolesOfCamp(PLAYER_CAMP);
  const soldier = soldiers.find((role) => !role.getInfo().isHouse)!;
  const info = soldier.getInfo();
  info.setBaseValue(Attr.hp, info.maxHp / 4);
  advance(5 * FRAME_MS);
  const [barNode] = (soldier.getAvatarProxy() as RoleAvatar).getLayer('layer_roleTopUI')!.children;
  expect((barNode.owner as BattleRoleHpComp).img_hp0.fillAmount).toBeCloseTo(info.hp / info.maxHp);
  scene.leaveBattle();
});

it('a feature whose announcement is interrupted still appears in the lobby', () => {
  const modules = GameModuleMgr.me;
  const opened = vi.spyOn(serviceOf('ModuleOpenService'), 'dispatchModuleOpen');
  const { comp_left_fun } = modules.getModule(FeatureId.Lobby)!.cntlr!.ui as LobbyMain;
  const countHidden = () => comp_left_fun.list_entry.children.filter(({ alpha }) => alpha === 0).length;
  modules.openModule(FeatureId.ModuleOpen, FeatureId.Task);
  expect(countHidden()).toBe(1);
  modules.closeModuleAll();
  advance(FRAME_MS);
  expect([countHidden(), opened.mock.calls.length]).toEqual([0, 1]);
});

it('the tutorial opens all chests, even if the player visits another screen between two of them', () => {
  const modules = GameModuleMgr.me;
  const shown = vi.spyOn(TutorialOverlay.prototype, 'show');
  for (const method of ['startPopup', 'showAnnouncement'] as const)
    vi.spyOn(PopupModuleMgr.me, method).mockReturnValue();
  game.change(({ player }) => player.set(Level.stars, Array(PASSED_LEVEL).fill(3)));
  modules.openModule(FeatureId.Lobby);
  GuideMgr.me.startup();
  GuideMgr.me.guideGroup(102);
  const chests = () => serviceOf('LevelService').getLevelRewardStatus(PASSED_LEVEL);
  for (const left of [3, 2, 1, 0]) {
    advance(1000);
    shown.mock.lastCall![0].onPress({ x: 0, y: 0 });
    client.wait();
    expect(chests().filter((state) => state === RewardState.claimable)).toHaveLength(left);
    modules.openModule(FeatureId.HeroRoot);
    modules.openModule(FeatureId.Challenge);
  }
});
