// Creates the parameters of a tower floor in the middle of a run, like the server.

import { drawCards, seedFrom, summonCardOf } from '../../server/rules/battle/towerOffers';
import type { BattleConfig } from '../../src/battle/define/battleConfig';
import { PLAYER_CAMP } from '../../src/battle/define/camps';
import type { SkillRecord } from '../../src/battle/define/info/roleRecord';
import { createSkillRecord } from '../../src/battle/mode/playerRoles';
import { BattleRogueData } from '../../src/data/cardData';
import { ChallengeAbyssData } from '../../src/data/levelData';
import { ModeType } from '../../src/data/modeType';
import { rowsOf, splitNumbers } from '../../src/data/tables';
import { createLevelParam } from './simulatedPlayer';
import type { Team } from './teams';

const rarityOf = (card: number): number => BattleRogueData.getRogueOptionCfg(card)!.card;

/** Returns the cards of a player who has always picked the rarest one. */
function pickCards({ heroes }: Team, unlockedCards: number[], pickCount: number, seed: number): number[] {
  const pickedCards: number[] = [];
  for (let remainingPicks = pickCount; remainingPicks > 0; remainingPicks--) {
    const offer = drawCards({
      heroes,
      unlockedCards,
      pickedCards,
      seed: seedFrom(`${seed} ${remainingPicks}`),
    });
    const rarestCard = offer.reduce((best, card) => (rarityOf(card) > rarityOf(best) ? card : best));
    pickedCards.push(rarestCard);
  }
  return pickedCards;
}

/** Returns the skills that the monsters have after this number of floors. Each floor adds one, or raises its level. */
function createMonsterSkills(clearedFloors: number, seed: number): SkillRecord[] {
  const availableSkills = rowsOf('towerExtraSkill').map(({ skillId }) => Number(skillId));
  const levels = new Map<number, number>();
  for (let floor = 1; floor <= clearedFloors; floor++) {
    // Any choice will do that depends on the seed.
    const skill = availableSkills[(seed * floor) % availableSkills.length];
    levels.set(skill, (levels.get(skill) ?? 0) + 1);
  }
  return [...levels].map(([skill, level]) => createSkillRecord(skill, level));
}

/** Creates a floor that is `clearedFloors` floors above the start of the run. Each of them granted cards and monster skills. */
export function createTowerParam(
  team: Team,
  { floor, clearedFloors, seed }: { floor: number; clearedFloors: number; seed: number },
): BattleConfig {
  const param = createLevelParam(team, { level: 1, seed });
  const playerCamp = param.campInfo[PLAYER_CAMP];
  const { chapterTowerCfgs, constantCfg } = ChallengeAbyssData;
  const picksPerFloor = splitNumbers(constantCfg.rogueTimes).slice(0, clearedFloors + 1);
  const pickCount = picksPerFloor.reduce((sum, count) => sum + count, 0);
  const pickedCards = pickCards(team, playerCamp.rogueEventList!, pickCount, seed);
  return {
    ...param,
    modeType: ModeType.tower,
    modeData: {
      chapterId: Math.min(floor, chapterTowerCfgs.at(-1)!.chapter),
      floor,
      maxFloor: Math.max(1, floor - clearedFloors),
      maxSpeedRatio: 2,
      monsterSkillInfoList: createMonsterSkills(clearedFloors, seed),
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
