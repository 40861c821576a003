import { BonusWrapper } from '../../../base/bonus';
import { ClockTimeDispatcher } from '../../../base/clockTimeDispatcher';
import { getTimer } from '../../../base/getTimer';
import type { CellType, FeatureId } from '../../../base/ids';
import { reportError } from '../../../base/report';
import { FriendGifts } from '../../../data/cells';
import { FriendData } from '../../../data/featureData';
import { ModuleId } from '../../../data/features';
import { FriendOp, Relation } from '../../../data/social';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import type { UserInfoData } from '../../../protocol/records/userInfoData';
import { showPlainTip } from '../../utils/tips';
import { FeatureService, onSuccess, type ResultCallback, showAward } from '../featureService';

/**
 * A player in one of the lists: a friend, somebody who wants to become one, an unwanted player, or one who was found.
 */
export interface FriendInfoItem {
  uid: number;
  level: number;
  nickName: string;
  headPhoto: string;
  headFrame: string;
  /** Combat power. */
  competition: number;
  applyTime: number;
  /** 0 when the player hasn't sent this friend a gift today. */
  sendState: number;
  /** 0 when a gift from this friend waits. */
  receiveState: number;
  offlineTime: number;
  relationState: number;
}
type Row = Parameters<
  NonNullable<Parameters<typeof ProtoSendHelper.instance.GetFriendList>[0]>
>[0]['friendList'][number];

const RESULT_TIPS: Record<number, string> = {
  [-560001]: '对方好友数量已达上限',
  [-560003]: '好友数量已满',
  [-560005]: '对方好友数量已达上限',
  [-560006]: '今日领取次数已达上限',
};
/** The list of friends isn't asked for again within this time. */
const CACHE_MS = 30_000;
/** After a login other things are asked for first. */
const START_DELAY_MS = 1000;
const ALL = -1;

const fromRow = (row: Row): FriendInfoItem => ({
  uid: row.userId,
  level: row.level,
  nickName: row.nickname,
  headPhoto: row.headPortrait,
  headFrame: row.headPortraitFrame,
  competition: row.force,
  applyTime: row.applyTime,
  sendState: row.giftFlag,
  receiveState: row.receiveFlag,
  offlineTime: row.offlineTime,
  relationState: row.relationType,
});
const fromUser = (user: UserInfoData): FriendInfoItem => ({
  uid: user.userUID,
  level: user.level,
  nickName: user.nickName,
  headPhoto: user.headPortrait,
  headFrame: user.headPortraitFrame,
  competition: user.battleNumber,
  applyTime: 0,
  sendState: 0,
  receiveState: 1,
  offlineTime: 0,
  relationState: Relation.removed,
});

export class FriendService extends FeatureService {
  declare readonly fires: FeatureService['fires'] & { FRIEND_UPDATA_INFO: null };
  adviseFriendInfo: FriendInfoItem[] = [];
  private _people: Map<number, FriendInfoItem> | null = null;
  private readonly _applied = new Set<number>();
  private _askedAt = Number.NEGATIVE_INFINITY;

  override getModuleId(): FeatureId {
    return ModuleId.Friend;
  }
  override getGenDataType(): CellType {
    return FriendGifts.type;
  }
  protected override initOKEnd(): void {
    super.initOKEnd();
    ProtoSendHelper.instance.on_PushFriendInfo(({ result, friendList }) => {
      if (result !== 0) reportError(`PushFriendInfo error${result}`);
      else if (this._people) this.change(this._people, friendList);
    }, this);
    ClockTimeDispatcher.instance.on('nextDayGMT8', this.refetch, this);
  }
  /** Also called after a lost connection. */
  protected override onGetAllData(): void {
    setTimeout(() => this.refetch(), START_DELAY_MS);
  }
  private refetch(): void {
    this.getFriendsInfoFromServer(() => this.fire('FRIEND_UPDATA_INFO'), true);
  }
  protected override onCellChanged(): void {
    this.fire('FRIEND_UPDATA_INFO');
  }

