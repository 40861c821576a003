// Replays a dummy battle, because the first replay of a thread takes ten times as long as later ones.

import { randInfo } from '../../../src/base/randomUtil';
import type { BattleConfig } from '../../../src/battle/define/battleConfig';
import { ENEMY_CAMP, PLAYER_CAMP } from '../../../src/battle/define/camps';
import { InputType } from '../../../src/battle/mode/playerInputs';
import {
  createHeroRole,
  createHouseRole,
  createLeaderRole,
  getCareerStrength,
} from '../../../src/battle/mode/playerRoles';
import { HOUSE } from '../../../src/data/careers';
import { ModeType } from '../../../src/data/modeType';
import { settingsOf, splitNumbers } from '../../../src/data/tables';
import { replayBattle } from './battleReplay';

const WARM_UP_TICKS = 2000;

export function warmUp(): void {
  const strength = getCareerStrength(HOUSE, 1);
  const heroes = splitNumbers(settingsOf('initializeSetting').initialTeam);
  const roles = heroes.map((heroId, i) =>
    createHeroRole({ heroId, level: 1, star: 1, strength }, PLAYER_CAMP, i + 1),
  );
  const size = roles.length;
  const tickInputs = [InputType.pickCard, InputType.diceRolled].map((btnType) => ({
    campId: PLAYER_CAMP,
    btnType,
    btnParam: 0,
  }));
  const inputs = Object.fromEntries(Array.from({ length: WARM_UP_TICKS }, (_, i) => [i + 1, tickInputs]));
  const startParam: BattleConfig = {
    modeType: ModeType.chapter,
    battleId: 0,
    randInfo: randInfo(1),
    modeData: { chapterId: 1 },
    campInfo: {
      [PLAYER_CAMP]: {
        campId: PLAYER_CAMP,
        teamId: PLAYER_CAMP,
        userId: 0,
        rogueEventList: [],
        roleInfoList: [
          ...roles,
          createHouseRole(strength, PLAYER_CAMP, size + 1),
          createLeaderRole(strength, PLAYER_CAMP, size + 2, []),
        ],
      },
      [ENEMY_CAMP]: { campId: ENEMY_CAMP, teamId: ENEMY_CAMP, userId: -1, roleInfoList: [] },
    },
  };
  const replay = replayBattle(startParam, { userTriggerBtnInfo: inputs });
  for (let tick = 0; tick < WARM_UP_TICKS; tick++) replay.next();
  replay.return(undefined!);
}
