// Strategy of skilled simulated players: which card to pick, and when and where to use a tactic.

import { TacticTag } from '../../content/tables/skills';
import { BALANCE } from '../../content/world/balance';
import type { BattleScene } from '../../src/battle/core/scene/battleScene';
import { ENEMY_CAMP, PLAYER_CAMP } from '../../src/battle/define/camps';
import type { SceneHeroInfo } from '../../src/battle/define/info/sceneHeroInfo';
import type { SceneRoleInfo } from '../../src/battle/define/info/sceneRoleInfo';
import { CardKind } from '../../src/data/cardData';
import { getWeakerCareer, HOUSE } from '../../src/data/careers';
import { ChapterData } from '../../src/data/levelData';
import { heroGrade } from '../../src/data/qualities';
import { RoleData } from '../../src/data/roleData';
import type { CardRow } from '../../src/data/rows';
import { rowsOf, splitNumbers } from '../../src/data/tables';

// ---- Cards

/** Value of an additional hero. All values are the number of camp levels that would strengthen a team equally. */
const HERO_VALUE = 10;
/** Value of a hero's level. */
const HERO_LEVEL_VALUE = 1.5;
/** If all offered cards are worth less, the player refreshes the offer. */
const MIN_CARD_VALUE = 3;
/** Fraction of the best unlocked card's value that is added to a card. */
const UNLOCK_WEIGHT = 0.3;
/** Strength ratio between two successive qualities. Cards are rated with heroes of `REFERENCE_QUALITY`. */
const QUALITY_FACTOR = 1.18;
const REFERENCE_QUALITY = 4;
/** Factor for a hero whose career is already on the field, because cards of this career help both. */
const PAIR_BONUS = 1.15;

/** Rates a career against the monsters of a level, which players can see in advance. 1 is neutral. */
export function matchupScore(career: number, chapter: number): number {
  const enemies = [...ChapterData.getChapterRefreshCfgs(chapter).values()]
    .map(({ bornMonster }) => RoleData.getRoleCfg(bornMonster)!.type)
    .filter((type) => type < HOUSE);
  const weakFraction = enemies.filter((enemy) => getWeakerCareer(career) === enemy).length / enemies.length;
  const strongFraction = enemies.filter((enemy) => getWeakerCareer(enemy) === career).length / enemies.length;
  // Plus 40 % if all enemies are weak against the career, minus 40 % if all are strong against it.
  return 1 + 0.4 * (weakFraction - strongFraction);
}
/** Returns the rating of a card, or 0 if it hasn't been rated yet. */
const getCardValue = (card: number): number => BALANCE.cards[card] ?? 0;
/** Returns the value of the best card that this one unlocks, or 0. */
function getBestUnlockedValue(id: number): number {
  // Conditions look like "has_id==2102&&has_job==3". All IDs of these cards have four digits.
  const unlockedCards = rowsOf('rogueOptionSetting').filter(({ condition }) =>
    condition?.includes(`has_id==${id}`),
  );
  return Math.max(0, ...unlockedCards.map((card) => getCardValue(card.id)));
}

/** Returns the value of a card for the team in this battle. */
function rateCard(scene: BattleScene, card: CardRow): number {
  const heroes = scene.battleModel.getModel('heroModel');
  const { chapterId } = scene.battleModel.getModel('cardModel');
  const strengthOf = ({ job, quality }: SceneHeroInfo): number =>
    matchupScore(job, chapterId) * QUALITY_FACTOR ** (heroGrade(quality).quality - REFERENCE_QUALITY);
  const alliedHeroes = heroes.getAwakeJobHeros(PLAYER_CAMP, Number(card.job));
  if (card.cardType === CardKind.hero || card.cardType === CardKind.heroLevel) {
    // The icon of a hero's card has the hero's ID.
    const hero = heroes.getHero(Number(card.icon), PLAYER_CAMP);
    if (!hero) return 0;
    if (card.cardType === CardKind.heroLevel) return HERO_LEVEL_VALUE * strengthOf(hero);
    return HERO_VALUE * strengthOf(hero) * (alliedHeroes.length > 0 ? PAIR_BONUS : 1);
  }
  // Cards were rated in teams with two heroes of their career.
  const valueForTwoHeroes = getCardValue(card.id) + UNLOCK_WEIGHT * getBestUnlockedValue(card.id);
  const totalStrength = alliedHeroes.reduce((sum, ally) => sum + strengthOf(ally), 0);
  return (valueForTwoHeroes / 2) * totalStrength;
}

