import { ActivityData } from '../../data/activityData';
import { setActivityBases } from '../../data/activityTime';
import { gameState } from '../../data/gameState';
import { ZoneUtils } from '../../projectCore/net/zoneUtils';
import { PlatformUtils } from '../../projectCore/platform/platformUtils';
import { HostEnvironment } from '../../projectCore/starter/environment';
import { UserInfo } from '../../protocol/records/userInfo';
import { serviceOf } from '../framework/serviceMgr';
import { GenActivityDataUtil } from '../services/shop/genBillService';

/** The rules of the tables ask the running client. */
export function connectGameState(): void {
  gameState.canPay = () => PlatformUtils.curCanPay();
  gameState.currentLevel = () => serviceOf('LevelService').getCurrLevel();
  ActivityData.init();
  GenActivityDataUtil.setActivityCfgData(ActivityData.getActCfgById);
  setActivityBases(() => ({
    zoneOpenTime: ZoneUtils.getZoneInfo(UserInfo.masterZoneId)?.startTime ?? 0,
    createTime: UserInfo.createTime,
  }));
}

/** What the platform's reports want to know of the player, and who sent the invitation. */
export function connectHost(): void {
  const user = serviceOf('UserDataService');
  HostEnvironment.updateVar('funcGetRoleStrength', () => {
    const { level, battleNumber } = user.userInfoData!;
    return { level, power: battleNumber };
  });
  HostEnvironment.updateVar('funcIsFighting', () => serviceOf('BattleEventService').isFighting);
  HostEnvironment.updateVar('funcRecordInvitation', (inviter: number) => user.updateInviteUID(inviter));
}
