// Random draws of heroes and gems. After a number of draws, a certain quality is guaranteed.

import { LotteryData, LotteryType } from '../../src/data/featureData';
import { FeatureId } from '../../src/data/features';
import { lowestGradeOf } from '../../src/data/qualities';
import type { LootTableItemRow } from '../../src/data/rows';
import { LotteryPools } from '../../src/data/storedValues';
import { byId, rowsOf, splitNumbers } from '../../src/data/tables';
import type { TransactionContext } from '../net/requestContext';
import { type RequestHandlers, throwRequestError } from '../net/requestHandler';
import type { Player } from '../player/player';
import { addTaskProgress, TaskType } from './common/counters';
import { countOf, grant, parseItems, pay } from './common/materials';
import { requireFeatureUnlocked } from './common/modules';
import { broadcastNotice, Notice } from './common/notices';
import { pickByWeight, pickRandom } from './common/random';
import { addHeroPoints } from './weekly';

const FEATURE_BY_POOL: Record<number, FeatureId> = {
  [LotteryType.Normal]: FeatureId.Lottery,
  [LotteryType.Treasure]: FeatureId.LotteryTreasure,
};
const MULTI_DRAW_COUNT = 10;
/** Heroes of this quality or a better one are announced to the zone. */
const LEGENDARY_QUALITY = 5;
const heroRow = byId('heroItems');

type LotteryRow = ReturnType<typeof LotteryData.idlotteryConfig> & {};

/** Takes tickets, and diamonds for missing ones. `isFirst` is only true for the player's first draw, if it is a single one. */
function payDraws(context: TransactionContext, row: LotteryRow, count: number, isFirst: boolean): void {
  // `cost1` is the price of one draw, and `cost2` of `MULTI_DRAW_COUNT`.
  const [ticket] = parseItems(count === 1 ? row.cost1 : row.cost2);
  const { materialType, materialId } = ticket;
  const ownedCount = countOf(context.player, materialType, materialId);
  // The first draw is free if the player has no tickets for it.
  if (isFirst && ownedCount < ticket.count) return;
  const usedTickets = Math.min(ownedCount, ticket.count);
  if (usedTickets > 0) pay(context, `${materialType}:${materialId}:${usedTickets}`);
  if (usedTickets < ticket.count) pay(context, row.price1, ticket.count - usedTickets);
}

/** Returns the cards that can be drawn. The first draw returns a hero that the player doesn't own yet. */
function getDrawableCards(player: Player, row: LotteryRow, isFirst: boolean): LootTableItemRow[] {
  const cards = rowsOf('itemsLibrary').filter(({ recruitID }) => recruitID === row.id);
  const newCards = cards.filter(({ itemId }) => {
    const [{ materialType, materialId }] = parseItems(itemId);
    return countOf(player, materialType, materialId) === 0;
  });
  return isFirst && newCards.length > 0 ? newCards : cards;
}

/**
 * Draws a loot table, which contains the cards of one quality, then one of its cards. `drawCounts` contains the number of
 * draws since each guaranteed loot table, or a better one, was last drawn. Better loot tables have higher IDs.
 */
function drawCard(row: LotteryRow, cards: LootTableItemRow[], drawCounts: Record<string, number>): string {
  const maxDrawCounts = splitNumbers(row.guarant);
  const guaranteedIds = splitNumbers(row.guarantItemsLibrary);
  for (const id of guaranteedIds) drawCounts[id] = (drawCounts[id] ?? 0) + 1;
  const lootTables = rowsOf('recruitLibrary').filter(
    (candidate) =>
      candidate.recruitID === row.id &&
      cards.some((card) => card.qualityLibraryID === candidate.qualityLibraryID),
  );
  const drawnId = pickByWeight(lootTables).qualityLibraryID;
  const dueIds = guaranteedIds.filter((id, i) => drawCounts[id] >= maxDrawCounts[i]);
  const bestId = Math.max(drawnId, ...dueIds);
  for (const id of guaranteedIds) if (id <= bestId) drawCounts[id] = 0;
  // Never empty: `cards` only lacks some of the pool's cards in the first draw, when no loot table is due.
  const bestCards = cards.filter(({ qualityLibraryID }) => qualityLibraryID === bestId);
  return pickRandom(bestCards).itemId;
}

/** Announces the best of the drawn heroes if it is legendary. */
function announceBestHero(context: TransactionContext, reward: string): void {
  const heroes = parseItems(reward).map(({ materialId }) => heroRow(materialId)!);
  const [bestHero] = heroes.sort((a, b) => b.quality - a.quality);
  if (bestHero.quality >= lowestGradeOf(LEGENDARY_QUALITY))
    broadcastNotice(context, Notice.HERO, bestHero.name);
}

export const lotteryHandlers = {
  Lottery(context, { lotteryType, count, adFlag }) {
    const { player } = context;
    const row = LotteryData.idlotteryConfig(lotteryType) ?? throwRequestError(`no pool ${lotteryType}`);
    requireFeatureUnlocked(player, FEATURE_BY_POOL[row.id]);
    if (count !== 1 && count !== MULTI_DRAW_COUNT) throwRequestError(`${count} draws at once`);
    const pool = player.get(LotteryPools.byId(row.id));
    if (pool.drawCount + count > row.limitTimes) throwRequestError('no more draws today');
    const isFirst = row.id === LotteryType.Normal && count === 1 && pool.totalDrawCount === 0;
    // After a rewarded ad, one draw is free.
    const isFree = adFlag === 1;
    if (isFree && (count > 1 || pool.freeDrawCount >= row.adv)) throwRequestError('no more ads today');
    if (!isFree) payDraws(context, row, count, isFirst);

    const drawableCards = getDrawableCards(player, row, isFirst);
    const guaranteeInfo = { ...pool.guaranteeInfo };
    const cards = Array.from({ length: count }, () => drawCard(row, drawableCards, guaranteeInfo));
    // Grant each card separately, because the client shows duplicates individually.
    const reward = cards.map((card) => grant(context, card)).join('#');
    player.set(LotteryPools.byId(row.id), {
      drawCount: pool.drawCount + count,
      freeDrawCount: pool.freeDrawCount + Number(isFree),
      totalDrawCount: pool.totalDrawCount + count,
      guaranteeInfo,
    });
    addTaskProgress(context, TaskType.recruit, count);
    if (row.id === LotteryType.Normal) {
      addHeroPoints(context, reward);
      announceBestHero(context, reward);
    }
    return { reward };
  },
} satisfies RequestHandlers;
