import fs from 'node:fs';
import { beforeAll, expect, it, vi } from 'vitest';
import { gzipText } from '../../../src/base/gzipUtils';
import { PLAYER_CAMP } from '../../../src/battle/define/camps';
import { InputType } from '../../../src/battle/mode/playerInputs';
import { installBuiltContent } from '../../../tools/battle/content';
import { play } from '../../../tools/battle/play';
import { createLevelParam, SimulatedPlayer } from '../../../tools/battle/simulatedPlayer';
import { replayBattle } from './battleReplay';
import { startWorker, verifyBattle } from './verifyPool';

const TEAM = { heroes: [101, 201, 301, 401], level: 3, star: 1 };

function playLevel(level: number) {
  const param = createLevelParam(TEAM, { level, seed: level });
  const { verifiedResult, inputs } = play(param, { player: new SimulatedPlayer(level) });
  return { param, end: verifiedResult!, inputs: inputs! };
}
let first: ReturnType<typeof playLevel>;
let second: ReturnType<typeof playLevel>;
beforeAll(() => {
  installBuiltContent();
  first = playLevel(1);
  second = playLevel(2);
});

const verify = (uid: number, { param, end }: typeof first, changes: object = {}): Promise<object | null> =>
  verifyBattle({ uid, startParam: param, report: gzipText(JSON.stringify({ ...end, ...changes })) });

it('battles that are replayed in turns end as they were played', () => {
  const battles = [first, second];
  const replays = battles.map(({ param, inputs }) => replayBattle(param, inputs));
  const results: object[] = [];
  while (results.filter(Boolean).length < 2)
    replays.forEach((replay, i) => void (results[i] ??= replay.next().value!));
  for (const [i, { end }] of battles.entries()) expect(results[i]).toMatchObject(end);
});

it('new threads use the code and content of the running server, not those of an update', async () => {
  await verify(1, first);
  await startWorker().terminate();
  const readFile = vi.spyOn(fs, 'readFileSync').mockImplementation(() => expect.unreachable());
  expect(await verify(1, first).finally(() => readFile.mockRestore())).toMatchObject(first.end);
});

it('results arrive in the order in which the battles ended', async () => {
  const order: number[] = [];
  const reports = [playLevel(5), second, first, second, first];
  await Promise.all(reports.map((battle, i) => verify(i, battle).then(() => order.push(i))));
  expect(order).toEqual([0, 1, 2, 3, 4]);
});

it('rejects impossible inputs, and battles that crash the thread twice, but accepts all others', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  const input = { campId: PLAYER_CAMP, btnType: InputType.leaderSkill, btnParam: '9001#1_1' };
  const everywhere = (count: number): object =>
    Object.fromEntries(Array.from({ length: count }, (_, i) => [i, [{}]]));
  for (const [fault, userTriggerBtnInfo] of [
    ['at one tick', { 3: Array(21).fill(input) }],
    ['too many inputs', everywhere(5001)],
    ['not a list', { 3: { length: -5001 } }],
    ['too long', { 3: ' '.repeat(5 << 20) }],
  ] as const) {
    expect(await verify(1, first, { userCtlData: { userTriggerBtnInfo } })).toBeNull();
    expect(log.mock.lastCall![0]).toContain(fault);
  }
  const crashThread = () => startWorker().terminate();
  const ends = [1, 2, 3].map((uid) => verify(uid, first));
  await new Promise((resolve) => setTimeout(resolve, 30));
  await crashThread();
  for (const end of await Promise.all(ends)) expect(end).toMatchObject(first.end);
  const crashDuringReplay = async (): Promise<object | null> => {
    let isOver = false;
    // Player 1 has rejected reports, so this battle is replayed after those of player 5.
    const battle = verify(1, first).finally(() => {
      isOver = true;
    });
    while (!isOver) {
      await verify(5, first);
      await new Promise((resolve) => setTimeout(resolve, 5));
      await crashThread();
    }
    return battle;
  };
  // On a busy machine, the replay can end before the crash.
  await expect.poll(crashDuringReplay).toBeNull();
  const waitingBattle = expect(verify(5, first)).rejects.toThrow("can't start");
  await crashThread();
  await waitingBattle;
  log.mockRestore();
});

it('players with rejected reports wait longest', async () => {
  const order: string[] = [];
  const reportFalsely = async (uid: number, times = 1): Promise<void> => {
    for (let i = 0; i < times; i++) expect(await verify(uid, first, { houseHpPer: 0.5 })).toBeNull();
    order.push(`lie of ${uid}`);
  };
  await Promise.all([reportFalsely(11, 5), reportFalsely(12), reportFalsely(13)]);
  order.length = 0;
  const falseReports = [13, 11, 12].map((uid) => reportFalsely(uid));
  expect(await verify(14, second)).toMatchObject(second.end);
  expect(order.length).toBeLessThan(2);
  await Promise.all(falseReports);
  expect(order.at(-1)).toBe('lie of 11');
});
