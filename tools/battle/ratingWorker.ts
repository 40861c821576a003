// Worker process for the rating of battles. Returns the required camp level of a `CampLevelSearch`, and the remaining
// hit points of the house for a `BattleSetup`.

import { type BattleSetup, type CampLevelSearch, findCampLevel, measureHouseHp } from './campSearch';
import { installSourceContent } from './content';
import type { WorkerMessage } from './processPool';

const send = (message: WorkerMessage): boolean => process.send!(message);

let contentReady: Promise<unknown> | null = null;
process.on('message', async (task: CampLevelSearch | BattleSetup) => {
  contentReady ??= installSourceContent();
  await contentReady;
  const isSearch = 'battleCount' in task;
  const result = isSearch ? findCampLevel(task, (progress) => send({ progress })) : measureHouseHp(task);
  send({ progress: 1, result });
});
