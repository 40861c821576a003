// For places without a screen of their own that show a player's head in its frame, by the addresses of both.

import { Node } from '../../engine/display/node';
import { ImageContainer } from '../../projectCore/ui/imageContainer';
import { UserPhotoView } from '../services/userDataService';
import { ImagePathUtils } from '../utils/imagePathUtils';

const isWeb = (path: string): boolean => /^https?:/.test(path);

export class PhotoView extends Node {
  readonly sp_headph = this.addChild(new ImageContainer());
  readonly sp_frame = this.addChild(new ImageContainer());

  setPhotoPath(head: string, frame: string): void {
    const { getPhotoIndexByPath, getPhotoFrameIndexByPath } = UserPhotoView;
    this.sp_headph.source = isWeb(head) ? head : ImagePathUtils.getHeadPath(getPhotoIndexByPath(head));
    this.sp_frame.source = isWeb(frame)
      ? frame
      : ImagePathUtils.getHeadFramePath(getPhotoFrameIndexByPath(frame));
  }
}
