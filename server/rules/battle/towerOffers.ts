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

/** Draws an offer. The same seed always returns the same cards. */
export function drawCards(
  heroes: readonly number[],
  unlockedCards: readonly number[],
  pickedCards: readonly number[],
  seed: number,
): number[] {
  const random = createSeededRandom(seed);
  const cards = new RogueCardData();
  cards.init(unlockedCards, PLAYER_CAMP);
  for (const id of [...heroes.map(summonCardOf), ...pickedCards]) {
    cards.addCardUsedNum(PLAYER_CAMP, id, 1);
    const group = BattleRogueData.getRogueOptionCfg(id)?.group;
    if (group !== undefined) cards.setGroupUsedNum(PLAYER_CAMP, group);
  }
  // The card rules ask the battle's hero model which heroes are summoned ("awaked"). Here, all heroes of the run are.
  const careers = heroes.map((id) => HeroData.getHeroCfg(id)?.heroType);
  const models: CardModels = {
    heroModel: {
      getAwakedNum: () => heroes.length,
      isAwakedJob: (_camp, career) => careers.includes(career),
      isAwakeHero: (id) => heroes.includes(id),
      getHero: (id) =>
        heroes.includes(id)
          ? { battleLevel: 1 + pickedCards.filter((card) => belongsToHero(card, id)).length }
          : undefined,
    },
    // Without a house, its health counts as full.
    roleModel: { getHouse: () => undefined },
  };
  const poolBuilder = new RogueBuildCardsMgr(cards);
  poolBuilder.setBattleModel({ getModel: (name) => models[name] });
  // In battles, the first offer only contains heroes. Here, the run already has its heroes.
  const pool = [...poolBuilder.buildCardPool(/* heroOnly */ false, PLAYER_CAMP)];
  const offer: number[] = [];
  while (offer.length < CARDS_PER_OFFER && pool.length > 0) {
    const index = randByWeight(
      pool.map(({ weight }) => weight),
      () => random.nextFloat(),
    );
    offer.push(...pool.splice(Math.max(index, 0), 1).map(({ id }) => id));
  }
  return offer;
}
