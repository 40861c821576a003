// Builds effects that are drawn frame by frame.

import sharp from 'sharp';
import type { FrameAnimation } from '../../content/effects/types';
import { drawPage, packPages } from './atlas';
import { type AvatarModule, EFFECT_PIXEL_RATIO } from './avatarDrawings';
import { type Raster, rasterize, touchesEdge } from './images';
import { writeRes } from './paths';
import type { ContentErrors } from './report';

interface Frame {
  name: string;
  raster: Raster;
}

const frameNameOf = (clip: string, index: number): string => `${clip}_${index}`;

/** Writes all frames of an animation to one image, and their positions to a JSON file. Returns the avatar's data. */
export async function writeFrameAnimation(
  definition: FrameAnimation,
  svgImage: AvatarModule['svgImage'],
  errors: ContentErrors,
): Promise<object> {
  const frames = await renderFrames(definition, svgImage);
  for (const { name, raster } of frames)
    if (touchesEdge(raster)) errors.add(`${definition.path}: the frame "${name}" is clipped by its canvas`);
  await writeImage(definition, frames);
  return { fileType: 'movieClipAvatarConfig', data: { prop: {}, anims: describeClips(definition) } };
}

/** Renders the frames of all clips. */
function renderFrames(
  { size: [width, height], clips }: FrameAnimation,
  svgImage: AvatarModule['svgImage'],
): Promise<Frame[]> {
  const renderFrame = async (name: string, markup: string): Promise<Frame> => {
    const topLeft: [number, number] = [-width / 2, -height / 2];
    const image = svgImage(width, height, markup, { topLeft, pixelRatio: EFFECT_PIXEL_RATIO });
    return { name, raster: await rasterize(image) };
  };
  const renderedFrames: Promise<Frame>[] = [];
  for (const [clip, { frames, drawFrame }] of Object.entries(clips))
    for (let i = 0; i < frames; i++) {
      // The last frame shows the end of the clip.
      const progress = i / Math.max(1, frames - 1);
      renderedFrames.push(renderFrame(frameNameOf(clip, i), drawFrame(progress)));
    }
  return Promise.all(renderedFrames);
}

/** Packs the frames into one image. Equal frames are packed once. */
async function writeImage({ path, size, blendMode }: FrameAnimation, frames: Frame[]): Promise<void> {
  const rastersByHash = new Map(frames.map(({ raster }) => [raster.hash, raster]));
  const [page, secondPage] = packPages([...rastersByHash.values()]);
  if (secondPage) throw new Error(`${path} needs more than one image`);
  // With additive blending, the colour steps of a palette would be visible.
  const png = sharp(await drawPage(page, rastersByHash)).png(
    blendMode ? { adaptiveFiltering: true } : { palette: true },
  );
  writeRes(`${path}_tex.png`, await png.toBuffer());

  const placementsByHash = new Map(page.placements.map((placement) => [placement.hash, placement]));
  const [sourceW, sourceH] = size.map((length) => length * EFFECT_PIXEL_RATIO);
  const regions = frames.map(({ name, raster }) => {
    const { x, y } = placementsByHash.get(raster.hash)!;
    const { width: w, height: h, left: offX, top: offY } = raster;
    return [name, { x, y, w, h, offX, offY, sourceW, sourceH }];
  });
  writeRes(
    `${path}_tex.json`,
    JSON.stringify({ meta: { scale: EFFECT_PIXEL_RATIO }, frames: Object.fromEntries(regions) }),
  );
}

/** Returns the clips with the names of their frames. */
function describeClips({ path, clips, frameRate = 12, blendMode }: FrameAnimation): Record<string, object> {
  const anims: Record<string, object> = {};
  for (const [clip, { frames }] of Object.entries(clips))
    anims[clip] = {
      atlasPath: `res/${path}_tex.json`,
      frameRate,
      anchorMiddle: true,
      ...(blendMode && { blendMode }),
      frames: Array.from({ length: frames }, (_, i) => ({ texName: frameNameOf(clip, i) })),
    };
  return anims;
}
