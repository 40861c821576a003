// Builds animations of characters, houses and effects: texture atlases and skeletons. All skeletons are in one file,
// while atlases are loaded on demand.

import path from 'node:path';
import sharp from 'sharp';
import type { CharacterDesign } from '../../content/characters/types';
import type { EffectDefinition, FrameAnimation } from '../../content/effects/types';
import type { SvgImage } from '../../content/jsx/elements';
import { writeAtlasText } from '../../src/engine/anim/atlasText';
import type { HighResFile, SkeletonFile, SkinImage } from '../../src/engine/anim/skeletonFormat';
import { drawPage, packPages } from './atlas';
import { writeGzipJson } from './bundle';
import { pixelRatioOf, type Raster, rasterize, touchesEdge } from './images';
import { loadModules } from './modules';
import { CONTENT_DIR, writeRes } from './paths';
import { ContentErrors } from './report';

/** An avatar (animated character, house or effect) before its images are packed into an atlas. */
interface AvatarSource {
  /** Path of the output files relative to `res/`, without extension. */
  path: string;
  /** Path of an avatar whose animations this one reuses. */
  animationSource?: string;
  /** Avatars of one group share their atlas pages. */
  group: string;
  drawings: { name: string; image: SvgImage }[];
  /** Creates the skeleton. `skinImages` contains the atlas region of each drawing. */
  createSkeleton(skinImages: Record<string, SkinImage>): SkeletonFile;
  /** Position and scale on the battlefield or screen. */
  transform: Record<string, number>;
}

type AvatarModule = typeof import('../../content/world/avatars');
/** Content of the avatars' data files, by path. */
type DataFiles = Map<string, unknown>;

/** Distance in pixels from a role's position on the battlefield to the feet of its character. */
const FEET_OFFSET_Y = 24;
/** Pixel ratio, outline width and scale of characters on the battlefield. Riders and bosses have other scales. */
const BATTLEFIELD_STYLE = {
  pixelRatio: 1.2,
  outlineWidth: 2.3,
  scale: 0.6,
  riderScale: 0.55,
  bossScale: 1.16,
};
/** The same for larger characters, on cards and in menus. */
const SCREEN_STYLE = { pixelRatio: 2.4, outlineWidth: 1.5, scale: 1.2 };
/** For full-screen characters on devices with a pixel ratio of 3. */
const HIGH_RES_STYLE = { ...SCREEN_STYLE, pixelRatio: 5 };
/** Sizes of the square canvas on which each piece is drawn, for characters and effects. The atlas omits empty margins. */
const CANVAS_SIZE = 260;
const EFFECT_CANVAS_SIZE = 700;
/** Default pixel ratio of effects. */
const EFFECT_PIXEL_RATIO = 2;

/** Properties that scale an avatar by the same factor in both directions. */
const uniformScale = (scale: number): AvatarSource['transform'] => ({ scaleX: scale, scaleY: scale });

/** Build step: draws all avatars, and writes their atlases and one file with all skeletons. */
export async function buildAvatars(): Promise<void> {
  const artFile = path.join(CONTENT_DIR, 'world/avatars.ts');
  const artModule = (await loadModules<AvatarModule>([artFile])).get(artFile)!;
  const errors = new ContentErrors();
  const sources = [
    ...createCharacterSources(artModule, errors),
    ...createHouseSources(artModule, errors),
    ...createCastleSources(artModule, errors),
    ...createEffectSources(artModule, errors),
  ];
  const paths = new Set<string>();
  for (const { path } of sources) {
    if (paths.has(path)) errors.add(`duplicate avatar ${path}`);
    paths.add(path);
  }
  const sourcesByGroup = new Map<string, AvatarSource[]>();
  for (const source of sources)
    sourcesByGroup.set(source.group, [...(sourcesByGroup.get(source.group) ?? []), source]);
  const dataFiles: DataFiles = new Map();
  await Promise.all(
    [...sourcesByGroup].map(([group, groupSources]) => writeGroup(group, groupSources, dataFiles, errors)),
  );
  await Promise.all(
    artModule.frameAnimations.map((definition) =>
      writeFrames(definition, artModule.svgImage, dataFiles, errors),
    ),
  );
  errors.throwIfAny();
  // Sort the files: rendering finishes in random order, but the output must be reproducible.
  const files = [...dataFiles].sort(([a], [b]) => (a < b ? -1 : 1));
  writeGzipJson('battle/avatars.data', files);
}

