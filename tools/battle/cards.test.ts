import { beforeAll, expect, it } from 'vitest';
import type { AppEvent } from '../../src/base/events';
import { ENEMY, PLAYER } from '../../src/battle/define/camps';
import type { DamageInfo } from '../../src/battle/define/damage/damageRecords';
import { SkillType } from '../../src/battle/define/info/roleRecord';
import type { SkillNotice } from '../../src/battle/rules/skill/skillNotices';
import { careers } from '../../src/data/careers';
import { CardKind } from '../../src/data/levelData';
import { Attr } from '../../src/data/props';
import type { RogueOptionSettingRow } from '../../src/data/rows';
import { rowsOf, splitList } from '../../src/data/tables';
import { installBuiltContent } from './content';
import { play } from './play';
import { levelParam } from './simulatedPlayer';
import { smallLevels } from './testing/smallLevel';

beforeAll(() => installBuiltContent(smallLevels));

const TICKS = 300;
/** Hit points that outlive every blow. */
const HP = 1e6;
type Card = RogueOptionSettingRow;
const cardsOf = (career: number): Card[] =>
  rowsOf('rogueOptionSetting').filter(({ cardType, job }) => cardType === CardKind.skill && job === career);
/** The cards that must have been picked before this one. */
const before = (card: Card): Card[] =>
  [...(card.condition ?? '').matchAll(/has_id==(\d+)/g)].flatMap(([, id]) => {
    const other = rowsOf('rogueOptionSetting').find((row) => row.id === Number(id))!;
    return [...before(other), other];
  });

/** A hero who has got these cards on the field stands before a monster, or before the house, and strikes. */
function fight(heroId: number, cards: Card[], atHouse: boolean) {
  let dealt = 0;
  let together = 0;
  const atUse: number[] = [];
  const seen: unknown[] = [];
  play(levelParam({ heroes: [heroId], level: 12, star: 1 }, 1, 1), {
    maxTicks: TICKS,
    player: {
      act({ battleModel, dispatcher }, tick) {
        const roles = battleModel.getModel('roleModel');
        const pick = (effect: string, job: string | number): void => {
          const [type, ...value] = effect.split(':');
          const data = { effect: { type: Number(type), value }, campId: PLAYER, cfg: { job } as Card };
          dispatcher.fire('BattleRogueEvent_add_rogue_effect', data);
        };
        if (tick === 1) {
          let draws = 0;
          // Every third one is a critical blow without any card.
          battleModel.random = () => (draws++ % 3 === 0 ? 0.05 : 0.2);
          pick(`0:${heroId}`, 0);
        }
        const [fighter, ...others] = roles
          .aliveOfCamp(PLAYER)
          .filter((role) => role.getInfo().heroId === heroId);
        const [monster, ...more] = roles.aliveOfCamp(ENEMY).filter((role) => !role.getInfo().isHouse);
        for (const role of [...others, ...more]) roles.disposeRole(role);
        if (atHouse && monster) roles.disposeRole(monster);
        const target = atHouse ? roles.getHouse(ENEMY) : monster;
        if (!fighter || !target) return;
        const info = fighter.getInfo();
        target.getInfo().getPosition().setTo(293, 300);
        info.getPosition().setTo(293, 355);
        info.lockCntlr.setTauntTarget(target.getInfo().id);
        if (together === 0)
          for (const one of [fighter, target])
            for (const prop of [Attr.maxHp, Attr.hp]) one.getInfo().getPropInfo(prop).setBaseValue(HP);
        if (++together === 20) {
          for (const { effect, job } of cards) for (const part of splitList(effect)) pick(part, job);
          const isAttack = ({ skillType }: { skillType: number }): boolean => skillType <= SkillType.normal;
          dispatcher.on('RE_roleDamage', ({ data }: AppEvent<DamageInfo>) => {
            const { skillInfo, sourceRole, targetRole, deltHp, isCritical } = data!;
            if (sourceRole === fighter && targetRole === target && skillInfo && isAttack(skillInfo.skillInfo))
              dealt -= isCritical ? deltHp / 1.5 : deltHp;
          });
          dispatcher.on('SE_roleUseSkill', ({ data }: AppEvent<SkillNotice>) => {
            if (data!.sourceRoleId === info.id && isAttack(data!.skillInfo.skillInfo)) atUse.push(dealt);
          });
        }
        const hero = battleModel.getModel('heroModel').getHero(heroId, PLAYER)!;
        const { hp, maxSpeed } = target.getInfo();
        seen.push([info.hp, hp, maxSpeed, hero.dispatchTime, hero.dispatchNum]);
      },
    },
  });
  // The damage of the third blow: all of it has been dealt when the fourth begins.
  return { blow: atUse[3] - atUse[2], course: JSON.stringify(seen) };
}

it.each(careers)(
  'cards of career %i change the battle, and the attack on houses as much as any',
  (career) => {
    const { id } = rowsOf('heroBasicSetting').findLast(({ heroType }) => heroType === career)!;
    const cards = cardsOf(career);
    expect(cards).not.toEqual([]);
    for (const card of cards) {
      const [monster, house] = [false, true].map((atHouse) => {
        const without = fight(id, before(card), atHouse);
        const now = fight(id, [...before(card), card], atHouse);
        return { more: now.blow / without.blow, other: now.course !== without.course };
      });
      // A house neither moves nor comes close.
      const forHouses = !/减速|推开|后跃/.test(card.des);
      expect([card.name, monster.other, house.other || !forHouses]).toEqual([card.name, true, true]);
      expect([card.name, house.more]).toEqual([card.name, expect.closeTo(monster.more, 1)]);
      if (/(^|#)(7:|8:.*:0(#|$))/.test(card.effect)) expect(house.more).toBeGreaterThan(1.05);
    }
  },
);
