// The fastest victories of each level, and those with the least power.

import type { BattleConfig } from '../../../src/battle/define/battleConfig';
import { PLAYER_CAMP } from '../../../src/battle/define/camps';
import type { RequestContext, ServerContext } from '../../net/requestContext';
import { getPublicInfo, PROFILE_FRAME_PREFIX, PROFILE_IMAGE_PREFIX } from '../common/publicProfiles';
import type { VerifiedResult } from './battleReplay';

interface VictoryRecord {
  /** Head and frame are IDs without their prefix. */
  userInfo: { userId: number; nickname: string; headPortrait: string; headPortraitFrame: string };
  heroInfoList: { heroId: number; heroStar: number; heroLevel: number }[];
  star: number;
  fightDuration: number;
  battleForce: number;
}
interface Records {
  fastestPassInfo: VictoryRecord[];
  minForcePassInfo: VictoryRecord[];
}

const RECORDS_COLLECTION = 'levelRecords';
const MAX_RECORDS = 3;

/** Returns the records of a level. Corrupt ones count as empty, so that they don't block new victories. */
export const getLevelRecords = ({ store }: ServerContext, level: number): Records =>
  store.getSharedValueIfValid<Records>(RECORDS_COLLECTION, level) ?? {
    fastestPassInfo: [],
    minForcePassInfo: [],
  };

/** Inserts a record and keeps only the best one of each player. */
function insertRecord(
  records: VictoryRecord[],
  record: VictoryRecord,
  key: 'fightDuration' | 'battleForce',
): VictoryRecord[] {
  const bestRecords: VictoryRecord[] = [];
  for (const candidate of [...records, record].sort((a, b) => a[key] - b[key])) {
    const { userId } = candidate.userInfo;
    if (!bestRecords.some(({ userInfo }) => userInfo.userId === userId)) bestRecords.push(candidate);
  }
  return bestRecords.slice(0, MAX_RECORDS);
}

export function saveRecord(
  { player, server }: RequestContext,
  param: BattleConfig,
  result: VerifiedResult,
): void {
  const levelId = param.modeData!.chapterId!;
  const heroes = param.campInfo[PLAYER_CAMP]
    .roleInfoList!.map(({ heroInfo }) => heroInfo)
    .filter((hero) => hero !== undefined);
  const { nickName, headPortrait, headPortraitFrame, battleNumber } = getPublicInfo(player);
  const record: VictoryRecord = {
    userInfo: {
      userId: player.uid,
      nickname: nickName,
      headPortrait: headPortrait.replace(PROFILE_IMAGE_PREFIX, ''),
      headPortraitFrame: headPortraitFrame.replace(PROFILE_FRAME_PREFIX, ''),
    },
    heroInfoList: heroes.map(({ defineId, star, level }) => ({
      heroId: defineId,
      heroStar: star,
      heroLevel: level,
    })),
    star: result.battleExtraInfo.star,
    fightDuration: result.battleExtraInfo.fightDuration,
    battleForce: player.state.battle?.power ?? battleNumber,
  };
  const { fastestPassInfo, minForcePassInfo } = getLevelRecords(server, levelId);
  server.store.saveSharedValue(RECORDS_COLLECTION, levelId, {
    fastestPassInfo: insertRecord(fastestPassInfo, record, 'fightDuration'),
    minForcePassInfo: insertRecord(minForcePassInfo, record, 'battleForce'),
  });
}
