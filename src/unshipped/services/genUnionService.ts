// For unions. Keeps the player's union, its members and its applications in sync with the server.

import { reportError } from '../../base/report';
import { NetEvent, NetManager } from '../../framework/net/netManager';
import { GenProtoSendHelper } from '../../projectCore/net/sendHelpers';
import { ServiceBaseWithReconnect } from '../../projectCore/services/serviceBaseWithReconnect';
import { UserInfo } from '../../protocol/records/userInfo';
import type { UserInfoData } from '../../protocol/records/userInfoData';

export interface UnionInfoData {
  unionId: number;
  unionName: string;
  unionPhoto: number;
  subZoneId: number;
  presidentUID: number;
  presidentNickName: string;
  createTime: number;
  memberCount: number;
  unionNotice: string;
  unionLevel: number;
  contribution: number;
  active: number;
  donate: number;
  autoApprove: boolean;
  joinCondType: number;
  joinParams: string;
  unionExt: string;
  unionPubExt: string;
}
export interface UnionMemberInfoData {
  userInfo: UserInfoData;
  positionId: number;
  logoutTime: number;
  contribution: number;
  active: number;
  donate: number;
  memberExt: string;
}
export interface UnionApplyInfoData {
  userInfo: UserInfoData;
  logoutTime: number;
  applyTime: number;
}

const parseJson = <T = unknown>(text: string): Partial<T> => (text ? JSON.parse(text) : {});

/** The player's union with its members. The `ext` fields are JSON whose content each game defines. */
export class UserUnionData {
  unionData!: UnionInfoData;
  readonly memberMap = new Map<number, UnionMemberInfoData>();
  /** Parsed `unionExt` and `unionPubExt`. Null until the first access. */
  private _customData: unknown = null;
  private _publicCustomData: unknown = null;

  /** Called once, before `getExtObj` and `getPubExtObj` cache parsed data. */
  updateUnionData(union: UnionInfoData, members: UnionMemberInfoData[]): void {
    this.unionData = union;
    this.memberMap.clear();
    for (const member of members) this.addMemberInfo(member);
  }
  getMySelf(): UnionMemberInfoData | undefined {
    return this.memberMap.get(UserInfo.userUID);
  }
  getMemberCount(): number {
    return this.memberMap.size;
  }
  addMemberInfo(member: UnionMemberInfoData): void {
    this.memberMap.set(member.userInfo.userUID, member);
  }
  removeMemberInfo(uid: number): void {
    this.memberMap.delete(uid);
  }
  getMemberInfo(uid: number): UnionMemberInfoData | undefined {
    return this.memberMap.get(uid);
  }
  getMemberList(): UnionMemberInfoData[] {
    return [...this.memberMap.values()];
  }
  getMemberListByPosition(positionId: number): UnionMemberInfoData[] {
    return this.getMemberList().filter((member) => member.positionId === positionId);
  }
  getUnionMemberExt(member: UnionMemberInfoData): unknown {
    return parseJson(member.memberExt);
  }
  getExtObj(): unknown {
    this._customData ??= parseJson(this.unionData.unionExt);
    return this._customData;
  }
  getPubExtObj(): unknown {
    this._publicCustomData ??= parseJson(this.unionData.unionPubExt);
    return this._publicCustomData;
  }
  clearExtObj(): void {
    this._customData = null;
  }
  clearPubExtObj(): void {
    this._publicCustomData = null;
  }
}

type Callback = (result: number) => void;
const COUNTER_FIELDS = ['contribution', 'active', 'donate'] as const;

