// What the browser notes of the battle that it plays. The note outlives the page, and goes when the result was seen.

import { GzipUtils } from '../../../base/gzipUtils';
import { reportError } from '../../../base/report';
import type { BattleEnd } from '../../../battle/model/recordModel';
import { LocalStorage } from '../../../framework/utils/localStorage';
import { UserInfo } from '../../../protocol/records/userInfo';

interface StoredBattle {
  battleId: number;
  modeType: number;
  /** Once the battle is over. */
  end?: BattleEnd;
}
/** Another open page answers within this time. */
const OTHER_PAGE_TIMEOUT_MS = 1000;

export class BattleRecovery {
  private readonly _key = `${UserInfo.ownKey}_battle`;
  /** Under this key a new page calls the others; the one that fights takes the call away. */
  private readonly _call = `${this._key}_call`;
  private _battle: StoredBattle | null = null;

  get battle(): StoredBattle | null {
    return this._battle;
  }
  set battle(battle: StoredBattle | null) {
    this._battle = battle;
    LocalStorage.setLocalString(this._key, battle ? GzipUtils.compressStr2Str(JSON.stringify(battle)) : '');
  }
  /** A damaged note keeps nobody from playing. */
  private read(): StoredBattle | null {
    try {
      return JSON.parse(GzipUtils.decompressStr2Str(LocalStorage.getLocalString(this._key)) || 'null');
    } catch (error) {
      reportError('the note of the last battle is damaged', error);
      return null;
    }
  }

  /** Takes over what an earlier page has left. A battle without an end is lost, unless its page is still open. */
  restore(tellLost: (battleId: number) => void): void {
    globalThis.addEventListener?.('storage', ({ key, newValue }: StorageEvent) => {
      if (key === this._call && newValue && this._battle) LocalStorage.setLocalString(this._call, '');
      // The result was seen there.
      if (key === this._key && !newValue && this._battle?.end) this._battle = null;
    });
    const left = this.read();
    if (left?.end) this._battle = left;
    if (!left || left.end) return;
    const call = String(Math.random());
    LocalStorage.setLocalString(this._call, call);
    setTimeout(() => {
      if (this._battle || LocalStorage.getLocalString(this._call) !== call) return;
      this.battle = null;
      tellLost(left.battleId);
    }, OTHER_PAGE_TIMEOUT_MS);
  }
}
