// "Back" of a phone or a browser takes away what lies on top, not the game.
//
// For that the page is some steps ahead in its own history. Browsers pass over steps that were made without a touch: the
// next touch makes those that are missing, never the answer to "back". Firefox also passes over each step on which nothing
// was touched: every touch makes one more.

import { LayerManager } from '../../framework/panels/layerManager';
import { PanelManager } from '../../framework/panels/panelManager';
import { serviceOf } from '../framework/serviceMgr';
import { plainTip } from '../utils/tips';

/** So many times in a row. */
const STEPS = 10;
/** Browsers keep 50 pages, and those from before the game are among them. */
const MOST_STEPS = 30;

function goAhead(): void {
  let step = history.state ?? 0;
  if (step === MOST_STEPS) return;
  do history.pushState(++step, '');
  while (step < STEPS);
}

/** Whom the guide leads by the hand presses what it shows. */
const isLed = (): boolean =>
  LayerManager.instance.get2dLayerByType('newbie').children.some((one) => one.visible);

function onBack({ state }: PopStateEvent): void {
  const battles = serviceOf('BattleEventService');
  if (isLed() || PanelManager.instance.back()) return;
  if (battles.hasBattle) battles.fire('BE_BACK');
  else if (state) history.go(-state);
  else plainTip('再按一次离开游戏');
}

export function listenToBack(): void {
  // The title screen has been touched.
  goAhead();
  addEventListener('pointerup', goAhead);
  addEventListener('popstate', onBack);
}
