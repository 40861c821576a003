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
    if (!task || !row) throwRequestError(`no task ${taskId}`);
    const requiredTactic = Number(row.condition);
    const tactic = tacticOf(player, row.id);
    if (tactic.completedTaskList.includes(taskId) || counterOf(player, task.type) < task.demand)
      throwRequestError(`task ${taskId} can't be claimed`);
    if (requiredTactic > 0 && tacticOf(player, requiredTactic).level === 0)
      throwRequestError(`requires tactics ${requiredTactic}`);
    const completedTaskList = [...tactic.completedTaskList, taskId];
    const areTasksDone = splitNumbers(row.needTask).every((id) => completedTaskList.includes(id));
    // A costume may have granted the tactic before.
    const isNew = areTasksDone && tactic.level === 0;
    if (isNew) addToTeam(player, row.id);
    player.set(Tactics.byId(row.id), { ...tactic, completedTaskList, level: isNew ? 1 : tactic.level });
    return { rewards: grant(context, task.reward) };
  },
  SkillLevelUp(context, { skillId }) {
    const { player } = context;
    const tactic = tacticOf(player, skillId);
    const expByLevel = splitNumbers(HeroTacticsData.getAdvancedLevelCfg(skillId)?.proficiencyCost);
    const requiredExp = expByLevel[tactic.level - 1];
    if (!requiredExp) throwRequestError('unknown, or highest level');
    if (tactic.exp < requiredExp) throwRequestError('not enough practice');
    player.set(Tactics.byId(skillId), { ...tactic, level: tactic.level + 1, exp: tactic.exp - requiredExp });
  },
});
