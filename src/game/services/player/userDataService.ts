import type { StoredValueType } from '../../../base/ids';
import { reportError } from '../../../base/report';
import { FeatureId } from '../../../data/features';
import { NAME_TAKEN_OR_FORBIDDEN } from '../../../data/nameValidation';
import { PlayerValues, RedeemedCodes } from '../../../data/storedValues';
import { NetManager } from '../../../framework/net/netManager';
import { OutMessage } from '../../../framework/net/outMessage';
import { LocalStorage } from '../../../framework/utils/localStorage';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import type { PlayerDetail } from '../../../protocol/messages';
import { UserInfo } from '../../../protocol/records/userInfo';
import { showPlainToast } from '../../utils/toasts';
import type { ResultCallback } from '../featureService';
import { GenUserDataService } from './genUserDataService';

export interface DataChange {
  type: StoredValueType;
  id: number;
}

/** Data of the player. Starts first, because all other services read the data that it loads. */
export class UserDataService extends GenUserDataService {
  declare readonly eventTypes: GenUserDataService['eventTypes'] & {
    UDE_pushUserGenDataChanged: DataChange;
    CHANGE_Fashion: { fashionId: number };
    CHANGE_HEAD: number;
    CHANGE_HEAD_FRAME: number;
  };
  private _isLoadingDetails = false;

  override getModuleId(): FeatureId {
    return FeatureId.UserData;
  }
  protected override getInviteCountDataId(): number {
    return PlayerValues.invitedCount.id;
  }
  protected override getExchangeCodeGenDataType(): StoredValueType {
    return RedeemedCodes.type;
  }
  protected override onUserGenDataChange(type: StoredValueType, id: number): void {
    this.fire('UDE_pushUserGenDataChanged', { type, id });
  }
  /** Sends requests of this game. `genNetHelper` sends the generic ones. */
  get genNetSenderHelper(): typeof ProtoSendHelper.instance {
    return ProtoSendHelper.instance;
  }
  protected override initOKEnd(): void {
    super.initOKEnd();
    this.genNetHelper.on_PushUserInfoDataChange(() => this.fire('GUDE_userInfoUpdate'), this);
  }
  override handleReconnect(): void {
    this._isLoadingDetails = false;
    super.handleReconnect();
  }

  get useFashionId(): number {
    return this.userInfoData?.getGameExtObj()?.fashionId ?? 0;
  }
  /** Sets the equipped costume on the client only. */
  setFashionId(fashionId: number): void {
    const ext = this.userInfoData?.getGameExtObj();
    if (ext) ext.fashionId = fashionId;
    this.fire('CHANGE_Fashion', { fashionId });
  }
  /** Requests to equip a costume. Shows errors, and calls back only after success. */
  setUseFashionId(fashionId: number, callback: ResultCallback = null): void {
    this.genNetSenderHelper.SetFashion(fashionId, ({ result }) => {
      if (result !== 0) {
        showPlainToast(`切换时装失败 fashionId:${fashionId} errorCode:${result}`);
        return;
      }
      this.setFashionId(fashionId);
      callback?.(0);
    });
  }

  /** Renames the player. `kind` is 1 if the name is copied from the player's account on the host platform. */
  changeNickName(kind: number, name: string, callback: ResultCallback = null): void {
    this.genNetSenderHelper.SetNickname(name, kind === 1, ({ result }) => {
      // The screen tells the player that a name is taken.
      if (result !== 0 && result !== NAME_TAKEN_OR_FORBIDDEN) reportError(`更改昵称失败!${result}`);
      callback?.(result);
    });
  }
  setHeadPortrait(id: number, callback: ResultCallback = null): void {
    this.genNetSenderHelper.SetHeadPortrait(id, ({ result }) => {
      if (result === 0) this.fire('CHANGE_HEAD', id);
      else reportError(`修改头像失败!${result}`);
      callback?.(result);
    });
  }
  setHeadPortraitFrame(id: number, callback: ResultCallback = null): void {
    this.genNetSenderHelper.SetHeadPortraitFrame(id, ({ result }) => {
      if (result === 0) this.fire('CHANGE_HEAD_FRAME', id);
      else reportError(`修改头像框失败!${result}`);
      callback?.(result);
    });
  }
  getUserExp(): number {
    return this.userGenericData.get(PlayerValues.experience);
  }

  /** Loads the details of a player. Fails while another request is pending. */
  ReqUserInfo(uid: number, callback: (detail: PlayerDetail) => void, onFailed?: () => void): void {
    if (this._isLoadingDetails) {
      onFailed?.();
      return;
    }
    this._isLoadingDetails = true;
    this.genNetSenderHelper.RelationGetUserInfo(uid, ({ result, userDetailInfo }) => {
      this._isLoadingDetails = false;
      if (result === 0) callback(userDetailInfo);
      else onFailed?.();
    });
  }

  // All below is unused so far, meant for screens that search players, or let them send likes.
  findUIDByGetUserInfo(uid: number, callback: (detail: PlayerDetail) => void): void {
    this.ReqUserInfo(uid, callback);
  }
  isAlreadySendLike(uid: number): boolean {
    const likedPlayerIds = LocalStorage.getLocalObject<unknown>(`${UserInfo.storageKey}_send_like_to_`);
    return Array.isArray(likedPlayerIds) && likedPlayerIds.includes(uid);
  }
  updateUserInfo(first: string, second: string, third: string): void {
    const message = OutMessage.fromPool().formatForLogicMessage('1001_0');
    message.writeUTF(first).writeUTF(second).writeUTF(third);
    NetManager.instance.send(message);
  }
}

const PICTURE_PREFIX = 'customPhoto://';
const FRAME_PREFIX = 'customPhotoFrame://';
/** Removes the prefix of a path. The IDs "" and "1" mean the default. */
const parseId = (path: string, prefix: string, defaultId: number): string => {
  const id = path.replace(prefix, '');
  return id === '' || id === '1' ? String(defaultId) : id;
};

/** Converts the paths of profile pictures and their frames, which are a prefix with an ID, or a URL. */
export const UserPhotoView = {
  DEFAULT_PHOTO: 101,
  DEFAULT_FRAME: 201,
  getPhotoIndexByPath: (path: string): string => parseId(path, PICTURE_PREFIX, UserPhotoView.DEFAULT_PHOTO),
  getPhotoFrameIndexByPath: (path: string): string =>
    parseId(path, FRAME_PREFIX, UserPhotoView.DEFAULT_FRAME),

  // All below is unused so far, meant for players with custom images.
  PHOTO_PREFIX: PICTURE_PREFIX,
  FRAME_PREFIX: FRAME_PREFIX,
  getDefaultPhotoPath: (id: number | string): string => `${PICTURE_PREFIX}${id}`,
  getDefaultPhotoFramePath: (id: number | string): string => `${FRAME_PREFIX}${id}`,
  parsePhotoPath: (path: string | null | undefined): string =>
    !path || path === `${PICTURE_PREFIX}1` ? `${PICTURE_PREFIX}${UserPhotoView.DEFAULT_PHOTO}` : path,
  parsePhotoFramePath: (path: string | null | undefined): string =>
    !path || path === `${FRAME_PREFIX}1` ? `${FRAME_PREFIX}${UserPhotoView.DEFAULT_FRAME}` : path,
};
