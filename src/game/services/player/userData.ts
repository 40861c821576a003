// Unused so far: for screens that show the player as others see him. The summary is asked for when
// it is wanted.

import { DateUtil } from '../../../base/dateUtil';
import { serviceOf } from '../../framework/serviceMgr';

const userDataService = () => serviceOf('UserDataService');
type Detail = Parameters<Parameters<ReturnType<typeof userDataService>['ReqUserInfo']>[1]>[0];

export class UserData {
  private static _instance?: UserData;
  static get Instance(): UserData {
    UserData._instance ??= new UserData();
    return UserData._instance;
  }
  private _simpleInfo: Detail | null = null;

  /** Asks for the player as others see him. Without an answer it gives the last one that came. */
  getSimpleInfo(): Promise<Detail | null> {
    return new Promise((done) => {
      const store = (detail: Detail): void => done((this._simpleInfo = detail));
      userDataService().ReqUserInfo(userDataService().userInfoData!.userUID, store, () =>
        done(this._simpleInfo),
      );
    });
  }
  /** When the day began on which the player first came. */
  getRegDayTime(): number {
    return DateUtil.getLocalDayStartTime(userDataService().userInfoData!.registTime);
  }
}
export const $userData = UserData.Instance;
