import type { UserInfoData } from '../../protocol/records/userInfoData';
import { UserPhotoView } from '../services/userDataService';
import { ImagePathUtils } from '../utils/imagePathUtils';
import type { HeadRecord } from './common/stars';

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
