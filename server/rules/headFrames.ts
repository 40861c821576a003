// Head frames that are unlocked by progress in the campaign and the tower.

import { frameConditions } from '../../src/data/headFrames';
import { LevelData } from '../../src/data/levelData';
import { MaterialType } from '../../src/data/materialType';
import { Tower } from '../../src/data/storedValues';
import type { TransactionContext } from '../net/requestContext';
import { countOf, grant } from './common/materials';
import { mainLevel } from './common/modules';

export function grantHeadFrames(context: TransactionContext): void {
  const { player } = context;
  for (const [frame, { chapter, floor = 0 }] of Object.entries(frameConditions)) {
    const level = chapter ? (LevelData.getChapterMaxLevel(chapter)?.id ?? Number.POSITIVE_INFINITY) : 0;
    const isEarned = mainLevel(player) >= level && player.get(Tower.highestFloor) >= floor;
    if (isEarned && countOf(player, MaterialType.HEAD_FRAME, Number(frame)) === 0)
      grant(context, `${MaterialType.HEAD_FRAME}:${frame}:1`);
  }
}
