import type { UserInfoData } from '../../projectCore/info/userInfoData';
import type { HeadRecord } from '../comp/common/stars';
import { UserPhotoView } from '../services/userDataService';
import { ImagePathUtils } from './imagePathUtils';

/** What the head component shows of a player. */
export function faceOf({
  level,
  headPortrait,
  headPortraitFrame,
}: Pick<UserInfoData, 'level' | 'headPortrait' | 'headPortraitFrame'>): HeadRecord {
  return {
    level,
    headPath: ImagePathUtils.getHeadPath(UserPhotoView.getPhotoIndexByPath(headPortrait)),
    headFramePath: ImagePathUtils.getHeadFramePath(UserPhotoView.getPhotoFrameIndexByPath(headPortraitFrame)),
  };
}
