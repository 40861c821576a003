import { ActivityData } from '../../data/activityData';
import { setActivityBases } from '../../data/activityTime';
import { gameState } from '../../data/gameState';
import { ZoneUtils } from '../../projectCore/net/zoneUtils';
import { PlatformUtils } from '../../projectCore/platform/platformUtils';
import { HostEnvironment } from '../../projectCore/starter/environment';
import { UserInfo } from '../../protocol/records/userInfo';
import { serviceOf } from '../framework/serviceMgr';
import { GenActivityDataUtil } from '../services/shop/genBillService';

/** Lets the code of the tables, which may not import services, ask them through `gameState`. */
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

/** Gives the publishing platform what its reports tell of the player, and who has invited him. */
export function connectHost(): void {
  const user = serviceOf('UserDataService');
  HostEnvironment.updateVar('funcGetRoleStrength', () => {
    const { level, battleNumber } = user.userInfoData!;
    return { level, power: battleNumber };
  });
  HostEnvironment.updateVar('funcIsFighting', () => serviceOf('BattleEventService').stage !== 'none');
  HostEnvironment.updateVar('funcRecordInvitation', (inviter: number) => user.updateInviteUID(inviter));
}
