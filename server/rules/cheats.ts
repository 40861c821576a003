// What developers ask for from the debug panel.

import { randArray } from '../../src/base/randomUtil';
import { sameFormationCareerNum, TeamMaxHeroNum } from '../../src/data/careers';
import { Global, Heroes, Level, Teams } from '../../src/data/cells';
import { Cheat, NO_SKILL } from '../../src/data/cheats';
import { HeroData } from '../../src/data/heroData';
import { LevelData } from '../../src/data/levelData';
import { ModeType } from '../../src/data/modeType';
import { GZipInfoData } from '../../src/protocol/records/gzipInfoData';
import { checkCount, type Rules, refuse } from '../net/rules';
import { keptEnd, openBattle, packed, paramOf } from './battle/open';
import { reachTask, TaskType } from './common/counters';
import { give, parse } from './common/materials';
import { stockShops } from './common/shops';
import { teamOf } from './common/strength';

/** Each piece of equipment is written down by itself. */
const MOST_PIECES = 999;
const COUNTED = 3;

function randomTeam(owned: number[]): number[] {
  const seats = new Map<number, number>();
  return randArray(owned, Math.random)
    .filter((id) => {
      const { heroType } = HeroData.getHeroCfg(id)!;
      seats.set(heroType, (seats.get(heroType) ?? 0) + 1);
      return seats.get(heroType)! <= sameFormationCareerNum;
    })
    .slice(0, TeamMaxHeroNum);
}

export const cheatRules = {
  CheatOp(turn, { cheatType, param: [text = '', option] }) {
    const { player, world } = turn;
    if (!world.settings.developer) refuse('only with the developer setting');
    let start = new GZipInfoData().setJsonStr('');
    let end = start;
    if (cheatType === Cheat.GIVE) {
      for (const { materialType, count } of parse(text))
        if (materialType > COUNTED) checkCount(count, MOST_PIECES);
      give(turn, text);
    } else if (cheatType === Cheat.LEVEL) {
      if (!LevelData.getInfoById(Number(text))) refuse(`no level ${text}`);
      player.set(Level.passed, Number(text));
      reachTask(turn, TaskType.reachLevel, Number(text));
      stockShops(player, false, false, false);
    } else if (cheatType === Cheat.BATTLE || cheatType === Cheat.PLAIN_BATTLE) {
      if (!LevelData.getInfoById(Number(text))) refuse(`no level ${text}`);
      const modeData = { chapterId: Number(text), ...(option === NO_SKILL && { noSkill: true }) };
      start = openBattle(turn, {
        modeType: ModeType.chapter,
        modeData,
        isPlain: cheatType === Cheat.PLAIN_BATTLE,
      });
    } else if (cheatType === Cheat.LAST_BATTLE) {
      const record = player.profile.battle?.id === Number(text) && keptEnd(turn);
      if (!record) refuse(`battle ${text} isn't kept`);
      start = packed(paramOf(turn)!);
      end = new GZipInfoData().setBa(record);
    } else if (cheatType === Cheat.RANDOM_TEAM) {
      const heroIdList = randomTeam(player.ids(Heroes));
      player.set(Teams.at(player.get(Global.team)), { ...teamOf(player), heroIdList });
    } else refuse(`no cheat ${cheatType}`);
    return { fightStartParam: start, fightEndParam: end };
  },
} satisfies Rules;
