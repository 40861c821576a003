// The tasks of medals were changed by an update. Players with claimed tasks continue from there.

import { expect, it } from 'vitest';
import { Level, Medal, TaskProgress } from '../../src/data/cells';
import { MedalData } from '../../src/data/featureData';
import { splitNumbers } from '../../src/data/tables';
import { TaskType, taskTypes } from '../../src/data/taskTypes';
import { testGame } from '../testing/game';

/** Former order of the tasks, and the medal from which each was used. */
const ONCE: [type: TaskType, from: number][] = [
  [TaskType.trainCamps, 1],
  [TaskType.recruit, 2],
  [TaskType.killMonsters, 1],
  [TaskType.raiseStars, 4],
  [TaskType.collect, 6],
  [TaskType.strengthen, 8],
  [TaskType.research, 9],
  [TaskType.climbTower, 10],
  [TaskType.dig, 13],
];

it('tasks that were claimed for a medal are neither required nor rewarded again', () => {
  const game = testGame();
  game.change(({ player }) => {
    player.set(Level.passed, 60);
    for (const { id } of taskTypes) player.set(TaskProgress.at(id), 1e6);
  });
  const isDone = (taskId: number): boolean => game.ask('MedalTaskComplete', { taskId }).result === 0;
  for (const { id, needTask } of MedalData.medalBasicCfgs) {
    const open = ONCE.filter(([, from]) => from <= id);
    const tasks = splitNumbers(needTask);
    for (const [place, claimed] of tasks.slice(1).entries()) {
      const [once] = open[(id * 2 + place) % open.length];
      game.change(({ player }) => {
        player.set(Medal.level, id - 1);
        player.set(Medal.tasks, [claimed]);
      });
      const left = tasks.filter((task) => task !== claimed);
      expect(left.map((task) => MedalData.id2medalTaskConfigMap(task)!.type)).not.toContain(once);
      expect([isDone(claimed), ...left.map(isDone), game.ask('MedalLevelUp').result]).toEqual([
        false,
        true,
        true,
        0,
      ]);
    }
  }
  game.close();
});
