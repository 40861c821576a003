// Ranking lists, with the player's own place. A list is kept for a short time.

import { DateUtil } from '../../../base/dateUtil';
import type { CellType } from '../../../base/ids';
import { reportError } from '../../../base/report';
import { ServiceBase } from '../../../framework/services/serviceBase';
import { GenProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import type { GenUserRankData } from '../../../protocol/records/genUserRankData';
import { UserGenericData } from '../../../protocol/records/userGenericData';
import { UserInfo } from '../../../protocol/records/userInfo';

interface RankBoard {
  lastUpdateTime: number;
  rankData: GenUserRankData[];
  /** The player's place, counted from 1; -1 when he isn't on the list. */
  myRank: number;
  myCurVal: number;
  myCurExtVal: number;
  myCurUpdateTime: number;
}
type BoardCallback = (result: number, board?: RankBoard) => void;
interface OwnPlace {
  failed: boolean;
  value: number;
  ext: number;
  time: number;
  rank: number;
}

interface Source {
  list: 'GenGetRankList' | 'GenChatGetRankList';
  own: 'GenGetUserCurRankInfo' | 'GenChatGetUserCurRankInfo';
  keepMs: number;
  /** Whether the request for the player's own place decides, even if it finds none. Else the list may know better. */
  ownPlaceWins: boolean;
}

class RankBoards {
  private readonly _boards = new Map<string, RankBoard>();
  constructor(private readonly _source: Source) {}

  fetch(global: boolean, type: number, season: number, callback: BoardCallback): void {
    let own: OwnPlace | null = null;
    let list: { result: number; board?: RankBoard } | null = null;
    const join = (): void => {
      if (!own || !list) return;
      const { result, board } = list;
      // Without an answer to that request, the player's place is taken from the list.
      if (board && (!own.failed || this._source.ownPlaceWins)) {
        board.myCurVal = own.value;
        board.myCurExtVal = own.ext;
        board.myCurUpdateTime = own.time;
        if (own.rank > 0 || this._source.ownPlaceWins) board.myRank = own.rank;
      }
      callback(board ? 0 : result, board);
    };
    this.fetchOwn(type, season, (place) => {
      own = place;
      join();
    });
    this.fetchList(global, type, season, (result, board) => {
      list = { result, board };
      join();
    });
  }

  fetchOwn(type: number, season: number, callback: (place: OwnPlace) => void): void {
    GenProtoSendHelper.instance[this._source.own](type, season, (reply) => {
      const failed = reply.result !== 0;
      if (failed) reportError(`获取当前榜单数据失败!${type},${season},${reply.result}`);
      callback({
        failed,
        value: reply.rankValue ?? 0,
        ext: reply.rankExt ?? 0,
        time: reply.updateTime ?? 0,
        rank: reply.myRank ?? 0,
      });
    });
  }

  private fetchList(global: boolean, type: number, season: number, callback: BoardCallback): void {
    const key = `${global ? 1000 * type : type}_${season}`;
    const kept = this._boards.get(key);
    const age = DateUtil.getServerTimeInMs() - (kept?.lastUpdateTime ?? 0);
    // `Math.abs`, since the server's clock may have been set back.
    if (kept && Math.abs(age) < this._source.keepMs) {
      setTimeout(() => callback(0, kept));
      return;
    }
    GenProtoSendHelper.instance[this._source.list](global, type, season, ({ result, rankData }) => {
      if (result !== 0) {
        console.log(`get rank data fail!${result}`);
        callback(result);
        return;
      }
      const at = rankData.findIndex(({ userInfo }) => userInfo.userUID === UserInfo.userUID);
      const board: RankBoard = {
        lastUpdateTime: DateUtil.getServerTimeInMs(),
        rankData,
        myRank: at < 0 ? -1 : at + 1,
        myCurVal: -1,
        myCurExtVal: 0,
        myCurUpdateTime: 0,
      };
      this._boards.set(key, board);
      callback(0, board);
    });
  }
}

const awardId = (type: number, season: number): number => 10000 * season + type;

export abstract class GenRankService extends ServiceBase {
  private readonly _boards = new RankBoards({
    list: 'GenGetRankList',
    own: 'GenGetUserCurRankInfo',
    keepMs: 30_000,
    ownPlaceWins: false,
  });

  protected abstract getGenDataType(): CellType;

  getRankData(global: boolean, type: number, season: number, callback: BoardCallback): void {
    this._boards.fetch(global, type, season, callback);
  }

  // Unused so far: for ranking lists that pay rewards.
  getRealtimeRankData(
    type: number,
    season: number,
    callback: (value: number, ext: number, time: number, rank: number) => void,
  ): void {
    this._boards.fetchOwn(type, season, ({ value, ext, time, rank }) => callback(value, ext, time, rank));
  }
  getRankAwardTime(type: number, season: number): number {
    return UserGenericData.instance.getData<number>(this.getGenDataType(), awardId(type, season)) ?? 0;
  }
}

// Unused so far: for ranking lists that the chat server keeps.
export class ChatRankUtils {
  static readonly instance = new ChatRankUtils();
  private readonly _boards = new RankBoards({
    list: 'GenChatGetRankList',
    own: 'GenChatGetUserCurRankInfo',
    keepMs: 15_000,
    ownPlaceWins: true,
  });

  getRankData(global: boolean, type: number, season: number, callback: BoardCallback): void {
    this._boards.fetch(global, type, season, callback);
  }
  getRankAwardTime(dataType: CellType, type: number, season: number): number {
    return UserGenericData.instance.getData<number>(dataType, awardId(type, season)) ?? 0;
  }
}
