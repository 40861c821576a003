import { expect, it } from 'vitest';
import { startClient } from '../../../server/testing/client';
import { createTestGame } from '../../../server/testing/game';
import { openScreens } from '../../../server/testing/screens';
import { playerSetups } from '../../../tools/screens/players';
import { BonusWrapper } from '../../base/bonus';
import { DAY_MS } from '../../base/dateUtil';
import { FeatureId } from '../../data/features';
import { setTextureLoader } from '../../engine/display/textures';
import { PanelManager } from '../../framework/panels/panelManager';
import { GameModuleMgr } from '../registry/gameModuleMgr';
import { PopupModuleMgr } from './popupModuleMgr';

const modules = GameModuleMgr.me;
const pendingTextures: (() => void)[] = [];
const game = createTestGame();
game.change(playerSetups.midgame);
const client = startClient(game);
openScreens(game);
modules.openModule(FeatureId.Lobby);

it('an announced reward stays open when the connection is lost', () => {
  PopupModuleMgr.me.showAnnouncement(FeatureId.GetAward, BonusWrapper.parseFromString('2:5:3', true));
  PanelManager.instance.removeAll();
  expect(modules.isOpen(FeatureId.GetAward)).toBe(true);
  modules.closeModule(FeatureId.GetAward);
});

/** Closes one offer after another, and returns their number. */
function closeOffers(): number {
  let count = 0;
  for (client.frames(3); PopupModuleMgr.me.isShowingOffer; client.frames(3)) {
    modules.closeModule(PopupModuleMgr.me.headTask!.moduleId!);
    count++;
  }
  return count;
}
const result = { type: 1, rewards: new BonusWrapper(), rogueJobSkillCards: {}, record: {} };

it.each([
  {
    place: 'the result of a battle',
    leave: () => modules.openUntyped(FeatureId.BattleResult, result),
    comeBack: () => modules.closeModule(FeatureId.BattleResult),
  },
  {
    place: 'another page',
    leave: () => modules.openModule(FeatureId.Castle),
    comeBack: () => modules.openModule(FeatureId.Challenge),
  },
])('an offer that loads too late doesn’t cover $place, but opens afterwards', ({ leave, comeBack }) => {
  client.wait(DAY_MS);
  closeOffers();
  // The same offer returns after three days.
  client.wait(3 * DAY_MS);
  setTextureLoader((_url, done) => void pendingTextures.push(() => done(null)));
  PopupModuleMgr.me.startPopup();
  setTextureLoader((_url, done) => done(null));
  leave();
  for (const finishLoading of pendingTextures.splice(0)) finishLoading();
  const countWhileAway = closeOffers();
  comeBack();
  expect([countWhileAway, closeOffers() > 0, closeOffers()]).toEqual([0, true, 0]);
});
