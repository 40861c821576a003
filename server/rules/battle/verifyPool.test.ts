import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { beforeAll, expect, it, vi } from 'vitest';
import { gzipText } from '../../../src/base/gzipUtils';
import type { UserCtlData } from '../../../src/battle/core/record/recordModelBase';
import { PLAYER } from '../../../src/battle/define/camps';
import { Control } from '../../../src/battle/mode/controls';
import { installBuiltContent } from '../../../tools/battle/content';
import { play } from '../../../tools/battle/play';
import { levelParam, SimulatedPlayer } from '../../../tools/battle/simulatedPlayer';
import { startServer } from '../../server';
import { BattleReplay, type EndParam } from './battleReplay';
import { replayPartially, startWorker, verifyBattle } from './verifyPool';

const TEAM = { heroes: [101, 201, 301, 401], level: 3, star: 1 };

function played(level: number) {
  const param = levelParam(TEAM, level, level);
  const { end, inputs } = play(param, { player: new SimulatedPlayer(level) });
  return { param, end: end as EndParam, inputs: inputs! };
}
let first: ReturnType<typeof played>;
let second: ReturnType<typeof played>;
beforeAll(() => {
  installBuiltContent();
  first = played(1);
  second = played(2);
});

const until = ({ userTriggerBtnInfo = {} }: UserCtlData, last: number): UserCtlData => ({
  userTriggerBtnInfo: Object.fromEntries(
    Object.entries(userTriggerBtnInfo).filter(([frame]) => Number(frame) <= last),
  ),
});
const judge = (uid: number, { param, end }: typeof first, changed: object = {}): Promise<object | null> =>
  verifyBattle({ uid, param, record: gzipText(JSON.stringify({ ...end, ...changed })) });

it('battles that are replayed in parts, and in turns, end as they were played', () => {
  const repeated = [first, second].map((battle) => ({ ...battle, copy: new BattleReplay(battle.param) }));
  for (const goal of [Number.NaN, 200, 500, Number.POSITIVE_INFINITY]) {
    for (const { copy, inputs } of repeated) expect(copy.extendTo(until(inputs, goal), goal)).toBe(true);
    const done = repeated.map(() => false);
    while (done.includes(false)) repeated.forEach(({ copy }, i) => void (done[i] ||= copy.play(0.1)));
  }
  for (const { copy, end, inputs } of repeated) {
    expect(copy.end).toMatchObject(end);
    expect(copy.extendTo(until(inputs, 100), 3000)).toBe(false);
    copy.dispose();
  }
});

it('results arrive in the order in which the battles ended', async () => {
  const order: number[] = [];
  const crowd = [played(5), second, first, second, first];
  await Promise.all(crowd.map((battle, i) => judge(i, battle).then(() => order.push(i))));
  expect(order).toEqual([0, 1, 2, 3, 4]);
});

it("doesn't mistake a battle for another one with the same ID and inputs", async () => {
  const param = { ...first.param, randInfo: second.param.randInfo };
  replayPartially({ uid: 1, param, record: gzipText(JSON.stringify({ ...first.end, endFrame: 500 })) });
  await new Promise((next) => setTimeout(next, 100));
  expect(await judge(1, first)).toMatchObject(first.end);
});

it('rejects impossible inputs, and battles that crash the thread twice, but accepts all others', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  const wish = { campId: PLAYER, btnType: Control.leaderSkill, btnParam: '9001#1_1' };
  const everywhere = (count: number): object =>
    Object.fromEntries(Array.from({ length: count }, (_, i) => [i, [{}]]));
  for (const [fault, userTriggerBtnInfo] of [
    ['at one tick', { 3: Array(21).fill(wish) }],
    ['too many inputs', everywhere(5001)],
    ['at one tick', { 3: { length: 'many' } }],
    ['too long', { 3: ' '.repeat(5 << 20) }],
  ] as const) {
    expect(await judge(1, first, { userCtlData: { userTriggerBtnInfo } })).toBeNull();
    expect(log.mock.lastCall![0]).toContain(fault);
  }
  const stop = () => startWorker(1).terminate();
  const ends = [1, 2, 3].map((uid) => judge(uid, first));
  await new Promise((next) => setTimeout(next, 30));
  await stop();
  for (const end of await Promise.all(ends)) expect(end).toMatchObject(first.end);
  const deadly = judge(4, first);
  // Several attempts, because the replay may not have started at the first one.
  for (let i = 0; i < 3; i++) await stop();
  expect(await deadly).toBeNull();
  const order: number[] = [];
  await Promise.all([4, 5].map((uid) => judge(uid, first).then(() => order.push(uid))));
  expect(order).toEqual([5, 4]);
  log.mockRestore();
});

it('players with rejected reports wait longest, and new players wait longer than known ones', async () => {
  const order: string[] = [];
  const lie = async (uid: number, times = 1): Promise<void> => {
    for (let i = 0; i < times; i++) expect(await judge(uid, first, { houseHpPer: 0.5 })).toBeNull();
    order.push(`lie of ${uid}`);
  };
  await Promise.all([lie(11, 5), lie(12), lie(13)]);
  for (const { liars, last } of [
    { liars: [13, 11, 12], last: 11 },
    { liars: [15, 16, 17], last: 17 },
  ]) {
    order.length = 0;
    const lies = liars.map((uid) => lie(uid));
    // Wait until the first verification is running.
    await new Promise((next) => setTimeout(next, 30));
    expect(await judge(14, second)).toMatchObject(second.end);
    expect(order.length).toBeLessThan(2);
    await Promise.all(lies);
    expect(order.at(-1)).toBe(`lie of ${last}`);
  }
});

it('new players get a result even while known ones fight continuously', async () => {
  const known = [31, 32, 33];
  for (const uid of known) await judge(uid, first);
  let isJudged = false;
  let others = 0;
  const crowd = known.map(async (uid) => {
    while (!isJudged && others < 40) {
      await judge(uid, first);
      others++;
    }
  });
  await judge(34, first);
  isJudged = true;
  expect(others).toBeLessThan(20);
  await Promise.all(crowd);
});

it('the server shuts down after pending verifications', async () => {
  const dataDir = fs.mkdtempSync(path.join(os.tmpdir(), 'end-'));
  const server = await startServer({ port: 0, dataDir, developer: false });
  const order: string[] = [];
  const verdict = judge(1, second).then(() => order.push('verdict'));
  await server.close();
  order.push('end');
  await verdict;
  fs.rmSync(dataDir, { recursive: true });
  expect(order).toEqual(['verdict', 'end']);
});
