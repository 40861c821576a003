// Experience points and the player's level.

import { PlayerData } from '../../../src/data/featureData';
import { PlayerValues } from '../../../src/data/storedValues';
import { InfoKey } from '../../../src/protocol/records/userInfoData';
import type { RequestContext } from '../../net/requestContext';

export function addExperience({ player }: RequestContext, points: number): void {
  const previousLevel = player.state.level ?? 1;
  let level = previousLevel;
  let experience = player.get(PlayerValues.experience) + points;
  while (level < PlayerData.maxLevel && experience >= PlayerData.getLvUpNeedExp(level)) {
    experience -= PlayerData.getLvUpNeedExp(level);
    level++;
  }
  player.set(PlayerValues.experience, experience);
  if (level === previousLevel) return;
  player.state.level = level;
  player.pushPublicField(InfoKey.LEVEL, String(level));
}
