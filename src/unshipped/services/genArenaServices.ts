// For a ranked arena with opponents and a log of battles. Register the service of the arena that you need.

import { BonusWrapper } from '../../base/bonus';
import { ClockTimeDispatcher } from '../../base/clockTimeDispatcher';
import { DateUtil } from '../../base/dateUtil';
import type { StoredValueType } from '../../base/ids';
import { reportError } from '../../base/report';
import { GenProtoSendHelper } from '../../projectCore/net/sendHelpers';
import { ServiceBaseWithReconnect } from '../../projectCore/services/serviceBaseWithReconnect';
import type { ArenaBattleLog } from '../../protocol/records/arenaBattleLog';
import type { GenUserRankData } from '../../protocol/records/genUserRankData';
import { UserGenericData } from '../../protocol/records/userGenericData';
import type { UserInfoData } from '../../protocol/records/userInfoData';

export interface ArenaBattleLogData {
  battleLog: ArenaBattleLog;
  targetUserInfo: UserInfoData;
}
interface ArenaRank {
  myRank: number;
  rankData: GenUserRankData[];
  lastUpdateTime: number;
  myCurVal: number;
  myCurExtVal: number;
  myCurUpdateTime: number;
}
type MessageSender = typeof GenProtoSendHelper.instance;
/** Requests and events of one arena. */
interface ArenaApi {
  fetchInfo: MessageSender['GenGetUserArenaInfo'];
  fetchEnemies: MessageSender['GenArenaGetEnemyInfo'];
  buyTicket: MessageSender['GenArenaBuyTicket'];
  startBattle: MessageSender['GenArenaStartBattle'];
  finishBattle: MessageSender['GenArenaBattleFinish'];
  fetchLogs: MessageSender['GenGetArenaBattleLogData'];
  onLog: MessageSender['on_PushUserArenaBattleLogAdd'];
}
interface FinishedBattle {
  targetUID: number;
  /** Above 0 for a victory. */
  winState: number;
  time: number;
  /** Text for the log if the server refuses the result. */
  failureText: string;
}
type FinishCallback = (result: number, rewards: BonusWrapper | null, changedScore: number) => void;

const INFO_THROTTLE_MS = 15_000;
/** IDs of two stored values: the number of tickets bought today, and the time of the last purchase. */
const BOUGHT_TODAY_ID = 3;
const LAST_BUY_TIME_ID = 4;

/** Base class of arenas, in which players attack the teams of others and gain score. */
export abstract class GenArenaServiceBase extends ServiceBaseWithReconnect {
  declare readonly eventTypes: ServiceBaseWithReconnect['eventTypes'] & {
    GAE_GET_ARENA_BATTLE_LOG: null;
    GAE_ARENA_INFO_UPDATED: null;
    GAE_ARENA_OTHER_CHALLENGED_BY_OTHERS: { battleLog: ArenaBattleLogData };
  };
  protected _myRankData: ArenaRank = {
    myRank: -1,
    rankData: [],
    lastUpdateTime: 0,
    myCurVal: this.getInitArenaScore(),
    myCurExtVal: 0,
    myCurUpdateTime: 0,
  };
  /** Players that can be attacked. */
  private _enemies: GenUserRankData[] = [];
  private _logs: ArenaBattleLogData[] = [];
  /** Score gained or lost in the last battle. */
  private _changedScore = 0;
  private _nextInfoTime = -1;
  private _lastRefreshTime = -1;
  private _lastManualRefreshTime = -1;

  protected abstract readonly api: ArenaApi;
  /** Type of the stored values with the purchased tickets. */
  abstract getGenDataType(): StoredValueType;
  getInitArenaScore(): number {
    return 1000;
  }
  getManualRefreshTime(): number {
    return 60_000;
  }
  getAutoRefreshTime(): number {
    return 600_000;
  }
  /** Returns the ID of the current season, which is the start of the week. */
  getRtRankSeason(): number {
    return DateUtil.getCurWeekZeroTime();
  }

  override handleReconnect(): void {}
  protected override initOKEnd(): void {
    this.loadAll();
    // Random delay, so that clients don't all send requests at once.
    ClockTimeDispatcher.instance.on(
      'nextDayGMT8',
      () => setTimeout(() => this.loadAll(), 1000 + 4000 * Math.random()),
      this,
    );
    this.api.onLog(({ battleLog, userScore }) => {
      this._logs.unshift(battleLog);
      this._myRankData.myCurVal = userScore;
      this.fire('GAE_ARENA_INFO_UPDATED');
      this.fire('GAE_ARENA_OTHER_CHALLENGED_BY_OTHERS', { battleLog });
    }, this);
  }
  private loadAll(): void {
    this.api.fetchLogs(({ result, battleLogs }) => {
      if (result !== 0) return;
      this._logs = battleLogs;
      this.fire('GAE_GET_ARENA_BATTLE_LOG');
    });
    this.getArenaInfo();
    this.getArenaChallengeDataFromServer(/* isManual */ false);
  }

