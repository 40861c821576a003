import { beforeAll, describe, expect, it } from 'vitest';
import { PLAYER } from '../../src/battle/define/camps';
import type { BattleEnterParam } from '../../src/battle/define/enterParam';
import { createSkillRecord } from '../../src/battle/mode/playerRoles';
import { Attr } from '../../src/data/props';
import { rowsOf } from '../../src/data/tables';
import { installBuiltContent } from './content';
import { type Player, play } from './play';
import { levelParam, SimulatedPlayer } from './simulatedPlayer';
import type { Team } from './teams';
import { duelParam } from './testing/duel';
import { smallLevels } from './testing/smallLevel';

beforeAll(() => installBuiltContent(smallLevels));

const team = (...heroes: number[]): Team => ({ heroes, level: 12, star: 16 });

describe('levels', () => {
  /** Where everybody was and how many hit points they had, added up tick by tick. */
  function course(param: BattleEnterParam, max: number, player?: Player): number {
    let sum = 0;
    play(param, {
      maxTicks: max,
      player: {
        act(scene, tick) {
          player?.act(scene, tick);
          for (const role of scene.battleModel.getModel('roleModel').aliveRoles()) {
            const info = role.getInfo();
            sum += info.hp + info.getPosition().y;
          }
        },
      },
    });
    return sum;
  }
  /** The first team's fighters, the house and all that they call have the skill. */
  function withSkill(skill: number, level: number): number {
    const param = duelParam([team(2001, 2009, 102), team(2011, 201, 302)], 5);
    for (const role of param.campInfo[PLAYER].roleInfoList!)
      role.skillInfo!.skillInfoList.unshift(createSkillRecord(skill, level));
    return course(param, 250);
  }
  function withTactic(skill: number, level: number): number {
    const param = levelParam({ ...team(101, 202, 303), level: 1 }, 10, 1);
    const leader = param.campInfo[PLAYER].roleInfoList!.at(-1)!;
    // So weak that nobody falls at the first blow.
    leader.propInfo.propValues[Attr.atk] = 5;
    leader.skillInfo!.skillInfoList = [createSkillRecord(skill, level)];
    return course(param, 750, new SimulatedPlayer(1));
  }

  it('of every skill that has them make another battle', () => {
    const ofCards = rowsOf('rogueOptionSetting').flatMap(({ effect }) =>
      effect.split('#').flatMap((part) => (part.startsWith('3:') ? Number(part.split(':')[1]) : [])),
    );
    const ofTower = rowsOf('towerExtraSkill').map(({ skillId }) => Number(skillId));
    const ofHouse = rowsOf('unitUnlockSetting').flatMap(({ unlockSkill }) => Number(unlockSkill) || []);
    const ofLeader = rowsOf('fightSkillBasicSetting').map(({ id }) => id);
    const same = (skills: number[], battle: (skill: number, level: number) => number): number[] =>
      [...new Set(skills)].filter((skill) => battle(skill, 1) === battle(skill, 5));
    expect(same([...ofCards, ...ofTower, ...ofHouse], withSkill)).toEqual([]);
    expect(same(ofLeader, withTactic)).toEqual([]);
  });
});
