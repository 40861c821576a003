// A floor of the tower, as the server opens it in the middle of a run.

import { drawCards, seedFrom, summonCardOf } from '../../server/rules/battle/towerOffers';
import { PLAYER } from '../../src/battle/define/camps';
import type { BattleEnterParam } from '../../src/battle/define/enterParam';
import { skillOf } from '../../src/battle/mode/fighters';
import { BattleRogueData, ChallengeAbyssData } from '../../src/data/levelData';
import { ModeType } from '../../src/data/modeType';
import { rowsOf, splitNumbers } from '../../src/data/tables';
import { levelParam } from './simulatedPlayer';
import type { Team } from './teams';

const rarityOf = (card: number): number => BattleRogueData.getRogueOptionCfg(card)!.card;

/** `climbed` floors lie between the run's first one and this one: each brought a card, and taught the monsters. */
export function towerParam(team: Team, floor: number, climbed: number, seed: number): BattleEnterParam {
  const param = levelParam(team, 1, seed);
  const side = param.campInfo[PLAYER];
  const { chapterTowerCfgs, constantCfg } = ChallengeAbyssData;
  const picks = splitNumbers(constantCfg.rogueTimes).slice(0, climbed + 1);
  const picked: number[] = [];
  for (let left = picks.reduce((sum, count) => sum + count, 0); left > 0; left--)
    picked.push(
      drawCards(team.heroes, side.rogueEventList!, picked, seedFrom(`${seed} ${left}`)).reduce(
        (best, card) => (rarityOf(card) > rarityOf(best) ? card : best),
      ),
    );
  const gifts = rowsOf('towerExtraSkill').map(({ skillId }) => Number(skillId));
  const learnt = Array.from({ length: climbed }, (_, i) => gifts[(seed * (i + 1)) % gifts.length]);
  return {
    ...param,
    modeType: ModeType.tower,
    modeData: {
      chapterId: Math.min(floor, chapterTowerCfgs.at(-1)!.chapter),
      floor,
      maxFloor: Math.max(1, floor - climbed),
      maxSpeedRatio: 2,
      monsterSkillInfoList: [...new Set(learnt)].map((skill) =>
        skillOf(skill, learnt.filter((one) => one === skill).length),
      ),
    },
    campInfo: {
      ...param.campInfo,
      [PLAYER]: { ...side, pickedRogueEventList: [...team.heroes.map(summonCardOf), ...picked] },
    },
  };
}
