// Handles the back button of phones and browsers.

import { PanelManager } from '../../framework/panels/panelManager';
import { dismissPageDialog } from '../../login/environment/pageDialog';
import { serviceOf } from '../registry/serviceMgr';
import { GuideMgr } from '../tutorial/guideMgr';

/** Closes the topmost screen or dialog. Returns false if none is open, so that the next "back" leaves the game. */
export function closeTopmost(): boolean {
  // The tutorial ignores "back" while the player can only tap what it points at.
  if (dismissPageDialog() || GuideMgr.me.isBlocking || PanelManager.instance.handleBackButton()) return true;
  const battleService = serviceOf('BattleEventService');
  const isFighting = battleService.hasBattleForeground();
  if (isFighting) battleService.fire('BACK_PRESSED');
  return isFighting;
}
