// Everything that moves: figures, houses and effects, as pieces in atlases and data for the skeleton player. The data
// of all of them travels in one file; pictures are loaded when they are first needed.

import path from 'node:path';
import sharp from 'sharp';
import type { EffectDesign, FrameDesign } from '../../content/effects/types';
import type { FigureDesign } from '../../content/figures/types';
import type { Picture } from '../../content/screen/elements';
import { writeAtlasText } from '../../src/engine/anim/atlasText';
import type { HighResFile, Picture as Piece, SkeletonFile } from '../../src/engine/anim/skeletonFormat';
import { drawPage, layOut } from './atlas';
import { writeGzipJson } from './bundle';
import { loadModules } from './modules';
import { CONTENT, writeRes } from './paths';
import { type Raster, rasterize, touchesEdge } from './pictures';
import { ContentErrors } from './report';

/** One avatar whose pieces are to be packed. */
interface Sheet {
  /** Path below the resource root, without ending. */
  path: string;
  /** Path of an avatar that moves the same way: its motions serve for both. */
  like?: string;
  /** Avatars of one group share their atlas pages. */
  group: string;
  drawings: { name: string; picture: Picture }[];
  skeleton(pieces: Record<string, Piece>): SkeletonFile;
  /** How it is placed on the field or in a box of the screen. */
  prop: Record<string, number>;
}

type AvatarModule = typeof import('../../content/world/avatars');

const FEET_BELOW_ROLE = 24;
/** How finely figures are drawn for the field, and how large they stand there. */
const FIELD = { density: 1.2, line: 2.3, scale: 0.6, rider: 0.55, boss: 1.16 };
const SCREEN = { density: 2.4, line: 1.5, scale: 1.2 };
/** For a figure that fills the screen, on phones with three pixels to the point. */
const CLOSE_UP = { ...SCREEN, density: 5 };
const CANVAS_SIZE = 260;
const EFFECT_CANVAS_SIZE = 700;
const DENSITY = 2;

const uniformScale = (scale: number): Sheet['prop'] => ({ scaleX: scale, scaleY: scale });

export async function buildAvatars(): Promise<void> {
  const [drawn] = (
    await loadModules([path.join(CONTENT, 'world/avatars.ts')])
  ).values() as Iterable<AvatarModule>;
  const errors = new ContentErrors();
  const sheets = [
    ...figureSheets(drawn, errors),
    ...houseSheets(drawn, errors),
    ...castleSheets(drawn, errors),
    ...effectSheets(drawn, errors),
  ];
  const paths = new Set<string>();
  for (const { path } of sheets) {
    if (paths.has(path)) errors.add(`${path} is drawn twice`);
    paths.add(path);
  }
  const data = new Map<string, unknown>();
  await writeSheets(sheets, data, errors);
  await Promise.all(drawn.framedEffects.map((design) => writeFrames(design, drawn.picture, data, errors)));
  errors.throwIfAny();
  // Pictures are done in any order; the same content makes the same file.
  const files = [...data].sort(([a], [b]) => (a < b ? -1 : 1));
  writeGzipJson('battle/avatars.data', files);
}

/** A piece around its point, with room on all sides. */
const centeredPicture = (
  { picture }: AvatarModule,
  svg: string,
  density: number,
  room = CANVAS_SIZE,
): Picture => picture(room, room, svg, { from: [-room / 2, -room / 2], density });

function figureSheets(drawn: AvatarModule, errors: ContentErrors): Sheet[] {
  const sheet = (
    figure: FigureDesign,
    to: string,
    group: string,
    { density, line }: { density: number; line: number },
    prop: Sheet['prop'],
  ): Sheet => ({
    path: to,
    group,
    drawings: drawn
      .drawingsOf(figure, line)
      .map(({ name, svg }) => ({ name, picture: centeredPicture(drawn, svg, density) })),
    skeleton: (pieces) => drawn.skeletonOf(figure, pieces),
    prop,
  });
  const fighters = drawn.fighterFigures.flatMap((figure) => {
    const { boss, kind, id } = figure;
    const to = `battle/role/${id}/${id}`;
    const scale = boss ? FIELD.boss : kind === 'cavalry' ? FIELD.rider : FIELD.scale;
    try {
      return [
        sheet(figure, to, boss ? 'bosses' : 'figures', boss ? SCREEN : FIELD, {
          y: FEET_BELOW_ROLE,
          ...uniformScale(scale),
        }),
        // On cards and in menus figures stand on their point and are drawn larger.
        sheet(figure, `${to}_l`, id, SCREEN, uniformScale(SCREEN.scale)),
        { ...sheet(figure, `${to}_xl`, `${id}_xl`, CLOSE_UP, uniformScale(CLOSE_UP.scale)), like: `${to}_l` },
      ];
    } catch (error) {
      errors.add(`the figure "${id}": ${(error as Error).message}`);
      return [];
    }
  });
  const guests = drawn.guestFigures.flatMap((figure) => {
    const [to, group] = [`ani/spine/${figure.id}/${figure.id}`, `guest_${figure.id}`];
    return [
      sheet(figure, to, group, SCREEN, uniformScale(SCREEN.scale)),
      { ...sheet(figure, `${to}_xl`, `${group}_xl`, CLOSE_UP, uniformScale(CLOSE_UP.scale)), like: to },
    ];
  });
  return [...fighters, ...guests];
}

