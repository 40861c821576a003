import { DateUtil } from '../../../base/dateUtil';
import type { StoredValueType } from '../../../base/ids';
import { reportError } from '../../../base/report';
import { waitForAll } from '../../../base/waitForAll';
import { ServiceBase } from '../../../framework/services/serviceBase';
import { GenProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import type { GenUserRankData } from '../../../protocol/records/genUserRankData';
import { UserGenericData } from '../../../protocol/records/userGenericData';
import { UserInfo } from '../../../protocol/records/userInfo';

interface Ranking {
  lastUpdateTime: number;
  rankData: GenUserRankData[];
  /** The player's rank, starting with 1, or -1 if he isn't on the list. */
  myRank: number;
  myCurVal: number;
  myCurExtVal: number;
  myCurUpdateTime: number;
}
type RankingCallback = (result: number, ranking?: Ranking) => void;
/** Response to the request for the player's own rank. */
interface OwnRank {
  hasFailed: boolean;
  value: number;
  /** Second value, which no ranking has so far. */
  extValue: number;
  time: number;
  rank: number;
}

/** Identifies a ranking. Global ones contain the players of all zones. */
interface RankingId {
  isGlobal: boolean;
  type: number;
  season: number;
}
/** Requests that load a ranking, and how to combine their responses. */
interface RankSource {
  listRequest: 'GenGetRankList' | 'GenChatGetRankList';
  ownRequest: 'GenGetUserCurRankInfo' | 'GenChatGetUserCurRankInfo';
  cacheMs: number;
  /** Whether the response to `ownRequest` replaces the rank from the list, even if it has failed or contains no rank. */
  ownRankOverridesList: boolean;
}

/** Loads and caches rankings. */
class RankingCache {
  private readonly _cache = new Map<string, Ranking>();
  constructor(private readonly _source: RankSource) {}

  /** Loads a ranking and the player's own rank in parallel. */
  fetch(id: RankingId, callback: RankingCallback): void {
    let ownRank!: OwnRank;
    let listReply!: { result: number; ranking?: Ranking };
    const onReply = waitForAll(2, () => {
      const { result, ranking } = listReply;
      if (ranking) this.addOwnRank(ranking, ownRank);
      callback(result, ranking);
    });
    this.fetchOwnRank(id, (reply) => {
      ownRank = reply;
      onReply();
    });
    this.fetchList(id, (result, ranking) => {
      listReply = { result, ranking };
      onReply();
    });
  }
  private addOwnRank(ranking: Ranking, ownRank: OwnRank): void {
    const { ownRankOverridesList } = this._source;
    if (ownRank.hasFailed && !ownRankOverridesList) return;
    ranking.myCurVal = ownRank.value;
    ranking.myCurExtVal = ownRank.extValue;
    ranking.myCurUpdateTime = ownRank.time;
    if (ownRank.rank > 0 || ownRankOverridesList) ranking.myRank = ownRank.rank;
  }

  /** Requests the player's own rank, which the list only contains for the best players. */
  fetchOwnRank({ type, season }: Omit<RankingId, 'isGlobal'>, callback: (reply: OwnRank) => void): void {
    GenProtoSendHelper.instance[this._source.ownRequest](type, season, (reply) => {
      const hasFailed = reply.result !== 0;
      if (hasFailed) reportError(`获取当前榜单数据失败!${type},${season},${reply.result}`);
      callback({
        hasFailed,
        value: reply.rankValue ?? 0,
        extValue: reply.rankExt ?? 0,
        time: reply.updateTime ?? 0,
        rank: reply.myRank ?? 0,
      });
    });
  }

  private fetchList({ isGlobal, type, season }: RankingId, callback: RankingCallback): void {
    // Global rankings have separate keys.
    const key = `${isGlobal ? 1000 * type : type}_${season}`;
    const cached = this._cache.get(key);
    const ageMs = DateUtil.getServerTimeInMs() - (cached?.lastUpdateTime ?? 0);
    // `Math.abs`, because the server's clock may have been set back.
    if (cached && Math.abs(ageMs) < this._source.cacheMs) {
      // Asynchronous, like a response from the server.
      setTimeout(() => callback(/* result */ 0, cached));
      return;
    }
    GenProtoSendHelper.instance[this._source.listRequest](isGlobal, type, season, ({ result, rankData }) => {
      if (result !== 0) {
        console.log(`get rank data fail!${result}`);
        callback(result);
        return;
      }
      const index = rankData.findIndex(({ userInfo }) => userInfo.userUID === UserInfo.userUID);
      const ranking: Ranking = {
        lastUpdateTime: DateUtil.getServerTimeInMs(),
        rankData,
        myRank: index < 0 ? -1 : index + 1,
        myCurVal: -1,
        myCurExtVal: 0,
        myCurUpdateTime: 0,
      };
      this._cache.set(key, ranking);
      callback(result, ranking);
    });
  }
}

/** Returns the ID of the stored value with the time of a ranking's reward. */
const getRewardId = (type: number, season: number): number => 10000 * season + type;

/** Rankings with the player's own rank, cached for a short time. */
export abstract class GenRankService extends ServiceBase {
  private readonly _cache = new RankingCache({
    listRequest: 'GenGetRankList',
    ownRequest: 'GenGetUserCurRankInfo',
    cacheMs: 30_000,
    ownRankOverridesList: false,
  });

  protected abstract getGenDataType(): StoredValueType;

  getRankData(isGlobal: boolean, type: number, season: number, callback: RankingCallback): void {
    this._cache.fetch({ isGlobal, type, season }, callback);
  }

  // All below is unused so far, meant for rankings with rewards.
  getRealtimeRankData(
    type: number,
    season: number,
    callback: (value: number, ext: number, time: number, rank: number) => void,
  ): void {
    this._cache.fetchOwnRank({ type, season }, ({ value, extValue, time, rank }) =>
      callback(value, extValue, time, rank),
    );
  }
  getRankAwardTime(type: number, season: number): number {
    return UserGenericData.instance.getData<number>(this.getGenDataType(), getRewardId(type, season)) ?? 0;
  }
}

// All below is unused so far, meant for rankings on the chat server.
export class ChatRankUtils {
  static readonly instance = new ChatRankUtils();
  private readonly _cache = new RankingCache({
    listRequest: 'GenChatGetRankList',
    ownRequest: 'GenChatGetUserCurRankInfo',
    cacheMs: 15_000,
    ownRankOverridesList: true,
  });

  getRankData(isGlobal: boolean, type: number, season: number, callback: RankingCallback): void {
    this._cache.fetch({ isGlobal, type, season }, callback);
  }
  getRankAwardTime(dataType: StoredValueType, type: number, season: number): number {
    return UserGenericData.instance.getData<number>(dataType, getRewardId(type, season)) ?? 0;
  }
}
