import { BonusWrapper } from '../../../base/bonus';
import { ClockTimeDispatcher } from '../../../base/clockTimeDispatcher';
import { getTimer } from '../../../base/getTimer';
import type { StoredValueType } from '../../../base/ids';
import { reportError } from '../../../base/report';
import { FriendData } from '../../../data/featureData';
import { FeatureId } from '../../../data/features';
import { FriendOp, type GiftOp, Relation } from '../../../data/social';
import { FriendGifts } from '../../../data/storedValues';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import type { FriendRecord } from '../../../protocol/messages';
import type { UserInfoData } from '../../../protocol/records/userInfoData';
import { serviceOf } from '../../registry/serviceMgr';
import { showPlainToast } from '../../utils/toasts';
import { createReplyHandler, FeatureService, type ResultCallback, showAward } from '../featureService';
import type { RequestScope } from '../requestScope';

/** A player in one of the lists: friends, applicants, blocked players, or search results. */
export interface FriendInfoItem {
  uid: number;
  level: number;
  nickName: string;
  headPhoto: string;
  headFrame: string;
  /** Combat power of the player's team. */
  competition: number;
  applyTime: number;
  /** 0 if the player hasn't sent this friend a gift today. */
  sendState: number;
  /** 0 if a gift from this friend can be claimed. */
  receiveState: number;
  offlineTime: number;
  relationState: number;
}

/** Returns whether the player hasn't sent this friend a gift today. */
export const canSendGift = ({ sendState }: FriendInfoItem): boolean => sendState === 0;
/** Returns whether the player can claim a gift from this friend. */
export const canClaimGift = ({ receiveState }: FriendInfoItem): boolean => receiveState === 0;

/** Messages by result code. Other codes are reported as errors. */
const ERROR_MESSAGES: Record<number, string> = {
  [-560001]: '对方好友数量已达上限',
  [-560003]: '好友数量已满',
  [-560005]: '对方好友数量已达上限',
  [-560006]: '今日领取次数已达上限',
};
/** Maximum age of the cached friend list. */
const CACHE_MS = 30_000;
/** Delay after a login. Requests that the lobby needs go first. */
const START_DELAY_MS = 1000;
const ALL_PLAYERS = -1;

