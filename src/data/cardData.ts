// Access to the table of the cards that are offered during battles.

import type { CardRow } from './rows';
import { byId, cacheByTables, rowsOf, splitList } from './tables';

/** Special rule: the player may redraw an offer of cards once without a rewarded ad. */
export const EXTRA_REFRESH_RULE = 3;

/** One entry of `effect`, such as "3:501:2": type 3 with the values "501" and "2". */
interface CardEffect {
  effectType: number;
  value: string[];
}
interface CardEffects {
  cardType: number;
  effectList: CardEffect[];
  effectDic: Map<number, CardEffect>;
}
/** Values of `cardType`. */
export const CardKind = { hero: 0, heroLevel: 1, skill: 2 } as const;
/** Returns whether a card adds or improves a hero. All other cards are skills. */
export const isHeroCard = (cardType: number | string): boolean => Number(cardType) <= CardKind.heroLevel;
/**
 * Effects of a card. `effect` is "type:value:…#…". Without a hero, an effect applies to all heroes of the card's career.
 */
export const CardEffectType = {
  /** "0:hero" adds a hero to the battle. */
  hero: 0,
  /** "1:levels:hero" raises the battle level of a hero. */
  heroLevel: 1,
  /** "2:skill" adds a skill. */
  skill: 2,
  /** "3:skill:levels" raises the level of a skill. */
  skillLevel: 3,
  /** "5:count" sends more soldiers at a time. */
  dispatchNum: 5,
  /** "6:change:hero" changes the interval between soldiers, in basis points. */
  dispatchTime: 6,
  /** "7:skill" replaces the basic attack. */
  attack: 7,
  /** "8:parameter:amount:skill" adds to a parameter of a skill. Skill 0 is the basic attack. */
  skillParam: 8,
} as const;
const FIRST_SPECIAL_CARD = 10000;

function parseEffects({ cardType, effect }: CardRow): CardEffects {
  const effectList = splitList(effect).map((text) => {
    const [type, ...value] = text.split(':');
    return { effectType: Number(type), value };
  });
  return { cardType, effectList, effectDic: new Map(effectList.map((each) => [each.effectType, each])) };
}
const effectsByCard = cacheByTables(
  () => new Map(rowsOf('rogueOptionSetting').map((row) => [row.id, parseEffects(row)])),
);

/** Access to the cards that are offered during battles. */
export const BattleRogueData = {
  get rogueOptionCfgs() {
    return rowsOf('rogueOptionSetting');
  },
  getRogueOptionCfg: byId('rogueOptionSetting'),
  getRogueSpecialRuleCfg: byId('rogueSpecialRuleSetting'),
  getRougueHeroEffects: (id: number): CardEffects | null => effectsByCard().get(id) ?? null,
  /** Returns the hero of a card, or -1 if the card isn't about a single hero. */
  getRougueHeroId(id: number): number {
    const effects = BattleRogueData.getRougueHeroEffects(id);
    if (!effects || !isHeroCard(effects.cardType)) return -1;
    const effect = effects.effectList.findLast(({ effectType }) => effectType <= CardEffectType.heroLevel);
    return effect ? Number(effect.value.at(-1)) : -1;
  },
  getRogueOptionCfgByHeroId: (heroId: number) =>
    rowsOf('rogueOptionSetting').find(({ id }) => BattleRogueData.getRougueHeroId(id) === heroId),

  // All below is unused so far, meant for lists of the cards for one career, and of all special rules.
  get rogueSpecialRuleCfgs() {
    return rowsOf('rogueSpecialRuleSetting');
  },
  getRogueOptionCfgsByType: (job: number): CardRow[] =>
    rowsOf('rogueOptionSetting').filter(
      (row) =>
        row.id < FIRST_SPECIAL_CARD &&
        Boolean(row.combineDescription) &&
        !isHeroCard(row.cardType) &&
        Number(row.job) === Number(job),
    ),
};
