// Draws the cards that are offered before each floor of the tower, by the same rules as in battles.

import { MD5 } from '../../../src/base/md5';
import { createSeededRandom, randByWeight } from '../../../src/base/randomUtil';
import { PLAYER_CAMP } from '../../../src/battle/define/camps';
import {
  type CardModels,
  RogueBuildCardsMgr,
  RogueCardData,
} from '../../../src/battle/model/rogue/rogueCards';
import { BattleRogueData } from '../../../src/data/cardData';
import { HeroData } from '../../../src/data/heroData';

const CARDS_PER_OFFER = 3;

const belongsToHero = (card: number, hero: number): boolean => BattleRogueData.getRougueHeroId(card) === hero;

/** Returns the card that summons a hero. */
export const summonCardOf = (hero: number): number =>
  BattleRogueData.getRogueOptionCfgByHeroId(hero)?.id ?? hero;

/** Computes a deterministic seed from any values. */
export const seedFrom = (...values: readonly unknown[]): number =>
  Number.parseInt(MD5.hex_md5(values.join()).slice(0, 8), 16);

/** Lets the card rules treat the heroes of a run like those in a battle, where they are summoned ("awaked"). */
function createCardModels(heroes: readonly number[], pickedCards: readonly number[]): CardModels {
  const careers = heroes.map((id) => HeroData.getHeroCfg(id)?.heroType);
  /** Each of a hero's cards raises the hero's level. */
  const levelOf = (hero: number): number =>
    1 + pickedCards.filter((card) => belongsToHero(card, hero)).length;
  return {
    heroModel: {
      getAwakedNum: () => heroes.length,
      isAwakedJob: (_camp, career) => careers.includes(career),
      isAwakeHero: (id) => heroes.includes(id),
      getHero: (id) => (heroes.includes(id) ? { battleLevel: levelOf(id) } : undefined),
    },
    // Without a house, its health counts as full.
    roleModel: { getHouse: () => undefined },
  };
}

interface OfferOptions {
  /** Heroes of the run. */
  heroes: readonly number[];
  /** Cards that the player's camps have unlocked. */
  unlockedCards: readonly number[];
  pickedCards: readonly number[];
  seed: number;
}

/** Draws an offer. The same seed always returns the same cards. */
export function drawCards({ heroes, unlockedCards, pickedCards, seed }: OfferOptions): number[] {
  const random = createSeededRandom(seed);
  const cards = new RogueCardData();
  cards.init(unlockedCards, PLAYER_CAMP);
  for (const id of [...heroes.map(summonCardOf), ...pickedCards]) {
    cards.addCardUsedNum(PLAYER_CAMP, id, 1);
    const group = BattleRogueData.getRogueOptionCfg(id)?.group;
    if (group !== undefined) cards.setGroupUsedNum(PLAYER_CAMP, group);
  }
  const models = createCardModels(heroes, pickedCards);
  const poolBuilder = new RogueBuildCardsMgr(cards);
  poolBuilder.setBattleModel({ getModel: (name) => models[name] });
  // In battles, the first offer only contains heroes. Here, the run already has its heroes.
  const pool = [...poolBuilder.buildCardPool(/* heroOnly */ false, PLAYER_CAMP)];
  const offer: number[] = [];
  while (offer.length < CARDS_PER_OFFER && pool.length > 0) {
    const weights = pool.map(({ weight }) => weight);
    // The index is -1 if no card has a weight. Then the first card is offered.
    const index = Math.max(
      0,
      randByWeight(weights, () => random.nextFloat()),
    );
    offer.push(pool[index].id);
    pool.splice(index, 1);
  }
  return offer;
}
