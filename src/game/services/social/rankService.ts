import { DateUtil } from '../../../base/dateUtil';
import { getTimer } from '../../../base/getTimer';
import type { StoredValueType } from '../../../base/ids';
import { FeatureId } from '../../../data/features';
import { RankType } from '../../../data/social';
import { RankAwards } from '../../../data/storedValues';
import { UserInfo } from '../../../protocol/records/userInfo';
import type { UserInfoData } from '../../../protocol/records/userInfoData';
import { serviceOf } from '../../registry/serviceMgr';
import { openOutsideBattle } from '../featureService';
import { isFeatureUnlocked } from '../moduleOpenService';
import { UserPhotoView } from '../player/userDataService';
import { GenRankService } from './genRankService';

const CACHE_MS = 60_000;
const MAX_ROWS = 50;

export interface RankInfo {
  userUID: number;
  nickName: string;
  head: string;
  frame: string;
  power: number;
  rankType: number;
  rankValue: number;
  /** Rank, starting with 1, or -1 if the player was never on the list. */
  rank: number;
}
const createRankInfo = (user: UserInfoData, rankType: number, rankValue: number, rank: number): RankInfo => ({
  userUID: user.userUID,
  nickName: user.nickName,
  head: user.headPortrait ? UserPhotoView.getPhotoIndexByPath(user.headPortrait) : '0',
  frame: user.headPortraitFrame ? UserPhotoView.getPhotoFrameIndexByPath(user.headPortraitFrame) : '0',
  power: user.battleNumber,
  rankType,
  rankValue,
  rank,
});

/** Rankings of players by level, power and tower floor. */
export class RankService extends GenRankService {
  declare readonly eventTypes: GenRankService['eventTypes'] & { INFO_CHANGE: null };
  private readonly _rankings = new Map<
    number,
    { time: number; rows: RankInfo[]; ownRank: RankInfo | undefined }
  >();

  override getModuleId(): FeatureId {
    return FeatureId.Rank;
  }
  protected override getGenDataType(): StoredValueType {
    return RankAwards.type;
  }

  /** Loads a ranking, unless the cached one is newer than `CACHE_MS`. `force` always loads it. */
  getRankInfo(type: number, callback: (() => void) | null = null, force = false): void {
    const now = getTimer();
    const loadTime = this._rankings.get(type)?.time ?? Number.NEGATIVE_INFINITY;
    if (!force && now - loadTime < CACHE_MS) {
      callback?.();
      return;
    }
    // Rankings outside `RankType` restart every week.
    const isPermanent = Object.values<number>(RankType).includes(type);
    const season = isPermanent ? 0 : DateUtil.getNextWeekZeroTime();
    // Only players of the same zone.
    this.getRankData(/* isGlobal */ false, type, season, (_result, ranking) => {
      // After an error, the ranking is empty, and the next call loads it again.
      const ranks = (ranking?.rankData ?? []).map((row, i) =>
        createRankInfo(row.userInfo, type, row.rankValue, i + 1),
      );
      // A player who drops off the list sees his last known rank.
      const ownRank =
        ranks.find(({ userUID }) => userUID === UserInfo.userUID) ?? this._rankings.get(type)?.ownRank;
      const time = ranking ? now : Number.NEGATIVE_INFINITY;
      this._rankings.set(type, { time, rows: ranks.slice(0, MAX_ROWS), ownRank });
      callback?.();
      this.fire('INFO_CHANGE');
    });
  }
  getRankList(type: number): RankInfo[] {
    return this._rankings.get(type)?.rows ?? [];
  }
  /** Returns the player's last known entry. If he was never on the list, it has his current value and the rank -1. */
  getMyRankInfo(type: number): RankInfo {
    const lastRank = this._rankings.get(type)?.ownRank;
    if (lastRank) return lastRank;
    const user = serviceOf('UserDataService').userInfoData!;
    let value = 0;
    if (type === RankType.mainLevel) value = serviceOf('LevelService').getCurrLevel();
    else if (type === RankType.power) value = user.battleNumber;
    else if (type === RankType.tower) value = serviceOf('ChallengeAbyssService').maxFloor;
    return createRankInfo(user, type, value, /* rank */ -1);
  }

  /** Opens the screen after all its rankings have loaded. */
  openRankModule(tab: number = RankType.mainLevel): void {
    const hasTower = isFeatureUnlocked(FeatureId.ChallengeAbyss);
    if (!hasTower && tab === RankType.tower) return;
    const types = Object.values(RankType).filter((type) => hasTower || type !== RankType.tower);
    const loadNext = (): void => {
      const type = types.shift();
      if (type === undefined) openOutsideBattle(FeatureId.Rank, tab);
      else this.getRankInfo(type, loadNext);
    };
    loadNext();
  }
}