/** Rules for joining a union, as the server sends them. */
interface ApprovalRules {
  autoApprove: number;
  conditionId: number;
  conditionParams: string;
}
/** Changes of a union by their type, which the server sends with the new value as text. */
const unionChanges: Record<number, ((union: UserUnionData, text: string) => void) | undefined> = {
  1: ({ unionData }, name) => {
    unionData.unionName = name;
  },
  2: ({ unionData }, emblemId) => {
    unionData.unionPhoto = Number(emblemId);
  },
  3: ({ unionData }, president) => {
    const { presidentUID, presidentNickName } = parseJson<UnionInfoData>(president);
    Object.assign(unionData, { presidentUID, presidentNickName });
  },
  4: ({ unionData }, notice) => {
    unionData.unionNotice = notice;
  },
  5: ({ unionData }, level) => {
    unionData.unionLevel = Number(level);
  },
  6: ({ unionData }, counters) => updateCounters(unionData, counters),
  7: ({ unionData }, rules) => {
    const { autoApprove, conditionId, conditionParams } = parseJson<ApprovalRules>(rules);
    unionData.autoApprove = autoApprove === 1;
    Object.assign(unionData, { joinCondType: conditionId, joinParams: conditionParams });
  },
  8: (union, ext) => {
    union.unionData.unionExt = ext;
    union.clearExtObj();
  },
};
/** Changes of a member by their type. */
const memberChanges: Record<number, ((member: UnionMemberInfoData, text: string) => void) | undefined> = {
  1: (member, logoutTime) => {
    member.logoutTime = Number(logoutTime);
  },
  2: (member, position) => {
    member.positionId = Number(position);
  },
  3: (member, counters) => updateCounters(member, counters),
  4: (member, ext) => {
    member.memberExt = ext;
  },
  5: ({ userInfo }, name) => {
    userInfo.nickName = name;
  },
  6: ({ userInfo }, profilePicture) => {
    userInfo.headPortrait = profilePicture;
  },
  7: ({ userInfo }, profileFrame) => {
    userInfo.headPortraitFrame = profileFrame;
  },
  8: ({ userInfo }, power) => {
    userInfo.battleNumber = Number(power);
  },
  9: ({ userInfo }, level) => {
    userInfo.level = Number(level);
  },
  10: ({ userInfo }, gameExt) => {
    userInfo.gameExt = gameExt;
    userInfo.clearGameExtObj();
  },
};
/** Updates the counters that the JSON text contains. */
function updateCounters(target: Record<(typeof COUNTER_FIELDS)[number], number>, text: string): void {
  const values = parseJson<typeof target>(text);
  for (const name of COUNTER_FIELDS) target[name] = values[name] ?? target[name];
}

export abstract class GenUnionService extends ServiceBaseWithReconnect {
  declare readonly eventTypes: ServiceBaseWithReconnect['eventTypes'] & {
    GUE_unionInfoUpdate: null;
    GUE_unionUserApply: { applyInfo: UnionApplyInfoData };
    GUE_unionUserApplyDeleted: { userUIDs: number[] };
    GUE_unionMemberJoin: { memberInfo: UnionMemberInfoData };
    GUE_unionMemberLeave: { userUID: number; leaveType: number; leaveParams: string };
    GUE_unionMemberInfoUpdate: { memberInfo: UnionMemberInfoData };
    GUE_unionDismiss: null;
  };
  unionApplyList: UnionApplyInfoData[] = [];
  userUnionData: UserUnionData | null = null;

  getGenNetHelper(): typeof GenProtoSendHelper.instance {
    return GenProtoSendHelper.instance;
  }
  protected getUserUnionData(): UserUnionData {
    return new UserUnionData();
  }
  /** Loads additional data of a union. Subclasses override it. */
  protected getUnionExtraDataFromServer(callback: () => void): void {
    callback();
  }

  override childInit(): void {
    const net = this.getGenNetHelper();
    net.on_GenPushUnionUserApply(({ applyInfo }) => this.onApply(applyInfo), this);
    net.on_GenPushUnionUserApplyDelete(({ userUIDs }) => {
      this.unionApplyList = this.unionApplyList.filter(
        ({ userInfo }) => !userUIDs.includes(userInfo.userUID),
      );
      this.fire('GUE_unionUserApplyDeleted', { userUIDs });
    }, this);
    net.on_GenPushUnionUserJoin(({ memberInfoData: memberInfo }) => {
      if (!this.ensureUnionLoaded()) return;
      this.userUnionData!.addMemberInfo(memberInfo);
      this.fire('GUE_unionMemberJoin', { memberInfo });
    }, this);
    net.on_GenPushUnionUserLeave(
      (push) => this.onLeave(push.userUID, push.leaveType, push.leaveParams),
      this,
    );
    net.on_GenPushUnionInfoChange(({ changeType, changeParams }) => {
      const applyChange = unionChanges[changeType];
      if (!this.ensureUnionLoaded() || !applyChange) return;
      applyChange(this.userUnionData!, changeParams);
      this.fire('GUE_unionInfoUpdate');
    }, this);
    net.on_GenPushUnionMemberInfoChange(({ userUID, changeType, changeParams }) => {
      if (!this.ensureUnionLoaded()) return;
      const memberInfo = this.userUnionData!.getMemberInfo(userUID);
      const applyChange = memberChanges[changeType];
      if (!memberInfo || !applyChange) return;
      applyChange(memberInfo, changeParams);
      this.fire('GUE_unionMemberInfoUpdate', { memberInfo });
    }, this);
    net.on_GenPushUnionDismiss(() => {
      this.fire('GUE_unionDismiss');
      this.clearUnion();
    }, this);
    this.tryGetUnionDataFromServer();
    super.childInit();
  }
  override handleReconnect(): void {
    this.tryGetUnionDataFromServer();
  }

