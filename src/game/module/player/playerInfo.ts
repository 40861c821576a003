// All below is unused so far, meant for a dialog about another player and the team. Registered in
// `unshippedScreens.ts`.

import type { PlayerDetail } from '../../../protocol/messages';
import { PopupCntlr } from '../../comp/popup';
import { getProfilePicture } from '../../comp/profilePicture';
import { screenModule } from '../../framework/screenModule';
import { PlayerInfoBinder, PlayerInfoMain } from '../../ui/PlayerInfo';
import { showTeam } from './player';
import { createHeroes } from './seePlayer';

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
