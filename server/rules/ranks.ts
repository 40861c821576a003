// The best players: by the campaign, by power, by the tower.

import type { Cell } from '../../src/base/ids';
import { Level, Tower } from '../../src/data/cells';
import { RankType } from '../../src/data/social';
import { GenUserRankData } from '../../src/protocol/records/genUserRankData';
import { type Rules, refuse } from '../net/rules';
import type { Turn } from '../net/turn';
import { profileOf, publicInfo, settleZone } from './common/people';

const MOST_ROWS = 100;
const ALL_ZONES = -1;
const value = ({ type, id }: Cell<number>): string =>
  `(SELECT CAST(value AS REAL) FROM cells WHERE cells.uid = players.uid AND type = ${type} AND id = ${id})`;
/** What each list goes by. */
const VALUES: Record<number, string> = {
  [RankType.mainLevel]: value(Level.passed),
  [RankType.power]: "IIF(json_valid(profile), profile ->> '$.power', 0)",
  [RankType.tower]: value(Tower.top),
};
const ranked = (type: number): string =>
  `SELECT *, ${VALUES[type] ?? refuse(`no ranking ${type}`)} AS score FROM players
   WHERE score > 0 AND (zone = ?1 OR ?1 = ${ALL_ZONES})`;

interface Row {
  uid: number;
  account: string;
  zone: number;
  created: number;
  nickname: string;
  profile: string;
  score: number;
}

function list({ player, now, world }: Turn, type: number, everywhere: boolean): GenUserRankData[] {
  const best = ranked(type);
  settleZone(world, player.zone, now);
  const zone = everywhere ? ALL_ZONES : player.zone;
  const rows = world.store.db.all<Row>(`${best} ORDER BY score DESC, uid LIMIT ${MOST_ROWS}`, zone);
  return rows.map((row) => {
    const rank = new GenUserRankData();
    rank.userInfo = publicInfo({ ...row, profile: profileOf(row) });
    rank.rankValue = row.score;
    return rank;
  });
}
/** Place 0: not on the list. */
function own({ player: { uid, zone }, now, world }: Turn, type: number) {
  settleZone(world, zone, now);
  const { db } = world.store;
  const rankValue = db.get<Row>(`${ranked(type)} AND uid = ?2`, zone, uid)?.score ?? 0;
  const better = `SELECT COUNT(*) AS count FROM (${ranked(type)}) WHERE score > ?2 OR (score = ?2 AND uid < ?3)`;
  const myRank = rankValue > 0 ? db.get<{ count: number }>(better, zone, rankValue, uid)!.count + 1 : 0;
  return { rankValue, rankExt: 0, updateTime: 0, myRank };
}

export const rankRules = {
  GenGetRankList: (turn, { rankType, isGlobalData }) => ({ rankData: list(turn, rankType, isGlobalData) }),
  GenGetUserCurRankInfo: (turn, { rankType }) => own(turn, rankType),
  GenChatGetRankList: (turn, { rankType, isGlobalData }) => ({
    rankData: list(turn, rankType, isGlobalData),
  }),
  GenChatGetUserCurRankInfo: (turn, { rankType }) => own(turn, rankType),
} satisfies Rules;
