// Tactics of the player: learnt by tasks, better with use.

import { Tactics } from '../../src/data/cells';
import { HeroTacticsData } from '../../src/data/featureData';
import { ModuleId } from '../../src/data/features';
import { numbersOf, rowsOf } from '../../src/data/tables';
import { refuse } from '../net/rules';
import type { Player } from '../player/player';
import { counterOf } from './common/counters';
import { give } from './common/materials';
import { behind } from './common/modules';
import { joinTeam } from './common/tactics';

const known = (player: Player, id: number) => player.get(Tactics.at(id));

export const tacticsRules = behind(ModuleId.Tactics, {
  SkillTaskComplete(turn, { taskId }) {
    const { player } = turn;
    const task = HeroTacticsData.getHeroTacticsTaskCfg(taskId);
    const row = rowsOf('fightSkillBasicSetting').find(({ needTask }) => numbersOf(needTask).includes(taskId));
    if (!task || !row) return refuse(`no task ${taskId}`);
    const before = Number(row.condition);
    const skill = known(player, row.id);
    if (skill.completedTaskList.includes(taskId) || counterOf(player, task.type) < task.demand)
      refuse(`task ${taskId} gives nothing`);
    if (before > 0 && known(player, before).level === 0) refuse(`tactics ${before} come first`);
    const completedTaskList = [...skill.completedTaskList, taskId];
    const isLearnt = numbersOf(row.needTask).every((id) => completedTaskList.includes(id));
    if (isLearnt && skill.level === 0) joinTeam(player, row.id);
    player.set(Tactics.at(row.id), { ...skill, completedTaskList, level: skill.level || Number(isLearnt) });
    return { rewards: give(turn, task.reward) };
  },
  SkillLevelUp(turn, { skillId }) {
    const { player } = turn;
    const skill = known(player, skillId);
    const practice = numbersOf(HeroTacticsData.getAdvancedLevelCfg(skillId)?.proficiencyCost)[
      skill.level - 1
    ];
    if (!practice) refuse('unknown, or highest level');
    if (skill.exp < practice) refuse('not enough practice');
    player.set(Tactics.at(skillId), { ...skill, level: skill.level + 1, exp: skill.exp - practice });
  },
});
