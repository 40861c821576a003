// How long players wait for the result of the longest battle, the first after a start of the server; and how many
// battles one core judges.

import { setQuiet } from '../../../server/log';
import { replayPartially, verifyBattle } from '../../../server/rules/battle/verifyPool';
import { gzipText } from '../../../src/base/gzipUtils';
import type { TriggerBtnInfo, UserCtlData } from '../../../src/battle/core/record/recordModelBase';
import { PLAYER } from '../../../src/battle/define/camps';
import { Control } from '../../../src/battle/mode/controls';
import { installBuiltContent } from '../../battle/content';
import { play } from '../../battle/play';
import { levelParam, SimulatedPlayer } from '../../battle/simulatedPlayer';
import { ms, type Result } from '../result';

const TEAM = { heroes: [101, 103, 201, 302, 401], level: 10, star: 1 };
/** The team wins some of these levels and loses the others; in between lies the battle that takes it longest. */
const LEVELS = 20;
/** Players tell the server every so many ticks how far they are. */
const PART_TICKS = 900;
const [FIRST, SECOND, OTHER, CROWD] = [1, 2, 3, 4];
const CROWD_LEVELS = [1, 3, 5, 8, 10];
/** So many battles end at once, and one thread judges them all. */
const ENDS = 40;

const packed = (told: object | null): Uint8Array => gzipText(JSON.stringify(told));

/** How many battles a core judges in a second when many players end at once. */
async function judgeCrowd(count: number): Promise<Result> {
  const battles = Array.from({ length: count }, (_, i) => {
    const level = CROWD_LEVELS[i % CROWD_LEVELS.length];
    const param = levelParam(TEAM, level, i);
    const { end, cpuMs } = play(param, { player: new SimulatedPlayer(i) });
    return { param, record: packed(end), cpuMs };
  });
  const alone = battles.reduce((sum, { cpuMs }) => sum + cpuMs, 0);
  const started = performance.now();
  const ends = await Promise.all(
    battles.map(({ param, record }, i) => verifyBattle({ uid: CROWD + i, param, record })),
  );
  const judged = performance.now() - started;
  if (ends.includes(null)) throw new Error('a true end is not accepted');
  const rate = (time: number): string => ((count * 1000) / time).toFixed(1);
  return {
    what: 'battles judged a second and core',
    value: rate(judged),
    baseline: `${rate(alone)} played without a server`,
    ratio: alone / judged,
    goal: 'ratio from 0.8',
    good: alone >= judged * 0.8,
  };
}

/** As many inputs as a record may hold; those that are added ask for a tactic that nobody has. */
function flood({ userTriggerBtnInfo = {} }: UserCtlData): UserCtlData {
  const wish: TriggerBtnInfo = { campId: PLAYER, btnType: Control.leaderSkill, btnParam: '1#1_1' };
  const crowded = Array.from({ length: 170 }, (_, i) => {
    const own = userTriggerBtnInfo[3 + i] ?? [];
    return [3 + i, [...own, ...Array(20 - own.length).fill(wish)]];
  });
  return { userTriggerBtnInfo: { ...userTriggerBtnInfo, ...Object.fromEntries(crowded) } };
}

export async function benchVerdict(isShort = false): Promise<Result[]> {
  installBuiltContent();
  setQuiet(true);
  const battles = Array.from({ length: isShort ? 2 : LEVELS }, (_, i) => {
    const param = levelParam(TEAM, i + 1, i + 1);
    return { param, ...play(param, { player: new SimulatedPlayer(i + 1) }) };
  });
  const { param, end, inputs, ticks, cpuMs } = battles.reduce((a, b) => (b.ticks > a.ticks ? b : a));
  // Waits until the thread is ready: only then it answers.
  await verifyBattle({ uid: OTHER, param, record: new Uint8Array() });

  /** How many ms pass from the end of the battle to the verdict. */
  const judge = async (uid: number): Promise<number> => {
    const ended = performance.now();
    if (!(await verifyBattle({ uid, param, record: packed(end) })))
      throw new Error('a true end is not accepted');
    return performance.now() - ended;
  };
  const follow = async (uid: number): Promise<void> => {
    // Battles end half a part after the last one that was told, on average.
    for (let tick = (ticks + PART_TICKS / 2) % PART_TICKS; tick < ticks; tick += PART_TICKS) {
      replayPartially({ uid, param, record: packed({ ...end, endFrame: tick }) });
      await new Promise((next) => setTimeout(next, cpuMs * 3));
    }
  };
  await follow(FIRST);
  const alone = await judge(FIRST);
  // The same thread judges the battle of a player who has told nothing of it before.
  const whole = await judge(OTHER);
  await follow(SECOND);
  const other = verifyBattle({ uid: OTHER, param, record: packed({ ...end, userCtlData: flood(inputs!) }) });
  const crowded = await judge(SECOND);
  await other;

  const line = (what: string, waited: number, max: number): Result => ({
    what,
    value: ms(waited),
    baseline: `${ms(whole)} for all of it`,
    ratio: waited / whole,
    goal: `ratio under ${max}`,
    good: waited < whole * max,
  });
  return [
    line('verdict on the longest battle', alone, 0.5),
    // The other one came first and is judged to the end first: a whole battle more.
    line('beside the largest record', crowded, 1.5),
    await judgeCrowd(isShort ? 2 : ENDS),
  ];
}
