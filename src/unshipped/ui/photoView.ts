// For views without a layout that show a player's profile picture in its frame, by the URLs of both.

import { Node } from '../../engine/display/node';
import { getProfilePicture } from '../../game/comp/profilePicture';
import { ImageContainer } from './imageContainer';

const FRAME_SIZE = 124;
/** The edge of the image is covered by the frame. */
const PICTURE_SIZE = 100;
const isWebUrl = (path: string): boolean => /^https?:/.test(path);

export class PhotoView extends Node {
  readonly sp_headph = this.addChild(new ImageContainer());
  readonly sp_frame = this.addChild(new ImageContainer());

  constructor() {
    super();
    this.sp_frame.setSize(FRAME_SIZE, FRAME_SIZE);
    this.sp_headph.setSize(PICTURE_SIZE, PICTURE_SIZE);
    this.sp_headph.x = this.sp_headph.y = (FRAME_SIZE - PICTURE_SIZE) / 2;
  }
  setPhotoPath(head: string, frame: string): void {
    const { headPath, headFramePath } = getProfilePicture({ headPortrait: head, headPortraitFrame: frame });
    this.sp_headph.source = isWebUrl(head) ? head : headPath;
    this.sp_frame.source = isWebUrl(frame) ? frame : headFramePath;
  }
}
