import { BonusWrapper } from '../../../base/bonus';
import type { StoredValueType } from '../../../base/ids';
import { reportError } from '../../../base/report';
import { GenProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import {
  type InitStep,
  ServiceBaseWithReconnect,
} from '../../../projectCore/services/serviceBaseWithReconnect';
import { UserGenericData } from '../../../protocol/records/userGenericData';
import { UserInfo } from '../../../protocol/records/userInfo';
import { InfoKey, type UserInfoData } from '../../../protocol/records/userInfoData';
import type { ResultCallback } from '../featureService';

const DEFAULT_REGION = '上海';
const RETRY_DELAY_MS = 3000;

/** Parses "province|city". Returns the default for both if one is missing or unknown ("0"). */
function parseRegion(text: string): [string, string] {
  const [province, city] = text.split('|').map((part) => part.trim());
  const isKnown = (part: string | undefined): part is string => Boolean(part) && part !== '0';
  return isKnown(province) && isKnown(city) ? [province, city] : [DEFAULT_REGION, DEFAULT_REGION];
}

/** Functions that update a field of the profile, by its key. */
const INFO_UPDATERS: Record<number, ((info: UserInfoData, value: string) => void) | undefined> = {
  [InfoKey.NAME]: (info, value) => {
    info.nickName = value;
    UserInfo.nickName = value;
  },
  [InfoKey.PROFILE_PICTURE]: (info, value) => {
    info.headPortrait = value;
    UserInfo.userPhotoPath = value;
  },
  [InfoKey.PROFILE_FRAME]: (info, value) => {
    info.headPortraitFrame = value;
    UserInfo.userPhotoFramePath = value;
  },
  [InfoKey.UNION]: (info, value) => {
    info.unionName = value;
  },
  [InfoKey.POWER]: (info, value) => {
    info.battleNumber = Number(value);
  },
  [InfoKey.LEVEL]: (info, value) => {
    info.level = Number(value);
  },
  [InfoKey.PROFILE_EXTRAS]: (info, value) => {
    info.gameExt = value;
    info.clearGameExtObj();
  },
  [InfoKey.AUTH]: (info, value) => info.setAuthInfo(value),
};

/** Type of the stored values that belong to no feature. */
const GLOBAL_TYPE = 0 as StoredValueType;

/** Loads the player's profile, and all data that the server stores for him. All other services start afterwards. */
export class GenUserDataService extends ServiceBaseWithReconnect {
  declare readonly eventTypes: ServiceBaseWithReconnect['eventTypes'] & {
    GUDE_userInfoUpdate: { changeKey: number; changeValue: string } | null;
    // No listeners so far: for code that caches stored values.
    /** Fired when the data was reloaded on reconnect. The events of the changed values follow. */
    GUDE_userGenDataReset: null;
    // No listeners so far: for screens that show the number of invited players.
    GUDE_invitedCountUpdate: null;
  };
  readonly userGenericData = UserGenericData.instance;
  /** If false, other services start only after this one has loaded its data, which they need. */
  protected override _isOptimizeInit = false;
  private _userInfoData: UserInfoData | null = null;

  get userInfoData(): UserInfoData | null {
    return this._userInfoData;
  }
  get genNetHelper(): typeof GenProtoSendHelper.instance {
    return GenProtoSendHelper.instance;
  }

  // IDs of stored values that the game defines. -1 matches none.
  protected getInviteCountDataId(): number {
    return -1;
  }
  protected getExchangeCodeGenDataType(): StoredValueType {
    return -1 as StoredValueType;
  }
  protected onUserInfoChange(_key: number, _value: string): void {}
  protected onUserGenDataChange(_type: StoredValueType, _id: number, _value: string): void {}

  protected override startInit(register: (step: InitStep) => void): void {
    register((done) => this.getUserInfoData(done));
    register((done) => this.getUserGenDataCache(done));
  }

  /** Loads the player's profile. */
  private getUserInfoData(done: () => void): void {
    this.genNetHelper.GenGetUserInfo((reply) => {
      if (reply.result !== 0) {
        reportError(`获取用户信息失败!${reply.result}`);
        // Retries, because nothing can start without the profile.
        setTimeout(() => this.getUserInfoData(done), RETRY_DELAY_MS);
        return;
      }
      const info = reply.userInfo;
      this._userInfoData = info;
      UserInfo.userUID = info.userUID;
      UserInfo.nickName = info.nickName;
      UserInfo.userPhotoPath = info.headPortrait;
      UserInfo.userPhotoFramePath = info.headPortraitFrame;
      UserInfo.zone = info.countryCode;
      // Despite its name, `countryCode` contains the province and the city.
      [UserInfo.province, UserInfo.city] = parseRegion(info.countryCode);
      UserInfo.createTime = info.registTime;
      this.fire('GUDE_userInfoUpdate');
      done();
    });
  }
  /** Loads all stored values of the player. */
  private getUserGenDataCache(done: () => void): void {
    this.genNetHelper.GenGetUserGenData(() => {
      // The response has filled `userGenericData`. Values that changed while the connection was lost fire the same events as
      // other changes.
      for (const { type, id, text } of this.userGenericData.missedChanges) this.applyEntry(type, id, text);
      done();
    });
  }

  protected override initOKEnd(): void {
    const playerData = this.userGenericData;
    playerData.onGenDataReset(() => this.fire('GUDE_userGenDataReset'), this);
    this.genNetHelper.on_PushUserInfoDataChange(
      (push) => this.applyInfo(push.changeKey, push.changeValue),
      this,
    );
    this.genNetHelper.on_PushUserGenDataChange(
      ({ dataType, dataId, dataValue }) => this.applyEntry(dataType, dataId, dataValue),
      this,
    );
    playerData.onGenDataChange(
      GLOBAL_TYPE,
      () => this.fire('GUDE_invitedCountUpdate'),
      this,
      this.getInviteCountDataId(),
    );
  }

  /** Updates a value of the player data. */
  private applyEntry(type: number, id: number, text: string): void {
    this.userGenericData._syncSevData(type, id, text);
    this.onUserGenDataChange(type as StoredValueType, id, text);
  }
  /** Updates a field of the profile. */
  private applyInfo(changeKey: number, changeValue: string): void {
    const info = this._userInfoData;
    if (!info) return;
    INFO_UPDATERS[changeKey]?.(info, changeValue);
    this.onUserInfoChange(changeKey, changeValue);
    this.fire('GUDE_userInfoUpdate', { changeKey, changeValue });
  }

  /** Stores which player has invited this one. */
  updateInviteUID(uid: number, callback: ResultCallback = null): void {
    this.genNetHelper.GenUpdateUserInviteUserId(uid, ({ result }) => {
      if (result !== 0) reportError(`更新邀请玩家uid失败${result}`);
      callback?.(result);
    });
  }

  /** Redeems a gift code. */
  useExchangeCard(
    code: string,
    callback: ((result: number, bonus?: BonusWrapper | null) => void) | null = null,
  ): void {
    this.genNetHelper.GenUserUseExchangeCode(code, ({ result, bonus }) => {
      if (result !== 0) callback?.(result);
      else callback?.(result, BonusWrapper.parseFromString(bonus));
    });
  }

  // All below is unused so far, meant for screens that show invited players or redeemed codes, or let players share.
  getInvitedCount(): number {
    return this.userGenericData.getData<number>(GLOBAL_TYPE, this.getInviteCountDataId()) ?? 0;
  }
  isExchangeCodeUsed(code: string): boolean {
    const type = this.getExchangeCodeGenDataType();
    if (type <= 0) return true;
    const upperCode = code.toUpperCase();
    return this.userGenericData
      .getDataIds(type)
      .some((id) => String(this.userGenericData.getData(type, id)).toUpperCase() === upperCode);
  }
  userShareSucc(): void {
    this.genNetHelper.GenUserShareSucc();
  }
}
