// Draws the parts of a character, which is about 100 units high.

import { BODIES, cape, foot, hand, shoulderPads } from '../art/bodies';
import { HAT_HEIGHTS, HATS, type Hat } from '../art/hats';
import { HEADS } from '../art/heads';
import { emojiBody } from '../art/icons';
import { horse } from '../art/mounts';
import { draw, OUTLINE_COLOR, transform } from '../art/svg';
import { ARROW, OFFHANDS, WEAPONS } from '../art/weapons';
import type { CharacterDesign, CharacterKind, CharacterPart, Pose } from './types';

type DefaultDesign = Pick<
  CharacterDesign,
  'body' | 'clothingColor' | 'accentColor' | 'hat' | 'weapon' | 'offhand' | 'horseColors'
>;

/** Default clothes, equipment and colours of each kind. */
const DEFAULT_DESIGNS: Record<CharacterKind, DefaultDesign> = {
  sword: {
    body: 'plate',
    clothingColor: '#e8484c',
    accentColor: '#ffd34d',
    hat: 'knight',
    weapon: 'sword',
    offhand: 'roundShield',
  },
  pike: {
    body: 'tunic',
    clothingColor: '#3f7bff',
    accentColor: '#dfe8ff',
    hat: 'kettle',
    weapon: 'spear',
    offhand: 'kiteShield',
  },
  archer: { body: 'tunic', clothingColor: '#3fae4a', accentColor: '#c98a55', hat: 'hood', weapon: 'bow' },
  cavalry: {
    body: 'plate',
    clothingColor: '#f58a1f',
    accentColor: '#e8484c',
    hat: 'knight',
    weapon: 'lance',
    horseColors: ['#b9764a', '#4a2c3a'],
  },
  sorcerer: { body: 'robe', clothingColor: '#7d4bea', accentColor: '#ffd34d', hat: 'witch', weapon: 'staff' },
  monster: {},
};

/** Rest pose of each kind, added to every clip. */
export const REST_POSES: Record<CharacterKind, Record<string, Pose>> = {
  sword: { handR: { r: 16 }, handL: { r: -6 } },
  pike: { handR: { r: 8 }, handL: { r: -4 } },
  archer: { handR: { x: 1 } },
  cavalry: { handR: { r: -14 } },
  sorcerer: { handR: { r: 8 } },
  monster: { handR: { r: 18 } },
};

/** Positions of the pivots, such as hips, neck and wrists. */
type Pivots = Record<'cape' | 'body' | 'head' | 'handL' | 'handR', [x: number, y: number]>;
const PIVOTS_ON_FOOT: Pivots = {
  cape: [0, -31],
  body: [0, -7],
  head: [0, -30],
  handL: [-19, -19],
  handR: [20, -19],
};
const PIVOTS_OF_RIDER: Pivots = {
  cape: [-4, -51],
  body: [-5, -27],
  head: [-5, -50],
  handL: [13, -37],
  handR: [-21, -39],
};

const DEFAULT_HEAD_SIZE = 60;
/** Height without hat or ears. */
const BODY_HEIGHT = 52;
/** Returns the height from the ground to the tip of the hat or the ears. Riders are measured without their horse. */
export const heightOf = ({ kind, hat = DEFAULT_DESIGNS[kind].hat ?? 'none' }: CharacterDesign): number =>
  BODY_HEIGHT + HAT_HEIGHTS[hat];

