// The player's collection of cards: each one that was ever picked gives a reward once.

import { BattleRogueData } from '../../../src/game/data/levelData';
import { rowsOf } from '../../../src/game/data/tables';
import { type Rules, refuse } from '../../net/rules';
import type { Player } from '../../player/player';
import { countTask, TaskType } from '../ground/counters';
import { give } from '../ground/materials';
import { campLevel } from '../ground/strength';

const CARDS = 42;
const REWARDED = 20;
const PICKED = 30;
/** A list of ids goes on in the next cell when this one is full. */
const CELL_SIZE = 50;

function has(player: Player, from: number, card: number): boolean {
  for (let id = from; player.has(CARDS, id); id++)
    if (player.get<number[]>(CARDS, id, []).includes(card)) return true;
  return false;
}
function add(player: Player, from: number, card: number): void {
  let id = from;
  while (player.get<number[]>(CARDS, id, []).length >= CELL_SIZE) id++;
  player.set(CARDS, id, [...player.get<number[]>(CARDS, id, []), card]);
}

export const cardRules: Rules = {
  SecretScriptRogueEventPick(turn, { rogueEventId }) {
    if (!BattleRogueData.getRogueOptionCfg(rogueEventId)) refuse(`no card ${rogueEventId}`);
    countTask(turn, TaskType.pickCards);
    if (!has(turn.player, PICKED, rogueEventId)) add(turn.player, PICKED, rogueEventId);
  },

  SecretScriptRogueEventReward(turn, { rogueEventId }) {
    const { player } = turn;
    const row = rowsOf('scriptSetting').find((each) => Number(each.rogueSkillId) === rogueEventId);
    if (!row || !has(player, PICKED, rogueEventId)) refuse(`card ${rogueEventId} was never picked`);
    if (has(player, REWARDED, rogueEventId)) refuse(`the reward of card ${rogueEventId} is taken`);
    const [camp, level] = row.unLock.split(':').map(Number);
    if (level > 0 && campLevel(player, camp) < level) refuse(`card ${rogueEventId} is locked`);
    add(player, REWARDED, rogueEventId);
    return { rewards: give(turn, row.reward) };
  },
};
