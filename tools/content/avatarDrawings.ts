// Lists all avatars, in each size in which the game displays them, with the drawings of their parts.

import path from 'node:path';
import type { CharacterDesign } from '../../content/characters/types';
import type { EffectDefinition } from '../../content/effects/types';
import type { SvgImage } from '../../content/jsx/elements';
import type { SkeletonFile, SkinImage } from '../../src/engine/anim/skeletonFormat';
import type { ContentErrors } from './report';

/** Content that the avatars are drawn from. */
export type AvatarModule = typeof import('../../content/world/avatars');

/** Where an avatar is written, and how it is displayed. */
interface AvatarOutput {
  /** Path of the output files relative to `res/`, without extension. */
  path: string;
  /** Path of an avatar whose animations this one reuses. */
  animationSource?: string;
  /** Avatars of one group share their atlas pages. */
  group: string;
  /** Position and scale on the battlefield or screen. */
  transform: Record<string, number>;
}

/** An avatar (animated character, house or effect) before its images are packed into an atlas. */
export interface Avatar extends AvatarOutput {
  drawings: { name: string; image: SvgImage }[];
  /** Creates the skeleton. `skinImages` contains the atlas region of each drawing. */
  createSkeleton(skinImages: Record<string, SkinImage>): SkeletonFile;
}

/** Output of a house or effect. Its path is in the definition. */
interface EffectOutput extends Omit<AvatarOutput, 'path'> {
  definition: EffectDefinition;
}

/** Distance in pixels from a role's position on the battlefield to the feet of its character. */
const FEET_OFFSET_Y = 24;
/** Pixel ratio, outline width and scale of characters on the battlefield. Riders and large characters have other scales. */
const BATTLEFIELD_STYLE = {
  pixelRatio: 1.2,
  outlineWidth: 2.3,
  scale: 0.6,
  riderScale: 0.55,
  largeScale: 1.16,
};
/** The same for larger characters, on cards and in menus. */
const SCREEN_STYLE = { pixelRatio: 2.4, outlineWidth: 1.5, scale: 1.2 };
/** For full-screen characters on devices with a pixel ratio of 3. */
const HIGH_RES_STYLE = { ...SCREEN_STYLE, pixelRatio: 5 };
/** Sizes of the square canvas on which each piece is drawn, for characters and effects. The atlas omits empty margins. */
const CANVAS_SIZE = 260;
const EFFECT_CANVAS_SIZE = 700;
/** Default pixel ratio of effects. */
export const EFFECT_PIXEL_RATIO = 2;

/** Properties that scale an avatar by the same factor in both directions. */
const uniformScale = (scale: number): AvatarOutput['transform'] => ({ scaleX: scale, scaleY: scale });

/** Returns a drawing with its origin in the centre of a square canvas. */
const createCenteredImage = (art: AvatarModule, svg: string, pixelRatio: number, size: number): SvgImage =>
  art.svgImage(size, size, svg, { topLeft: [-size / 2, -size / 2], pixelRatio });

/** Returns all avatars. Reports mistakes in their definitions. */
export function listAvatars(art: AvatarModule, errors: ContentErrors): Avatar[] {
  const characters = [
    ...art.roleCharacters.flatMap((character) => createRoleAvatars(art, character, errors)),
    ...art.guestCharacters.flatMap((character) => createGuestAvatars(art, character)),
  ];
  const effects = [...listHouses(art), ...listCastles(art), ...listEffects(art)];
  for (const { definition } of effects)
    for (const message of art.findUnmatchedChannels(definition)) errors.add(message);
  return [...characters, ...effects.map((effect) => createEffectAvatar(art, effect))];
}

function createCharacterAvatar(
  art: AvatarModule,
  character: CharacterDesign,
  { pixelRatio, outlineWidth }: { pixelRatio: number; outlineWidth: number },
  output: AvatarOutput,
): Avatar {
  const drawings = art.drawingsOf(character, outlineWidth);
  return {
    ...output,
    drawings: drawings.map(({ name, svg }) => ({
      name,
      image: createCenteredImage(art, svg, pixelRatio, CANVAS_SIZE),
    })),
    createSkeleton: (skinImages) => art.skeletonOf(character, skinImages),
  };
}

/** Creates the avatar on the battlefield. */
function createBattleAvatar(art: AvatarModule, character: CharacterDesign, outputPath: string): Avatar {
  if (character.large)
    return createCharacterAvatar(art, character, SCREEN_STYLE, {
      path: outputPath,
      group: character.large,
      transform: { y: FEET_OFFSET_Y, ...uniformScale(BATTLEFIELD_STYLE.largeScale) },
    });
  const { scale, riderScale } = BATTLEFIELD_STYLE;
  return createCharacterAvatar(art, character, BATTLEFIELD_STYLE, {
    path: outputPath,
    group: 'characters',
    transform: { y: FEET_OFFSET_Y, ...uniformScale(character.kind === 'cavalry' ? riderScale : scale) },
  });
}

