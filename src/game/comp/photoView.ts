// Unused so far: for places without a screen of their own that show a player's head in its frame,
// by the addresses of both.

import { Node } from '../../engine/display/node';
import { ImageContainer } from '../../projectCore/ui/imageContainer';
import { headRecordOf } from './playerHead';

const FRAME = 124;
/** The picture is so large that its edge lies under the frame. */
const HEAD = 100;
const isWeb = (path: string): boolean => /^https?:/.test(path);

export class PhotoView extends Node {
  readonly sp_headph = this.addChild(new ImageContainer());
  readonly sp_frame = this.addChild(new ImageContainer());

  constructor() {
    super();
    this.sp_frame.setSize(FRAME, FRAME);
    this.sp_headph.setSize(HEAD, HEAD);
    this.sp_headph.x = this.sp_headph.y = (FRAME - HEAD) / 2;
  }
  setPhotoPath(head: string, frame: string): void {
    const { headPath, headFramePath } = headRecordOf({ headPortrait: head, headPortraitFrame: frame });
    this.sp_headph.source = isWeb(head) ? head : headPath;
    this.sp_frame.source = isWeb(frame) ? frame : headFramePath;
  }
}