const createFromRow = (row: FriendRecord): FriendInfoItem => ({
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
/** Creates an entry for a suggested player or a search result. */
const createFromUser = (user: UserInfoData): FriendInfoItem => ({
  uid: user.userUID,
  level: user.level,
  nickName: user.nickName,
  headPhoto: user.headPortrait,
  headFrame: user.headPortraitFrame,
  competition: user.battleNumber,
  applyTime: 0,
  sendState: 0,
  receiveState: 1, // No gift to claim.
  offlineTime: 0,
  relationState: Relation.removed,
});

/** Manages friends, friend requests and blocked players. The lists contain user IDs, see `getUserById`. */
export class FriendService extends FeatureService {
  declare readonly eventTypes: FeatureService['eventTypes'] & { FRIEND_UPDATA_INFO: null };
  /** Players that the server suggests as friends. */
  adviseFriendInfo: FriendInfoItem[] = [];
  /** Players in any of the lists. Null until they have loaded. */
  private _playersById: Map<number, FriendInfoItem> | null = null;
  /** Players to whom a friend request was sent since the last login. */
  private readonly _requestedUids = new Set<number>();
  private _requestTime = Number.NEGATIVE_INFINITY;

  override getModuleId(): FeatureId {
    return FeatureId.Friend;
  }
  override getGenDataType(): StoredValueType {
    return FriendGifts.type;
  }
  protected override initOKEnd(): void {
    super.initOKEnd();
    ProtoSendHelper.instance.on_PushFriendInfo(({ result, friendList }) => {
      if (result !== 0) reportError(`PushFriendInfo error${result}`);
      else if (this._playersById) this.updatePlayers(this._playersById, friendList);
    }, this);
    ClockTimeDispatcher.instance.on('nextDayGMT8', this.reloadFriends, this);
  }
  /** Also called on reconnect. */
  protected override onGetAllData(): void {
    setTimeout(() => this.reloadFriends(), START_DELAY_MS);
  }
  private reloadFriends(): void {
    this.getFriendsInfoFromServer(/* callback */ null, /* force */ true);
  }
  protected override onStoredValueChanged(): void {
    this.fire('FRIEND_UPDATA_INFO');
  }

  private updatePlayers(playersById: Map<number, FriendInfoItem>, rows: FriendRecord[]): void {
    for (const row of rows) {
      // The player can apply again after any change of the relation.
      this._requestedUids.delete(row.userId);
      // Also deletes blocked players, so that they move to the end. The list of blocked players is in order of blocking.
      if (row.relationType === Relation.removed || row.relationType === Relation.blocked)
        playersById.delete(row.userId);
      if (row.relationType !== Relation.removed) playersById.set(row.userId, createFromRow(row));
    }
    this.fire('FRIEND_UPDATA_INFO');
  }
  /**
   * Loads the friend list, unless the last request is newer than `CACHE_MS`. `force` always loads it. The callback
   * isn't called after an error.
   */
  getFriendsInfoFromServer(callback: (() => void) | null = null, force = false): void {
    const now = getTimer();
    // Without a list, the last request has failed or is still pending.
    if (!force && this._playersById && now - this._requestTime < CACHE_MS) {
      callback?.();
      return;
    }
    this._requestTime = now;
    ProtoSendHelper.instance.GetFriendList(
      createReplyHandler('GetFriendList fail', ({ friendList }) => {
        const rows = friendList.filter((row) => row.relationType !== Relation.removed);
        this._playersById = new Map(rows.map((row) => [row.userId, createFromRow(row)]));
        this.fire('FRIEND_UPDATA_INFO');
        callback?.();
      }),
    );
  }

  private getUidsByRelation(relation: number): number[] {
    return [...(this._playersById?.values() ?? [])]
      .filter(({ relationState }) => relationState === relation)
      .map(({ uid }) => uid);
  }
  /** User IDs of the friends. */
  get myFriendList(): number[] {
    return this.getUidsByRelation(Relation.friend);
  }
  /** User IDs of the players who have sent a friend request. */
  get applyFriendList(): number[] {
    return this.getUidsByRelation(Relation.requester);
  }
  /** User IDs of the blocked players. */
  get blackFriendList(): number[] {
    return this.getUidsByRelation(Relation.blocked);
  }
  getUserById(uid: number): FriendInfoItem | undefined {
    return this._playersById?.get(uid);
  }
  /** Returns whether a friend request was sent to this user since the last login. */
  isApplyedUser(uid: number): boolean {
    return this._requestedUids.has(uid);
  }
  /** Number of gifts claimed today. */
  get recivedCount(): number {
    return this.read(FriendGifts.received);
  }
  /** Number of gifts that the player has sent today. */
  get giveCount(): number {
    return this.read(FriendGifts.given);
  }
  /** True if the player has reached the daily limit of sent gifts. */
  get hasReachedGivingLimit(): boolean {
    return this.giveCount >= FriendData.basicCfg.giveMax;
  }
  get hasReachedClaimLimit(): boolean {
    return this.recivedCount >= FriendData.basicCfg.receiveTimes;
  }
  get isFull(): boolean {
    return this.myFriendList.length >= FriendData.basicCfg.friendsMax;
  }
  /** True if a friend's stamina gift can be claimed. */
  get havePhysical(): boolean {
    return (
      !this.hasReachedClaimLimit && this.myFriendList.some((uid) => canClaimGift(this.getUserById(uid)!))
    );
  }
  /** True if there are applications, and the friend list isn't full. */
  get haveApplyAddMe(): boolean {
    return !this.isFull && this.applyFriendList.length > 0;
  }

  private handleError(name: string, result: number): void {
    if (ERROR_MESSAGES[result]) showPlainToast(ERROR_MESSAGES[result]);
    else reportError(`${name} error${result}`);
  }
  /** Sends a friend request, or blocks or removes a player. */
  changeFriendRelation(
    uid: number,
    operation: FriendOp,
    callback: ResultCallback = null,
    skipsRepeats = false,
  ): void {
    if (operation === FriendOp.apply && skipsRepeats && this.isApplyedUser(uid)) {
      showPlainToast('已申请添加,等待玩家通过中');
      return;
    }
    ProtoSendHelper.instance.FriendOperate(uid, operation, ({ result }) => {
      if (result !== 0) {
        this.handleError('FriendOperate', result);
        return;
      }
      if (operation === FriendOp.apply) this._requestedUids.add(uid);
      callback?.(0);
    });
  }
  /** Accepts or rejects one friend request, or all of them. */
  manageFriendApply(
    scope: RequestScope,
    isAccepted: boolean,
    uid = ALL_PLAYERS,
    callback: ResultCallback = null,
  ): void {
    ProtoSendHelper.instance.HandleFriendApply(Number(scope), Number(isAccepted), uid, ({ result }) => {
      if (result === 0) callback?.(0);
      else this.handleError('HandleFriendApply', result);
    });
  }
  /** Sends gifts to friends, or claims theirs. */
  manageFriendReward(
    scope: RequestScope,
    operation: GiftOp,
    uid = ALL_PLAYERS,
    callback: ResultCallback = null,
  ): void {
    ProtoSendHelper.instance.HandleFriendGift(Number(scope), operation, uid, ({ result, rewards }) => {
      if (result !== 0) {
        this.handleError('HandleFriendGift', result);
        return;
      }
      callback?.(0);
      if (rewards) showAward(BonusWrapper.parseOrEmpty(rewards));
    });
  }

  /** Loads players whom the game recommends as friends. */
  getSuggestFriendsFromServer(callback: (() => void) | null = null): void {
    this.adviseFriendInfo = [];
    ProtoSendHelper.instance.FriendGetRecommendList(
      createReplyHandler('FriendGetRecommendList error', ({ friendList }) => {
        this.adviseFriendInfo = friendList.map(createFromUser);
        callback?.();
      }),
    );
  }
  /** Searches players on the server. */
  findFriend(text: string, callback: (players: FriendInfoItem[]) => void): void {
    ProtoSendHelper.instance.FriendSearch(
      text,
      createReplyHandler('FriendSearch error', ({ friendList }) => callback(friendList.map(createFromUser))),
    );
  }
}

export const friendService = () => serviceOf('FriendService');
