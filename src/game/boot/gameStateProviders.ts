import { setReferenceTimes } from '../../data/activityTime';
import { gameState } from '../../data/gameState';
import { ActivityData } from '../../data/shopData';
import { ZoneUtils } from '../../projectCore/net/zoneUtils';
import { HostEnvironment } from '../../projectCore/starter/environment';
import { UserInfo } from '../../protocol/records/userInfo';
import { serviceOf } from '../registry/serviceMgr';
import { GenActivityDataUtil } from '../services/shop/genBillService';
import { PlatformUtils } from '../utils/platformUtils';

/** Provides player state to the table code through `gameState`, because tables can't import services. */
export function initGameState(): void {
  gameState.canPay = () => PlatformUtils.curCanPay();
  gameState.currentLevel = () => serviceOf('LevelService').getCurrLevel();
  ActivityData.init();
  GenActivityDataUtil.setActivityCfgData(ActivityData.getActCfgById);
  setReferenceTimes(() => ({
    serverOpenTime: ZoneUtils.getZoneInfo(UserInfo.masterZoneId)?.startTime ?? 0,
    createTime: UserInfo.createTime,
  }));
}

/** Lets the host platform read player data for its reports, and store who invited the player. */
export function registerHostFunctions(): void {
  const user = serviceOf('UserDataService');
  HostEnvironment.updateVar('funcGetRoleStrength', () => {
    const { level, battleNumber } = user.userInfoData!;
    return { level, power: battleNumber };
  });
  HostEnvironment.updateVar('funcIsFighting', () => serviceOf('BattleEventService').stage !== 'none');
  HostEnvironment.updateVar('funcRecordInvitation', (inviter: number) => user.updateInviteUID(inviter));
}