/** Returns the parts, from the bottom layer to the top one. */
export function partsOf(character: CharacterDesign): CharacterPart[] {
  const design = {
    ...DEFAULT_DESIGNS[character.kind],
    headSize: DEFAULT_HEAD_SIZE,
    headOffsetY: 0,
    bootColor: '#6b3b2a',
    ...character,
  };
  const {
    clothingColor = '#7a3fc0',
    accentColor = '#ffd34d',
    body = 'none',
    hat = 'none',
    weapon = 'none',
    offhand = 'none',
  } = design;
  const furColor = design.handColor ?? HEADS[design.head]?.furColor ?? '#f4b27a';
  const horseParts = design.horseColors && horsePartsOf(design.horseColors);
  const pivots = horseParts ? PIVOTS_OF_RIDER : PIVOTS_ON_FOOT;
  // Robes and horses cover the feet.
  const hasFeet = !horseParts && (design.feet || (body !== 'robe' && body !== 'none'));

  const parts: CharacterPart[] = [];
  const addPart = (slot: string, svg: string, [x, y]: [number, number], parent?: string): void => {
    if (svg) parts.push({ slot, svg, x, y, parent });
  };
  if (horseParts) parts.push(...horseParts.behindRider);
  if (design.capeColor) addPart('cape', cape(design.capeColor), pivots.cape);
  if (horseParts) parts.push(...horseParts.belowRider);
  if (hasFeet) {
    addPart('footL', foot(design.bootColor), [-8.5, -4]);
    addPart('footR', foot(design.bootColor), [8.5, -4]);
  }
  addPart('body', BODIES[body](clothingColor, accentColor), pivots.body);
  if (design.shoulderPads) addPart('pads', shoulderPads(), pivots.body);
  if (body !== 'none') {
    const offhandItem = offhand === 'none' ? '' : OFFHANDS[offhand](design.offhandColor ?? clothingColor);
    addPart('handL', hand(furColor) + offhandItem, pivots.handL);
  }
  addPart('head', headOf(design), pivots.head);
  for (const { slot, svg } of hatAndEarsOf(design, hat, design.hatColor ?? clothingColor))
    addPart(slot, svg, pivots.head, 'head');
  if (body !== 'none') {
    addPart('handR', WEAPONS[weapon](design.weaponColor) + hand(furColor), pivots.handR);
    // The left hand draws the arrow. It is only visible in the clip "shoot".
    if (weapon === 'bow')
      parts.push({ slot: 'arrow', svg: ARROW, x: 0, y: 0, parent: 'handL', hidden: true });
  }
  return parts;
}

/** Returns the parts of a horse. Its tail and far legs are behind the rider's cape. */
function horsePartsOf(colors: [string, string]): Record<'behindRider' | 'belowRider', CharacterPart[]> {
  const { tail, farLeg, body, nearLeg, saddle, head } = horse(...colors);
  const farLegSvg = transform(farLeg, { y: 16 });
  const nearLegSvg = transform(nearLeg, { y: 17 });
  return {
    behindRider: [
      { slot: 'mountTail', svg: transform(tail, { x: 27, y: 26 }), x: -27, y: -26 },
      { slot: 'mountLeg1', svg: farLegSvg, x: -13, y: -17 },
      { slot: 'mountLeg2', svg: farLegSvg, x: 21, y: -17 },
    ],
    belowRider: [
      { slot: 'mountBody', svg: transform(body, { y: 24 }), x: 0, y: -24 },
      { slot: 'mountLeg3', svg: nearLegSvg, x: -21, y: -17 },
      { slot: 'mountLeg4', svg: nearLegSvg, x: 13, y: -17 },
      { slot: 'mountSaddle', svg: transform(saddle, { y: 24 }), x: 0, y: -24 },
      { slot: 'mountHead', svg: transform(head, { x: -18, y: 32 }), x: 18, y: -32 },
    ],
  };
}

/** Design with default values for the head. */
type CompleteDesign = CharacterDesign & { headSize: number; headOffsetY: number };

/** Y coordinate of a head's centre, relative to the neck. */
const HEAD_Y = -22;
/** Width and height of the box in which a head and everything on it is drawn. */
const EMOJI_SIZE = 32;
/** Returns the x coordinate on the other side of the face. */
const mirror = (x: number): number => EMOJI_SIZE - x;

/** Moves a head from the box of its emoji to the neck. */
function placeOnNeck(svg: string, { headSize, headOffsetY }: CompleteDesign): string {
  return `<g transform="translate(0 ${HEAD_Y + headOffsetY}) scale(${headSize / EMOJI_SIZE}) translate(${-EMOJI_SIZE / 2} ${-EMOJI_SIZE / 2})">${svg}</g>`;
}

/** Draws the head: an emoji with highlights in the eyes and angry eyebrows. */
function headOf(design: CompleteDesign): string {
  // Position of the left eye. The right one mirrors it.
  const eye = HEADS[design.head]?.eye;
  let svg = emojiBody(design.head, design.recolor);
  if (eye) {
    const [x, y] = eye;
    svg += highlight(x, y) + highlight(mirror(x), y);
    if (design.brows !== false) svg += eyebrow(x, y, 1) + eyebrow(mirror(x), y, -1);
  }
  if (design.face) svg += angryFace();
  return placeOnNeck(svg, design);
}
const highlight = (eyeX: number, eyeY: number): string =>
  `<circle cx="${eyeX + 0.45}" cy="${eyeY - 0.95}" r=".55" fill="#fff"/>`;
