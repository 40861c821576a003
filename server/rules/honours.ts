// Frames for the badge that show how far somebody has come.

import { Kind } from '../../content/world/items';
import { Tower } from '../../src/game/data/cells';
import { LevelData } from '../../src/game/data/levelData';
import type { Turn } from '../net/turn';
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

export function giveHonours(turn: Turn): void {
  for (const [frame, isEarned] of FRAMES)
    if (isEarned(turn.player) && countOf(turn.player, Kind.headFrame, frame) === 0)
      give(turn, `${Kind.headFrame}:${frame}:1`);
}