/** Creates the larger avatars on cards and in menus, for usual screens and for devices with a pixel ratio of 3. */
function createScreenAvatars(
  art: AvatarModule,
  character: CharacterDesign,
  { path, highResPath, group }: { path: string; highResPath: string; group: string },
): Avatar[] {
  const transform = uniformScale(SCREEN_STYLE.scale);
  const highResOutput = { path: highResPath, group: `${group}_xl`, transform, animationSource: path };
  return [
    createCharacterAvatar(art, character, SCREEN_STYLE, { path, group, transform }),
    createCharacterAvatar(art, character, HIGH_RES_STYLE, highResOutput),
  ];
}

/** Creates the avatars of a hero or monster, or none if it can't be drawn. */
function createRoleAvatars(art: AvatarModule, character: CharacterDesign, errors: ContentErrors): Avatar[] {
  const { id } = character;
  const outputPath = `battle/role/${id}/${id}`;
  const screenOutput = { path: `${outputPath}_l`, highResPath: `${outputPath}_xl`, group: id };
  try {
    return [
      createBattleAvatar(art, character, outputPath),
      ...createScreenAvatars(art, character, screenOutput),
    ];
  } catch (error) {
    errors.add(`the character "${id}": ${(error as Error).message}`);
    return [];
  }
}

/** Creates the avatars of a guest, which only appears on screens. */
function createGuestAvatars(art: AvatarModule, character: CharacterDesign): Avatar[] {
  const { id } = character;
  const outputPath = `ani/spine/${id}/${id}`;
  return createScreenAvatars(art, character, {
    path: outputPath,
    highResPath: `${outputPath}_xl`,
    group: `guest_${id}`,
  });
}

function createEffectAvatar(art: AvatarModule, { definition, ...output }: EffectOutput): Avatar {
  const { path, parts, pixelRatio = EFFECT_PIXEL_RATIO } = definition;
  return {
    ...output,
    path,
    drawings: parts.map(({ slot, svg }) => ({
      name: slot,
      image: createCenteredImage(art, svg, pixelRatio, EFFECT_CANVAS_SIZE),
    })),
    createSkeleton: (skinImages) => art.effectSkeleton(definition, skinImages),
  };
}

/** Lists the avatars of each house: on the battlefield, on screens, and on screens with a pixel ratio of 3. */
const listHouses = ({ HOUSES }: AvatarModule): EffectOutput[] =>
  Object.entries(HOUSES).flatMap(([name, house]) => {
    const outputPath = `battle/role/${name}/${name}`;
    const screenPath = `${outputPath}_l`;
    const highResPath = `${outputPath}_xl`;
    const drawing = { parts: [{ slot: 'house', svg: house.svg }], clips: house.clips };
    const transform = uniformScale(house.scale);
    const screenAvatars: EffectOutput[] = [
      { definition: { path: screenPath, ...drawing }, group: name, transform },
      {
        definition: { path: highResPath, ...drawing, pixelRatio: 2 * EFFECT_PIXEL_RATIO },
        group: `${name}_xl`,
        transform,
        animationSource: screenPath,
      },
    ];
    // Only houses on the battlefield have a `footY`. They share the atlas pages of bosses.
    if (!('footY' in house)) return screenAvatars;
    const battleTransform = { y: house.footY, ...transform };
    return [
      { definition: { path: outputPath, ...drawing }, group: 'bosses', transform: battleTransform },
      ...screenAvatars,
    ];
  });

/** Lists the enemy castle of each biome. Each has its own atlas, but all use the animations of the enemy's house. */
const listCastles = ({ CASTLES }: AvatarModule): EffectOutput[] =>
  CASTLES.map(({ svg, clips, scale, footY }, i) => {
    const housePath = 'battle/role/enemyhouse/enemyhouse';
    return {
      definition: { path: `${housePath}${i + 1}`, parts: [{ slot: 'house', svg }], clips },
      // The dash separates the number of the castle from that of the atlas page.
      group: `castle${i + 1}-`,
      transform: { y: footY, ...uniformScale(scale) },
      animationSource: housePath,
    };
  });

/** Battle effects share atlas pages, because battles need them all. Each screen effect has its own. */
const listEffects = ({ battleEffects, screenEffects }: AvatarModule): EffectOutput[] => [
  ...battleEffects.map((definition) => ({ definition, group: 'effects', transform: {} })),
  ...screenEffects.map((definition) => ({
    definition,
    group: path.basename(definition.path),
    transform: {},
  })),
];