/** Returns a drawing with its origin in the centre of a square canvas. */
const createCenteredImage = (
  { svgImage }: AvatarModule,
  svg: string,
  pixelRatio: number,
  size = CANVAS_SIZE,
): SvgImage => svgImage(size, size, svg, { topLeft: [-size / 2, -size / 2], pixelRatio });

function createCharacterSources(artModule: AvatarModule, errors: ContentErrors): AvatarSource[] {
  const createSource = (
    character: CharacterDesign,
    { pixelRatio, outlineWidth }: { pixelRatio: number; outlineWidth: number },
    output: Pick<AvatarSource, 'path' | 'group' | 'transform'>,
  ): AvatarSource => ({
    ...output,
    drawings: artModule
      .drawingsOf(character, outlineWidth)
      .map(({ name, svg }) => ({ name, image: createCenteredImage(artModule, svg, pixelRatio) })),
    createSkeleton: (skinImages) => artModule.skeletonOf(character, skinImages),
  });
  /** Creates the avatar on the battlefield. */
  const createBattleSource = (character: CharacterDesign, outputPath: string): AvatarSource => {
    const { boss, kind } = character;
    const normalScale = kind === 'cavalry' ? BATTLEFIELD_STYLE.riderScale : BATTLEFIELD_STYLE.scale;
    return createSource(character, boss ? SCREEN_STYLE : BATTLEFIELD_STYLE, {
      path: outputPath,
      group: boss ? 'bosses' : 'characters',
      transform: { y: FEET_OFFSET_Y, ...uniformScale(boss ? BATTLEFIELD_STYLE.bossScale : normalScale) },
    });
  };
  /** Creates the larger avatars on cards and in menus, for usual screens and for devices with a pixel ratio of 3. */
  const createScreenSources = (
    character: CharacterDesign,
    { path, highResPath, group }: { path: string; highResPath: string; group: string },
  ): AvatarSource[] => {
    const transform = uniformScale(SCREEN_STYLE.scale);
    return [
      createSource(character, SCREEN_STYLE, { path, group, transform }),
      {
        ...createSource(character, HIGH_RES_STYLE, { path: highResPath, group: `${group}_xl`, transform }),
        animationSource: path,
      },
    ];
  };
  const roleAvatars = artModule.roleCharacters.flatMap((character) => {
    const { id } = character;
    const outputPath = `battle/role/${id}/${id}`;
    try {
      return [
        createBattleSource(character, outputPath),
        ...createScreenSources(character, {
          path: `${outputPath}_l`,
          highResPath: `${outputPath}_xl`,
          group: id,
        }),
      ];
    } catch (error) {
      errors.add(`the character "${id}": ${(error as Error).message}`);
      return [];
    }
  });
  const guestAvatars = artModule.guestCharacters.flatMap((character) => {
    const outputPath = `ani/spine/${character.id}/${character.id}`;
    return createScreenSources(character, {
      path: outputPath,
      highResPath: `${outputPath}_xl`,
      group: `guest_${character.id}`,
    });
  });
  return [...roleAvatars, ...guestAvatars];
}

/** Creates the source of an effect or a house. */
function createEffectSource(
  artModule: AvatarModule,
  errors: ContentErrors,
  definition: EffectDefinition,
  group: string,
  transform: AvatarSource['transform'] = {},
): AvatarSource {
  for (const message of artModule.findUnmatchedChannels(definition)) errors.add(message);
  return {
    path: definition.path,
    group,
    drawings: definition.parts.map(({ slot, svg }) => ({
      name: slot,
      image: createCenteredImage(
        artModule,
        svg,
        definition.pixelRatio ?? EFFECT_PIXEL_RATIO,
        EFFECT_CANVAS_SIZE,
      ),
    })),
    createSkeleton: (skinImages) => artModule.effectSkeleton(definition, skinImages),
    transform,
  };
}

