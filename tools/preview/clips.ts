// Previews animations of characters and effects: each clip is a row of frames.

import { EnterFrameDispatcher } from '../../src/base/enterFrameDispatcher';
import { Node } from '../../src/engine/display/node';
import { TextNode } from '../../src/engine/display/textNode';
import { type AnimAvatar, AssetFactory } from '../../src/game/avatar/avatars';
import { BootTaskUtils } from '../../src/projectCore/config/bootTaskUtils';

const FRAMES_PER_CLIP = 8;
const CELL_SIZE = 80;
const LABEL_HEIGHT = 6;
const ROW_HEIGHT = LABEL_HEIGHT + CELL_SIZE;

interface AvatarFile {
  fileType: string;
  /** Animations as a list with names for skeletons, or by name for frame animations. */
  data: { anims?: { animName: string }[] | Record<string, unknown> };
}
/** Avatars by file name. Their clips are animated frame by frame, or else by a skeleton. */
const avatars = new Map<string, { path: string; isFrameByFrame: boolean; clipNames: string[] }>();

/** Loads the descriptions of all avatars, but not their images. */
export const loadAvatars = (): Promise<void> =>
  new Promise((resolve) => {
    BootTaskUtils.loadBattleCfgData(() => {
      for (const [path, file] of BootTaskUtils.battleFiles as [string, AvatarFile | null][]) {
        // The other files are skeletons and atlases.
        if (!file?.fileType?.endsWith('AvatarConfig') || !file.data.anims) continue;
        const { anims } = file.data;
        const clipNames = Array.isArray(anims) ? anims.map(({ animName }) => animName) : Object.keys(anims);
        const isFrameByFrame = file.fileType === 'movieClipAvatarConfig';
        avatars.set(path.split('/').at(-1)!.replace('.json', ''), { path, isFrameByFrame, clipNames });
      }
      resolve();
    }, ['res/battle/avatars.data']);
  });
export const listAvatarNames = (): string[] => [...avatars.keys()];

/**
 * Builds a contact sheet of an avatar: a row of still frames for each clip, or only for `requestedClip`. Returns null
 * if there is no such avatar, because the name may belong to a component.
 */
export function drawClips(
  avatarName: string,
  requestedClip?: string,
): { node: Node; height: number } | { error: string } | null {
  const avatarFile = avatars.get(avatarName);
  if (!avatarFile) return null;
  const { path, isFrameByFrame, clipNames } = avatarFile;
  const shownClips = requestedClip ? clipNames.filter((name) => name === requestedClip) : clipNames;
  if (shownClips.length === 0)
    return { error: `${avatarName} has no clip "${requestedClip}", but ${clipNames.join(', ')}` };
  const container = new Node();
  const rows = shownClips.map((clipName, rowIndex) => {
    const label = container.addChild(new TextNode({ fontSize: 10, color: '#ffffff' }));
    label.text = clipName;
    label.y = rowIndex * ROW_HEIGHT;
    return Array.from({ length: FRAMES_PER_CLIP }, () => {
      const avatar: AnimAvatar = isFrameByFrame
        ? AssetFactory.buildMovieClipAvatarFromPath(path)
        : AssetFactory.buildSpineBoneAvatarFromPath(path);
      avatar.getAnimator().resetAnim(clipName);
      container.addChild(avatar.getContainer());
      return avatar;
    });
  });
  // Update the layout each frame, because duration and size are unknown until the files have loaded.
  EnterFrameDispatcher.instance.on({
    onEnterFrame() {
      for (const [i, row] of rows.entries()) layOutRow(row, i * ROW_HEIGHT);
    },
  });
  return { node: container, height: rows.length * ROW_HEIGHT };
}

/**
 * Stops each avatar of a row at its frame, and scales all of them by the same factor to fit their cells. The factor
 * depends on the largest extent of all frames.
 */
function layOutRow(row: AnimAvatar[], rowTop: number): void {
  for (const [i, avatar] of row.entries()) {
    const animator = avatar.getAnimator();
    animator.gotoAndStop((animator.totalTime * i) / FRAMES_PER_CLIP);
  }
  const bounds = row.map((avatar) => avatar.getContainer().getLocalBounds()).filter(({ width }) => width > 0);
  if (bounds.length === 0) return;
  // Rectangle around all frames.
  const left = Math.min(...bounds.map(({ x }) => x));
  const top = Math.min(...bounds.map(({ y }) => y));
  const right = Math.max(...bounds.map(({ x, width }) => x + width));
  const bottom = Math.max(...bounds.map(({ y, height }) => y + height));
  const scale = CELL_SIZE / Math.max(right - left, bottom - top);
  const cellCenterY = rowTop + LABEL_HEIGHT + CELL_SIZE / 2;
  for (const [i, avatar] of row.entries()) {
    const cellCenterX = CELL_SIZE * (i + 0.5);
    const container = avatar.getContainer();
    container.scaleX = scale;
    container.scaleY = scale;
    container.x = cellCenterX - ((left + right) / 2) * scale;
    container.y = cellCenterY - ((top + bottom) / 2) * scale;
  }
}
