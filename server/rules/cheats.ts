// Cheats of the debug panel.

import { randArray } from '../../src/base/randomUtil';
import { sameFormationCareerNum, TeamMaxHeroNum } from '../../src/data/careers';
import { Cheat, NO_SKILL } from '../../src/data/cheats';
import { HeroData } from '../../src/data/heroData';
import { LevelData } from '../../src/data/levelData';
import { ModeType } from '../../src/data/modeType';
import { Heroes, Level, PlayerValues, Teams } from '../../src/data/storedValues';
import { GZipInfoData } from '../../src/protocol/records/gzipInfoData';
import { checkInteger, type RequestHandlers, throwRequestError } from '../net/requestHandler';
import { findResultForReplay, findStartParam, gzipParam, startBattle } from './battle/currentBattle';
import { raiseTaskTo, TaskType } from './common/counters';
import { grant, parseItems, pay } from './common/materials';
import { updateShops } from './common/shops';
import { teamOf } from './common/strength';

/** Limit for items that are stored individually. */
const MAX_SINGLE_ITEMS = 999;
/** Material types up to this one are stored as a count, so their number isn't limited. */
const LAST_COUNTED_TYPE = 3;

/** Picks random heroes, with no more of each career than a team can have. */
function createRandomTeam(ownedIds: number[]): number[] {
  const careerCounts = new Map<number, number>();
  return randArray(ownedIds, Math.random)
    .filter((id) => {
      const { heroType } = HeroData.getHeroCfg(id)!;
      careerCounts.set(heroType, (careerCounts.get(heroType) ?? 0) + 1);
      return careerCounts.get(heroType)! <= sameFormationCareerNum;
    })
    .slice(0, TeamMaxHeroNum);
}

export const cheatHandlers = {
  /** Depending on the cheat, `text` is a reward, a level or a battle ID. */
  CheatOp(context, { cheatType, param: [text = '', option] }) {
    const { player, server } = context;
    if (!server.settings.isDeveloperMode) throwRequestError('requires DEVELOPER=1');
    let startParam = new GZipInfoData().setJsonStr('');
    let endParam = startParam;
    // The panel sends a single item, with a negative count to take it away.
    if (cheatType === Cheat.GIVE && text.includes(':-')) pay(context, text.replace(':-', ':'));
    else if (cheatType === Cheat.GIVE) {
      for (const { materialType, count } of parseItems(text))
        if (materialType > LAST_COUNTED_TYPE) checkInteger(count, MAX_SINGLE_ITEMS);
      grant(context, text);
    } else if (cheatType === Cheat.LEVEL) {
      if (!LevelData.getInfoById(Number(text))) throwRequestError(`no level ${text}`);
      player.set(Level.lastWonLevel, Number(text));
      raiseTaskTo(context, TaskType.reachLevel, Number(text));
      updateShops(player);
    } else if (cheatType === Cheat.BATTLE || cheatType === Cheat.PLAIN_BATTLE) {
      if (!LevelData.getInfoById(Number(text))) throwRequestError(`no level ${text}`);
      const modeData = { chapterId: Number(text), ...(option === NO_SKILL && { noSkill: true }) };
      startParam = startBattle(context, {
        modeType: ModeType.chapter,
        modeData,
        ignoresUpgrades: cheatType === Cheat.PLAIN_BATTLE,
      });
    } else if (cheatType === Cheat.LAST_BATTLE) {
      const report = player.state.battle?.id === Number(text) && findResultForReplay(context);
      if (!report) throwRequestError(`battle ${text} isn't stored`);
      startParam = gzipParam(findStartParam(context)!);
      endParam = new GZipInfoData().setBa(report);
    } else if (cheatType === Cheat.RANDOM_TEAM) {
      const heroIdList = createRandomTeam(player.ids(Heroes));
      player.set(Teams.byId(player.get(PlayerValues.selectedTeam)), { ...teamOf(player), heroIdList });
    } else throwRequestError(`no cheat ${cheatType}`);
    return { fightStartParam: startParam, fightEndParam: endParam };
  },
} satisfies RequestHandlers;
