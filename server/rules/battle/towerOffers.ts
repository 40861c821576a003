// Cards that are picked before a floor of the tower: those that the heroes of the run could be offered in a battle.

import { MD5 } from '../../../src/base/md5';
import { randByWeight, randomFrom } from '../../../src/base/randomUtil';
import type { BattleModel } from '../../../src/battle/core/scene/battleModel';
import { PLAYER } from '../../../src/battle/define/camps';
import { RogueBuildCardsMgr, RogueCardData } from '../../../src/battle/model/rogue/rogueCards';
import { HeroData } from '../../../src/data/heroData';
import { BattleRogueData } from '../../../src/data/levelData';

const CARDS_PER_OFFER = 3;

const namesHero = (card: number, hero: number): boolean => BattleRogueData.getRougueHeroId(card) === hero;

/** The card that brings the hero onto the field. */
export const summonCardOf = (hero: number): number =>
  BattleRogueData.getRogueOptionCfgByHeroId(hero)?.id ?? hero;

/** A whole number that is always the same for the same words. */
export const seedFrom = (...words: readonly unknown[]): number =>
  Number.parseInt(MD5.hex_md5(words.join()).slice(0, 8), 16);

/** The same seed gives the same cards. */
export function drawCards(
  heroes: readonly number[],
  learnt: readonly number[],
  picked: readonly number[],
  seed: number,
): number[] {
  const random = randomFrom(seed);
  const cards = new RogueCardData();
  cards.init(learnt, PLAYER);
  for (const id of [...heroes.map(summonCardOf), ...picked]) {
    cards.addCardUsedNum(PLAYER, id, 1);
    const group = BattleRogueData.getRogueOptionCfg(id)?.group;
    if (group !== undefined) cards.setGroupUsedNum(PLAYER, group);
  }
  // All heroes of the run are awake from the start.
  const careers = heroes.map((id) => HeroData.getHeroCfg(id)?.heroType);
  const awake = {
    getAwakedNum: () => heroes.length,
    isAwakedJob: (_camp: number, career: number) => careers.includes(career),
    isAwakeHero: (id: number) => heroes.includes(id),
    getHero: (id: number) =>
      heroes.includes(id)
        ? { battleLevel: 1 + picked.filter((card) => namesHero(card, id)).length }
        : undefined,
  };
  const building = new RogueBuildCardsMgr(cards);
  building.setBattleModel({ getModel: () => awake } as unknown as BattleModel);
  const left = [...building.buildCardPool(false, PLAYER)];
  const offer: number[] = [];
  while (offer.length < CARDS_PER_OFFER && left.length > 0) {
    const at = randByWeight(
      left.map(({ weight }) => weight),
      () => random.nextFloat(),
    );
    offer.push(...left.splice(Math.max(at, 0), 1).map(({ id }) => id));
  }
  return offer;
}
