// Simulates months of a player with the real server rules and client services, to check progress and economy.

import { Clock } from '../../server/clock';
import { DailyPlayer, type DailyPlayerOptions } from '../../server/testing/dailyPlayer';
import { createTestGame } from '../../server/testing/game';
import { startServices } from '../../server/testing/services';
import { DAY_MS, DateUtil, HOUR_MS } from '../../src/base/dateUtil';
import { createSeededRandom } from '../../src/base/randomUtil';
import { PLAYER_CAMP } from '../../src/battle/define/camps';
import { MaterialType } from '../../src/data/materialType';
import { ActivityData } from '../../src/data/shopData';
import { rowsOf } from '../../src/data/tables';
import { installSourceContent } from './content';
import { play } from './play';
import { AVERAGE_PLAYER, SimulatedPlayer, SKILLED_PLAYER } from './simulatedPlayer';
import { matchupScore } from './strategy';
import { useFakeTimers } from './timers';

/** Smaller amounts of a material are left out of the report. */
const MIN_SHOWN_COUNT = 10;
/** Hours of the day at which the sessions start, by number of sessions per day. */
const SESSION_HOURS: Record<number, number[]> = { 1: [20], 2: [12, 20], 3: [8, 13, 20] };

interface Battle {
  /** Session of the day, from 0. */
  session: number;
  /** Level of the campaign. Tower floors are negative. */
  level: number;
  isWon: boolean;
  seconds: number;
  /** Remaining hit points of the house in percent. */
  houseHpPercent: number;
}
export interface PlayerProfile extends Pick<DailyPlayerOptions, 'watchesAds' | 'upgradesCampsFirst'> {
  sessionsPerDay: number;
  /** After a defeat, the player chooses heroes and tactics for that level. */
  adaptsAfterDefeat?: boolean;
  seed: number;
}

export type Day = DailyPlayer['state'] & { day: number; battles: Battle[] };

/**
 * Plays day by day, and yields the state at the end of each day. Replaces the timers, random numbers and warnings of the
 * process, and doesn't restore them.
 */
export async function* simulatePlayer(
  { sessionsPerDay, adaptsAfterDefeat, seed, ...playerOptions }: PlayerProfile,
  days: number,
): AsyncGenerator<Day> {
  // Silence warnings of services about missing screens. Rejected requests still throw.
  console.warn = console.error = () => {};
  const random = createSeededRandom(seed);
  Math.random = () => random.nextFloat();
  const game = createTestGame();
  // Replaces the tables of the last build.
  await installSourceContent();
  ActivityData.init();
  // The real services of the client, connected directly to the server.
  const client = startServices(game, useFakeTimers());
  /** Battles of the current day. */
  const battles: Battle[] = [];
  let currentSession = 0;
  const fight: DailyPlayerOptions['fight'] = (param, hasLostBefore) => {
    const playStyle = adaptsAfterDefeat && hasLostBefore ? SKILLED_PLAYER : AVERAGE_PLAYER;
    const { verifiedResult, battleMs, winCamp, errors } = play(param, {
      player: new SimulatedPlayer(param.randInfo.s, playStyle),
    });
    if (!verifiedResult) throw new Error(`A battle has no end: ${errors[0]}`);
    const { floor, chapterId } = param.modeData!;
    battles.push({
      session: currentSession,
      level: floor ? -floor : chapterId!,
      isWon: winCamp === PLAYER_CAMP,
      seconds: Math.round(battleMs / 1000),
      houseHpPercent: verifiedResult.houseHpPer,
    });
    client.wait(battleMs);
    return verifiedResult;
  };
  const rateCareer = adaptsAfterDefeat ? matchupScore : undefined;
  const player = new DailyPlayer(game, client, { ...playerOptions, rateCareer, fight });
  // The first day starts at the next midnight.
  const firstDayStart = DateUtil.getLocalDayStartTime(Clock.now()) + DAY_MS;
  for (let day = 1; day <= days; day++) {
    for (const [session, hour] of SESSION_HOURS[sessionsPerDay].entries()) {
      currentSession = session;
      const sessionStart = firstDayStart + (day - 1) * DAY_MS + hour * HOUR_MS;
      client.wait(Math.max(0, sessionStart - Clock.now()));
      player.playSession(day);
      if (client.rejected.length > 0) throw new Error(client.rejected[0]);
    }
    yield { day, ...player.state, battles: battles.splice(0) };
  }
  game.close();
}

export function formatDay({
  day,
  level,
  towerFloor,
  camps,
  heroes,
  stars,
  research,
  outposts,
  equipLevels,
  battles,
  inventory,
}: Day): string {
  const levelBattles = battles.filter((battle) => battle.level > 0);
  const defeatCount = levelBattles.filter(({ isWon }) => !isWon).length;
  const materials = Object.entries(inventory).filter(([, count]) => count >= MIN_SHOWN_COUNT);
  return [
    `day ${day}  level ${level}, ${levelBattles.length - defeatCount} won, ${defeatCount} lost; floor ${towerFloor}`,
    `  camps ${camps.join(' ')}  heroes ${heroes}, stars ${stars}  research ${research}  outposts ${outposts.join(' ')}  equipment ${equipLevels.join(' ')}`,
    `  inventory ${materials.map(([id, count]) => `${materialNameOf(id)} ${count}`).join(', ')}`,
  ].join('\n');
}
/** Returns the name of a material from its key, "type:id". */
export function materialNameOf(key: string): string {
  const [type, id] = key.split(':').map(Number);
  const rows = rowsOf(type === MaterialType.MONEY ? 'basicCurrency' : 'basicItems');
  return rows.find((row) => row.id === id)?.name ?? key;
}
