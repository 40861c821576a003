// For screens that show the player's public profile. It is loaded on demand.

import { DateUtil } from '../../base/dateUtil';
import { serviceOf } from '../../game/registry/serviceMgr';
import type { PlayerDetail } from '../../protocol/messages';

const userDataService = () => serviceOf('UserDataService');

/** Caches the player's public profile. */
export class UserData {
  private static _instance?: UserData;
  static get Instance(): UserData {
    UserData._instance ??= new UserData();
    return UserData._instance;
  }
  private _simpleInfo: PlayerDetail | null = null;

  /** Loads the player's public profile. Returns the last one if the request is refused. */
  getSimpleInfo(): Promise<PlayerDetail | null> {
    return new Promise((resolve) => {
      const onLoaded = (detail: PlayerDetail): void => {
        this._simpleInfo = detail;
        resolve(detail);
      };
      const onRefused = (): void => resolve(this._simpleInfo);
      userDataService().ReqUserInfo(userDataService().userInfoData!.userUID, onLoaded, onRefused);
    });
  }
  /** Start of the day on which the player registered. */
  getRegDayTime(): number {
    return DateUtil.getLocalDayStartTime(userDataService().userInfoData!.registTime);
  }
}
export const $userData = UserData.Instance;
