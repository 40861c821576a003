// Builds animations of characters, houses and effects: texture atlases and skeletons. All skeletons are in one file,
// while atlases are loaded on demand.

import path from 'node:path';
import { type AtlasPage, writeAtlasText } from '../../src/engine/anim/atlasText';
import type { HighResFile, SkeletonFile, SkinImage } from '../../src/engine/anim/skeletonFormat';
import { drawPage, packPages } from './atlas';
import { type Avatar, type AvatarModule, listAvatars } from './avatarDrawings';
import { writeGzipJson } from './bundle';
import { writeFrameAnimation } from './frameAnimations';
import { pixelRatioOf, type Raster, rasterize, touchesEdge } from './images';
import { loadModules } from './modules';
import { CONTENT_DIR, writeRes } from './paths';
import { ContentErrors } from './report';

/** Content of the avatars' data files, by path. */
type DataFiles = Map<string, unknown>;

/** Build step: draws all avatars, and writes their atlases and one file with all skeletons. */
export async function buildAvatars(): Promise<void> {
  const artFile = path.join(CONTENT_DIR, 'world/avatars.ts');
  const art = (await loadModules<AvatarModule>([artFile])).get(artFile)!;
  const errors = new ContentErrors();
  const dataFiles: DataFiles = new Map();
  const groups = groupAvatars(listAvatars(art, errors), errors);
  await Promise.all([...groups].map(([group, avatars]) => writeGroup(group, avatars, dataFiles, errors)));
  await Promise.all(
    art.frameAnimations.map(async (definition) => {
      const data = await writeFrameAnimation(definition, art.svgImage, errors);
      dataFiles.set(`res/${definition.path}_mc.json`, data);
    }),
  );
  errors.throwIfAny();
  // Sort the files: rendering finishes in random order, but the output must be reproducible.
  const files = [...dataFiles].sort(([a], [b]) => (a < b ? -1 : 1));
  writeGzipJson('battle/avatars.data', files);
}

/** Returns the avatars of each group. Reports duplicate paths. */
function groupAvatars(avatars: Avatar[], errors: ContentErrors): Map<string, Avatar[]> {
  const paths = new Set<string>();
  const groups = new Map<string, Avatar[]>();
  for (const avatar of avatars) {
    if (paths.has(avatar.path)) errors.add(`duplicate avatar ${avatar.path}`);
    paths.add(avatar.path);
    const group = groups.get(avatar.group) ?? [];
    group.push(avatar);
    groups.set(avatar.group, group);
  }
  return groups;
}

/** Renders and packs the images of all avatars in a group, and adds their data files to `dataFiles`. */
async function writeGroup(
  group: string,
  avatars: Avatar[],
  dataFiles: DataFiles,
  errors: ContentErrors,
): Promise<void> {
  const renderedAvatars = await Promise.all(
    avatars.map(async (avatar) => ({
      avatar,
      rasters: await Promise.all(avatar.drawings.map(({ image }) => rasterize(image))),
    })),
  );
  const allRasters = renderedAvatars.flatMap(({ rasters }) => rasters);
  // Equal images are packed once.
  const rastersByHash = new Map(allRasters.map((raster) => [raster.hash, raster]));
  /** Names of the images in the atlas. */
  const regionsByHash = new Map([...rastersByHash.keys()].map((hash, i) => [hash, `p${i}`]));
  for (const { avatar, rasters } of renderedAvatars) {
    const skinImages: Record<string, SkinImage> = {};
    for (const [i, raster] of rasters.entries()) {
      const { name } = avatar.drawings[i];
      if (touchesEdge(raster)) errors.add(`${avatar.path}: the drawing "${name}" is clipped by its canvas`);
      skinImages[name] = { region: regionsByHash.get(raster.hash)!, bounds: boundsOf(raster) };
    }
    addDataFiles(avatar, avatar.createSkeleton(skinImages), dataFiles);
  }
  const pages = await writePages(group, rastersByHash, regionsByHash);
  dataFiles.set(`res/battle/avatar/${group}.atlas`, writeAtlasText(pages));
}

/** Packs images into atlas pages, and writes the pages. `regionsByHash` contains the region name of each image. */
const writePages = (
  group: string,
  rastersByHash: Map<string, Raster>,
  regionsByHash: Map<string, string>,
): Promise<AtlasPage[]> =>
  Promise.all(
    packPages([...rastersByHash.values()]).map(async (page, i) => {
      const file = `${group}${i}.webp`;
      writeRes(`battle/avatar/${file}`, await drawPage(page, rastersByHash));
      const regions: AtlasPage['regions'] = {};
      for (const { hash, x, y } of page.placements) {
        const { width, height } = rastersByHash.get(hash)!;
        regions[regionsByHash.get(hash)!] = [x, y, width, height];
      }
      return { file, regions };
    }),
  );

/** Returns position and size of a drawing in logical pixels, relative to its pivot in the centre of the canvas. */
function boundsOf({ image, left, top, width, height }: Raster): SkinImage['bounds'] {
  const pixelRatio = pixelRatioOf(image);
  const [canvasWidth, canvasHeight] = image.size;
  const round = (value: number): number => Math.round(value * 100) / 100;
  return [
    round(left / pixelRatio - canvasWidth / 2),
    round(top / pixelRatio - canvasHeight / 2),
    round(width / pixelRatio),
    round(height / pixelRatio),
  ];
}

/** Adds the description of an avatar, and its skeleton. */
function addDataFiles(avatar: Avatar, skeleton: SkeletonFile, dataFiles: DataFiles): void {
  const skeletonPath = `res/${avatar.path}_skeleton.json`;
  dataFiles.set(`res/${avatar.path}.json`, {
    fileType: 'spineBoneAvatarConfig',
    data: {
      prop: avatar.transform,
      anims: Object.entries(skeleton.clips).map(([name, { ms }]) => ({
        animName: name,
        realAnimName: name,
        duration: ms,
      })),
      skins: ['default'],
      activeSkin: 'default',
      skeletonPath,
      texturePath: `res/battle/avatar/${avatar.group}.atlas`,
    },
  });
  if (avatar.animationSource) {
    const baseFile = `res/${avatar.animationSource}_skeleton.json`;
    dataFiles.set(skeletonPath, { baseFile, skins: skeleton.skins } satisfies HighResFile);
  } else dataFiles.set(skeletonPath, skeleton);
}