const createHouseSources = (artModule: AvatarModule, errors: ContentErrors): AvatarSource[] =>
  Object.entries(artModule.HOUSES).flatMap(([name, { svg, clips, scale, ...placement }]) => {
    const outputPath = `battle/role/${name}/${name}`;
    const parts = [{ slot: 'house', svg }];
    const transform = uniformScale(scale);
    const screenDefinition = { path: `${outputPath}_l`, parts, clips };
    const highResDefinition = {
      path: `${outputPath}_xl`,
      parts,
      clips,
      pixelRatio: 2 * EFFECT_PIXEL_RATIO,
    };
    const screenSources = [
      createEffectSource(artModule, errors, screenDefinition, name, transform),
      {
        ...createEffectSource(artModule, errors, highResDefinition, `${name}_xl`, transform),
        animationSource: screenDefinition.path,
      },
    ];
    // Only houses on the battlefield have a `footY`. They share the atlas pages of bosses.
    if (!('footY' in placement)) return screenSources;
    const battleDefinition = { path: outputPath, parts, clips };
    const battleTransform = { y: placement.footY, ...transform };
    return [
      createEffectSource(artModule, errors, battleDefinition, 'bosses', battleTransform),
      ...screenSources,
    ];
  });

/** Enemy castle of each biome. Each has its own atlas, but all use the animations of the enemy's house. */
const createCastleSources = (artModule: AvatarModule, errors: ContentErrors): AvatarSource[] =>
  artModule.CASTLES.map(({ svg, clips, scale, footY }, i) => {
    const housePath = 'battle/role/enemyhouse/enemyhouse';
    const definition = { path: `${housePath}${i + 1}`, parts: [{ slot: 'house', svg }], clips };
    const transform = { y: footY, ...uniformScale(scale) };
    return {
      ...createEffectSource(artModule, errors, definition, `castle${i + 1}-`, transform),
      animationSource: housePath,
    };
  });

/**
 * Effects are avatars, too. Battle effects share atlas pages, because battles need them all. Each screen effect has its
 * own.
 */
const createEffectSources = (artModule: AvatarModule, errors: ContentErrors): AvatarSource[] => [
  ...artModule.battleEffects.map((definition) =>
    createEffectSource(artModule, errors, definition, 'effects'),
  ),
  ...artModule.screenEffects.map((definition) =>
    createEffectSource(artModule, errors, definition, path.basename(definition.path)),
  ),
];

/** Renders and packs the images of all avatars in a group, and adds their data files to `dataFiles`. */
async function writeGroup(
  group: string,
  sources: AvatarSource[],
  dataFiles: DataFiles,
  errors: ContentErrors,
): Promise<void> {
  const rastersByHash = new Map<string, Raster>();
  /** Image hash → region name. Equal images are packed once. */
  const regionsByHash = new Map<string, string>();
  /** Rendered drawings of each source, in the order of `drawings`. */
  const rastersBySource = await Promise.all(
    sources.map(({ drawings }) => Promise.all(drawings.map(({ image }) => rasterize(image)))),
  );
  sources.forEach((source, i) => {
    const skinImages: Record<string, SkinImage> = {};
    source.drawings.forEach(({ name }, j) => {
      const raster = rastersBySource[i][j];
      if (touchesEdge(raster)) errors.add(`${source.path}: the drawing "${name}" is clipped by its canvas`);
      if (!regionsByHash.has(raster.hash)) regionsByHash.set(raster.hash, `p${regionsByHash.size}`);
      rastersByHash.set(raster.hash, raster);
      skinImages[name] = { region: regionsByHash.get(raster.hash)!, bounds: boundsOf(raster) };
    });
    addDataFiles(source, source.createSkeleton(skinImages), dataFiles);
  });
  const pages = await Promise.all(
    packPages([...rastersByHash.values()]).map(async (page, i) => {
      const file = `${group}${i}.webp`;
      writeRes(`battle/avatar/${file}`, await drawPage(page, rastersByHash));
      const regions: Record<string, [number, number, number, number]> = {};
      for (const { hash, x, y } of page.placements) {
        const { width, height } = rastersByHash.get(hash)!;
        regions[regionsByHash.get(hash)!] = [x, y, width, height];
      }
      return { file, regions };
    }),
  );
  dataFiles.set(`res/battle/avatar/${group}.atlas`, writeAtlasText(pages));
}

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
function addDataFiles(source: AvatarSource, skeleton: SkeletonFile, dataFiles: DataFiles): void {
  const skeletonPath = `res/${source.path}_skeleton.json`;
  dataFiles.set(`res/${source.path}.json`, {
    fileType: 'spineBoneAvatarConfig',
    data: {
      prop: source.transform,
      anims: Object.entries(skeleton.clips).map(([name, { ms }]) => ({
        animName: name,
        realAnimName: name,
        duration: ms,
      })),
      skins: ['default'],
      activeSkin: 'default',
      skeletonPath,
      texturePath: `res/battle/avatar/${source.group}.atlas`,
    },
  });
  if (source.animationSource) {
    const baseFile = `res/${source.animationSource}_skeleton.json`;
    dataFiles.set(skeletonPath, { baseFile, skins: skeleton.skins } satisfies HighResFile);
  } else dataFiles.set(skeletonPath, skeleton);
}

