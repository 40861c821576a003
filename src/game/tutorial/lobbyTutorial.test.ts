import { expect, it } from 'vitest';
import { startClient } from '../../../server/testing/client';
import { createTestGame } from '../../../server/testing/game';
import { openScreens, pathOf, visibleObjectsIn } from '../../../server/testing/screens';
import { playerSetups } from '../../../tools/screens/players';
import { FeatureId } from '../../data/features';
import { PointerType } from '../../engine/display/pointer';
import type { UIObject } from '../../engine/ui/uiObject';
import { LayerManager } from '../../framework/panels/layerManager';
import { GameModuleMgr } from '../registry/gameModuleMgr';
import type { GuideMain } from '../ui/Guide';
import { GuideMgr } from './guideMgr';

const TOWER_GROUP = 106;
const modules = GameModuleMgr.me;
const game = createTestGame();
game.change(playerSetups.endgame);
const client = startClient(game);
openScreens(game);
modules.openModule(FeatureId.Lobby);
GuideMgr.me.startup();

const ui = () => LayerManager.instance.get2dLayerByType('newbie').children[0].owner as GuideMain;

/** Returns the first four characters of the text, or an empty string if no step is visible. */
function startTowerTutorial(page: FeatureId): string {
  modules.openUntyped(page);
  GuideMgr.me.guideGroup(TOWER_GROUP);
  client.frames(100);
  return GuideMgr.me.isGuideIng() ? ui().sp_tips.txt_tips.text.slice(0, 4) : '';
}

it.each([
  { page: 'Challenge', text: '深渊之塔' },
  { page: 'Adventure', text: '从「战役' },
  // The text would cover the heroes.
  { page: 'HeroRoot', text: '' },
] as const)('leads to the tower, starting on the page $page', ({ page, text }) => {
  expect(startTowerTutorial(FeatureId[page])).toBe(text);
});

const getBounds = (object: UIObject) => {
  const [start, end] = [object.localToGlobal(0, 0), object.localToGlobal(object.width, object.height)];
  return { left: start.x, top: start.y, right: end.x, bottom: end.y };
};

it('shows the whole hand at the bottom edge', () => {
  startTowerTutorial(FeatureId.Challenge);
  let bottom = 0;
  for (let frames = 0; frames < 60; frames++) {
    client.frames(1);
    bottom = Math.max(bottom, getBounds(ui().sp_hand.img_hand).bottom);
  }
  expect(bottom).toBeLessThanOrEqual(LayerManager.instance.logicHeight);
});

it('covers no button of the lobby with its text', () => {
  startTowerTutorial(FeatureId.Challenge);
  const text = getBounds(ui().sp_tips);
  const covered = [FeatureId.Lobby, FeatureId.Challenge]
    .flatMap((id) => visibleObjectsIn(modules.getModule(id)!.cntlr!.ui))
    .filter((object) => {
      const { left, top, right, bottom } = getBounds(object);
      const isCovered = left < text.right && right > text.left && top < text.bottom && bottom > text.top;
      return object.has(PointerType.CLICK) && isCovered;
    });
  expect(covered.map(pathOf)).toEqual([]);
});
