// All below is unused so far, meant for battles between players. Mirrors the view, so that each player's camp is on the
// same side.

import { PLAYER_CAMP } from '../../../battle/define/camps';
import { UserInfo } from '../../../protocol/records/userInfo';
import { BattleViewPlugin } from '../viewPlugin';

export class RtUIExchangePlugin extends BattleViewPlugin {
  override onActive(): void {
    super.onActive();
    const camp = this._infoModel.getUserCampId(UserInfo.userUID);
    if (camp !== undefined && camp !== PLAYER_CAMP) this.ui.markCampViewExchange();
  }
}
