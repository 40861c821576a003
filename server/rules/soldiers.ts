// The mercenary camp, which offers three hidden cards at a time.

import { getSoldierRefreshMs } from '../../src/data/economy';
import { SoldierStoreData } from '../../src/data/featureData';
import { FeatureId } from '../../src/data/features';
import { SoldierStore } from '../../src/data/storedValues';
import { splitList } from '../../src/data/tables';
import { throwRequestError } from '../net/requestHandler';
import type { Player } from '../player/player';
import { grant, pay } from './common/materials';
import { requireFeature } from './common/modules';
import { pickByWeight } from './common/random';

const CARD_COUNT = 3;

interface Card {
  showFlag: boolean;
  buyFlag: boolean;
  reward: string;
  mercenaryCampId: number;
}

function drawCards(): Card[] {
  const rows = [...SoldierStoreData.goodsCfgs];
  return Array.from({ length: CARD_COUNT }, () => {
    const row = pickByWeight(rows);
    // Draw each card only once.
    rows.splice(rows.indexOf(row), 1);
    return { showFlag: false, buyFlag: false, reward: row.reward, mercenaryCampId: row.id };
  });
}
function requireCard(player: Player, index: number) {
  const cards = player.get(SoldierStore.goods);
  const card = cards[index] ?? throwRequestError(`no card ${index}`);
  return { cards, card };
}

export const soldierHandlers = requireFeature(FeatureId.SoldierStore, {
  RefreshMercenaryInfo({ player, now }) {
    if (now < player.get(SoldierStore.refreshTime) + getSoldierRefreshMs(player, now))
      throwRequestError('too early for new cards');
    player.set(SoldierStore.goods, drawCards());
    player.set(SoldierStore.refreshTime, now);
  },
  ShowMercenary({ player }, { rewardId: index }) {
    const { cards, card } = requireCard(player, index);
    if (card.showFlag) throwRequestError('already revealed');
    player.set(SoldierStore.goods, cards.with(index, { ...card, showFlag: true }));
    return { reward: '' };
  },
  HireMercenary(context, { rewardId: index }) {
    const { cards, card } = requireCard(context.player, index);
    const row = SoldierStoreData.getGoods(card.mercenaryCampId);
    if (!card.showFlag || card.buyFlag || !row) throwRequestError('not for hire');
    // Like the client, uses only the first item as the price.
    pay(context, splitList(row.needItems)[0]);
    context.player.set(SoldierStore.goods, cards.with(index, { ...card, buyFlag: true }));
    return { reward: grant(context, card.reward) };
  },
});