/** Returns the index of the best card, or -1 if the offer should be refreshed. Empty slots are undefined. */
export function pickBestCard(
  scene: BattleScene,
  cards: readonly (CardRow | undefined)[],
  canRefresh: boolean,
): number {
  const cardValues = cards.map((card) => (card ? rateCard(scene, card) : -1));
  const highestValue = Math.max(...cardValues);
  return canRefresh && highestValue < MIN_CARD_VALUE ? -1 : cardValues.indexOf(highestValue);
}

// ---- Tactics

/** Tactics are used if they hit at least this many enemies, and this fraction of all. */
const MIN_TARGETS = 3;
const MIN_TARGET_FRACTION = 0.2;
/** Enemies with more health than the average count more, but at most as this many. */
const MAX_WEIGHT = 3;
/** Enemies below this line are near the player's house, and count more. */
const DEFENCE_LINE_Y = 500;
const INTRUDER_WEIGHT = 1.5;
/** Healing is used if this fraction of the team's hit points is missing. */
const MIN_MISSING_HEALTH = 0.2;
/** Tactics that affect the whole team are used with at least this many soldiers. */
const MIN_SOLDIERS = 6;

const FIELD_CENTER = { x: 293, y: 459 };

const isSoldier = (info: SceneRoleInfo): boolean => !info.isHouse && !info.isLeader;

function isWorthHealing(allies: SceneRoleInfo[]): boolean {
  const missingHealth = allies.reduce((sum, { hp, maxHp }) => sum + 1 - hp / maxHp, 0);
  return allies.length >= MIN_SOLDIERS && missingHealth > MIN_MISSING_HEALTH * allies.length;
}

/** Returns the position of the enemy with the most enemies around it, or null if there are too few. */
function findBestArea(enemies: SceneRoleInfo[], diameter: number): { x: number; y: number } | null {
  let bestArea = { value: 0, x: 0, y: 0 };
  const averageHp = enemies.reduce((sum, { maxHp }) => sum + maxHp, 0) / enemies.length;
  for (const enemy of enemies) {
    const { x, y } = enemy.getPosition();
    let value = 0;
    for (const other of enemies) {
      const position = other.getPosition();
      const isHit = Math.hypot(position.x - x, position.y - y) < diameter / 2;
      if (!isHit) continue;
      value +=
        Math.min(MAX_WEIGHT, other.maxHp / averageHp) * (position.y > DEFENCE_LINE_Y ? INTRUDER_WEIGHT : 1);
    }
    if (value > bestArea.value) bestArea = { value, x, y };
  }
  const minValue = Math.max(MIN_TARGETS, MIN_TARGET_FRACTION * enemies.length);
  return bestArea.value >= minValue ? bestArea : null;
}

/** Returns the target position for a tactic, or null if it should be saved for later. */
export function findTacticTarget(scene: BattleScene, skillId: number): { x: number; y: number } | null {
  const roles = scene.battleModel.getModel('roleModel');
  const [allies, enemies] = [PLAYER_CAMP, ENEMY_CAMP].map((camp) =>
    roles
      .aliveRolesOfCamp(camp)
      .map((role) => role.getInfo())
      .filter(isSoldier),
  );
  const tags = splitNumbers(rowsOf('fightSkillBasicSetting').find(({ id }) => id === skillId)?.fightSkillTag);
  if (tags.includes(TacticTag.heal)) return isWorthHealing(allies) ? FIELD_CENTER : null;
  if (tags.includes(TacticTag.buff))
    return Math.min(allies.length, enemies.length) >= MIN_SOLDIERS ? FIELD_CENTER : null;
  // Diameter of the target area. Tactics without one affect the whole battlefield.
  const [diameter] = splitNumbers(rowsOf('skillBase').find(({ id }) => id === skillId)?.releaseRange);
  if (diameter) return findBestArea(enemies, diameter);
  return enemies.length >= 2 * MIN_TARGETS ? FIELD_CENTER : null;
}
