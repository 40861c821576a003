import { beforeAll, describe, expect, it } from 'vitest';
import type { BattleConfig } from '../../src/battle/define/battleConfig';
import { PLAYER_CAMP } from '../../src/battle/define/camps';
import { createSkillRecord } from '../../src/battle/mode/playerRoles';
import { Attr } from '../../src/data/props';
import { rowsOf } from '../../src/data/tables';
import { installBuiltContent } from '../../tools/battle/content';
import { type Player, play } from '../../tools/battle/play';
import { createLevelParam, SimulatedPlayer } from '../../tools/battle/simulatedPlayer';
import type { Team } from '../../tools/battle/teams';
import { createDuelParam } from '../../tools/battle/testing/duel';
import { smallLevels } from '../../tools/battle/testing/smallLevel';

beforeAll(() => installBuiltContent(smallLevels));

const team = (...heroes: number[]): Team => ({ heroes, level: 12, star: 16 });

describe('skill levels', () => {
  /** Sums up the positions and HP of all roles over all ticks. Differs if the battles differ. */
  function computeChecksum(param: BattleConfig, maxTicks: number, player?: Player): number {
    let sum = 0;
    play(param, {
      maxTicks,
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
  /** Simulates a battle in which all roles of the first team have the skill. */
  function withSkill(skillId: number, level: number): number {
    const param = createDuelParam([team(2001, 2009, 102), team(2011, 201, 302)], 5);
    for (const role of param.campInfo[PLAYER_CAMP].roleInfoList!)
      role.skillInfo!.skillInfoList.unshift(createSkillRecord(skillId, level));
    return computeChecksum(param, 250);
  }
  function withTactic(skillId: number, level: number): number {
    const param = createLevelParam({ ...team(101, 202, 303), level: 1 }, { level: 10, seed: 1 });
    const leader = param.campInfo[PLAYER_CAMP].roleInfoList!.at(-1)!;
    // Low attack, so that enemies survive the first hit.
    leader.propInfo.propValues[Attr.atk] = 10;
    leader.skillInfo!.skillInfoList = [createSkillRecord(skillId, level)];
    return computeChecksum(param, 750, new SimulatedPlayer(1));
  }

  it('change the battle, for every skill that can be upgraded', () => {
    const cardSkills = rowsOf('rogueOptionSetting').flatMap(({ effect }) =>
      effect
        .split('#')
        .flatMap((effectPart) => (effectPart.startsWith('3:') ? Number(effectPart.split(':')[1]) : [])),
    );
    const towerSkills = rowsOf('towerExtraSkill').map(({ skillId }) => Number(skillId));
    const houseSkills = rowsOf('unitUnlockSetting').flatMap(({ unlockSkill }) => Number(unlockSkill) || []);
    const skills = new Set([...cardSkills, ...towerSkills, ...houseSkills]);
    expect([...skills].filter((skillId) => withSkill(skillId, 1) === withSkill(skillId, 5))).toEqual([]);
  });

  it('change the text and the battle with every upgrade of a tactic', () => {
    const uselessUpgrades = rowsOf('advancedLevelSetting').flatMap(({ fightSkillId, parameter }) => {
      const valuesByLevel = parameter.split('#').map((values) => values.split(','));
      const levels = valuesByLevel[0].map((_value, i) => ({
        name: `${fightSkillId} to level ${i + 1}`,
        text: valuesByLevel.map((values) => values[i]).join(),
        checksum: withTactic(fightSkillId, i + 1),
      }));
      return levels.filter(
        ({ text, checksum }, i) => text === levels[i - 1]?.text || checksum === levels[i - 1]?.checksum,
      );
    });
    expect(uselessUpgrades).toEqual([]);
  });
});
