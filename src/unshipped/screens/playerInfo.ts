// For a dialog about another player and the team. Registered in `unshippedScreens.ts`.

import { PopupCntlr } from '../../game/comp/popup';
import { getProfilePicture } from '../../game/comp/profilePicture';
import { showTeam } from '../../game/module/player/player';
import { createHeroes } from '../../game/module/player/seePlayer';
import { screenModule } from '../../game/registry/screenModule';
import { PlayerInfoBinder, PlayerInfoMain } from '../../game/ui/PlayerInfo';
import type { PlayerDetail } from '../../protocol/messages';

export class PlayerInfoCntlr extends PopupCntlr<PlayerInfoMain, PlayerDetail> {
  constructor() {
    super(PlayerInfoMain, { binder: PlayerInfoBinder });
  }
  protected override onShow(): void {
    const { ui, _data: detail } = this;
    const { nickName, level, userUID } = detail.userInfo;
    const { headPath, headFramePath } = getProfilePicture(detail.userInfo);
    ui.txt_name.text = `${nickName}  Lv.${level}`;
    ui.txt_id.text = `ID：${userUID}`;
    ui.img_head.url = headPath;
    ui.img_headF.url = headFramePath;
    showTeam(ui.list_hero, createHeroes(detail));
  }
}
export const PlayerInfoModule = screenModule(PlayerInfoCntlr);
