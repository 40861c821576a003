// How long players wait for the result of the longest battle, the first after a start of the server; and how many
// battles one core judges.

import { setQuiet } from '../../../server/log';
import { followBattle, judgeBattle } from '../../../server/rules/battle/judge';
import { gzipText } from '../../../src/base/gzipUtils';
import type { TriggerBtnInfo, UserCtlData } from '../../../src/battle/core/record/recordModelBase';
import { Control } from '../../../src/battle/mode/controls';
import { verifyRun } from '../../../src/battle/mode/runBattle';
import { useBuiltContent } from '../../battle/content';
import { CardPlayer, levelParam } from '../../battle/level';
import { play } from '../../battle/play';
import { ms, type Result } from '../result';

const TEAM = { heroes: [101, 103, 201, 302, 401], level: 10, star: 1 };
/** It takes more than three minutes. */
const LONGEST = 13;
/** Players tell so often how far they are. */
const PART_TICKS = 900;
const [FIRST, SECOND, OTHER, CROWD] = [1, 2, 3, 4];
const LEVELS = [1, 3, 5, 8, 10];
/** One thread takes them all. */
const ENDS = 40;

const packed = (told: object | null): Uint8Array => gzipText(JSON.stringify(told));

/** Many players end at once. */
async function judgeCrowd(): Promise<Result> {
  const battles = Array.from({ length: ENDS }, (_, i) => {
    const level = LEVELS[i % LEVELS.length];
    const param = levelParam(TEAM, level, i);
    const { end, cpuMs } = play(param, { player: new CardPlayer(i) });
    return { param, record: packed(end), cpuMs };
  });
  const alone = battles.reduce((sum, { cpuMs }) => sum + cpuMs, 0);
  const started = performance.now();
  const ends = await Promise.all(
    battles.map(({ param, record }, i) => judgeBattle({ uid: CROWD + i, param, record })),
  );
  const judged = performance.now() - started;
  if (ends.includes(null)) throw new Error('a true end is not accepted');
  const rate = (time: number): string => ((ENDS * 1000) / time).toFixed(1);
  return {
    what: 'battles judged a second and core',
    value: rate(judged),
    baseline: `${rate(alone)} played without a server`,
    ratio: alone / judged,
    goal: 'ratio from 0.8',
    good: alone >= judged * 0.8,
  };
}

/** As many inputs as a record may hold. */
function flood(): UserCtlData {
  const wish: TriggerBtnInfo = { campId: 1, btnType: Control.leaderSkill, btnParam: '9001#1_1' };
  return {
    userTriggerBtnInfo: Object.fromEntries(
      Array.from({ length: 170 }, (_, i) => [3 + i, Array(20).fill(wish)]),
    ),
  };
}

export async function benchVerdict(): Promise<Result[]> {
  useBuiltContent();
  setQuiet(true);
  const param = levelParam(TEAM, LONGEST, LONGEST);
  const { end, ticks, inputs } = play(param, { player: new CardPlayer(LONGEST) });
  const started = performance.now();
  verifyRun(param, inputs);
  const whole = performance.now() - started;
  // Answered as soon as the thread is ready.
  await judgeBattle({ uid: OTHER, param, record: new Uint8Array() });

  const wait = async (uid: number, during = (): unknown => null): Promise<number> => {
    for (let tick = PART_TICKS; tick < ticks; tick += PART_TICKS) {
      followBattle({ uid, param, record: packed({ ...end, endFrame: tick }) });
      await new Promise((next) => setTimeout(next, whole * 2));
    }
    const other = during();
    const ended = performance.now();
    if (!(await judgeBattle({ uid, param, record: packed(end!) })))
      throw new Error('a true end is not accepted');
    const waited = performance.now() - ended;
    await other;
    return waited;
  };
  const line = (what: string, waited: number, most: number): Result => ({
    what,
    value: ms(waited),
    baseline: `${ms(whole)} for all of it`,
    ratio: waited / whole,
    goal: `ratio under ${most}`,
    good: waited < whole * most,
  });
  const alone = await wait(FIRST);
  const crowded = await wait(SECOND, () =>
    judgeBattle({ uid: OTHER, param, record: packed({ ...end, userCtlData: flood() }) }),
  );
  return [
    line('verdict on the longest battle', alone, 0.5),
    line('beside the largest record', crowded, 1),
    await judgeCrowd(),
  ];
}
