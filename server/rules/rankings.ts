// Rankings by campaign level, power and tower floor.

import { RankType } from '../../src/data/social';
import { GenUserRankData } from '../../src/protocol/records/genUserRankData';
import type { RequestContext } from '../net/requestContext';
import { type RequestHandlers, throwRequestError } from '../net/requestHandler';
import type { PlayerRow } from '../player/store';
import { updateBots } from './common/bots';
import { getPublicInfo, parseState } from './common/publicProfiles';

const MAX_ROWS = 100;
/** Fields of the player's state that contain the scores. The database has columns and indexes for them. */
const SCORE_FIELDS = {
  [RankType.mainLevel]: 'lastWonLevel',
  [RankType.power]: 'power',
  [RankType.tower]: 'highestFloor',
} as const;
type ScoreField = (typeof SCORE_FIELDS)[keyof typeof SCORE_FIELDS];
const scoreFieldOf = (type: number): ScoreField =>
  SCORE_FIELDS[type as keyof typeof SCORE_FIELDS] ?? throwRequestError(`no ranking ${type}`);

function getRankList(
  { player, now, server }: RequestContext,
  { rankType, isGlobalData }: { rankType: number; isGlobalData: boolean },
): { rankData: GenUserRankData[] } {
  const field = scoreFieldOf(rankType);
  // The scores of bots grow with time.
  updateBots(server, player.zone, now);
  const condition = isGlobalData ? `${field} > 0` : `${field} > 0 AND zone = ?`;
  const rows = server.store.db.all<PlayerRow & Record<ScoreField, number>>(
    `SELECT * FROM players WHERE ${condition} ORDER BY ${field} DESC, uid LIMIT ${MAX_ROWS}`,
    ...(isGlobalData ? [] : [player.zone]),
  );
  const rankData = rows.map((row) => {
    const rank = new GenUserRankData();
    rank.userInfo = getPublicInfo({ ...row, state: parseState(row) });
    rank.rankValue = row[field];
    return rank;
  });
  return { rankData };
}

/** Returns the player's own rank in the zone, which is 0 without a score. */
function getOwnRank({ player, now, server }: RequestContext, { rankType }: { rankType: number }) {
  const { uid, zone, state } = player;
  const field = scoreFieldOf(rankType);
  updateBots(server, zone, now);
  const rankValue = state[field] ?? 0;
  const rank = { rankValue, rankExt: 0, updateTime: 0, myRank: 0 };
  if (rankValue === 0) return rank;
  const countBetterSql = `SELECT COUNT(*) AS count FROM players
    WHERE zone = ?1 AND (${field} > ?2 OR (${field} = ?2 AND uid < ?3))`;
  const { count } = server.store.db.get<{ count: number }>(countBetterSql, zone, rankValue, uid)!;
  return { ...rank, myRank: count + 1 };
}

export const rankingHandlers = {
  GenGetRankList: getRankList,
  GenGetUserCurRankInfo: getOwnRank,
  // The protocol has each request twice.
  GenChatGetRankList: getRankList,
  GenChatGetUserCurRankInfo: getOwnRank,
} satisfies RequestHandlers;
