// Frames for the badge that show how far somebody has come.

import { Tower } from '../../src/data/cells';
import { LevelData } from '../../src/data/levelData';
import { MaterialType } from '../../src/data/materialType';
import type { Deal } from '../net/turn';
import type { Player } from '../player/player';
import { countOf, give } from './ground/materials';
import { mainLevel } from './ground/modules';

const chapter =
  (id: number) =>
  (player: Player): boolean =>
    mainLevel(player) >= (LevelData.getChapterMaxLevel(id)?.id ?? Number.POSITIVE_INFINITY);
const floor =
  (number: number) =>
  (player: Player): boolean =>
    player.get(Tower.top) >= number;

const FRAMES: [frame: number, isEarned: (player: Player) => boolean][] = [
  [202, chapter(3)],
  [203, chapter(5)],
  [204, chapter(6)],
  [205, floor(30)],
];

export function giveHonours(turn: Deal): void {
  for (const [frame, isEarned] of FRAMES)
    if (isEarned(turn.player) && countOf(turn.player, MaterialType.HEAD_FRAME, frame) === 0)
      give(turn, `${MaterialType.HEAD_FRAME}:${frame}:1`);
}
