// For panels that are built in code instead of `content/screens`. Aligns a node with another one, or replaces it.

import { Point } from '../../base/point';
import type { Node } from '../../engine/display/node';
import type { ImageContainer } from './imageContainer';
import { MovieClipEffect } from './movieClipEffect';
import { AppPanel } from './panelBases';

const topLeft = new Point();
const bottomRight = new Point();

// Flags of `alignWithFlags`.
const X = 1;
const Y = 2;
const WIDTH = 4;
const HEIGHT = 8;

function alignWithFlags(target: Node, reference: Node, flags: number): void {
  const { parent } = target;
  if (!parent) return;
  const toParentPosition = (x: number, y: number, out: Point): void => {
    reference.localToGlobalEx(x, y, out);
    parent.globalToLocalEx(out.x, out.y, out);
  };
  toParentPosition(0, 0, topLeft);
  if (flags & X) target.x = topLeft.x;
  if (flags & Y) target.y = topLeft.y;
  if (!(flags & (WIDTH | HEIGHT))) return;
  toParentPosition(reference.width, reference.height, bottomRight);
  if (flags & WIDTH) target.width = (bottomRight.x - topLeft.x) / target.scaleX;
  if (flags & HEIGHT) target.height = (bottomRight.y - topLeft.y) / target.scaleY;
}
const alignBy =
  (flags: number) =>
  (target: Node, reference: Node): void =>
    alignWithFlags(target, reference, flags);

/** Gives a node the position or size of another one, which may have a different parent. */
export const AlignUtils = {
  X,
  Y,
  WIDTH,
  HEIGHT,
  alignWithFlags,
  alignAll: alignBy(X | Y | WIDTH | HEIGHT),
  alignX: alignBy(X),
  alignY: alignBy(Y),
  alignPosition: alignBy(X | Y),
  alignWidth: alignBy(WIDTH),
  alignHeight: alignBy(HEIGHT),
  alignSize: alignBy(WIDTH | HEIGHT),
};

const getCenteredPosition = (size: number, scale: number, parentSize: number): number =>
  (parentSize - size * scale) / 2;
/** Offset of a node from the centre of its parent. */
export const CenterOffset = {
  horizontalCenter: (target: Node): number =>
    target.x - getCenteredPosition(target.width, target.scaleX, target.parent?.width ?? 0),
  verticalCenter: (target: Node): number =>
    target.y - getCenteredPosition(target.height, target.scaleY, target.parent?.height ?? 0),
  setHorizontalCenter(target: Node, offset: number): void {
    target.x += offset - CenterOffset.horizontalCenter(target);
  },
  setVerticalCenter(target: Node, offset: number): void {
    target.y += offset - CenterOffset.verticalCenter(target);
  },
};

export const ReplaceSpritePosition = {
  /** Replaces a node and destroys it. Nodes without a parent aren't replaced. */
  replaceSprite(target: Node, replacement: Node, keepOwnPosition = false): void {
    const { parent } = target;
    if (!parent) return;
    if (!keepOwnPosition) {
      replacement.x = target.x;
      replacement.y = target.y;
    }
    parent.addChildAt(replacement, parent.getChildIndex(target));
    target.destroy();
  },
  replaceToAppPanel(sprite: Node, isTouchEnabled = false, isClipped = false, visible = true): AppPanel {
    const panel = new AppPanel(isTouchEnabled, isClipped, visible);
    panel.setSize(sprite.width, sprite.height);
    ReplaceSpritePosition.replaceSprite(sprite, panel);
    return panel;
  },
  /**
   * Replaces the image "sheet_json.frame07.png" by an animation of all frames with this prefix. Returns null for images
   * that aren't in an atlas.
   */
  replaceImgToMovieClip(
    image: ImageContainer,
    isCentered = true,
    replacesImage = true,
  ): MovieClipEffect | null {
    const [, sheet, prefix] = /^(.+?)_json\.(.*?)\d*(?:\.[^.]*)?$/.exec(image.source) ?? [];
    if (!sheet) return null;
    const clip = new MovieClipEffect(sheet, prefix, isCentered);
    const { x, y, scaleX, scaleY, rotation, anchorOffsetX, anchorOffsetY } = image;
    // A replacement takes over the position only. Otherwise, the caller adds the clip with the image's transform.
    if (replacesImage) ReplaceSpritePosition.replaceSprite(image, clip);
    else Object.assign(clip, { x, y, scaleX, scaleY, rotation, anchorOffsetX, anchorOffsetY });
    return clip;
  },
};
