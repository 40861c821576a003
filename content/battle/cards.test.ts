import { beforeAll, expect, it } from 'vitest';
import type { BattleScene } from '../../src/battle/core/scene/battleScene';
import { ENEMY_CAMP, PLAYER_CAMP } from '../../src/battle/define/camps';
import { SkillType } from '../../src/battle/define/info/roleRecord';
import type { BattleSceneRole } from '../../src/battle/define/object/battleSceneRole';
import { CardKind } from '../../src/data/cardData';
import { careers } from '../../src/data/careers';
import { Attr } from '../../src/data/props';
import type { CardRow } from '../../src/data/rows';
import { rowsOf, splitList } from '../../src/data/tables';
import { installBuiltContent } from '../../tools/battle/content';
import { play } from '../../tools/battle/play';
import { createLevelParam } from '../../tools/battle/simulatedPlayer';
import { smallLevels } from '../../tools/battle/testing/smallLevel';

beforeAll(() => installBuiltContent(smallLevels));

const TICKS = 300;
/** Enough HP to survive the whole test. */
const HP = 1e6;
const cardsOf = (career: number): CardRow[] =>
  rowsOf('rogueOptionSetting').filter(({ cardType, job }) => cardType === CardKind.skill && job === career);
/** Returns the cards that must have been picked before this one, in the required order. */
const getRequiredCards = (card: CardRow): CardRow[] =>
  [...(card.condition ?? '').matchAll(/has_id==(\d+)/g)].flatMap(([, id]) => {
    const requiredCard = rowsOf('rogueOptionSetting').find((row) => row.id === Number(id))!;
    return [...getRequiredCards(requiredCard), requiredCard];
  });

/** Applies the effect of a card, such as "0:101". */
function applyEffect({ dispatcher }: BattleScene, effect: string, job: string | number): void {
  const [type, ...value] = effect.split(':');
  const data = { effect: { type: Number(type), value }, campId: PLAYER_CAMP, cfg: { job } as CardRow };
  dispatcher.fire('BattleRogueEvent_add_rogue_effect', data);
}

/** Returns the hero, and the monster or house that it attacks. Removes all other heroes and monsters. */
function isolateOpponents({ battleModel }: BattleScene, heroId: number, attacksHouse: boolean) {
  const roles = battleModel.getModel('roleModel');
  const [fighter, ...extraHeroes] = roles
    .aliveRolesOfCamp(PLAYER_CAMP)
    .filter((role) => role.getInfo().heroId === heroId);
  const monsters = roles.aliveRolesOfCamp(ENEMY_CAMP).filter((role) => !role.getInfo().isHouse);
  const extraMonsters = attacksHouse ? monsters : monsters.slice(1);
  for (const role of [...extraHeroes, ...extraMonsters]) roles.disposeRole(role);
  return { fighter, target: attacksHouse ? roles.getHouse(ENEMY_CAMP) : monsters[0] };
}

/** Returns a list to which each basic attack adds the total damage of the previous ones. */
function recordAttacks(
  { dispatcher }: BattleScene,
  fighter: BattleSceneRole,
  target: BattleSceneRole,
): number[] {
  const isAttack = ({ skillType }: { skillType: number }): boolean => skillType <= SkillType.basicAttack;
  const damageBeforeAttack: number[] = [];
  let totalDamage = 0;
  dispatcher.on('RE_roleDamage', ({ data }) => {
    const { skillInfo, sourceRole, targetRole, deltHp, isCritical } = data!;
    if (sourceRole === fighter && targetRole === target && skillInfo && isAttack(skillInfo.skillInfo))
      totalDamage -= isCritical ? deltHp / 1.5 : deltHp;
  });
  dispatcher.on('SE_roleUseSkill', ({ data }) => {
    if (data.sourceRoleId === fighter.getInfo().id && isAttack(data.skillInfo.skillInfo))
      damageBeforeAttack.push(totalDamage);
  });
  return damageBeforeAttack;
}

/** Has a hero with these cards attack a monster or a house. Returns the damage of one attack, and a state history. */
function fightWithCards(heroId: number, cards: CardRow[], attacksHouse: boolean) {
  let ticksOnField = 0;
  let damageBeforeAttack: number[] = [];
  const roleStates: unknown[] = [];
  play(createLevelParam({ heroes: [heroId], level: 12, star: 1 }, { level: 1, seed: 1 }), {
    maxTicks: TICKS,
    player: {
      act(scene, tick) {
        const { battleModel } = scene;
        if (tick === 1) {
          let randomCalls = 0;
          // Every third random number is below the base chance of a critical hit, the others are above it.
          battleModel.random = () => (randomCalls++ % 3 === 0 ? 0.05 : 0.2);
          applyEffect(scene, `0:${heroId}`, 0);
        }
        const { fighter, target } = isolateOpponents(scene, heroId, attacksHouse);
        if (!fighter || !target) return;
        const info = fighter.getInfo();
        target.getInfo().getPosition().setTo(293, 300);
        info.getPosition().setTo(293, 355);
        info.lockCntlr.setTauntTarget(target.getInfo().id);
        if (ticksOnField === 0)
          for (const role of [fighter, target])
            for (const prop of [Attr.maxHp, Attr.hp]) role.getInfo().getPropInfo(prop).setBaseValue(HP);
        ticksOnField++;
        if (ticksOnField === 20) {
          for (const { effect, job } of cards)
            for (const effectPart of splitList(effect)) applyEffect(scene, effectPart, job);
          damageBeforeAttack = recordAttacks(scene, fighter, target);
        }
        const hero = battleModel.getModel('heroModel').getHero(heroId, PLAYER_CAMP)!;
        const { hp, maxSpeed } = target.getInfo();
        roleStates.push([info.hp, hp, maxSpeed, hero.dispatchTime, hero.dispatchNum]);
      },
    },
  });
  // The damage of the third attack, measured when the fourth starts, because some of it is delayed.
  return { hitDamage: damageBeforeAttack[3] - damageBeforeAttack[2], history: JSON.stringify(roleStates) };
}

it.each(careers)(
  'cards of career %i affect the battle, and increase the damage to houses as much as that to monsters',
  (career) => {
    const { id } = rowsOf('heroBasicSetting').findLast(({ heroType }) => heroType === career)!;
    const cards = cardsOf(career);
    expect(cards).not.toEqual([]);
    for (const card of cards) {
      const [monster, house] = [false, true].map((attacksHouse) => {
        const baseline = fightWithCards(id, getRequiredCards(card), attacksHouse);
        const withCard = fightWithCards(id, [...getRequiredCards(card), card], attacksHouse);
        return {
          damageRatio: withCard.hitDamage / baseline.hitDamage,
          isDifferent: withCard.history !== baseline.history,
        };
      });
      // Cards that slow down or push enemies, or jump back from them, can't affect houses.
      const affectsHouses = !/减速|推开|后跃/.test(card.des);
      expect([card.name, monster.isDifferent, house.isDifferent || !affectsHouses]).toEqual([
        card.name,
        true,
        true,
      ]);
      expect([card.name, house.damageRatio]).toEqual([card.name, expect.closeTo(monster.damageRatio, 1)]);
      if (/(^|#)(7:|8:.*:0(#|$))/.test(card.effect)) expect(house.damageRatio).toBeGreaterThan(1.05);
    }
  },
);
