// Rankings by campaign level, power and tower floor.

import type { StoredValue } from '../../src/base/ids';
import { RankType } from '../../src/data/social';
import { Level, Tower } from '../../src/data/storedValues';
import { GenUserRankData } from '../../src/protocol/records/genUserRankData';
import type { RequestContext } from '../net/requestContext';
import { type RequestHandlers, throwRequestError } from '../net/requestHandler';
import type { PlayerRow } from '../player/store';
import { getPublicInfo, parseState, updateBots } from './common/publicProfiles';

const MAX_ROWS = 100;
const ALL_ZONES = -1;
const storedNumberSql = ({ type, id }: StoredValue<number>): string =>
  `(SELECT CAST(value AS REAL) FROM playerValues WHERE playerValues.uid = players.uid AND type = ${type} AND id = ${id})`;
/** SQL expression of the score, by ranking. */
const SCORE_SQL: Record<number, string> = {
  [RankType.mainLevel]: storedNumberSql(Level.lastWonLevel),
  [RankType.power]: "IIF(json_valid(state), state ->> '$.power', 0)",
  [RankType.tower]: storedNumberSql(Tower.highestFloor),
};
const rankingSql = (type: number): string =>
  `SELECT *, ${SCORE_SQL[type] ?? throwRequestError(`no ranking ${type}`)} AS score FROM players
   WHERE score > 0 AND (zone = ?1 OR ?1 = ${ALL_ZONES})`;

type RankingRow = PlayerRow & { score: number };

function getRanking(
  { player, now, server }: RequestContext,
  type: number,
  isGlobal: boolean,
): GenUserRankData[] {
  const sql = rankingSql(type);
  updateBots(server, player.zone, now);
  const zone = isGlobal ? ALL_ZONES : player.zone;
  const rows = server.store.db.all<RankingRow>(`${sql} ORDER BY score DESC, uid LIMIT ${MAX_ROWS}`, zone);
  return rows.map((row) => {
    const rank = new GenUserRankData();
    rank.userInfo = getPublicInfo({ ...row, state: parseState(row) });
    rank.rankValue = row.score;
    return rank;
  });
}
/** Returns the player's own rank, which is 0 without a score. */
function getOwnRank({ player: { uid, zone }, now, server }: RequestContext, type: number) {
  updateBots(server, zone, now);
  const { db } = server.store;
  const rankValue = db.get<RankingRow>(`${rankingSql(type)} AND uid = ?2`, zone, uid)?.score ?? 0;
  const countBetterSql = `SELECT COUNT(*) AS count FROM (${rankingSql(type)}) WHERE score > ?2 OR (score = ?2 AND uid < ?3)`;
  const myRank =
    rankValue > 0 ? db.get<{ count: number }>(countBetterSql, zone, rankValue, uid)!.count + 1 : 0;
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
