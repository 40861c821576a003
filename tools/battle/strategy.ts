// What a player who thinks makes of the screen: which card fits, and where a tactic is worth its wait.

import { Tag } from '../../content/tables/skills';
import { BALANCE } from '../../content/world/balance';
import type { BattleScene } from '../../src/battle/core/scene/battleScene';
import { ENEMY, PLAYER } from '../../src/battle/define/camps';
import type { SceneHeroInfo } from '../../src/battle/define/info/sceneHeroInfo';
import type { SceneRoleInfo } from '../../src/battle/define/info/sceneRoleInfo';
import type { RogueCard } from '../../src/battle/model/rogue/rogueCards';
import { HOUSE, strongAgainst } from '../../src/data/careers';
import { CardKind, ChapterData } from '../../src/data/levelData';
import { heroGrade } from '../../src/data/qualities';
import { RoleData } from '../../src/data/roleData';
import { rowsOf, splitNumbers } from '../../src/data/tables';

// ---- Cards

/**
 * Worth in levels of the camps, as it is weighed: of one more hero, and of a level of his. If the best card of an offer
 * is worth less than `MIN_CARD_VALUE`, other cards are asked for.
 */
const HERO = 10;
const LEVEL = 0.3;
const MIN_CARD_VALUE = 3;
/** A card that opens others is worth more, by this part of the best of them. */
const UNLOCK_SHARE = 0.3;
/** Each quality is so much stronger than the one before; things are weighed with heroes of the fourth. */
const QUALITY_FACTOR = 1.18;
const REFERENCE_QUALITY = 4;
/** A hero is worth more beside another one of his career, since its cards help both. */
const PAIR_BONUS = 1.15;

/** How well a career does against those whom the level's page shows. */
export function matchupScore(career: number, chapter: number): number {
  const foes = [...ChapterData.getChapterRefreshCfgs(chapter).values()]
    .map(({ bornMonster }) => RoleData.getRoleCfg(bornMonster)!.type)
    .filter((type) => type < HOUSE);
  const share = (test: (foe: number) => boolean): number => foes.filter(test).length / foes.length;
  return (
    1 + 0.4 * (share((foe) => strongAgainst(career) === foe) - share((foe) => strongAgainst(foe) === career))
  );
}
/** Nobody knows what a new card is worth until it is weighed. */
const cardValue = (card: number): number => BALANCE.cards[card] ?? 0;
/** The best card that this one opens. */
const bestUnlockedValue = (id: number): number =>
  rowsOf('rogueOptionSetting')
    .filter(({ condition }) => condition?.includes(`has_id==${id}`))
    .reduce((max, { id: next }) => Math.max(max, cardValue(next)), 0);

/** Place of the card that helps the most, or -1 for an offer that had better be dealt anew. */
export function pickBestCard(
  scene: BattleScene,
  cards: readonly (RogueCard | undefined)[],
  mayRefresh: boolean,
): number {
  const heroes = scene.battleModel.getModel('heroModel');
  const { chapterId } = scene.battleModel.getModel('cardModel');
  const strength = ({ job, quality }: SceneHeroInfo): number =>
    matchupScore(job, chapterId) * QUALITY_FACTOR ** (heroGrade(quality).quality - REFERENCE_QUALITY);
  const worth = cards.map((card) => {
    if (!card) return -1;
    const partners = heroes.getAwakeJobHeros(PLAYER, Number(card.job));
    const hero = heroes.getHero(Number(card.icon), PLAYER);
    if (card.cardType === CardKind.hero)
      return hero ? HERO * strength(hero) * (partners.length > 0 ? PAIR_BONUS : 1) : 0;
    if (card.cardType === CardKind.heroLevel) return hero ? LEVEL * strength(hero) : 0;
    const each = (cardValue(card.id) + UNLOCK_SHARE * bestUnlockedValue(card.id)) / 2;
    return each * partners.reduce((sum, one) => sum + strength(one), 0);
  });
  const best = Math.max(...worth);
  return mayRefresh && best < MIN_CARD_VALUE ? -1 : worth.indexOf(best);
}

// ---- Tactics

/**
 * A tactic is worth its wait for so many foes, and for such a part of all. Those below `GATE_Y`, near the player's house,
 * count more.
 */
const MIN_CROWD = 5;
const CROWD_SHARE = 0.2;
const GATE_Y = 500;
/** A cure is worth its wait when so much of all health is missing. */
const MIN_MISSING_HEALTH = 0.2;
/** Tactics for all soldiers are worth their wait when so many fight. */
const MIN_ARMY = 6;

const isSoldier = (info: SceneRoleInfo): boolean => !info.isHouse && !info.isLeader;

/** Where to use a tactic that is ready; nowhere yet, if its moment hasn't come. */
export function findTacticTarget(scene: BattleScene, skillId: number): { x: number; y: number } | null {
  const roles = scene.battleModel.getModel('roleModel');
  const [friends, foes] = [PLAYER, ENEMY].map((camp) =>
    roles
      .aliveOfCamp(camp)
      .map((role) => role.getInfo())
      .filter(isSoldier),
  );
  const middle = { x: 293, y: 459 };
  const tags = splitNumbers(rowsOf('fightSkillBasicSetting').find(({ id }) => id === skillId)?.fightSkillTag);
  if (tags.includes(Tag.heal))
    return friends.length >= MIN_ARMY &&
      friends.reduce((sum, { hp, maxHp }) => sum + 1 - hp / maxHp, 0) > MIN_MISSING_HEALTH * friends.length
      ? middle
      : null;
  if (tags.includes(Tag.strengthen)) return Math.min(friends.length, foes.length) >= MIN_ARMY ? middle : null;
  const circle = splitNumbers(rowsOf('skillBase').find(({ id }) => id === skillId)?.releaseRange)[0];
  if (!circle) return foes.length >= 2 * MIN_CROWD ? middle : null;
  let best = { worth: 0, x: 0, y: 0 };
  for (const foe of foes) {
    const { x, y } = foe.getPosition();
    const worth = foes.reduce((sum, other) => {
      const at = other.getPosition();
      const near = Math.hypot(at.x - x, at.y - y) < circle / 2;
      return near ? sum + (other.isBoss ? 3 : 1) * (at.y > GATE_Y ? 1.5 : 1) : sum;
    }, 0);
    if (worth > best.worth) best = { worth, x, y };
  }
  return best.worth >= Math.max(MIN_CROWD, CROWD_SHARE * foes.length) ? best : null;
}
