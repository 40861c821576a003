import { CommonItemTableData } from '../../data/featureData';
import type { UserInfoData } from '../../protocol/records/userInfoData';
import { UserPhotoView } from '../services/player/userDataService';
import { C_HeadFrameComp } from '../ui/Common';
import { ImagePathUtils } from '../utils/imagePathUtils';
import { ComponentCntlr, withCntlr } from './componentCntlr';

/** Data of a `CC_HeadFrameComp`. */
interface ProfilePicture {
  level: number;
  headPath: string;
  headFramePath: string;
}
/** A player's profile picture with its frame and level. */
class ProfilePictureCntlr extends ComponentCntlr<C_HeadFrameComp, ProfilePicture> {
  protected override onRefresh(): void {
    this._ui.loader_head.url = this._data.headPath;
    this._ui.loader_frame.url = this._data.headFramePath;
    this._ui.lb_level.text = String(this._data.level);
  }
}
export class CC_HeadFrameComp extends withCntlr(C_HeadFrameComp, ProfilePictureCntlr) {
  // All below is unused so far, meant for rows that only know the IDs of a profile picture and its frame.
  private _ids = { headPath: '', headFramePath: '' };
  refresh(ids: { headPath: string; headFramePath: string }): void {
    this._ids = { ...ids };
  }
  setBigType(): void {
    if (this._ids.headPath === '0') this._ids.headPath = '101'; // 0: the player hasn't chosen a profile picture.
    this.loader_head.url = ImagePathUtils.getHeadPath(this._ids.headPath);
    this.loader_frame.url = ImagePathUtils.getHeadFramePath(this._ids.headFramePath);
  }
}

/** First ID in both tables, which ID 0 stands for. If a row is missing, `UserPhotoView` has the default images. */
const FIRST_ID = '101';
const idOrFirst = (id: string): string => (id === '0' ? FIRST_ID : id);
const { getHeadItemTableInfo: findPicture, getHeadFrameItemTableInfo: findFrame } = CommonItemTableData;

/** Returns the profile picture of a player. Unknown images are replaced by the default ones. */
export function getProfilePicture({
  level = 0,
  headPortrait,
  headPortraitFrame,
}: Pick<UserInfoData, 'headPortrait' | 'headPortraitFrame'> & { level?: number }): ProfilePicture {
  const picture = findPicture(idOrFirst(UserPhotoView.getPhotoIndexByPath(headPortrait)));
  const frame = findFrame(idOrFirst(UserPhotoView.getPhotoFrameIndexByPath(headPortraitFrame)));
  return {
    level,
    headPath: ImagePathUtils.getHeadPath(picture?.icon || UserPhotoView.DEFAULT_PHOTO),
    headFramePath: ImagePathUtils.getHeadFramePath(frame?.icon || UserPhotoView.DEFAULT_FRAME),
  };
}
