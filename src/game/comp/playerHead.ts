import { CommonItemTableData } from '../../data/featureData';
import type { UserInfoData } from '../../protocol/records/userInfoData';
import { UserPhotoView } from '../services/userDataService';
import { ImagePathUtils } from '../utils/imagePathUtils';
import type { HeadRecord } from './common/stars';

/** The picture of players who have chosen none: their number is 0. */
const DEFAULT_ID = '101';
const idOrDefault = (id: string): string => (id === '0' ? DEFAULT_ID : id);
const { getHeadItemTableInfo: headRow, getHeadFrameItemTableInfo: frameRow } = CommonItemTableData;

/** What the head component shows of a player. Pictures that the tables don't know are replaced by the first one. */
export function headRecordOf({
  level = 0,
  headPortrait,
  headPortraitFrame,
}: Pick<UserInfoData, 'headPortrait' | 'headPortraitFrame'> & { level?: number }): HeadRecord {
  const head = headRow(idOrDefault(UserPhotoView.getPhotoIndexByPath(headPortrait)));
  const frame = frameRow(idOrDefault(UserPhotoView.getPhotoFrameIndexByPath(headPortraitFrame)));
  return {
    level,
    headPath: ImagePathUtils.getHeadPath(head?.icon || UserPhotoView.DEFAULT_PHOTO),
    headFramePath: ImagePathUtils.getHeadFramePath(frame?.icon || UserPhotoView.DEFAULT_FRAME),
  };
}
