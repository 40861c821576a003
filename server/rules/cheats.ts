// Cheats of the debug panel.

import { randArray } from '../../src/base/randomUtil';
import { Cheat, NO_SKILL } from '../../src/data/cheats';
import { LevelData } from '../../src/data/levelData';
import { ModeType } from '../../src/data/modeType';
import {
  countedMaterials,
  Heroes,
  Level,
  PlayerValues,
  TaskProgress,
  Teams,
} from '../../src/data/storedValues';
import { TaskType } from '../../src/data/taskTypes';
import { GZipInfoData } from '../../src/protocol/records/gzipInfoData';
import type { TransactionContext } from '../net/requestContext';
import { checkInteger, type RequestHandlers, throwRequestError } from '../net/requestHandler';
import { findResultForReplay, findStartParam, gzipParam, startBattle } from './battle/currentBattle';
import { grant, parseItems, pay } from './common/materials';
import { updateShops } from './common/shops';
import { pickTeam, teamOf } from './common/strength';

/** Limit for items that are stored individually, not as a count. */
const MAX_SINGLE_ITEMS = 999;

/** Returns the level with the ID in `text`. */
function parseLevel(text: string): number {
  const level = Number(text);
  if (!LevelData.getInfoById(level)) throwRequestError(`no level ${text}`);
  return level;
}

/** Battle that the client shows after a cheat. Only replays have an end. */
interface ShownBattle {
  startParam: GZipInfoData;
  endParam?: GZipInfoData;
}

function startLevel(
  context: TransactionContext,
  level: string,
  option?: string,
  ignoresUpgrades = false,
): ShownBattle {
  const modeData = { chapterId: parseLevel(level), ...(option === NO_SKILL && { noSkill: true }) };
  return { startParam: startBattle(context, { modeType: ModeType.chapter, modeData, ignoresUpgrades }) };
}

/** Depending on the cheat, `text` is a reward, a level or a battle ID. */
type CheatHandler = (context: TransactionContext, text: string, option?: string) => ShownBattle | void;

const cheats: Partial<Record<number, CheatHandler>> = {
  /** The panel sends a single item, with a negative count to take it away. */
  [Cheat.GIVE](context, reward) {
    const isTakenAway = reward.includes(':-');
    if (isTakenAway) {
      pay(context, reward.replace(':-', ':'));
      return;
    }
    for (const { materialType, count } of parseItems(reward))
      if (!countedMaterials[materialType]) checkInteger(count, { max: MAX_SINGLE_ITEMS });
    grant(context, reward);
  },
  [Cheat.LEVEL](context, text) {
    const level = parseLevel(text);
    context.player.set(Level.lastWonLevel, level);
    // Also lowers it, so that developers can go back to earlier levels.
    context.player.set(TaskProgress.byId(TaskType.reachLevel), level);
    updateShops(context.player);
  },
  [Cheat.BATTLE]: (context, level, option) => startLevel(context, level, option),
  [Cheat.PLAIN_BATTLE]: (context, level, option) =>
    startLevel(context, level, option, /* ignoresUpgrades */ true),
  [Cheat.LAST_BATTLE](context, battleId) {
    const isLastBattle = context.player.state.battle?.id === Number(battleId);
    const result = isLastBattle ? findResultForReplay(context) : null;
    if (!result) throwRequestError(`battle ${battleId} isn't stored`);
    return {
      startParam: gzipParam(findStartParam(context)!),
      endParam: new GZipInfoData().setBa(result),
    };
  },
  [Cheat.RANDOM_TEAM]({ player }) {
    const heroIdList = pickTeam(randArray(player.ids(Heroes), Math.random));
    player.set(Teams.byId(player.get(PlayerValues.selectedTeam)), { ...teamOf(player), heroIdList });
  },
};

export const cheatHandlers = {
  CheatOp(context, { cheatType, param: [text = '', option] }) {
    if (!context.server.settings.isDeveloperMode) throwRequestError('requires DEVELOPER=1');
    const cheat = cheats[cheatType] ?? throwRequestError(`no cheat ${cheatType}`);
    const battle = cheat(context, text, option);
    const noBattle = new GZipInfoData().setJsonStr('');
    return {
      fightStartParam: battle?.startParam ?? noBattle,
      fightEndParam: battle?.endParam ?? noBattle,
    };
  },
} satisfies RequestHandlers;
