// The player's own level.

import { PlayerData } from '../../../src/game/data/featureData';
import type { Turn } from '../../net/turn';
import { InfoKey } from '../../player/player';
import { Cell, Global } from './cells';

export function addExperience({ player }: Turn, points: number): void {
  const before = player.profile.level ?? 1;
  let level = before;
  let experience = player.get(Cell.GLOBAL, Global.EXPERIENCE, 0) + points;
  while (level < PlayerData.maxLevel && experience >= PlayerData.getLvUpNeedExp(level)) {
    experience -= PlayerData.getLvUpNeedExp(level);
    level++;
  }
  player.set(Cell.GLOBAL, Global.EXPERIENCE, experience);
  if (level === before) return;
  player.profile.level = level;
  player.tell(InfoKey.LEVEL, String(level));
}
