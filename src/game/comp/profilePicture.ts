import { CommonItemTableData } from '../../data/featureData';
import type { UserInfoData } from '../../protocol/records/userInfoData';
import { UserPhotoView } from '../services/userDataService';
import { ImagePathUtils } from '../utils/imagePathUtils';
import type { ProfilePicture } from './common/stars';

/** ID of the default head and frame, for players with ID 0, who haven't chosen any. */
const DEFAULT_ID = '101';
const idOrDefault = (id: string): string => (id === '0' ? DEFAULT_ID : id);
const { getHeadItemTableInfo: findHead, getHeadFrameItemTableInfo: findFrame } = CommonItemTableData;

/** Returns the data for the head component of a player. Unknown images are replaced by the default ones. */
export function getProfilePicture({
  level = 0,
  headPortrait,
  headPortraitFrame,
}: Pick<UserInfoData, 'headPortrait' | 'headPortraitFrame'> & { level?: number }): ProfilePicture {
  const head = findHead(idOrDefault(UserPhotoView.getPhotoIndexByPath(headPortrait)));
  const frame = findFrame(idOrDefault(UserPhotoView.getPhotoFrameIndexByPath(headPortraitFrame)));
  return {
    level,
    headPath: ImagePathUtils.getHeadPath(head?.icon || UserPhotoView.DEFAULT_PHOTO),
    headFramePath: ImagePathUtils.getHeadFramePath(frame?.icon || UserPhotoView.DEFAULT_FRAME),
  };
}
