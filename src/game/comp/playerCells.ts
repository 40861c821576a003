// List cells for other players, with their profile picture, name and power. A tap on the picture opens their profile.

import { FeatureId } from '../../data/features';
import type { UIComponent } from '../../engine/ui/uiComponent';
import type { UIText } from '../../engine/ui/uiText';
import { serviceOf } from '../registry/serviceMgr';
import { openOutsideBattle } from '../services/featureService';
import { type FriendInfoItem, friendService } from '../services/social/friendService';
import type { C_HeadFrameComp, C_PowerNum } from '../ui/Common';
import { CC_PowerNum } from './common/stars';
import { CC_HeadFrameComp, getProfilePicture } from './profilePicture';

/** Height of an empty list, which shows a text. */
export const EMPTY_LIST_HEIGHT = 240;

/** Returns the players with these IDs, without unknown ones. */
export const findPlayersByIds = (uids: number[]): FriendInfoItem[] =>
  uids.map((uid) => friendService().getUserById(uid)).filter((player) => player !== undefined);

interface PlayerCell extends UIComponent {
  comp_head: C_HeadFrameComp;
  txt_name: UIText;
  comp_power: C_PowerNum;
}
export function showPlayerCell(cell: PlayerCell, player: FriendInfoItem): void {
  const { nickName, competition, level, headPhoto, headFrame } = player;
  cell.txt_name.text = nickName;
  CC_PowerNum.of(cell.comp_power).refresh(competition);
  CC_HeadFrameComp.of(cell.comp_head).refresh(
    getProfilePicture({ level, headPortrait: headPhoto, headPortraitFrame: headFrame }),
  );
}
export function showProfile(uid: number): void {
  serviceOf('UserDataService').ReqUserInfo(uid, (detail) => openOutsideBattle(FeatureId.SeePlayer, detail));
}
