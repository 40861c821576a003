// What "back" of a phone or a browser does in the game: it closes what lies on top.

import { PanelManager } from '../../framework/panels/panelManager';
import { dismissHostPanel } from '../../login/environment/hostPanel';
import { serviceOf } from '../framework/serviceMgr';
import { GuideMgr } from '../guide/guideMgr';

/** False when nothing is open: the next "back" leaves the game. */
export function closeTopmost(): boolean {
  // While the guide leads the player, "back" does nothing: he presses what the guide points at.
  if (dismissHostPanel() || GuideMgr.me.isBlocking || PanelManager.instance.back()) return true;
  const battles = serviceOf('BattleEventService');
  const isFighting = battles.hasBattleForeground();
  if (isFighting) battles.fire('BE_BACK');
  return isFighting;
}