  private change(people: Map<number, FriendInfoItem>, rows: Row[]): void {
    for (const row of rows) {
      // Whatever has become of the player's application, he may send another one.
      this._applied.delete(row.userId);
      // A player who becomes unwanted goes to the end of that list.
      if (row.relationType === Relation.removed || row.relationType === Relation.blocked)
        people.delete(row.userId);
      if (row.relationType !== Relation.removed) people.set(row.userId, fromRow(row));
    }
    this.fire('FRIEND_UPDATA_INFO');
  }
  /** Asks for the list of friends, unless it was asked for a short while ago. */
  getFriendsInfoFromServer(callback: (() => void) | null = null, force = false): void {
    const now = getTimer();
    if (!force && now - this._askedAt < CACHE_MS) {
      callback?.();
      return;
    }
    this._askedAt = now;
    ProtoSendHelper.instance.GetFriendList(
      onSuccess('GetFriendList fail', ({ friendList }) => {
        const rows = friendList.filter((row) => row.relationType !== Relation.removed);
        this._people = new Map(rows.map((row) => [row.userId, fromRow(row)]));
        callback?.();
      }),
    );
  }

  private withRelation(relation: number): number[] {
    return [...(this._people?.values() ?? [])].flatMap(({ uid, relationState }) =>
      relationState === relation ? uid : [],
    );
  }
  get myFriendList(): number[] {
    return this.withRelation(Relation.friend);
  }
  get applyFriendList(): number[] {
    return this.withRelation(Relation.applicant);
  }
  get blackFriendList(): number[] {
    return this.withRelation(Relation.blocked);
  }
  getUserById(uid: number): FriendInfoItem | undefined {
    return this._people?.get(uid);
  }
  isApplyedUser(uid: number): boolean {
    return this._applied.has(uid);
  }
  /** How many gifts were taken today. */
  get recivedCount(): number {
    return this.read(FriendGifts.received);
  }
  get giveCount(): number {
    return this.read(FriendGifts.given);
  }
  /** Whether the player has given all gifts that a day allows. */
  get hasGivenAll(): boolean {
    return this.giveCount >= FriendData.basicCfg.giveMax;
  }
  get hasReceivedAll(): boolean {
    return this.recivedCount >= FriendData.basicCfg.receiveTimes;
  }
  get isFull(): boolean {
    return this.myFriendList.length >= FriendData.basicCfg.friendsMax;
  }
  /** Whether a friend's gift waits, which is stamina, and may be taken today. */
  get havePhysical(): boolean {
    return !this.hasReceivedAll && this.myFriendList.some((uid) => this.getUserById(uid)!.receiveState === 0);
  }
  /** Whether somebody wants to become a friend, and there is room for him. */
  get haveApplyAddMe(): boolean {
    return !this.isFull && this.applyFriendList.length > 0;
  }

  private refused(name: string, result: number): void {
    if (RESULT_TIPS[result]) showPlainTip(RESULT_TIPS[result]);
    else reportError(`${name} error${result}`);
  }
  changeFriendRelation(uid: number, op: number, callback: ResultCallback = null, onlyOnce = false): void {
    if (op === FriendOp.apply && onlyOnce && this.isApplyedUser(uid)) {
      showPlainTip('已申请添加,等待玩家通过中');
      return;
    }
    ProtoSendHelper.instance.FriendOperate(uid, op, ({ result }) => {
      if (result !== 0) {
        this.refused('FriendOperate', result);
        return;
      }
      if (op === FriendOp.apply) this._applied.add(uid);
      callback?.(0);
    });
  }
  /** Accepts or refuses one player who wants to become a friend, or all of them. */
  manageFriendApply(all: boolean, accept: boolean, uid = ALL, callback: ResultCallback = null): void {
    ProtoSendHelper.instance.HandleFriendApply(Number(all), Number(accept), uid, ({ result }) => {
      if (result === 0) callback?.(0);
      else this.refused('HandleFriendApply', result);
    });
  }
  manageFriendReward(all: boolean, op: number, uid = ALL, callback: ResultCallback = null): void {
    ProtoSendHelper.instance.HandleFriendGift(Number(all), op, uid, ({ result, rewards }) => {
      if (result !== 0) {
        this.refused('HandleFriendGift', result);
        return;
      }
      callback?.(0);
      if (rewards) showAward(BonusWrapper.parseFromString(rewards, true));
    });
  }

  getSuggestFriendsFromServer(callback: (() => void) | null = null): void {
    this.adviseFriendInfo = [];
    ProtoSendHelper.instance.FriendGetRecommendList(
      onSuccess('FriendGetRecommendList error', ({ friendList }) => {
        this.adviseFriendInfo = friendList.map(fromUser);
        callback?.();
      }),
    );
  }
  findFriend(text: string, callback: (found: FriendInfoItem[]) => void): void {
    ProtoSendHelper.instance.FriendSearch(
      text,
      onSuccess('FriendSearch error', ({ friendList }) => callback(friendList.map(fromUser))),
    );
  }
}
