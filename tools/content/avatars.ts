// Builds animations of characters, houses and effects: texture atlases and skeletons. All skeletons
// are in one file, while atlases are loaded on demand.

import path from 'node:path';
import sharp from 'sharp';
import type { CharacterDesign } from '../../content/characters/types';
import type { EffectDefinition, FrameAnimation } from '../../content/effects/types';
import type { SvgImage } from '../../content/jsx/elements';
import { writeAtlasText } from '../../src/engine/anim/atlasText';
import type { HighResFile, SkeletonFile, SkinImage } from '../../src/engine/anim/skeletonFormat';
import { drawPage, packPages } from './atlas';
import { writeGzipJson } from './bundle';
import { DEFAULT_PIXEL_RATIO, type Raster, rasterize, touchesEdge } from './images';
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
  const [artModule] = (
    await loadModules<AvatarModule>([path.join(CONTENT_DIR, 'world/avatars.ts')])
  ).values();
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
  /** Content of the avatars' data files, by path. */
  const dataFiles = new Map<string, unknown>();
  await writeSources(sources, dataFiles, errors);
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
    outputPath: string,
    group: string,
    { pixelRatio, outlineWidth }: { pixelRatio: number; outlineWidth: number },
    transform: AvatarSource['transform'],
  ): AvatarSource => ({
    path: outputPath,
    group,
    drawings: artModule
      .drawingsOf(character, outlineWidth)
      .map(({ name, svg }) => ({ name, image: createCenteredImage(artModule, svg, pixelRatio) })),
    createSkeleton: (skinImages) => artModule.skeletonOf(character, skinImages),
    transform,
  });
  const getBattlefieldScale = ({ boss, kind }: CharacterDesign): number => {
    if (boss) return BATTLEFIELD_STYLE.bossScale;
    return kind === 'cavalry' ? BATTLEFIELD_STYLE.riderScale : BATTLEFIELD_STYLE.scale;
  };
  const roleAvatars = artModule.roleCharacters.flatMap((character) => {
    const { boss, id } = character;
    const outputPath = `battle/role/${id}/${id}`;
    try {
      return [
        createSource(
          character,
          outputPath,
          boss ? 'bosses' : 'characters',
          boss ? SCREEN_STYLE : BATTLEFIELD_STYLE,
          { y: FEET_OFFSET_Y, ...uniformScale(getBattlefieldScale(character)) },
        ),
        // On cards and in menus, the feet are at the origin and the character is larger.
        createSource(character, `${outputPath}_l`, id, SCREEN_STYLE, uniformScale(SCREEN_STYLE.scale)),
        {
          ...createSource(
            character,
            `${outputPath}_xl`,
            `${id}_xl`,
            HIGH_RES_STYLE,
            uniformScale(HIGH_RES_STYLE.scale),
          ),
          animationSource: `${outputPath}_l`,
        },
      ];
    } catch (error) {
      errors.add(`the character "${id}": ${(error as Error).message}`);
      return [];
    }
  });
  const guestAvatars = artModule.guestCharacters.flatMap((character) => {
    const [outputPath, group] = [`ani/spine/${character.id}/${character.id}`, `guest_${character.id}`];
    return [
      createSource(character, outputPath, group, SCREEN_STYLE, uniformScale(SCREEN_STYLE.scale)),
      {
        ...createSource(
          character,
          `${outputPath}_xl`,
          `${group}_xl`,
          HIGH_RES_STYLE,
          uniformScale(HIGH_RES_STYLE.scale),
        ),
        animationSource: outputPath,
      },
    ];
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
    const definition = { path: `battle/role/${name}/${name}`, parts: [{ slot: 'house', svg }], clips };
    const screenSource = createEffectSource(
      artModule,
      errors,
      { ...definition, path: `${definition.path}_l` },
      name,
      uniformScale(scale),
    );
    const largeDefinition = {
      ...definition,
      path: `${definition.path}_xl`,
      pixelRatio: 2 * EFFECT_PIXEL_RATIO,
    };
    const sources = [
      screenSource,
      {
        ...createEffectSource(artModule, errors, largeDefinition, `${name}_xl`, uniformScale(scale)),
        animationSource: screenSource.path,
      },
    ];
    if (!('footY' in placement)) return sources;
    // On the battlefield, houses share the atlas pages of bosses.
    return [
      createEffectSource(artModule, errors, definition, 'bosses', {
        y: placement.footY,
        ...uniformScale(scale),
      }),
      ...sources,
    ];
  });

