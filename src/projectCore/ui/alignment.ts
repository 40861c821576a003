// Unused so far: for panels that are built in code, not in `content/screens`. It puts one node over
// another, or in its place.

import { Point } from '../../base/point';
import type { Node } from '../../engine/display/node';
import { AppPanel } from '../../framework/panels/panelBases';
import type { ImageContainer } from './imageContainer';
import { MovieClipEffect } from './movieClipEffect';

const topLeft = new Point();
const bottomRight = new Point();

export const AlignUtils = {
  X: 1,
  Y: 2,
  WIDTH: 4,
  HEIGHT: 8,

  alignWithFlags(target: Node, reference: Node, flags: number): void {
    const { parent } = target;
    if (!parent) return;
    const corner = (x: number, y: number, out: Point): void => {
      reference.localToGlobalEx(x, y, out);
      parent.globalToLocalEx(out.x, out.y, out);
    };
    corner(0, 0, topLeft);
    if (flags & AlignUtils.X) target.x = topLeft.x;
    if (flags & AlignUtils.Y) target.y = topLeft.y;
    if (!(flags & (AlignUtils.WIDTH | AlignUtils.HEIGHT))) return;
    corner(reference.width, reference.height, bottomRight);
    if (flags & AlignUtils.WIDTH) target.width = (bottomRight.x - topLeft.x) / target.scaleX;
    if (flags & AlignUtils.HEIGHT) target.height = (bottomRight.y - topLeft.y) / target.scaleY;
  },
  alignAll: (target: Node, reference: Node): void =>
    AlignUtils.alignWithFlags(
      target,
      reference,
      AlignUtils.X | AlignUtils.Y | AlignUtils.WIDTH | AlignUtils.HEIGHT,
    ),
  alignX: (target: Node, reference: Node): void => AlignUtils.alignWithFlags(target, reference, AlignUtils.X),
  alignY: (target: Node, reference: Node): void => AlignUtils.alignWithFlags(target, reference, AlignUtils.Y),
  alignPosition: (target: Node, reference: Node): void =>
    AlignUtils.alignWithFlags(target, reference, AlignUtils.X | AlignUtils.Y),
  alignWidth: (target: Node, reference: Node): void =>
    AlignUtils.alignWithFlags(target, reference, AlignUtils.WIDTH),
  alignHeight: (target: Node, reference: Node): void =>
    AlignUtils.alignWithFlags(target, reference, AlignUtils.HEIGHT),
  alignSize: (target: Node, reference: Node): void =>
    AlignUtils.alignWithFlags(target, reference, AlignUtils.WIDTH | AlignUtils.HEIGHT),
};

const centeredPosition = (size: number, scale: number, room: number): number => (room - size * scale) / 2;
/** How far a display object lies from the middle of its parent. */
export const CenterOffset = {
  horizontalCenter: (target: Node): number =>
    target.x - centeredPosition(target.width, target.scaleX, target.parent?.width ?? 0),
  verticalCenter: (target: Node): number =>
    target.y - centeredPosition(target.height, target.scaleY, target.parent?.height ?? 0),
  setHorizontalCenter(target: Node, offset: number): void {
    target.x += offset - CenterOffset.horizontalCenter(target);
  },
  setVerticalCenter(target: Node, offset: number): void {
    target.y += offset - CenterOffset.verticalCenter(target);
  },
};

export const ReplaceSpritePosition = {
  /** The old object is destroyed; one without a parent stays as it is. */
  replaceSprite(old: Node, replacement: Node, keepOwnPosition = false): void {
    const { parent } = old;
    if (!parent) return;
    if (!keepOwnPosition) {
      replacement.x = old.x;
      replacement.y = old.y;
    }
    parent.addChildAt(replacement, parent.getChildIndex(old));
    old.destroy();
  },
  replaceToAppPanel(sprite: Node, takesPointer = false, clipped = false, visible = true): AppPanel {
    const panel = new AppPanel(takesPointer, clipped, visible);
    panel.setSize(sprite.width, sprite.height);
    ReplaceSpritePosition.replaceSprite(sprite, panel);
    return panel;
  },
  /** For a picture "sheet_json.frame07.png": all frames of that name, one after another. Null for any other. */
  replaceImgToMovieClip(image: ImageContainer, center = true, replace = true): MovieClipEffect | null {
    const [, sheet, prefix] = /^(.+?)_json\.(.*?)\d*(?:\.[^.]*)?$/.exec(image.source) ?? [];
    if (!sheet) return null;
    const clip = new MovieClipEffect(sheet, prefix, center);
    const { x, y, scaleX, scaleY, rotation, anchorOffsetX, anchorOffsetY } = image;
    if (replace) ReplaceSpritePosition.replaceSprite(image, clip);
    else Object.assign(clip, { x, y, scaleX, scaleY, rotation, anchorOffsetX, anchorOffsetY });
    return clip;
  },
};
