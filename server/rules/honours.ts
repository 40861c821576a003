// Frames for the badge that show how far somebody has come.

import { Tower } from '../../src/data/cells';
import { deeds } from '../../src/data/honours';
import { LevelData } from '../../src/data/levelData';
import { MaterialType } from '../../src/data/materialType';
import type { Deal } from '../net/turn';
import { countOf, give } from './common/materials';
import { mainLevel } from './common/modules';

export function giveHonours(turn: Deal): void {
  const { player } = turn;
  for (const [frame, { chapter, floor = 0 }] of Object.entries(deeds)) {
    const level = chapter ? (LevelData.getChapterMaxLevel(chapter)?.id ?? Number.POSITIVE_INFINITY) : 0;
    const isEarned = mainLevel(player) >= level && player.get(Tower.top) >= floor;
    if (isEarned && countOf(player, MaterialType.HEAD_FRAME, Number(frame)) === 0)
      give(turn, `${MaterialType.HEAD_FRAME}:${frame}:1`);
  }
}
