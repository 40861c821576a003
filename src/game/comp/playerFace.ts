import type { UserInfoData } from '../../protocol/records/userInfoData';
import { UserPhotoView } from '../services/userDataService';
import { ImagePathUtils } from '../utils/imagePathUtils';
import type { HeadRecord } from './common/stars';

/** Whoever has chosen no picture has the number 0 in its place. */
const FIRST = '101';
const chosen = (id: string): string => (id === '0' ? FIRST : id);

/** What the head component shows of a player. */
export function faceOf({
  level,
  headPortrait,
  headPortraitFrame,
}: Pick<UserInfoData, 'level' | 'headPortrait' | 'headPortraitFrame'>): HeadRecord {
  return {
    level,
    headPath: ImagePathUtils.getHeadPath(chosen(UserPhotoView.getPhotoIndexByPath(headPortrait))),
    headFramePath: ImagePathUtils.getHeadFramePath(
      chosen(UserPhotoView.getPhotoFrameIndexByPath(headPortraitFrame)),
    ),
  };
}
