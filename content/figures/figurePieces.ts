// The pieces of a figure. A figure is about 100 units high.

import { BODIES, cape, foot, hand, pads } from '../art/bodies';
import { HAT_HEIGHTS, HATS } from '../art/hats';
import { HEADS } from '../art/heads';
import { emojiBody } from '../art/icons';
import { horse } from '../art/mounts';
import { draw, INK, place } from '../art/svg';
import { ARROW, OFFHANDS, WEAPONS } from '../art/weapons';
import type { FigureDesign, FigureKind, Piece, Pose } from './types';

/**
 * The part of a design that a kind can prefill. What a figure sets itself takes precedence.
 */
type Clothes = Pick<FigureDesign, 'body' | 'cloth' | 'trim' | 'hat' | 'weapon' | 'offhand' | 'horse'>;

/** The usual clothes of a kind. */
const CLOTHES: Record<FigureKind, Clothes> = {
  sword: {
    body: 'plate',
    cloth: '#e8484c',
    trim: '#ffd34d',
    hat: 'knight',
    weapon: 'sword',
    offhand: 'round',
  },
  pike: { body: 'tunic', cloth: '#3f7bff', trim: '#dfe8ff', hat: 'kettle', weapon: 'spear', offhand: 'kite' },
  archer: { body: 'tunic', cloth: '#3fae4a', trim: '#c98a55', hat: 'hood', weapon: 'bow' },
  cavalry: {
    body: 'plate',
    cloth: '#f58a1f',
    trim: '#e8484c',
    hat: 'knight',
    weapon: 'lance',
    horse: ['#b9764a', '#4a2c3a'],
  },
  sorcerer: { body: 'robe', cloth: '#7d4bea', trim: '#ffd34d', hat: 'witch', weapon: 'staff' },
  beast: {},
};

/** Rest pose of each kind, added to every clip. */
export const REST_POSES: Record<FigureKind, Record<string, Pose>> = {
  sword: { handR: { r: 16 }, handL: { r: -6 } },
  pike: { handR: { r: 8 }, handL: { r: -4 } },
  archer: { handR: { x: 1 } },
  cavalry: { handR: { r: -14 } },
  sorcerer: { handR: { r: 8 } },
  beast: { handR: { r: 18 } },
};

/** Riders sit this much higher and further back. */
const RIDER_OFFSET = { x: -5, y: -20 };

/**
 * How high a figure is, from the ground to the tip of the hat, or of the ears. Riders are measured without their horse.
 */
export const heightOf = ({ kind, hat = CLOTHES[kind].hat ?? 'none' }: FigureDesign): number =>
  52 + HAT_HEIGHTS[hat];

/** Pieces from the lowest to the topmost. */
export function piecesOf(figure: FigureDesign): Piece[] {
  // Later spreads win: clothes of the kind, then general defaults, then the figure's own values. A
  // property that the figure sets to undefined also overrides, so `horse: undefined` puts a
  // cavalry figure on foot.
  const design = { ...CLOTHES[figure.kind], headSize: 60, headDrop: 0, boots: '#6b3b2a', ...figure };
  const { cloth = '#7a3fc0', trim = '#ffd34d', body = 'none', hat = 'none', offhand = 'none' } = design;
  const pieces: Piece[] = [];
  const add = (slot: string, svg: string, x: number, y: number, parent?: string): void => {
    // An empty drawing adds no piece, so callers can pass '' for something that a figure lacks.
    if (svg) pieces.push({ slot, svg, x, y, parent });
  };
  // The horse decides, not the kind. A rider's body then sits at x -5 and y -7 - 20 = -27.
  const mounted = design.horse !== undefined;
  const x = mounted ? RIDER_OFFSET.x : 0;
  const up = mounted ? RIDER_OFFSET.y : 0;
  const fur = design.fur ?? HEADS[design.head]?.fur ?? '#f4b27a';

  const parts = design.horse ? horse(...design.horse) : null;
  if (parts) {
    // The shift inside the drawing cancels the position of the slot: 27 - 27 and 26 - 26 are both
    // 0. The tail stays where it was drawn, while the slot's origin lies at its root. Change both
    // together.
    add('mTail', place(parts.back, { x: 27, y: 26 }), -27, -26);
    add('mLeg1', place(parts.legB, { y: 16 }), -13, -17);
    add('mLeg2', place(parts.legB, { y: 16 }), 21, -17);
  }
  // The order of these calls is the order of painting. The cape covers the tail and the first two
  // legs, but lies below the horse's body and the rider.
  if (design.cape) add('cape', cape(design.cape), mounted ? -4 : 0, -31 + up);
  if (parts) {
    add('mBody', place(parts.body, { y: 24 }), 0, -24);
    add('mLeg3', place(parts.legF, { y: 17 }), -21, -17);
    add('mLeg4', place(parts.legF, { y: 17 }), 13, -17);
    add('mSaddle', place(parts.saddle, { y: 24 }), 0, -24);
    add('mHead', place(parts.head, { x: -18, y: 32 }), 18, -32);
  } else if (design.feet || (body !== 'robe' && body !== 'none')) {
    add('footL', foot(design.boots), -8.5, -4);
    add('footR', foot(design.boots), 8.5, -4);
  }
  add('body', BODIES[body](cloth, trim), x, -7 + up);
  if (design.pads) add('pads', pads(), x, -7 + up);
  if (body !== 'none') {
    // The held object shares the slot of the hand, so both move as one, and it is painted over the
    // hand. With the weapon below it is the other way round: the hand covers it.
    const held = offhand === 'none' ? '' : OFFHANDS[offhand](design.offhandColor ?? cloth);
    add('handL', hand(fur) + held, mounted ? 13 : -19, (mounted ? -17 : -19) + up);
  }
  add('head', headOf(design), x, -30 + up);
  addHat(design, hat, design.hatColor ?? cloth, (slot, svg) => add(slot, svg, x, -30 + up, 'head'));
  if (body !== 'none') {
    const weapon = design.weapon ?? 'none';
    add('handR', WEAPONS[weapon](design.weaponColor) + hand(fur), mounted ? -21 : 20, -19 + up);
    // The arrow hangs on the left hand and starts hidden, until a clip shows it. It is pushed
    // directly because `add` can't set `hidden`.
    if (weapon === 'bow')
      pieces.push({ slot: 'arrow', svg: ARROW, x: 0, y: 0, parent: 'handL', hidden: true });
  }
  return pieces;
}

