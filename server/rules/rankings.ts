// Rankings by campaign level, power and tower floor.

import { RankType } from '../../src/data/social';
import { GenUserRankData } from '../../src/protocol/records/genUserRankData';
import type { RequestContext } from '../net/requestContext';
import { type RequestHandlers, throwRequestError } from '../net/requestHandler';
import type { PlayerRow } from '../player/store';
import { getPublicInfo, parseState, updateBots } from './common/publicProfiles';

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

function getRanking(
  { player: { zone }, now, server }: RequestContext,
  type: number,
  isGlobal: boolean,
): GenUserRankData[] {
  const field = scoreFieldOf(type);
  updateBots(server, zone, now);
  const rows = server.store.db.all<PlayerRow & Record<ScoreField, number>>(
    `SELECT * FROM players WHERE ${isGlobal ? '' : 'zone = ? AND'} ${field} > 0
     ORDER BY ${field} DESC, uid LIMIT ${MAX_ROWS}`,
    ...(isGlobal ? [] : [zone]),
  );
  return rows.map((row) => {
    const rank = new GenUserRankData();
    rank.userInfo = getPublicInfo({ ...row, state: parseState(row) });
    rank.rankValue = row[field];
    return rank;
  });
}
/** Returns the player's own rank, which is 0 without a score. */
function getOwnRank({ player: { uid, zone, state }, now, server }: RequestContext, type: number) {
  const field = scoreFieldOf(type);
  updateBots(server, zone, now);
  const rankValue = state[field] ?? 0;
  const countBetterSql = `SELECT COUNT(*) AS count FROM players
    WHERE zone = ?1 AND (${field} > ?2 OR (${field} = ?2 AND uid < ?3))`;
  const myRank =
    rankValue > 0
      ? server.store.db.get<{ count: number }>(countBetterSql, zone, rankValue, uid)!.count + 1
      : 0;
  return { rankValue, rankExt: 0, updateTime: 0, myRank };
}

export const rankingHandlers = {
  GenGetRankList: (context, { rankType, isGlobalData }) => ({
    rankData: getRanking(context, rankType, isGlobalData),
  }),
  GenGetUserCurRankInfo: (context, { rankType }) => getOwnRank(context, rankType),
  GenChatGetRankList: (context, { rankType, isGlobalData }) => ({
    rankData: getRanking(context, rankType, isGlobalData),
  }),
  GenChatGetUserCurRankInfo: (context, { rankType }) => getOwnRank(context, rankType),
} satisfies RequestHandlers;
