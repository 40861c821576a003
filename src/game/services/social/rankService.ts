import { DateUtil } from '../../../base/dateUtil';
import { getTimer } from '../../../base/getTimer';
import type { CellType, FeatureId } from '../../../base/ids';
import { RankAwards } from '../../../data/cells';
import { ModuleId } from '../../../data/features';
import { RankType } from '../../../data/social';
import { UserInfo } from '../../../protocol/records/userInfo';
import type { UserInfoData } from '../../../protocol/records/userInfoData';
import { serviceOf } from '../../framework/serviceMgr';
import { openOutsideBattle } from '../featureService';
import { isModuleOpen } from '../moduleOpenService';
import { UserPhotoView } from '../userDataService';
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
  /** The place on the list, counted from 1; -1 when the player isn't on it. */
  rank: number;
}
const infoOf = (user: UserInfoData, rankType: number, rankValue: number, rank: number): RankInfo => ({
  userUID: user.userUID,
  nickName: user.nickName,
  head: user.headPortrait ? UserPhotoView.getPhotoIndexByPath(user.headPortrait) : '0',
  frame: user.headPortraitFrame ? UserPhotoView.getPhotoFrameIndexByPath(user.headPortraitFrame) : '0',
  power: user.battleNumber,
  rankType,
  rankValue,
  rank,
});

/** The ranking lists: who has come farthest, who is strongest, who has climbed highest. */
export class RankService extends GenRankService {
  declare readonly fires: GenRankService['fires'] & { INFO_CHANGE: null };
  private readonly _lists = new Map<number, { time: number; rows: RankInfo[]; own: RankInfo | undefined }>();

  override getModuleId(): FeatureId {
    return ModuleId.Rank;
  }
  protected override getGenDataType(): CellType {
    return RankAwards.type;
  }

  getRankInfo(type: number, callback: (() => void) | null = null, force = false): void {
    const now = getTimer();
    if (!force && now - (this._lists.get(type)?.time ?? Number.NEGATIVE_INFINITY) < CACHE_MS) {
      callback?.();
      return;
    }
    const season = Object.values(RankType).includes(type as 1) ? 0 : DateUtil.getNextWeekZeroTime();
    this.getRankData(false, type, season, (_result, board) => {
      const all = (board?.rankData ?? []).map((row, i) => infoOf(row.userInfo, type, row.rankValue, i + 1));
      // A player who has fallen off the list keeps his last place.
      const own = all.find(({ userUID }) => userUID === UserInfo.userUID) ?? this._lists.get(type)?.own;
      this._lists.set(type, { time: now, rows: all.slice(0, MAX_ROWS), own });
      callback?.();
      this.fire('INFO_CHANGE');
    });
  }
  getRankList(type: number): RankInfo[] {
    return this._lists.get(type)?.rows ?? [];
  }
  getMyRankInfo(type: number): RankInfo {
    const user = serviceOf('UserDataService').userInfoData!;
    const values: Record<number, () => number> = {
      [RankType.mainLevel]: () => serviceOf('LevelService').getCurrLevel(),
      [RankType.power]: () => user.battleNumber,
      [RankType.tower]: () => serviceOf('ChallengeAbyssService').maxFloor,
    };
    return this._lists.get(type)?.own ?? infoOf(user, type, values[type]?.() ?? 0, -1);
  }

  /** Opens the screen when all its lists are there. */
  openRankModule(tab: number = RankType.mainLevel): void {
    const withTower = isModuleOpen(ModuleId.ChallengeAbyss);
    if (!withTower && tab === RankType.tower) return;
    const types = Object.values(RankType).filter((type) => withTower || type !== RankType.tower);
    const next = (): void => {
      const type = types.shift();
      if (type === undefined) openOutsideBattle(ModuleId.Rank, tab);
      else this.getRankInfo(type, next);
    };
    next();
  }
}