type Design = FigureDesign & { headSize: number; headDrop: number };

/** Puts a head, drawn in the box of its icon, on the neck. */
function onNeck(svg: string, { headSize, headDrop }: Design): string {
  // Reads from right to left: the centre of the 32-unit box moves to the origin, is scaled, then
  // raised. With a head size of 60 the scale is 1.875, and the box reaches from -22 - 30 = -52 to
  // -22 + 30 = 8.
  return `<g transform="translate(0 ${-22 + headDrop}) scale(${headSize / 32}) translate(-16 -16)">${svg}</g>`;
}

/**
 * Works in the coordinates of the icon and adds highlights, brows and the angry face there, so
 * `onNeck` scales them along with the head.
 */
function headOf(design: Design): string {
  const eye = HEADS[design.head]?.eye;
  let svg = emojiBody(design.head, design.recolour);
  if (eye) {
    const [x, y] = eye;
    for (const side of [x, 32 - x])
      svg += `<circle cx="${side + 0.45}" cy="${y - 0.95}" r=".55" fill="#fff"/>`;
    if (design.brows !== false) {
      for (const [at, inwards] of [
        [x, 1],
        [32 - x, -1],
      ]) {
        // `inwards` points to the middle of the face. For an eye at x 11, the brow runs from 8.5
        // to 13, and its partner at 21 from 23.5 to 19. Both end 1.6 lower than they start, which
        // gives the stern look.
        svg += `<path d="M${at - inwards * 2.5} ${y - 4.1} L${at + inwards * 2} ${y - 2.5}" stroke="${INK}" stroke-width="1.35" stroke-linecap="round"/>`;
      }
    }
  }
  if (design.face) svg += angryFace();
  return onNeck(svg, design);
}

function angryFace(): string {
  const eye = (x: number, inwards: number): string => `
    <circle cx="${x}" cy="16.6" r="2.7" fill="#fff"/>
    <circle cx="${x + inwards * 0.7}" cy="17" r="1.5" fill="${INK}"/>
    <path d="M${x - inwards * 3.2} 12.6 L${x + inwards * 2.4} 14.6" stroke="${INK}" stroke-width="1.5" stroke-linecap="round"/>`;
  const mouth = `<path d="M13.2 24.6 Q16 22.6 18.8 24.6" stroke="${INK}" stroke-width="1.2" fill="none" stroke-linecap="round"/>`;
  return eye(11.6, 1) + eye(20.4, -1) + mouth;
}

/** Ears show above helmets and below soft hats. */
function addHat(
  design: Design,
  hat: keyof typeof HATS,
  color: string,
  add: (slot: string, svg: string) => void,
): void {
  if (hat === 'none') return;
  const head = HEADS[design.head];
  // `hy` is in icon units, so it needs the scale of the head. With `hy` 2 and size 60, the hat
  // sits at -22 + 2 * 1.875 * 0.9 = -18.625.
  const drop = -22 + design.headDrop + (head?.hy ?? 0) * (design.headSize / 32) * 0.9;
  const ears = head?.ear ? earsOf(design) : '';
  const above = head?.front || hat === 'knight' || hat === 'kettle';
  if (!above) add('ears', ears);
  add('hat', place(HATS[hat](color), { y: drop, s: design.headSize / 60 }));
  if (above) add('ears', ears);
}

/** Cut out of the head once more, so that they can lie over a hat. */
function earsOf(design: Design): string {
  const { ear, earShape, rx = 1.6, edx = 0, edy = 0, er = 0 } = HEADS[design.head];
  // Box of the left ear in the icon. The right one is its mirror image: a box from 4 to 10 becomes
  // 22 to 28.
  const [x0, y0, x1, y1] = ear!;
  const middle = (x0 + x1) / 2;
  const icon = emojiBody(design.head, design.recolour);
  const both = draw((paint) =>
    [
      { x: x0, dx: edx, turn: er, around: middle, mirror: '' },
      { x: 32 - x1, dx: -edx, turn: -er, around: 32 - middle, mirror: ' transform="matrix(-1 0 0 1 32 0)"' },
    ]
      .map(({ x, dx, turn, around, mirror }) => {
        const window = paint.clip(
          earShape
            ? `<path d="${earShape}"${mirror}/>`
            : `<rect x="${x}" y="${y0}" width="${x1 - x0}" height="${y1 - y0}" rx="${rx}"/>`,
        );
        // The window is inside the moved group, so it travels with its ear. The ear turns around
        // the middle of its lower edge.
        return `<g transform="translate(${dx} ${edy}) rotate(${turn} ${around} ${y1})"><g clip-path="${window}">${icon}</g></g>`;
      })
      .join(''),
  );
  return onNeck(both, design);
}
