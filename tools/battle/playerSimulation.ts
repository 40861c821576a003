// The months of a player, by the server's rules and the client's services: how fast the campaign goes on, where it gets
// stuck, and what is left over.

import { Clock } from '../../server/clock';
import { testGame } from '../../server/testing/game';
import { type Habits, Regular } from '../../server/testing/regular';
import { startServices } from '../../server/testing/services';
import { DAY_MS, DateUtil } from '../../src/base/dateUtil';
import { randomFrom } from '../../src/base/randomUtil';
import { PLAYER } from '../../src/battle/define/camps';
import { ActivityData } from '../../src/data/activityData';
import { MaterialType } from '../../src/data/materialType';
import { rowsOf } from '../../src/data/tables';
import { installSourceContent } from './content';
import { play } from './play';
import { AVERAGE_PLAYER, SimulatedPlayer, SKILLED_PLAYER } from './simulatedPlayer';
import { matchupScore } from './strategy';
import { useFakeTimers } from './timers';

const HOUR_MS = 3_600_000;
/** Hours of the day at which the game is opened. */
const VISIT_HOURS: Record<number, number[]> = { 1: [20], 2: [12, 20], 3: [8, 13, 20] };

interface Battle {
  /** Floors of the tower are below 0. */
  level: number;
  won: boolean;
  seconds: number;
  house: number;
}
export interface PlayerProfile extends Pick<Habits, 'videos' | 'campsFirst'> {
  visits: number;
  /** Whoever was beaten by a level thinks about what beats it. */
  thinks?: boolean;
  seed: number;
}

export type Day = Regular['state'] & { day: number; battles: Battle[] };

export async function* simulatePlayer(
  { visits, thinks, seed, ...habits }: PlayerProfile,
  days: number,
): AsyncGenerator<Day> {
  // There are no screens, of which services complain all the time. What the server refuses is told all the same.
  console.warn = console.error = () => {};
  const chance = randomFrom(seed);
  Math.random = () => chance.nextFloat();
  const game = testGame();
  // The first turn brings the tables that were built last; those of today's source take their place.
  game.change(() => {});
  await installSourceContent();
  ActivityData.init();
  const client = startServices(game, useFakeTimers());
  const battles: Battle[] = [];
  const regular = new Regular(game, client, {
    ...habits,
    suits: thinks ? matchupScore : undefined,
    fight(param, beaten) {
      const { end, battleMs, winCamp, faults } = play(param, {
        player: new SimulatedPlayer(param.randInfo.s, thinks && beaten ? SKILLED_PLAYER : AVERAGE_PLAYER),
      });
      if (!end) throw new Error(`A battle has no end: ${faults[0]}`);
      const level = param.modeData!.floor ? -param.modeData!.floor : param.modeData!.chapterId!;
      battles.push({
        level,
        won: winCamp === PLAYER,
        seconds: Math.round(battleMs / 1000),
        house: end.houseHpPer,
      });
      client.wait(battleMs);
      return end;
    },
  });
  const midnight = DateUtil.getLocalDayStartTime(Clock.now()) + DAY_MS;
  for (let day = 1; day <= days; day++) {
    for (const hour of VISIT_HOURS[visits]) {
      const at = midnight + (day - 1) * DAY_MS + hour * HOUR_MS;
      client.wait(Math.max(0, at - Clock.now()));
      regular.visit(day);
      if (client.refused.length > 0) throw new Error(client.refused[0]);
    }
    yield { day, ...regular.state, battles: battles.splice(0) };
  }
  game.close();
}

export function formatDay({
  day,
  level,
  tower,
  camps,
  heroes,
  stars,
  research,
  outposts,
  places,
  battles,
  bag,
}: Day): string {
  const fought = battles.filter((battle) => battle.level > 0);
  const lost = fought.filter(({ won }) => !won).length;
  const goods = Object.entries(bag).filter(([, count]) => count >= 10);
  return [
    `day ${day}  level ${level}, ${fought.length - lost} won, ${lost} lost; floor ${tower}`,
    `  camps ${camps.join(' ')}  heroes ${heroes}, stars ${stars}  research ${research}  outposts ${outposts.join(' ')}  equipment ${places.join(' ')}`,
    `  bag ${goods.map(([id, count]) => `${materialNameOf(id)} ${count}`).join(', ')}`,
  ].join('\n');
}
/** The name of a material, from "type:id". */
export function materialNameOf(key: string): string {
  const [type, id] = key.split(':').map(Number);
  return (
    rowsOf(type === MaterialType.MONEY ? 'basicCurrency' : 'basicItems').find((row) => row.id === id)?.name ??
    key
  );
}
