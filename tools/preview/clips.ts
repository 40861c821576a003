// Figures and effects: each clip as a row of pictures, from its start to its end.

import { EnterFrameDispatcher } from '../../src/base/enterFrameDispatcher';
import { Node } from '../../src/engine/display/node';
import { TextNode } from '../../src/engine/display/textNode';
import { type AnimAvatar, AssetFactory } from '../../src/game/battle/avatar/avatars';
import { BootTaskUtils } from '../../src/projectCore/config/bootTaskUtils';

const MOMENTS = 8;
const CELL = 80;
const WORDS = 6;

interface AvatarFile {
  fileType: string;
  data: { anims?: { animName: string }[] | Record<string, unknown> };
}
/** Figures and effects by their names, which are the last part of their paths. */
const avatars = new Map<string, { path: string; isFrames: boolean; clips: string[] }>();

export const loadAvatars = (): Promise<void> =>
  new Promise((done) => {
    BootTaskUtils.loadBattleCfgData(() => {
      for (const [path, file] of BootTaskUtils.battleFiles as [string, AvatarFile | null][]) {
        const anims = file?.fileType?.endsWith('AvatarConfig') && file.data.anims;
        if (!file || !anims) continue;
        const clips = Array.isArray(anims) ? anims.map(({ animName }) => animName) : Object.keys(anims);
        const isFrames = file.fileType === 'movieClipAvatarConfig';
        avatars.set(path.split('/').at(-1)!.replace('.json', ''), { path, isFrames, clips });
      }
      done();
    }, ['res/battle/avatars.data']);
  });
export const avatarNames = (): string[] => [...avatars.keys()];

/** Draws a clip of a figure or an effect, or all of them. Null when nothing has that name. */
export function drawClips(
  name: string,
  clip?: string,
): { node: Node; height: number } | { error: string } | null {
  const file = avatars.get(name);
  if (!file) return null;
  const clips = file.clips.filter((each) => !clip || each === clip);
  if (clips.length === 0) return { error: `${name} has no clip "${clip}", but ${file.clips.join(', ')}` };
  const all = new Node();
  const rows = clips.map((each, row) => {
    const label = all.addChild(new TextNode({ fontSize: 10, color: '#ffffff' }));
    label.text = each;
    label.y = row * (CELL + WORDS);
    return Array.from({ length: MOMENTS }, (_, moment) => {
      const avatar: AnimAvatar = file.isFrames
        ? AssetFactory.buildMovieClipAvatarFromPath(file.path)
        : AssetFactory.buildSpineBoneAvatarFromPath(file.path);
      avatar.getAnimator().resetAnim(each);
      all.addChild(avatar.getContainer());
      return { avatar, moment };
    });
  });
  // Files come later, and with them lengths and sizes: whatever is there is put in its place anew.
  EnterFrameDispatcher.instance.on({ onEnterFrame: () => rows.forEach(layOut) });
  return { node: all, height: rows.length * (CELL + WORDS) };
}

function layOut(row: { avatar: AnimAvatar; moment: number }[], line: number): void {
  for (const { avatar, moment } of row) {
    const animator = avatar.getAnimator();
    animator.gotoAndStop((animator.totalTime * moment) / MOMENTS);
  }
  const areas = row
    .map(({ avatar }) => avatar.getContainer().getLocalBounds())
    .filter(({ width }) => width > 0);
  if (areas.length === 0) return;
  const [left, top] = [Math.min(...areas.map(({ x }) => x)), Math.min(...areas.map(({ y }) => y))];
  const width = Math.max(...areas.map((area) => area.x + area.width)) - left;
  const height = Math.max(...areas.map((area) => area.y + area.height)) - top;
  const scale = CELL / Math.max(width, height);
  for (const { avatar, moment } of row) {
    const container = avatar.getContainer();
    container.scaleX = container.scaleY = scale;
    container.x = CELL * (moment + 0.5) - (left + width / 2) * scale;
    container.y = line * (CELL + WORDS) + WORDS + CELL / 2 - (top + height / 2) * scale;
  }
}
