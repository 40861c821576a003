// For battles between players. Mirrors the view, so that each player's camp is on the same side.

import { PLAYER_CAMP } from '../../battle/define/camps';
import { BattleViewPlugin } from '../../game/battle/viewPlugin';
import { UserInfo } from '../../protocol/records/userInfo';

export class RtUIExchangePlugin extends BattleViewPlugin {
  override onActive(): void {
    super.onActive();
    const camp = this._infoModel.getUserCampId(UserInfo.userUID);
    if (camp !== undefined && camp !== PLAYER_CAMP) this.ui.markCampViewExchange();
  }
}
