// Slowest request that searches many stored players: rankings and friend suggestions. The baseline is with few players.

import { createTestGame } from '../../../server/testing/game';
import { Level, Tower } from '../../../src/data/storedValues';
import { type BenchmarkResult, formatMs, median } from '../result';

const PLAYER_COUNT = 100_000;
const BASELINE_COUNT = 100;
const ZONE_COUNT = 4;
const REPEATS = 15;
/** Without an index, a request reads all players, which takes more than 15 times as long as the baseline. */
const MAX_RATIO = 5;

/** Returns the median time of a request in ms. */
function measureMedian(sendRequest: () => void): number {
  const times: number[] = [];
  for (let i = 0; i < REPEATS; i++) {
    const start = performance.now();
    sendRequest();
    times.push(performance.now() - start);
  }
  return median(times);
}

export function benchRankings(isSmokeTest = false): BenchmarkResult[] {
  const playerCount = isSmokeTest ? 1000 : PLAYER_COUNT;
  const game = createTestGame();
  game.change(({ player }) => {
    player.set(Level.lastWonLevel, 1);
    player.set(Tower.highestFloor, 1);
  });

  /**
   * Adds players who are at least as good as the measured one, whose rank is therefore the most expensive to count. Their
   * values vary, so that neighbours in the table aren't neighbours in the rankings.
   */
  const addPlayers = (first: number, last: number): void =>
    game.game.store.db.exec(`
      WITH RECURSIVE numbers (n) AS (SELECT ${first} UNION ALL SELECT n + 1 FROM numbers WHERE n < ${last})
      INSERT INTO players (account, zone, nickname, createdAt, lastSeenAt, state)
      SELECT 'bench' || n, 1 + n % ${ZONE_COUNT}, 'bench' || n, 0, ${Date.now()}, json_set(
        (SELECT state FROM players WHERE uid = ${game.uid}),
        '$.lastWonLevel', 1 + n % 60, '$.power', 10000 + n * 7919 % 200000, '$.highestFloor', 1 + n % 90)
      FROM numbers`);
  const measureSlowest = (): number => {
    const times = [measureMedian(() => game.ask('FriendGetRecommendList'))];
    for (const rankType of [1, 2, 3]) {
      const request = { rankType, rankSeason: 0 };
      times.push(
        measureMedian(() => game.ask('GenGetRankList', { ...request, isGlobalData: false })),
        measureMedian(() => game.ask('GenGetRankList', { ...request, isGlobalData: true })),
        measureMedian(() => game.ask('GenGetUserCurRankInfo', request)),
      );
    }
    return Math.max(...times);
  };

  addPlayers(1, BASELINE_COUNT);
  const baselineMs = measureSlowest();
  addPlayers(BASELINE_COUNT + 1, playerCount);
  const slowestMs = measureSlowest();
  game.close();
  return [
    {
      label: `slowest ranking or friend list, ${playerCount} players`,
      value: formatMs(slowestMs),
      baseline: `${BASELINE_COUNT} players ${formatMs(baselineMs)}`,
      ratio: slowestMs / baselineMs,
      limit: `ratio under ${MAX_RATIO}`,
      isMet: slowestMs < baselineMs * MAX_RATIO,
    },
  ];
}
