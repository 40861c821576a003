import { beforeAll, expect, it } from 'vitest';
import { ENEMY_CAMP, PLAYER_CAMP } from '../../src/battle/define/camps';
import { SkillType } from '../../src/battle/define/info/roleRecord';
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
type Card = CardRow;
const cardsOf = (career: number): Card[] =>
  rowsOf('rogueOptionSetting').filter(({ cardType, job }) => cardType === CardKind.skill && job === career);
/** Returns the cards that must have been picked before this one, in the required order. */
const getRequiredCards = (card: Card): Card[] =>
  [...(card.condition ?? '').matchAll(/has_id==(\d+)/g)].flatMap(([, id]) => {
    const requiredCard = rowsOf('rogueOptionSetting').find((row) => row.id === Number(id))!;
    return [...getRequiredCards(requiredCard), requiredCard];
  });

/** Has a hero with these cards attack a monster or a house. Returns the damage of one attack, and a state history. */
function fightWithCards(heroId: number, cards: Card[], attacksHouse: boolean) {
  let totalDamage = 0;
  let ticksOnField = 0;
  const damageBeforeAttack: number[] = [];
  const roleStates: unknown[] = [];
  play(createLevelParam({ heroes: [heroId], level: 12, star: 1 }, 1, 1), {
    maxTicks: TICKS,
    player: {
      act({ battleModel, dispatcher }, tick) {
        const roles = battleModel.getModel('roleModel');
        const applyEffect = (effect: string, job: string | number): void => {
          const [type, ...value] = effect.split(':');
          const data = { effect: { type: Number(type), value }, campId: PLAYER_CAMP, cfg: { job } as Card };
          dispatcher.fire('BattleRogueEvent_add_rogue_effect', data);
        };
        if (tick === 1) {
          let randomCalls = 0;
          // Every third random number is below the base chance of a critical hit, the others are above it.
          battleModel.random = () => (randomCalls++ % 3 === 0 ? 0.05 : 0.2);
          applyEffect(`0:${heroId}`, 0);
        }
        const [fighter, ...extraHeroes] = roles
          .aliveRolesOfCamp(PLAYER_CAMP)
          .filter((role) => role.getInfo().heroId === heroId);
        const [monster, ...extraMonsters] = roles
          .aliveRolesOfCamp(ENEMY_CAMP)
          .filter((role) => !role.getInfo().isHouse);
        for (const role of [...extraHeroes, ...extraMonsters]) roles.disposeRole(role);
        if (attacksHouse && monster) roles.disposeRole(monster);
        const target = attacksHouse ? roles.getHouse(ENEMY_CAMP) : monster;
        if (!fighter || !target) return;
        const info = fighter.getInfo();
        target.getInfo().getPosition().setTo(293, 300);
        info.getPosition().setTo(293, 355);
        info.lockCntlr.setTauntTarget(target.getInfo().id);
        if (ticksOnField === 0)
          for (const role of [fighter, target])
            for (const prop of [Attr.maxHp, Attr.hp]) role.getInfo().getPropInfo(prop).setBaseValue(HP);
        if (++ticksOnField === 20) {
          for (const { effect, job } of cards)
            for (const effectPart of splitList(effect)) applyEffect(effectPart, job);
          const isAttack = ({ skillType }: { skillType: number }): boolean =>
            skillType <= SkillType.basicAttack;
          dispatcher.on('RE_roleDamage', ({ data }) => {
            const { skillInfo, sourceRole, targetRole, deltHp, isCritical } = data!;
            if (sourceRole === fighter && targetRole === target && skillInfo && isAttack(skillInfo.skillInfo))
              totalDamage -= isCritical ? deltHp / 1.5 : deltHp;
          });
          dispatcher.on('SE_roleUseSkill', ({ data }) => {
            if (data.sourceRoleId === info.id && isAttack(data.skillInfo.skillInfo))
              damageBeforeAttack.push(totalDamage);
          });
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
