// Another player in a list: face, name, strength; a press on the face tells more.

import { ModuleId } from '../../data/features';
import type { UIComponent } from '../../engine/ui/uiComponent';
import type { UIText } from '../../engine/ui/uiText';
import { serviceOf } from '../framework/serviceMgr';
import { openLate } from '../services/featureService';
import type { FriendInfoItem } from '../services/social/friendService';
import { cntlrOf } from './compCntlr';
import { faceOf } from './playerFace';

/** Lists of nobody say so: they need this much room for it. */
export const NOBODY_HEIGHT = 240;

export const friends = () => serviceOf('FriendService');
/** Those who are no longer known are left out. */
export const peopleOf = (uids: number[]): FriendInfoItem[] =>
  uids.flatMap((uid) => friends().getUserById(uid) ?? []);

interface PersonCell extends UIComponent {
  comp_head: UIComponent;
  txt_name: UIText;
  comp_power: UIComponent;
}
export function showPerson(cell: PersonCell, person: FriendInfoItem): void {
  const { nickName, competition, level, headPhoto, headFrame } = person;
  cell.txt_name.text = nickName;
  cntlrOf(cell.comp_power).refresh(competition);
  cntlrOf(cell.comp_head).refresh(faceOf({ level, headPortrait: headPhoto, headPortraitFrame: headFrame }));
}
export function showProfile(uid: number): void {
  serviceOf('UserDataService').ReqUserInfo(uid, (detail: unknown) => openLate(ModuleId.SeePlayer, detail));
}
