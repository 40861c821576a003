// Each skill is used once, from as far away as it begins.

import { beforeAll, describe, expect, it } from 'vitest';
import { allSkills } from '../../content/battle/skills';
import { RoleMove } from '../../src/battle/define/actions';
import { ENEMY, PLAYER } from '../../src/battle/define/camps';
import { SkillType } from '../../src/battle/define/info/roleRecord';
import { createSkillRecord } from '../../src/battle/mode/playerRoles';
import { SkillData } from '../../src/data/levelData';
import { Attr } from '../../src/data/props';
import { rowsOf } from '../../src/data/tables';
import { installBuiltContent } from './content';
import { play } from './play';
import { duelParam } from './testing/duel';
import { smallLevels } from './testing/smallLevel';

beforeAll(() => installBuiltContent(smallLevels));

const HP = 1e7;
const TARGET = { x: 293, y: 300 };
/** From here a skill without a range is used: it asks for somebody close by. */
const CLOSE = 60;
const HEROES = [201, 202, 203, 204, 205, 206, 301, 302];

/** Uses a skill at a house, or at the first of so many who stand close together. */
function use(id: number, at: 'house' | number) {
  const team = (...heroes: number[]) => ({ heroes, level: 12, star: 16 });
  const count = at === 'house' ? 1 : at;
  const param = duelParam([team(102), team(...HEROES.slice(0, count))], 5);
  const [house, user] = param.campInfo[PLAYER].roleInfoList!;
  for (const role of [house, ...param.campInfo[ENEMY].roleInfoList!]) {
    role.skillInfo!.skillInfoList = [];
    role.propInfo.propValues[Attr.maxHp] = role.propInfo.propValues[Attr.hp] = HP;
  }
  const range = createSkillRecord(id).attackRange || CLOSE;
  user.skillInfo!.skillInfoList = [{ ...createSkillRecord(id), initSkillCD: 0 }];
  /** How far before the target the user was, tick by tick. */
  const way: number[] = [];
  let struck = 0;
  const { faults } = play(param, {
    maxTicks: 75,
    toleratesFailedScripts: true,
    player: {
      act({ battleModel }) {
        battleModel.random = () => 0.2;
        const roles = battleModel.getModel('roleModel');
        const own = roles.aliveOfCamp(PLAYER).find((role) => !role.getInfo().isHouse);
        const others = roles.aliveOfCamp(ENEMY).map((role) => role.getInfo());
        const foes = others.filter(({ isHouse }) => isHouse === (at === 'house')).slice(0, count);
        for (const other of others) other.getPosition().setTo(20, 900);
        for (const [i, foe] of foes.entries())
          foe.getPosition().setTo(TARGET.x + 20 * (i % 3), TARGET.y - 20 * Math.floor(i / 3));
        struck = Math.max(struck, foes.filter(({ hp }) => hp < HP).length);
        const info = own?.getInfo();
        if (!info || foes.length === 0) return;
        info.lockCntlr.setTauntTarget(foes[0].id);
        const [skill] = battleModel.getModel('skillModel').getRoleAllSkillInfo(info.id);
        if (!skill?.sign) info.getPosition().setTo(TARGET.x, TARGET.y + 0.99 * range);
        else if (skill.isRunning) way.push(info.getPosition().y - TARGET.y);
      },
    },
  });
  return { way, struck, faults };
}

const named = (id: number): string => `${id} ${rowsOf('skillBase').find((row) => row.id === id)?.name}`;
const tactics = (id: number): boolean => rowsOf('fightSkillBasicSetting').some((row) => row.id === id);
const active = () => allSkills.filter(({ row }) => row.activeSkill === 1 && !tactics(row.id));

describe('a skill', () => {
  it('hurts whom it is used at, a monster or a house, and is kept when it would do nothing', () => {
    const wrong = active().flatMap(({ row }) => {
      const { id, skillType } = row;
      const words = SkillData.describe(row);
      const [monster, house] = [use(id, 1), use(id, 'house')];
      const faults = [...monster.faults, ...house.faults];
      const hurts = /造成.*伤害/.test(words);
      const heals = /恢复|治疗/.test(words) && !words.includes('召唤');
      // The player's house never sees the other one so near.
      const wasted = hurts && house.way.length > 0 && house.struck === 0 && Math.floor(id / 100) !== 80;
      if (hurts && skillType !== SkillType.house && monster.struck === 0) faults.push('misses');
      if (wasted) faults.push('wasted at a house');
      if (heals && !hurts && monster.way.length > 0) faults.push('heals nobody');
      return faults.map((fault) => `${named(id)}: ${fault}`);
    });
    expect(wrong).toEqual([]);
  });

  it('that wards off blows fills a shield that is worn already', () => {
    const param = duelParam(
      [
        { heroes: [105], level: 12, star: 16 },
        { heroes: [201], level: 12, star: 16 },
      ],
      5,
    );
    for (const { skillInfo } of param.campInfo[PLAYER].roleInfoList!)
      skillInfo!.skillInfoList = [
        { ...createSkillRecord(1052), initSkillCD: 0, skillCD: 1000, attackRange: 1000 },
      ];
    const left: number[] = [];
    play(param, {
      maxTicks: 120,
      player: {
        act({ battleModel }) {
          const roles = battleModel.getModel('roleModel').aliveOfCamp(PLAYER);
          const shield = roles
            .find((role) => !role.getInfo().isHouse)
            ?.getInfo()
            .getPropInfo(Attr.shield);
          const [worn] = shield?.getParamB().getValueList() ?? [];
          if (worn) left.push(worn.value);
          // Takes two blows off the shield, as if somebody had struck.
          if (worn?.value === 3) shield!.getParamB().setValue(worn.key, 1);
        },
      },
    });
    expect(left.filter((blows) => blows === 3).length).toBeGreaterThan(1);
  });

  it('that charges never goes backwards', () => {
    const charges = active().filter(({ script }) =>
      JSON.stringify(script).includes(
        `"actionData":{"varName":"_sourceRole_","moveType":${RoleMove.roundTarget}`,
      ),
    );
    expect(charges.length).toBeGreaterThan(10);
    for (const { row } of charges) {
      for (const at of [1, 'house'] as const) {
        const { way } = use(row.id, at);
        const back = way.findIndex((place, i) => i > 0 && place > way[i - 1] + 0.01);
        expect([named(row.id), at, back, way.at(-1)! < CLOSE]).toEqual([named(row.id), at, -1, true]);
      }
    }
  });

  it('strikes as many enemies as it names', () => {
    const counts = active().flatMap(({ row }) => {
      const { id } = row;
      const words = SkillData.describe(row);
      const most = /(?:至多|最虚弱的)(\d)名敌人/.exec(words);
      return most && !words.includes('每道') ? [[named(id), Number(most[1]), use(id, 8).struck]] : [];
    });
    expect(counts.length).toBeGreaterThan(5);
    expect(counts.filter(([, most, struck]) => most !== struck)).toEqual([]);
  });
});