  /** Loads the player's rank and score. */
  getArenaInfo(callback: ((rank: ArenaRank) => void) | null = null): void {
    this.api.fetchInfo(({ result, rankData, arenaScore, lastRank }) => {
      if (result === 0) {
        Object.assign(this._myRankData, { rankData, myRank: lastRank, myCurVal: arenaScore });
        this.fire('GAE_ARENA_INFO_UPDATED');
      }
      callback?.(this._myRankData);
    });
  }
  getMyArenaData(): ArenaRank {
    const now = DateUtil.getServerTimeInMs();
    if (now > this._nextInfoTime || this._myRankData.rankData.length === 0) {
      this._nextInfoTime = now + INFO_THROTTLE_MS;
      this.getArenaInfo();
    }
    return this._myRankData;
  }
  getArenaChallengeData(callback: (result: number, enemies: GenUserRankData[]) => void): void {
    const isFresh = DateUtil.getServerTimeInMs() - this._lastRefreshTime < this.getAutoRefreshTime();
    // Until the ranking has loaded, the enemies are reloaded, too.
    if (isFresh && this._myRankData.rankData.length > 0) callback(0, this._enemies);
    else this.getArenaChallengeDataFromServer(/* isManual */ false, callback);
  }
  /** Loads new enemies. `isManual` is true if the player has requested them. */
  getArenaChallengeDataFromServer(
    isManual: boolean,
    callback: ((result: number, enemies: GenUserRankData[]) => void) | null = null,
  ): void {
    this.api.fetchEnemies(isManual, ({ result, enemyUserInfos }) => {
      if (result === 0) {
        this._lastRefreshTime = DateUtil.getServerTimeInMs();
        if (isManual) this._lastManualRefreshTime = this._lastRefreshTime;
        this._enemies = enemyUserInfos;
        this.fire('GAE_ARENA_INFO_UPDATED');
      } else reportError(`arena get enemy info fail!${result}`);
      callback?.(result, enemyUserInfos);
    });
  }
  getArenaBattleLogs(): ArenaBattleLogData[] {
    return this._logs;
  }
  getArenaChallengeInfo(): GenUserRankData[] {
    return this._enemies;
  }
  getChangeScore(): number {
    return this._changedScore;
  }
  getLastRefreshTime(): number {
    return this._lastManualRefreshTime;
  }
  getBuyChallengeNum(): number {
    const readNumber = (id: number): number =>
      UserGenericData.instance.getData<number>(this.getGenDataType(), id) ?? 0;
    const hasBoughtToday = DateUtil.checkSameDay(readNumber(LAST_BUY_TIME_ID), DateUtil.getServerTimeInMs());
    return hasBoughtToday ? readNumber(BOUGHT_TODAY_ID) : 0;
  }

  buyTicket(count: number, callback: (result: number, rewards: BonusWrapper | null) => void): void {
    this.api.buyTicket(count, ({ result, bonus }) => {
      if (result !== 0) reportError(`buy ticket fail!${result}`);
      callback(result, result === 0 ? BonusWrapper.parseFromString(bonus) : null);
    });
  }
  arenaStartBattle(targetUID: number, callback: (result: number) => void): void {
    this.api.startBattle(targetUID, ({ result }) => callback(result));
  }
  arenaBattleFinish(targetUID: number, winState: number, callback: FinishCallback): void {
    this.sendFinish({ targetUID, winState, time: 0, failureText: 'arena battle fail!' }, callback);
  }
  arenaRevengeBattleFinish(
    targetUID: number,
    winState: number,
    time: number,
    callback: FinishCallback,
  ): void {
    this.sendFinish({ targetUID, winState, time, failureText: 'arena revenge battle fail!' }, callback);
  }
  private sendFinish(battle: FinishedBattle, callback: FinishCallback): void {
    const { targetUID, winState, time, failureText } = battle;
    this.api.finishBattle(this.getRtRankSeason(), targetUID, winState, time, (reply) => {
      if (reply.result !== 0) {
        reportError(`${failureText}${reply.result}`);
        callback(reply.result, null, 0);
        return;
      }
      this._changedScore = reply.changedScore;
      this._myRankData.myCurVal = reply.newArenaScore;
      this.fire('GAE_ARENA_INFO_UPDATED');
      if (winState > 0) this.getArenaChallengeDataFromServer(/* isManual */ false);
      callback(0, BonusWrapper.parseFromString(reply.bonus), reply.changedScore);
    });
  }
}

const messageSender = GenProtoSendHelper.instance;

/** Arena for the players of one zone. */
export abstract class GenArenaService extends GenArenaServiceBase {
  protected readonly api: ArenaApi = {
    fetchInfo: messageSender.GenGetUserArenaInfo,
    fetchEnemies: messageSender.GenArenaGetEnemyInfo,
    buyTicket: messageSender.GenArenaBuyTicket,
    startBattle: messageSender.GenArenaStartBattle,
    finishBattle: messageSender.GenArenaBattleFinish,
    fetchLogs: messageSender.GenGetArenaBattleLogData,
    onLog: messageSender.on_PushUserArenaBattleLogAdd,
  };
}
/** Arena for players of different zones. */
export abstract class GenArenaCrossService extends GenArenaServiceBase {
  protected readonly api: ArenaApi = {
    fetchInfo: messageSender.GenGetUserArenaCrossInfo,
    fetchEnemies: messageSender.GenArenaCrossGetEnemyInfo,
    buyTicket: messageSender.GenArenaCrossBuyTicket,
    startBattle: messageSender.GenArenaCrossStartBattle,
    finishBattle: messageSender.GenArenaCrossBattleFinish,
    fetchLogs: messageSender.GenGetArenaCrossBattleLogData,
    onLog: messageSender.on_PushUserArenaCrossBattleLogAdd,
  };
}
