// Slowest request that searches many stored players: rankings and friend suggestions. The baseline is with few players.

import type { PlayerState } from '../../../server/player/player';
import { createTestGame } from '../../../server/testing/game';
import { RankType } from '../../../src/data/social';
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
  const testGame = createTestGame();
  const { store } = testGame.game;
  testGame.change(({ player }) => {
    player.set(Level.lastWonLevel, 1);
    player.set(Tower.highestFloor, 1);
  });

  /**
   * Adds players who are at least as good as the measured one, whose rank is therefore the most expensive to count. Their
   * values vary, so that neighbours in the table aren't neighbours in the rankings.
   */
  const addPlayers = (first: number, last: number): void => {
    const state: PlayerState = JSON.parse(store.findByUid(testGame.uid)!.state);
    store.transactions.savepoint(() => {
      for (let i = first; i <= last; i++) {
        const name = `bench${i}`;
        const uid = store.createPlayer(name, /* zone */ 1 + (i % ZONE_COUNT), name, Date.now());
        store.saveState(uid, name, {
          ...state,
          lastWonLevel: 1 + (i % 60),
          power: 10_000 + ((i * 7919) % 200_000),
          highestFloor: 1 + (i % 90),
        });
      }
    });
    store.transactions.commit();
  };
  const measureSlowest = (): number => {
    const times = [measureMedian(() => testGame.ask('FriendGetRecommendList'))];
    for (const rankType of Object.values(RankType)) {
      const request = { rankType, rankSeason: 0 };
      times.push(
        measureMedian(() => testGame.ask('GenGetRankList', { ...request, isGlobalData: false })),
        measureMedian(() => testGame.ask('GenGetRankList', { ...request, isGlobalData: true })),
        measureMedian(() => testGame.ask('GenGetUserCurRankInfo', request)),
      );
    }
    return Math.max(...times);
  };

  addPlayers(1, BASELINE_COUNT);
  const baselineMs = measureSlowest();
  addPlayers(BASELINE_COUNT + 1, playerCount);
  const slowestMs = measureSlowest();
  testGame.close();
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