/** Writes a frame animation: all frames in one image, and a JSON file with their positions. */
async function writeFrames(
  definition: FrameAnimation,
  svgImage: AvatarModule['svgImage'],
  dataFiles: DataFiles,
  errors: ContentErrors,
): Promise<void> {
  const [width, height] = definition.size;
  const frameRasters: { name: string; raster: Raster }[] = [];
  const anims: Record<string, object> = {};
  for (const [clip, { frames, drawFrame }] of Object.entries(definition.clips)) {
    const names: string[] = [];
    for (let i = 0; i < frames; i++) {
      // The last frame shows the end of the clip.
      const progress = i / Math.max(1, frames - 1);
      const drawing = svgImage(width, height, drawFrame(progress), {
        topLeft: [-width / 2, -height / 2],
        pixelRatio: EFFECT_PIXEL_RATIO,
      });
      const name = `${clip}_${i}`;
      const raster = await rasterize(drawing);
      if (touchesEdge(raster)) errors.add(`${definition.path}: the frame "${name}" is clipped by its canvas`);
      frameRasters.push({ name, raster });
      names.push(name);
    }
    anims[clip] = {
      atlasPath: `res/${definition.path}_tex.json`,
      frameRate: definition.frameRate ?? 12,
      anchorMiddle: true,
      ...(definition.blendMode && { blendMode: definition.blendMode }),
      frames: names.map((texName) => ({ texName })),
    };
  }
  const rastersByHash = new Map(frameRasters.map(({ raster }) => [raster.hash, raster]));
  const [page, secondPage] = packPages([...rastersByHash.values()]);
  if (secondPage) throw new Error(`${definition.path} needs more than one image`);
  const placementsByHash = new Map(page.placements.map((placement) => [placement.hash, placement]));
  // With additive blending, the colour steps of a palette would be visible.
  const pixels = await sharp(await drawPage(page, rastersByHash))
    .png(definition.blendMode ? { adaptiveFiltering: true } : { palette: true })
    .toBuffer();
  writeRes(`${definition.path}_tex.png`, pixels);
  const frames: Record<string, object> = {};
  for (const { name, raster } of frameRasters) {
    const { x, y } = placementsByHash.get(raster.hash)!;
    frames[name] = {
      x,
      y,
      w: raster.width,
      h: raster.height,
      offX: raster.left,
      offY: raster.top,
      sourceW: width * EFFECT_PIXEL_RATIO,
      sourceH: height * EFFECT_PIXEL_RATIO,
    };
  }
  writeRes(`${definition.path}_tex.json`, JSON.stringify({ meta: { scale: EFFECT_PIXEL_RATIO }, frames }));
  dataFiles.set(`res/${definition.path}_mc.json`, {
    fileType: 'movieClipAvatarConfig',
    data: { prop: {}, anims },
  });
}