function effectSheet(
  drawn: AvatarModule,
  errors: ContentErrors,
  design: EffectDesign,
  group: string,
  prop: Sheet['prop'] = {},
): Sheet {
  for (const fault of drawn.strayMotions(design)) errors.add(fault);
  return {
    path: design.path,
    group,
    drawings: design.pieces.map(({ slot, svg }) => ({
      name: slot,
      picture: centeredPicture(drawn, svg, design.density ?? DENSITY, EFFECT_CANVAS_SIZE),
    })),
    skeleton: (pieces) => drawn.effectSkeleton(design, pieces),
    prop,
  };
}

const houseSheets = (drawn: AvatarModule, errors: ContentErrors): Sheet[] =>
  Object.entries(drawn.HOUSES).flatMap(([name, { svg, clips, scale, ...place }]) => {
    const design = { path: `battle/role/${name}/${name}`, pieces: [{ slot: 'house', svg }], clips };
    const closely = effectSheet(
      drawn,
      errors,
      { ...design, path: `${design.path}_l` },
      name,
      uniformScale(scale),
    );
    const large = { ...design, path: `${design.path}_xl`, density: 2 * DENSITY };
    const sheets = [
      closely,
      { ...effectSheet(drawn, errors, large, `${name}_xl`, uniformScale(scale)), like: closely.path },
    ];
    if (!('foot' in place)) return sheets;
    return [
      effectSheet(drawn, errors, design, 'bosses', { y: place.foot, ...uniformScale(scale) }),
      ...sheets,
    ];
  });

/** The enemy's castle of each land. Its picture is loaded with the land; it moves as the enemy's house does. */
const castleSheets = (drawn: AvatarModule, errors: ContentErrors): Sheet[] =>
  drawn.CASTLES.map(({ svg, clips, scale, foot }, i) => {
    const like = 'battle/role/enemyhouse/enemyhouse';
    const design = { path: `${like}${i + 1}`, pieces: [{ slot: 'house', svg }], clips };
    return {
      ...effectSheet(drawn, errors, design, `castle${i + 1}-`, { y: foot, ...uniformScale(scale) }),
      like,
    };
  });

/** Effects of battles share their pages, as battles need them all. Each of the others is loaded with its screen. */
const effectSheets = (drawn: AvatarModule, errors: ContentErrors): Sheet[] => [
  ...drawn.battleEffects.map((design) => effectSheet(drawn, errors, design, 'effects')),
  ...drawn.screenEffects.map((design) => effectSheet(drawn, errors, design, path.basename(design.path))),
];

async function writeSheets(
  sheets: Sheet[],
  data: Map<string, unknown>,
  errors: ContentErrors,
): Promise<void> {
  const groups = new Map<string, Sheet[]>();
  for (const sheet of sheets) groups.set(sheet.group, [...(groups.get(sheet.group) ?? []), sheet]);
  await Promise.all([...groups].map(([group, members]) => writeGroup(group, members, data, errors)));
}