  tryGetUnionDataFromServer(): void {
    const net = NetManager.instance;
    if (net.hasChatLogin) this.getUnionDataFromServer();
    else net.once(NetEvent.CHAT_LOGIN, () => this.getUnionDataFromServer(), this);
  }
  /** Loads the player's union. */
  getUnionDataFromServer(callback: (() => void) | null = null): void {
    this.getGenNetHelper().GenUnionGetUserUnionInfo(({ result, userUnionInfoData }) => {
      const onLoaded = (): void => {
        this.fire('GUE_unionInfoUpdate');
        callback?.();
      };
      if (result !== 0 || !userUnionInfoData) {
        this.userUnionData = null;
        onLoaded();
        return;
      }
      const union = this.getUserUnionData();
      union.updateUnionData(userUnionInfoData.unionInfo, userUnionInfoData.memberInfo);
      this.userUnionData = union;
      this.getUnionExtraDataFromServer(onLoaded);
    });
  }

  /** Returns whether the union is loaded. If not, loads it, which includes the current change. */
  private ensureUnionLoaded(): boolean {
    if (!this.userUnionData) this.getUnionDataFromServer();
    return this.userUnionData !== null;
  }
  private clearUnion(): void {
    this.userUnionData = null;
    this.unionApplyList = [];
    this.fire('GUE_unionInfoUpdate');
  }
  private onApply(applyInfo: UnionApplyInfoData): void {
    const { userUID } = applyInfo.userInfo;
    if (this.unionApplyList.some(({ userInfo }) => userInfo.userUID === userUID)) return;
    this.unionApplyList.push(applyInfo);
    this.ensureUnionLoaded();
    this.fire('GUE_unionUserApply', { applyInfo });
  }
  private onLeave(userUID: number, leaveType: number, leaveParams: string): void {
    if (!this.userUnionData) return;
    if (userUID === UserInfo.userUID) {
      this.clearUnion();
      return;
    }
    this.userUnionData.removeMemberInfo(userUID);
    this.fire('GUE_unionMemberLeave', { userUID, leaveType, leaveParams });
  }

  searchUnion(name: string, callback: (result: number, list: UnionInfoData[]) => void): void {
    this.getGenNetHelper().GenUnionGetUnionList(name, (reply) => callback(reply.result, reply.unionInfoList));
  }
  applyJoinUnion(ids: number[], callback: Callback): void {
    this.getGenNetHelper().GenUnionBatchJoinUnion(ids, ({ result }) => callback(result));
  }
  createUnion(name: string, emblemId: number, callback: Callback): void {
    this.getGenNetHelper().GenUnionCreateUnion(name, emblemId, ({ result }) => callback(result));
  }
  /** Loads the applications to the player's union. */
  getUnionApplyInfoList(callback: (result: number, list: UnionApplyInfoData[]) => void): void {
    this.getGenNetHelper().GenUnionGetApplyList(({ result, applyInfos }) => {
      if (result !== 0) reportError(`union applications: ${result}`);
      this.unionApplyList = result === 0 ? applyInfos : [];
      callback(result, this.unionApplyList);
    });
  }
  /** Changes the name, emblem and notice. Empty texts, and 0 or -1 as the emblem, keep the current value. */
  changeUnionNamePhotoNotice(name: string, emblemId: number, notice: string, callback: Callback): void {
    this.getGenNetHelper().GenUnionChangeUnionInfo(name, emblemId || -1, notice, ({ result }) =>
      callback(result),
    );
  }
  changeUnionName(name: string, callback: Callback): void {
    this.changeUnionNamePhotoNotice(name, /* emblemId */ -1, '', callback);
  }
  changeUnionPhoto(emblemId: number, callback: Callback): void {
    this.changeUnionNamePhotoNotice('', emblemId, '', callback);
  }
  changeUnionNotice(notice: string, callback: Callback): void {
    this.changeUnionNamePhotoNotice('', /* emblemId */ -1, notice, callback);
  }
  changeUnionApproveCondition(
    isAutomatic: boolean,
    condition: number,
    params: string,
    callback: Callback,
  ): void {
    this.getGenNetHelper().GenUnionChangeApproveCondition(
      isAutomatic,
      condition,
      params || '',
      ({ result }) => callback(result),
    );
  }
  appointMember(uid: number, position: number, callback: Callback): void {
    this.getGenNetHelper().GenUnionAppointMember(uid, position, ({ result }) => callback(result));
  }
  kickOutMember(uid: number, callback: Callback): void {
    this.getGenNetHelper().GenUnionKickOut(uid, ({ result }) => callback(result));
  }
  handleUnionApply(uids: number[], agree: boolean, callback: Callback): void {
    this.getGenNetHelper().GenUnionHandleUserApply(uids, agree, ({ result }) => callback(result));
  }
  impeach(callback: Callback): void {
    this.getGenNetHelper().GenUnionImpeach(({ result }) => callback(result));
  }
  leaveUnion(callback: Callback): void {
    this.getGenNetHelper().GenUnionExitUnion(({ result }) => callback(result));
  }
}
