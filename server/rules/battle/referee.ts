// Runs in a thread of its own: repeats battles from what their players did, so that the server tells how they ended.

import fs from 'node:fs';
import path from 'node:path';
import { parentPort } from 'node:worker_threads';
import { gunzipText } from '../../../src/base/gzipUtils';
import type { UserCtlData } from '../../../src/btcore/record/recordModelBase';
import type { BattleEnterParam } from '../../../src/game/battle/define/enterParam';
import { TimelineLibrary } from '../../../src/game/battle/define/timelineLibrary';
import type { BattleResult } from '../../../src/game/battle/mode/battleResult';
import { verifyRun } from '../../../src/game/battle/mode/runBattle';
import { loadTables } from '../ground/tables';

const SCRIPTS = path.resolve(import.meta.dirname, '../../../res/battle/battlecfg.data');
let loaded = 0;

export interface EndParam {
  winCampId: number;
  endFrame: number;
  houseHpPer: number;
  userCtlData?: UserCtlData;
  battleExtraInfo: BattleResult;
}
export interface Job {
  number: number;
  param: BattleEnterParam;
  /** The end as the player's side tells it, packed. */
  claim: Uint8Array;
}
/** Without an end when the claim is not how the battle went. */
export interface Finding {
  number: number;
  end: EndParam | null;
  fault?: string;
}

function loadScripts(): void {
  const { mtimeMs } = fs.statSync(SCRIPTS);
  if (mtimeMs === loaded) return;
  loaded = mtimeMs;
  TimelineLibrary.clear();
  TimelineLibrary.add(Object.fromEntries(JSON.parse(gunzipText(fs.readFileSync(SCRIPTS)))));
}

function judge({ param, claim }: Job): EndParam {
  loadTables();
  loadScripts();
  const told: EndParam = JSON.parse(gunzipText(claim));
  const end: EndParam | null = verifyRun(param, told.userCtlData ?? {});
  if (!end) throw new Error('no end');
  for (const key of ['winCampId', 'endFrame', 'houseHpPer'] as const)
    if (end[key] !== told[key]) throw new Error(`${key} is ${end[key]}, not ${told[key]}`);
  return end;
}

parentPort?.on('message', (job: Job) => {
  const finding: Finding = { number: job.number, end: null };
  try {
    finding.end = JSON.parse(JSON.stringify(judge(job)));
  } catch (error) {
    finding.fault = (error as Error).message;
  }
  parentPort!.postMessage(finding);
});
