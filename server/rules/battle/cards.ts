// The player's card collection. Each card that was picked in a battle grants a reward once.

import { castleFeatures } from '../../../src/data/features';
import { CARDS_PER_LIST, CardCollection } from '../../../src/data/storedValues';
import { campLevel } from '../../../src/data/strength';
import { rowsOf } from '../../../src/data/tables';
import type { RequestContext } from '../../net/requestContext';
import { type RequestHandlers, throwRequestError } from '../../net/requestHandler';
import type { Player } from '../../player/player';
import { addTaskProgress, TaskType } from '../common/counters';
import { grant } from '../common/materials';
import { requireFeatureUnlocked } from '../common/modules';

type CardLists = typeof CardCollection.picked;

function isInCollection(player: Player, lists: CardLists, card: number): boolean {
  for (let i = 0; player.has(lists(i)); i++) if (player.get(lists(i)).includes(card)) return true;
  return false;
}
function addCard(player: Player, lists: CardLists, card: number): void {
  let i = 0;
  while (player.get(lists(i)).length >= CARDS_PER_LIST) i++;
  player.set(lists(i), [...player.get(lists(i)), card]);
}

export function addToCollection(context: RequestContext, cards: readonly number[]): void {
  addTaskProgress(context, TaskType.pickCards, cards.length);
  for (const card of cards)
    if (!isInCollection(context.player, CardCollection.picked, card))
      addCard(context.player, CardCollection.picked, card);
}

export const cardHandlers = {
  /** Does nothing, because the replay of the battle reports the picked cards. */
  SecretScriptRogueEventPick() {},

  SecretScriptRogueEventReward(context, { rogueEventId }) {
    const { player } = context;
    const row = rowsOf('scriptSetting').find((candidate) => Number(candidate.rogueSkillId) === rogueEventId);
    if (!row || !isInCollection(player, CardCollection.picked, rogueEventId))
      throwRequestError(`card ${rogueEventId} was never picked`);
    if (isInCollection(player, CardCollection.rewarded, rogueEventId))
      throwRequestError(`the reward of card ${rogueEventId} is taken`);
    requireFeatureUnlocked(player, castleFeatures[row.job]);
    const [camp, level] = row.unLock.split(':').map(Number);
    if (level > 0 && campLevel(player, camp) < level) throwRequestError(`card ${rogueEventId} is locked`);
    addCard(player, CardCollection.rewarded, rogueEventId);
    return { rewards: grant(context, row.reward) };
  },
} satisfies RequestHandlers;
