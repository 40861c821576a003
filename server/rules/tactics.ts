// Tactics are learnt by tasks, and upgraded with practice points from battles.

import { HeroTacticsData } from '../../src/data/featureData';
import { FeatureId } from '../../src/data/features';
import { Tactics } from '../../src/data/storedValues';
import { rowsOf, splitNumbers } from '../../src/data/tables';
import { throwRequestError } from '../net/requestHandler';
import type { Player } from '../player/player';
import { counterOf } from './common/counters';
import { grant } from './common/materials';
import { requireFeature } from './common/modules';
import { addToTeam } from './common/tactics';

const tacticOf = (player: Player, id: number) => player.get(Tactics.byId(id));

export const tacticsHandlers = requireFeature(FeatureId.Tactics, {
  SkillTaskComplete(context, { taskId }) {
    const { player } = context;
    const task = HeroTacticsData.getHeroTacticsTaskCfg(taskId);
    const row = rowsOf('fightSkillBasicSetting').find(({ needTask }) =>
      splitNumbers(needTask).includes(taskId),
    );
    if (!task || !row) return throwRequestError(`no task ${taskId}`);
    const requiredTactic = Number(row.condition);
    const skill = tacticOf(player, row.id);
    if (skill.completedTaskList.includes(taskId) || counterOf(player, task.type) < task.demand)
      throwRequestError(`task ${taskId} can't be claimed`);
    if (requiredTactic > 0 && tacticOf(player, requiredTactic).level === 0)
      throwRequestError(`requires tactics ${requiredTactic}`);
    const completedTaskList = [...skill.completedTaskList, taskId];
    const isLearnt = splitNumbers(row.needTask).every((id) => completedTaskList.includes(id));
    if (isLearnt && skill.level === 0) addToTeam(player, row.id);
    // A tactic that a costume has granted before keeps its level.
    player.set(Tactics.byId(row.id), { ...skill, completedTaskList, level: skill.level || Number(isLearnt) });
    return { rewards: grant(context, task.reward) };
  },
  SkillLevelUp(context, { skillId }) {
    const { player } = context;
    const skill = tacticOf(player, skillId);
    const requiredExp = splitNumbers(HeroTacticsData.getAdvancedLevelCfg(skillId)?.proficiencyCost)[
      skill.level - 1
    ];
    if (!requiredExp) throwRequestError('unknown, or highest level');
    if (skill.exp < requiredExp) throwRequestError('not enough practice');
    player.set(Tactics.byId(skillId), { ...skill, level: skill.level + 1, exp: skill.exp - requiredExp });
  },
});
