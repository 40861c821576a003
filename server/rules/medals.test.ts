// The tasks of medals were changed by an update. Players with claimed tasks continue from there.

import { expect, it } from 'vitest';
import { MedalData } from '../../src/data/featureData';
import { Level, Medal, TaskProgress } from '../../src/data/storedValues';
import { splitNumbers } from '../../src/data/tables';
import { TaskType, taskTypes } from '../../src/data/taskTypes';
import { createTestGame } from '../testing/game';

/** Former order of the tasks, and the medal from which each was used. */
const FORMER_TASKS: [type: TaskType, from: number][] = [
  [TaskType.upgradeBuildings, 1],
  [TaskType.recruit, 2],
  [TaskType.killMonsters, 1],
  [TaskType.raiseStars, 4],
  [TaskType.collectOutput, 6],
  [TaskType.upgradeEquips, 8],
  [TaskType.research, 9],
  [TaskType.climbTower, 10],
  [TaskType.digCells, 13],
];

it('tasks that were claimed for a medal are neither required nor rewarded again', () => {
  const game = createTestGame();
  game.change(({ player }) => {
    player.set(Level.lastWonLevel, 60);
    for (const { id } of taskTypes) player.set(TaskProgress.byId(id), 1e6);
  });
  const isDone = (taskId: number): boolean => game.ask('MedalTaskComplete', { taskId }).result === 0;
  for (const { id, needTask } of MedalData.medalBasicCfgs) {
    const formerTasks = FORMER_TASKS.filter(([, from]) => from <= id);
    const tasks = splitNumbers(needTask);
    for (const [index, claimed] of tasks.slice(1).entries()) {
      const [formerTask] = formerTasks[(id * 2 + index) % formerTasks.length];
      game.change(({ player }) => {
        player.set(Medal.level, id - 1);
        player.set(Medal.completedTasks, [claimed]);
      });
      const remaining = tasks.filter((task) => task !== claimed);
      expect(remaining.map((task) => MedalData.id2medalTaskConfigMap(task)!.type)).not.toContain(formerTask);
      expect([isDone(claimed), ...remaining.map(isDone), game.ask('MedalLevelUp').result]).toEqual([
        false,
        true,
        true,
        0,
      ]);
    }
  }
  game.close();
});
