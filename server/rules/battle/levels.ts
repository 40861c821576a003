// Levels of the campaign.

import { ModeType } from '../../../src/game/battle/mode/pveCommands';
import { LevelData } from '../../../src/game/data/levelData';
import { type Rules, refuse } from '../../net/rules';
import { mainLevel } from '../ground/modules';
import { spendStamina } from '../ground/stamina';
import { openBattle } from './open';

export const levelRules: Rules = {
  MainLevelFightStart(turn, { chapterId }) {
    const level = LevelData.getInfoById(chapterId);
    if (!level || chapterId > mainLevel(turn.player) + 1) refuse(`level ${chapterId} is not open`);
    spendStamina(turn, level.cost);
    return { fightStartParam: openBattle(turn, { modeType: ModeType.chapter, modeData: { chapterId } }) };
  },
};