/** Enemy castle of each biome. Each has its own atlas, but all use the animations of the enemy's house. */
const createCastleSources = (artModule: AvatarModule, errors: ContentErrors): AvatarSource[] =>
  artModule.CASTLES.map(({ svg, clips, scale, footY }, i) => {
    const housePath = 'battle/role/enemyhouse/enemyhouse';
    const definition = { path: `${housePath}${i + 1}`, parts: [{ slot: 'house', svg }], clips };
    return {
      ...createEffectSource(artModule, errors, definition, `castle${i + 1}-`, {
        y: footY,
        ...uniformScale(scale),
      }),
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

async function writeSources(
  sources: AvatarSource[],
  dataFiles: Map<string, unknown>,
  errors: ContentErrors,
): Promise<void> {
  const groups = new Map<string, AvatarSource[]>();
  for (const source of sources) groups.set(source.group, [...(groups.get(source.group) ?? []), source]);
  await Promise.all([...groups].map(([group, sources]) => writeGroup(group, sources, dataFiles, errors)));
}

/** Renders and packs the images of all avatars in a group, and adds their data files to `dataFiles`. */
async function writeGroup(
  group: string,
  sources: AvatarSource[],
  dataFiles: Map<string, unknown>,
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
    source.drawings.forEach(({ name, image }, j) => {
      const raster = rastersBySource[i][j];
      if (touchesEdge(raster)) errors.add(`${source.path}: the drawing "${name}" is clipped by its canvas`);
      if (!regionsByHash.has(raster.hash)) regionsByHash.set(raster.hash, `p${regionsByHash.size}`);
      rastersByHash.set(raster.hash, raster);
      const { pixelRatio = DEFAULT_PIXEL_RATIO } = image;
      const [width, height] = image.size;
      skinImages[name] = {
        region: regionsByHash.get(raster.hash)!,
        // Position relative to the pivot, which is in the centre of the canvas, and size.
        bounds: [
          raster.left / pixelRatio - width / 2,
          raster.top / pixelRatio - height / 2,
          raster.width / pixelRatio,
          raster.height / pixelRatio,
        ].map((value) => Math.round(value * 100) / 100) as SkinImage['bounds'],
      };
    });
    const skeleton = source.createSkeleton(skinImages);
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
        skeletonPath: `res/${source.path}_skeleton.json`,
        texturePath: `res/battle/avatar/${group}.atlas`,
      },
    });
    const { skins } = skeleton;
    dataFiles.set(
      `res/${source.path}_skeleton.json`,
      source.animationSource
        ? ({ baseFile: `res/${source.animationSource}_skeleton.json`, skins } satisfies HighResFile)
        : skeleton,
    );
  });
  const pages = packPages([...rastersByHash.values()]);
  const text = await Promise.all(
    pages.map(async (page, i) => {
      const name = `${group}${i}.webp`;
      writeRes(`battle/avatar/${name}`, await drawPage(page, rastersByHash));
      const regionEntries = page.placements.map(
        ({ hash, x, y }): [string, [number, number, number, number]] => {
          const { width, height } = rastersByHash.get(hash)!;
          return [regionsByHash.get(hash)!, [x, y, width, height]];
        },
      );
      return { file: name, regions: Object.fromEntries(regionEntries) };
    }),
  );
  dataFiles.set(`res/battle/avatar/${group}.atlas`, writeAtlasText(text));
}

/** Writes a frame animation: all frames in one image, and a JSON file with their positions. */
async function writeFrames(
  definition: FrameAnimation,
  svgImage: AvatarModule['svgImage'],
  dataFiles: Map<string, unknown>,
  errors: ContentErrors,
): Promise<void> {
  const [width, height] = definition.size;
  const frameRasters: { name: string; raster: Raster }[] = [];
  const anims: Record<string, object> = {};
  for (const [clip, { frames, drawFrame }] of Object.entries(definition.clips)) {
    const names: string[] = [];
    for (let i = 0; i < frames; i++) {
      const svg = drawFrame(i / Math.max(1, frames - 1));
      const drawing = svgImage(width, height, svg, {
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
  writeRes(
    `${definition.path}_tex.json`,
    JSON.stringify({
      meta: { scale: EFFECT_PIXEL_RATIO },
      frames: Object.fromEntries(
        frameRasters.map(({ name, raster }) => {
          const { x, y } = placementsByHash.get(raster.hash)!;
          const { left, top, width: w, height: h } = raster;
          const source = { sourceW: width * EFFECT_PIXEL_RATIO, sourceH: height * EFFECT_PIXEL_RATIO };
          return [name, { x, y, w, h, offX: left, offY: top, ...source }];
        }),
      ),
    }),
  );
  dataFiles.set(`res/${definition.path}_mc.json`, {
    fileType: 'movieClipAvatarConfig',
    data: { prop: {}, anims },
  });
}
