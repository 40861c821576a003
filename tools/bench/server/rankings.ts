// Slowest request of the rankings with many stored players. The baseline is the same with few players.

import { createTestGame } from '../../../server/testing/game';
import { Level, Tower } from '../../../src/data/storedValues';
import { type BenchmarkResult, formatMs, median } from '../result';

const PLAYER_COUNT = 100_000;
const BASELINE_COUNT = 100;
const ZONE_COUNT = 4;
const REPEATS = 15;
/** Without the right index, a request reads all players, which takes 25 times as long as the baseline or more. */
const MAX_RATIO = 10;

export function benchRankings(isSmokeTest = false): BenchmarkResult[] {
  const playerCount = isSmokeTest ? 1000 : PLAYER_COUNT;
  const game = createTestGame();
  game.change(({ player }) => {
    player.set(Level.lastWonLevel, 1);
    player.set(Tower.highestFloor, 1);
  });

  /** Adds players who are all better than the measured one, whose rank is therefore the most expensive to count. */
  const addPlayers = (first: number, last: number): void =>
    game.game.store.db.exec(`
      WITH RECURSIVE numbers (n) AS (SELECT ${first} UNION ALL SELECT n + 1 FROM numbers WHERE n < ${last})
      INSERT INTO players (account, zone, nickname, createdAt, state)
      SELECT 'bench' || n, 1 + n % ${ZONE_COUNT}, 'bench' || n, 0, json_set(
        (SELECT state FROM players WHERE uid = ${game.uid}),
        '$.lastWonLevel', 1 + n % 60, '$.power', 10000 + n * 7919 % 200000, '$.highestFloor', 1 + n % 90)
      FROM numbers`);
  const measureSlowest = (): number => {
    const requests = [1, 2, 3].flatMap((rankType) => {
      const request = { rankType, rankSeason: 0 };
      return [
        () => game.ask('GenGetRankList', { ...request, isGlobalData: false }),
        () => game.ask('GenGetRankList', { ...request, isGlobalData: true }),
        () => game.ask('GenGetUserCurRankInfo', request),
      ];
    });
    const times = requests.map((ask) =>
      median(
        Array.from({ length: REPEATS }, () => {
          const start = performance.now();
          ask();
          return performance.now() - start;
        }),
      ),
    );
    return Math.max(...times);
  };

  addPlayers(1, BASELINE_COUNT);
  const baselineMs = measureSlowest();
  addPlayers(BASELINE_COUNT + 1, playerCount);
  const slowestMs = measureSlowest();
  game.close();
  return [
    {
      label: `slowest request of the rankings, ${playerCount} players`,
      value: formatMs(slowestMs),
      baseline: `${BASELINE_COUNT} players ${formatMs(baselineMs)}`,
      ratio: slowestMs / baselineMs,
      limit: `ratio under ${MAX_RATIO}`,
      isMet: slowestMs < baselineMs * MAX_RATIO,
    },
  ];
}
