// Another player in a list: face, name, strength; a press on the face tells more.

import { ModuleId } from '../../data/features';
import type { UIComponent } from '../../engine/ui/uiComponent';
import type { UIText } from '../../engine/ui/uiText';
import { serviceOf } from '../framework/serviceMgr';
import { openOutsideBattle } from '../services/featureService';
import type { FriendInfoItem } from '../services/social/friendService';
import type { C_HeadFrameComp, C_PowerNum } from '../ui/Common';
import { CC_HeadFrameComp, CC_PowerNum } from './common/stars';
import { headRecordOf } from './playerHead';

/** An empty list needs this much room for the words that it is empty. */
export const EMPTY_LIST_HEIGHT = 240;

export const friendService = () => serviceOf('FriendService');
/** The players with these numbers. Players who are no longer known are left out. */
export const playersOf = (uids: number[]): FriendInfoItem[] =>
  uids.flatMap((uid) => friendService().getUserById(uid) ?? []);

interface PlayerCell extends UIComponent {
  comp_head: C_HeadFrameComp;
  txt_name: UIText;
  comp_power: C_PowerNum;
}
export function showPlayerCell(cell: PlayerCell, person: FriendInfoItem): void {
  const { nickName, competition, level, headPhoto, headFrame } = person;
  cell.txt_name.text = nickName;
  CC_PowerNum.of(cell.comp_power).refresh(competition);
  CC_HeadFrameComp.of(cell.comp_head).refresh(
    headRecordOf({ level, headPortrait: headPhoto, headPortraitFrame: headFrame }),
  );
}
export function showProfile(uid: number): void {
  serviceOf('UserDataService').ReqUserInfo(uid, (detail) => openOutsideBattle(ModuleId.SeePlayer, detail));
}
