// Another player in a list: face, name, strength; a press on the face tells more.

import { ModuleId } from '../../data/features';
import type { UIComponent } from '../../engine/ui/uiComponent';
import type { UIText } from '../../engine/ui/uiText';
import { serviceOf } from '../framework/serviceMgr';
import { openLate } from '../services/featureService';
import type { FriendInfoItem } from '../services/social/friendService';
import type { C_HeadFrameComp, C_PowerNum } from '../ui/Common';
import { CC_HeadFrameComp, CC_PowerNum } from './common/stars';
import { faceOf } from './playerFace';

/** An empty list needs this much room for the words that it is empty. */
export const NOBODY_HEIGHT = 240;

export const friends = () => serviceOf('FriendService');
/** The players with these numbers. Players who are no longer known are left out. */
export const peopleOf = (uids: number[]): FriendInfoItem[] =>
  uids.flatMap((uid) => friends().getUserById(uid) ?? []);

interface PersonCell extends UIComponent {
  comp_head: C_HeadFrameComp;
  txt_name: UIText;
  comp_power: C_PowerNum;
}
export function showPerson(cell: PersonCell, person: FriendInfoItem): void {
  const { nickName, competition, level, headPhoto, headFrame } = person;
  cell.txt_name.text = nickName;
  CC_PowerNum.of(cell.comp_power).refresh(competition);
  CC_HeadFrameComp.of(cell.comp_head).refresh(
    faceOf({ level, headPortrait: headPhoto, headPortraitFrame: headFrame }),
  );
}
export function showProfile(uid: number): void {
  serviceOf('UserDataService').ReqUserInfo(uid, (detail) => openLate(ModuleId.SeePlayer, detail));
}