async function writeGroup(
  group: string,
  members: Sheet[],
  data: Map<string, unknown>,
  errors: ContentErrors,
): Promise<void> {
  const rasters = new Map<string, Raster>();
  /** Names of the drawings by their pixels: equal ones are packed once. */
  const regions = new Map<string, string>();
  const drawn = await Promise.all(
    members.map(({ drawings }) => Promise.all(drawings.map(({ picture }) => rasterize(picture)))),
  );
  members.forEach((sheet, i) => {
    const pieces: Record<string, Piece> = {};
    sheet.drawings.forEach(({ name, picture }, k) => {
      const raster = drawn[i][k];
      if (touchesEdge(raster))
        errors.add(`${sheet.path}: the drawing "${name}" is cut by the edge of its room`);
      if (!regions.has(raster.hash)) regions.set(raster.hash, `p${regions.size}`);
      rasters.set(raster.hash, raster);
      const { density = 2 } = picture;
      const [width, height] = picture.size;
      pieces[name] = {
        region: regions.get(raster.hash)!,
        box: [
          raster.left / density - width / 2,
          raster.top / density - height / 2,
          raster.width / density,
          raster.height / density,
        ].map((value) => Math.round(value * 100) / 100) as Piece['box'],
      };
    });
    const skeleton = sheet.skeleton(pieces);
    data.set(`res/${sheet.path}.json`, {
      fileType: 'spineBoneAvatarConfig',
      data: {
        prop: sheet.prop,
        anims: Object.entries(skeleton.clips).map(([name, { ms }]) => ({
          animName: name,
          realAnimName: name,
          duration: ms,
        })),
        skins: ['default'],
        activeSkin: 'default',
        skeletonPath: `res/${sheet.path}_skeleton.json`,
        texturePath: `res/battle/avatar/${group}.atlas`,
      },
    });
    const { skins } = skeleton;
    data.set(
      `res/${sheet.path}_skeleton.json`,
      sheet.like ? ({ like: `res/${sheet.like}_skeleton.json`, skins } satisfies HighResFile) : skeleton,
    );
  });
  const pages = layOut([...rasters.values()]);
  const text = await Promise.all(
    pages.map(async (page, i) => {
      const name = `${group}${i}.webp`;
      writeRes(`battle/avatar/${name}`, await drawPage(page, rasters));
      const places = page.places.map(({ hash, x, y }): [string, [number, number, number, number]] => {
        const { width, height } = rasters.get(hash)!;
        return [regions.get(hash)!, [x, y, width, height]];
      });
      return { file: name, regions: Object.fromEntries(places) };
    }),
  );
  data.set(`res/battle/avatar/${group}.atlas`, writeAtlasText(text));
}

/** Frames side by side in a picture, and their places beside it. */
async function writeFrames(
  design: FrameDesign,
  picture: AvatarModule['picture'],
  data: Map<string, unknown>,
  errors: ContentErrors,
): Promise<void> {
  const [width, height] = design.size;
  const shots: { name: string; raster: Raster }[] = [];
  const anims: Record<string, object> = {};
  for (const [clip, { frames, at }] of Object.entries(design.clips)) {
    const names: string[] = [];
    for (let i = 0; i < frames; i++) {
      const svg = at(i / Math.max(1, frames - 1));
      const drawing = picture(width, height, svg, { from: [-width / 2, -height / 2], density: DENSITY });
      const name = `${clip}_${i}`;
      const raster = await rasterize(drawing);
      if (touchesEdge(raster))
        errors.add(`${design.path}: the frame "${name}" is cut by the edge of its room`);
      shots.push({ name, raster });
      names.push(name);
    }
    anims[clip] = {
      atlasPath: `res/${design.path}_tex.json`,
      frameRate: design.frameRate ?? 12,
      anchorMiddle: true,
      ...(design.blendMode && { blendMode: design.blendMode }),
      frames: names.map((texName) => ({ texName })),
    };
  }
  const rasters = new Map(shots.map(({ raster }) => [raster.hash, raster]));
  const [page, more] = layOut([...rasters.values()]);
  if (more) throw new Error(`${design.path} needs more than one picture`);
  const places = new Map(page.places.map((place) => [place.hash, place]));
  // Light that is added shows every step between its colours.
  const pixels = await sharp(await drawPage(page, rasters))
    .png(design.blendMode ? { adaptiveFiltering: true } : { palette: true })
    .toBuffer();
  writeRes(`${design.path}_tex.png`, pixels);
  writeRes(
    `${design.path}_tex.json`,
    JSON.stringify({
      meta: { scale: DENSITY },
      frames: Object.fromEntries(
        shots.map(({ name, raster }) => {
          const { x, y } = places.get(raster.hash)!;
          const { left, top, width: w, height: h } = raster;
          const source = { sourceW: width * DENSITY, sourceH: height * DENSITY };
          return [name, { x, y, w, h, offX: left, offY: top, ...source }];
        }),
      ),
    }),
  );
  data.set(`res/${design.path}_mc.json`, {
    fileType: 'movieClipAvatarConfig',
    data: { prop: {}, anims },
  });
}
