// Profile frames that are unlocked by progress in the campaign and the tower.

import { LevelData } from '../../src/data/levelData';
import { MaterialType } from '../../src/data/materialType';
import { frameConditions } from '../../src/data/profileFrames';
import { Tower } from '../../src/data/storedValues';
import type { TransactionContext } from '../net/requestContext';
import { countOf, grant } from './common/materials';
import { mainLevel } from './common/modules';

export function grantProfileFrames(context: TransactionContext): void {
  const { player } = context;
  for (const [frame, { chapter, floor = 0 }] of Object.entries(frameConditions)) {
    const level = chapter ? (LevelData.getChapterMaxLevel(chapter)?.id ?? Number.POSITIVE_INFINITY) : 0;
    const isEarned = mainLevel(player) >= level && player.get(Tower.highestFloor) >= floor;
    if (isEarned && countOf(player, MaterialType.PROFILE_FRAME, Number(frame)) === 0)
      grant(context, `${MaterialType.PROFILE_FRAME}:${frame}:1`);
  }
}
