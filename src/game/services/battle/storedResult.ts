import { GzipUtils } from '../../../base/gzipUtils';
import { reportError } from '../../../base/report';
import type { BattleReport } from '../../../battle/model/recordModel';
import { LocalStorage } from '../../../framework/utils/localStorage';
import { UserInfo } from '../../../protocol/records/userInfo';

/** Result of the last battle. The browser stores it until the player has seen the rewards, so that it survives a reload. */
export interface StoredResult {
  battleId: number;
  modeType: number;
  end: BattleReport;
  /** True after the ad for the doubled reward. */
  isDoubled?: boolean;
}
const getKey = (): string => `${UserInfo.storageKey}_battle`;

/** Returns null if there is no result, or if the stored text is corrupt. */
export function loadResult(): StoredResult | null {
  try {
    const result: StoredResult | null = JSON.parse(
      GzipUtils.decompressStr2Str(LocalStorage.getLocalString(getKey())) || 'null',
    );
    // Earlier versions also stored battles that had not ended.
    return result?.end ? result : null;
  } catch (error) {
    reportError('the stored battle result is corrupt', error);
    return null;
  }
}
export function storeResult(result: StoredResult | null): void {
  LocalStorage.setLocalString(getKey(), result ? GzipUtils.compressStr2Str(JSON.stringify(result)) : '');
}