/** Angry eyebrow, which falls towards the nose. `direction` is 1 for the left one, and -1 for the right one. */
const eyebrow = (eyeX: number, eyeY: number, direction: 1 | -1): string =>
  `<path d="M${eyeX - direction * 2.5} ${eyeY - 4.1} L${eyeX + direction * 2} ${eyeY - 2.5}" stroke="${OUTLINE_COLOR}" stroke-width="1.35" stroke-linecap="round"/>`;

/** Face for emojis without one, such as a mushroom. Its eyes and eyebrows are larger than those of other emojis. */
function angryFace(): string {
  const eye = (x: number, direction: 1 | -1): string => `
    <circle cx="${x}" cy="16.6" r="2.7" fill="#fff"/>
    <circle cx="${x + direction * 0.7}" cy="17" r="1.5" fill="${OUTLINE_COLOR}"/>`;
  const largeEyebrow = (x: number, direction: 1 | -1): string =>
    `<path d="M${x - direction * 3.2} 12.6 L${x + direction * 2.4} 14.6" stroke="${OUTLINE_COLOR}" stroke-width="1.5" stroke-linecap="round"/>`;
  const mouth = `<path d="M13.2 24.6 Q16 22.6 18.8 24.6" stroke="${OUTLINE_COLOR}" stroke-width="1.2" fill="none" stroke-linecap="round"/>`;
  const leftX = 11.6;
  const rightX = mirror(leftX);
  return eye(leftX, 1) + largeEyebrow(leftX, 1) + eye(rightX, -1) + largeEyebrow(rightX, -1) + mouth;
}

const HELMETS: Hat[] = ['knight', 'kettle'];
/** Applied to `hatOffsetY`. Its values in `HEADS` were chosen with this factor. */
const HAT_OFFSET_FACTOR = 0.9;

/** Returns the hat and the ears, from bottom to top. Ears are above helmets and below soft hats. */
function hatAndEarsOf(design: CompleteDesign, hat: Hat, color: string): { slot: string; svg: string }[] {
  if (hat === 'none') return [];
  const head = HEADS[design.head];
  const ears = { slot: 'ears', svg: head?.earBounds ? earsOf(design) : '' };
  // `hatOffsetY` is in the units of the emoji.
  const hatOffsetY = (head?.hatOffsetY ?? 0) * (design.headSize / EMOJI_SIZE) * HAT_OFFSET_FACTOR;
  const hatSvg = transform(HATS[hat](color), {
    y: HEAD_Y + design.headOffsetY + hatOffsetY,
    scale: design.headSize / DEFAULT_HEAD_SIZE,
  });
  const hatPart = { slot: 'hat', svg: hatSvg };
  const areEarsAboveHat = head?.hasEarsInFront || HELMETS.includes(hat);
  return areEarsAboveHat ? [hatPart, ears] : [ears, hatPart];
}

/** Returns a copy of the ears, cut out of the emoji, which can be drawn over a hat. */
function earsOf(design: CompleteDesign): string {
  const {
    earBounds,
    earShape,
    earCornerRadius = 1.6,
    earOffsetX = 0,
    earOffsetY = 0,
    earRotation = 0,
  } = HEADS[design.head];
  const [left, top, right, bottom] = earBounds!;
  const centerX = (left + right) / 2;
  const rectangleAt = (x: number): string =>
    `<rect x="${x}" y="${top}" width="${right - left}" height="${bottom - top}" rx="${earCornerRadius}"/>`;
  const leftOutline = earShape ? `<path d="${earShape}"/>` : rectangleAt(left);
  const mirrorShape = `matrix(-1 0 0 1 ${EMOJI_SIZE} 0)`;
  const rightOutline = earShape
    ? `<path d="${earShape}" transform="${mirrorShape}"/>`
    : rectangleAt(mirror(right));

  const emojiSvg = emojiBody(design.head, design.recolor);
  const bothEars = draw((defs) => {
    const cutOut = (outline: string, placement: string): string =>
      `<g transform="${placement}"><g clip-path="${defs.clipPath(outline)}">${emojiSvg}</g></g>`;
    const leftPlacement = `translate(${earOffsetX} ${earOffsetY}) rotate(${earRotation} ${centerX} ${bottom})`;
    const rightPlacement = `translate(${-earOffsetX} ${earOffsetY}) rotate(${-earRotation} ${mirror(centerX)} ${bottom})`;
    return cutOut(leftOutline, leftPlacement) + cutOut(rightOutline, rightPlacement);
  });
  return placeOnNeck(bothEars, design);
}
