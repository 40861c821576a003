import { expect, it, vi } from 'vitest';
import { startClient } from '../../../../server/testing/client';
import { createTestGame } from '../../../../server/testing/game';
import { click, openScreens } from '../../../../server/testing/screens';
import { BonusWrapper } from '../../../base/bonus';
import { ModuleOpenData } from '../../../data/featureData';
import { FeatureId } from '../../../data/features';
import { ModeType } from '../../../data/modeType';
import { Level } from '../../../data/storedValues';
import { DefaultPanelOpenEffectDecorator } from '../../../framework/panels/panelDecorators';
import { DecoratorMgr } from '../../../projectCore/ui/decoratorMgr';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { serviceOf } from '../../registry/serviceMgr';
import { openFeature } from '../../services/moduleOpenService';
import type { LobbyMain } from '../../ui/Lobby';
import { PlatformUtils } from '../../utils/platformUtils';

DecoratorMgr.register(DefaultPanelOpenEffectDecorator);
const game = createTestGame();
const client = startClient(game);
openScreens(game);

it('shows new players when the month card and the stamina pass unlock', () => {
  const modules = GameModuleMgr.me;
  modules.openModule(FeatureId.Lobby);
  const { comp_monthcard, comp_permit } = modules.getModule<any>(FeatureId.Lobby).cntlr.ui as LobbyMain;
  const buttons = [
    [comp_monthcard, FeatureId.MonthCard],
    [comp_permit, FeatureId.PhysicalPermits],
  ] as const;
  for (const [button, id] of buttons) {
    click(button);
    expect([client.toasts.at(-1), modules.isOpen(id)]).toEqual([ModuleOpenData.getInfoById(id)!.show, false]);
  }
  game.change(({ player }) => player.set(Level.lastWonLevel, 12));
  client.wait();
  for (const [button, id] of buttons) {
    expect(button.img_lock.visible).toBe(false);
    click(button);
    expect(modules.isOpen(id)).toBe(true);
    modules.closeModuleAll();
  }
});

it('hides both if payments are unavailable, and announces no unlock level', () => {
  const canPay = vi.spyOn(PlatformUtils, 'curCanPay').mockReturnValue(false);
  const modules = GameModuleMgr.me;
  const { cntlr } = modules.getModule<any>(FeatureId.Lobby);
  const { comp_monthcard, comp_permit } = cntlr.ui as LobbyMain;
  cntlr.refreshModule();
  expect([comp_monthcard, comp_permit].map(({ isEffectivelyVisible }) => isEffectivelyVisible)).toEqual([
    false,
    false,
  ]);
  openFeature(FeatureId.MonthCard);
  expect(client.toasts.at(-1)).toBe('敬请期待');
  canPay.mockRestore();
});

/** Longer than the opening animation. */
const OPENING_FRAMES = 60;

it('is only drawn until a full-screen menu has opened, and again after the last one has closed', () => {
  const modules = GameModuleMgr.me;
  const { container } = modules.getModule<any>(FeatureId.Lobby).cntlr.view;
  const { Campaign, HeroTactics, LotteryShow, Mail, MineCave, Rank, Smithing, WeeklyTarget } = FeatureId;
  const opened = [Campaign, HeroTactics, MineCave, Rank, Smithing, WeeklyTarget, Mail, LotteryShow].map(
    (id) => {
      modules.openUntyped(id, id === LotteryShow ? new BonusWrapper() : undefined);
      const wasVisible = container.visible;
      client.frames(OPENING_FRAMES);
      const isVisible = container.visible;
      modules.closeModuleAll();
      return [wasVisible, isVisible, container.visible];
    },
  );
  const [coversLobby, showsLobby] = [
    [true, false, true],
    [true, true, true],
  ];
  expect(opened).toEqual([...Array(6).fill(coversLobby), showsLobby, showsLobby]);
});

it('stays hidden during a battle, also when a dialog above it closes', () => {
  const modules = GameModuleMgr.me;
  const battles = serviceOf('BattleEventService');
  const hasBattle = vi.spyOn(battles, 'hasBattleForeground').mockReturnValue(true);
  const { view, ui } = modules.getModule<any>(FeatureId.Lobby).cntlr;
  const isVisible = (): boolean => view.container.visible && ui.visible;
  battles.fire('BE_START_BATTLE_EVENT', { type: ModeType.chapter } as never);
  modules.openModule(FeatureId.Mail);
  modules.closeModule(FeatureId.Mail);
  const wasVisible = isVisible();
  hasBattle.mockRestore();
  battles.fire('BE_AFTER_END_BATTLE_EVENT', { isWin: true, isDefeat: false, battleId: 1 });
  expect([wasVisible, isVisible()]).toEqual([false, true]);
});
