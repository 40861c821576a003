import { GzipUtils } from '../../../base/gzipUtils';
import { reportError } from '../../../base/report';
import type { BattleReport } from '../../../battle/model/recordModel';
import { LocalStorage } from '../../../framework/utils/localStorage';
import { UserInfo } from '../../../protocol/records/userInfo';

/** The current battle. The browser stores it until the result dialog closes, so that a reload can resume it. */
export interface StoredBattle {
  /** 0 until the server has accepted the battle. */
  battleId: number;
  modeType?: number;
  /** Set once the battle is over. */
  end?: BattleReport;
  /** True after the ad for the doubled reward. */
  isDoubled?: boolean;
}
const getKey = (): string => `${UserInfo.storageKey}_battle`;

/** Returns null if the stored text is corrupt. */
export function loadBattle(): StoredBattle | null {
  try {
    return JSON.parse(GzipUtils.decompressStr2Str(LocalStorage.getLocalString(getKey())) || 'null');
  } catch (error) {
    reportError('the stored battle is corrupt', error);
    return null;
  }
}
export function storeBattle(battle: StoredBattle | null): void {
  LocalStorage.setLocalString(getKey(), battle ? GzipUtils.compressStr2Str(JSON.stringify(battle)) : '');
}
