// Worker process for the rating of battles. Returns the required camp level of a `CampLevelSearch`, and the remaining
// hit points of the house for a `BattleSetup`.

import { type BattleSetup, type CampLevelSearch, findCampLevel, measureHouseHp } from './campSearch';
import { installSourceContent } from './content';
import type { WorkerMessage } from './processPool';

const send = (message: WorkerMessage): boolean => process.send!(message);

let contentReady: Promise<unknown> | null = null;
process.on('message', async (task: CampLevelSearch | BattleSetup) => {
  await (contentReady ??= installSourceContent());
  const result =
    'battleCount' in task ? findCampLevel(task, (done) => send({ progress: done })) : measureHouseHp(task);
  send({ progress: 1, result });
});
