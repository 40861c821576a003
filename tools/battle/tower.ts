// Creates the parameters of a tower floor in the middle of a run, like the server.

import { drawCards, seedFrom, summonCardOf } from '../../server/rules/battle/towerOffers';
import type { BattleConfig } from '../../src/battle/define/battleConfig';
import { PLAYER_CAMP } from '../../src/battle/define/camps';
import { createSkillRecord } from '../../src/battle/mode/playerRoles';
import { BattleRogueData } from '../../src/data/cardData';
import { ChallengeAbyssData } from '../../src/data/levelData';
import { ModeType } from '../../src/data/modeType';
import { rowsOf, splitNumbers } from '../../src/data/tables';
import { createLevelParam } from './simulatedPlayer';
import type { Team } from './teams';

const rarityOf = (card: number): number => BattleRogueData.getRogueOptionCfg(card)!.card;

/** Creates a floor that is `clearedFloors` floors above the start of the run. Each of them granted cards and monster skills. */
export function createTowerParam(
  team: Team,
  floor: number,
  clearedFloors: number,
  seed: number,
): BattleConfig {
  const param = createLevelParam(team, 1, seed);
  const playerCamp = param.campInfo[PLAYER_CAMP];
  const { chapterTowerCfgs, constantCfg } = ChallengeAbyssData;
  const picksPerFloor = splitNumbers(constantCfg.rogueTimes).slice(0, clearedFloors + 1);
  const pickedCards: number[] = [];
  for (
    let remainingPicks = picksPerFloor.reduce((sum, count) => sum + count, 0);
    remainingPicks > 0;
    remainingPicks--
  )
    pickedCards.push(
      drawCards(
        team.heroes,
        playerCamp.rogueEventList!,
        pickedCards,
        seedFrom(`${seed} ${remainingPicks}`),
      ).reduce((best, card) => (rarityOf(card) > rarityOf(best) ? card : best)),
    );
  const extraSkills = rowsOf('towerExtraSkill').map(({ skillId }) => Number(skillId));
  const monsterSkills = Array.from(
    { length: clearedFloors },
    (_, i) => extraSkills[(seed * (i + 1)) % extraSkills.length],
  );
  return {
    ...param,
    modeType: ModeType.tower,
    modeData: {
      chapterId: Math.min(floor, chapterTowerCfgs.at(-1)!.chapter),
      floor,
      maxFloor: Math.max(1, floor - clearedFloors),
      maxSpeedRatio: 2,
      monsterSkillInfoList: [...new Set(monsterSkills)].map((skill) =>
        createSkillRecord(skill, monsterSkills.filter((otherSkill) => otherSkill === skill).length),
      ),
    },
    campInfo: {
      ...param.campInfo,
      [PLAYER_CAMP]: {
        ...playerCamp,
        pickedRogueEventList: [...team.heroes.map(summonCardOf), ...pickedCards],
      },
    },
  };
}
