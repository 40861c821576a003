import { expect, it, vi } from 'vitest';
import { startClient } from '../../../../server/testing/client';
import { createTestGame } from '../../../../server/testing/game';
import { click, openScreens } from '../../../../server/testing/screens';
import { ModuleOpenData } from '../../../data/featureData';
import { FeatureId } from '../../../data/features';
import { Level } from '../../../data/storedValues';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { openFeature } from '../../services/moduleOpenService';
import type { LobbyMain } from '../../ui/Lobby';
import { PlatformUtils } from '../../utils/platformUtils';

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
