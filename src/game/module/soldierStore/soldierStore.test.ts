import { expect, it, vi } from 'vitest';
import { startClient } from '../../../../server/testing/client';
import { createTestGame } from '../../../../server/testing/game';
import { click, openScreens } from '../../../../server/testing/screens';
import { playerSetups } from '../../../../tools/screens/players';
import { FeatureId } from '../../../data/features';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { serviceOf } from '../../registry/serviceMgr';
import type { SoldierStoreMain } from '../../ui/SoldierStore';
import type { M_SoldierStoreCard } from './soldierStore';

const game = createTestGame();
game.change(playerSetups.endgame);
const client = startClient(game);
openScreens(game);

it('completes a purchase after the player has closed the store', () => {
  const service = serviceOf('SoldierStoreService');
  service.reqRefreshStore();
  service.reqOpenCard(0);
  service.showStore();
  client.wait();
  const ui: SoldierStoreMain = GameModuleMgr.me.getModule<any>(FeatureId.SoldierStore).cntlr.ui;
  const card = ui.list_card.getChildAt(0) as M_SoldierStoreCard;
  const buyCard = vi.spyOn(service, 'reqBuyCard').mockImplementation(() => {});
  click(card.btn_buy);
  GameModuleMgr.me.closeModule(FeatureId.SoldierStore);
  const [, onResponse] = buyCard.mock.lastCall!;
  expect(() => onResponse!(0, null!)).not.toThrow();
});
