// Puts a figure together from its pieces. A figure is about 100 units high.

import { BODIES, cape, foot, hand, pads } from '../art/bodies';
import { HATS } from '../art/hats';
import { HEADS } from '../art/heads';
import { emojiBody } from '../art/icons';
import { horse } from '../art/mounts';
import { draw, INK, outlined, place } from '../art/svg';
import { OFFHANDS, WEAPONS } from '../art/weapons';
import { CLIPS } from './clips';
import type { FigureDesign, Kind, Piece, Pose } from './types';

type Clothes = Pick<FigureDesign, 'body' | 'cloth' | 'trim' | 'hat' | 'weapon' | 'offhand' | 'horse'>;

/** The usual clothes of a kind. */
const CLOTHES: Record<Kind, Clothes> = {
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
export const REST: Record<Kind, Record<string, Pose>> = {
  sword: { handR: { r: 16 }, handL: { r: -6 } },
  pike: { handR: { r: 8 }, handL: { r: -4 } },
  archer: { handR: { x: 1 } },
  cavalry: { handR: { r: -14 } },
  sorcerer: { handR: { r: 8 } },
  beast: { handR: { r: 18 } },
};

/** Riders sit this much higher and further back. */
const SEAT = { x: -5, y: -20 };

/** Pieces from the lowest to the topmost. */
export function piecesOf(figure: FigureDesign): Piece[] {
  // The figure is spread last, so its own values beat the clothes of its kind and the defaults in
  // between.
  const design = { ...CLOTHES[figure.kind], headSize: 60, headDrop: 0, boots: '#6b3b2a', ...figure };
  const { cloth = '#7a3fc0', trim = '#ffd34d', body = 'none', hat = 'none', offhand = 'none' } = design;
  const pieces: Piece[] = [];
  const add = (slot: string, svg: string, x: number, y: number, parent?: string): void => {
    // Keeps empty drawings out of the list, for example the ears of a head that has none to cut
    // out.
    if (svg) pieces.push({ slot, svg, x, y, parent });
  };
  // Any figure with a horse counts as a rider, whatever its kind. Its head moves from y -30 to
  // -50.
  const mounted = design.horse !== undefined;
  const x = mounted ? SEAT.x : 0;
  const up = mounted ? SEAT.y : 0;
  const fur = design.fur ?? HEADS[design.head]?.fur ?? '#f4b27a';

  const parts = design.horse ? horse(...design.horse) : null;
  if (parts) {
    add('mTail', place(parts.back, { x: 27, y: 26 }), -27, -26);
    add('mLeg1', place(parts.legB, { y: 16 }), -13, -17);
    add('mLeg2', place(parts.legB, { y: 16 }), 21, -17);
  }
  if (design.cape) add('cape', cape(design.cape), mounted ? -4 : 0, -31 + up);
  if (parts) {
    // The body is shifted down by 24 and its slot up by 24, so it stays where it was drawn but
    // turns around a point 24 above the ground.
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
  // Without a body there are no hands, and so neither shield nor weapon.
  if (body !== 'none') {
    const held = offhand === 'none' ? '' : OFFHANDS[offhand](design.offhandColor ?? cloth);
    add('handL', hand(fur) + held, mounted ? 13 : -19, (mounted ? -17 : -19) + up);
  }
  add('head', headOf(design), x, -30 + up);
  addHat(design, hat, design.hatColor ?? cloth, (slot, svg) => add(slot, svg, x, -30 + up, 'head'));
  if (body !== 'none') {
    const weapon = design.weapon ?? 'none';
    // The weapon comes before the hand in the drawing, so the fingers cover its grip.
    add('handR', WEAPONS[weapon](design.weaponColor) + hand(fur), mounted ? -21 : 20, -19 + up);
  }
  return pieces;
}

type Design = FigureDesign & { headSize: number; headDrop: number };

/** Puts what is drawn in the icon's box on the neck. */
function onNeck(svg: string, { headSize, headDrop }: Design): string {
  // Scales around the middle of the 32-unit icon, at (16, 16), so a bigger head grows evenly
  // around a point 22 above the neck, moved by `headDrop`.
  return `<g transform="translate(0 ${-22 + headDrop}) scale(${headSize / 32}) translate(-16 -16)">${svg}</g>`;
}

function headOf(design: Design): string {
  const eye = HEADS[design.head]?.eye;
  let svg = emojiBody(design.head, design.recolour);
  if (eye) {
    const [x, y] = eye;
    // The eyes mirror each other around x 16, but the highlight is shifted by 0.45 to the right in
    // both, as if the light came from one side.
    for (const side of [x, 32 - x])
      svg += `<circle cx="${side + 0.45}" cy="${y - 0.95}" r=".55" fill="#fff"/>`;
    // Brows are the default. Only an explicit `false` removes them, and heads without eye
    // coordinates get none.
    if (design.brows !== false) {
      for (const [at, inwards] of [
        [x, 1],
        [32 - x, -1],
      ]) {
        svg += `<path d="M${at - inwards * 2.5} ${y - 4.1} L${at + inwards * 2} ${y - 2.5}" stroke="${INK}" stroke-width="1.35" stroke-linecap="round"/>`;
      }
    }
  }
  if (design.face) svg += angryFace();
  return onNeck(svg, design);
}

function angryFace(): string {
  // `inwards` is 1 for the left eye and -1 for the right. The pupils move towards each other, to
  // 12.3 and 19.7, and the brows drop towards the nose.
  const eye = (x: number, inwards: number): string => `
    <circle cx="${x}" cy="16.6" r="2.7" fill="#fff"/>
    <circle cx="${x + inwards * 0.7}" cy="17" r="1.5" fill="${INK}"/>
    <path d="M${x - inwards * 3.2} 12.6 L${x + inwards * 2.4} 14.6" stroke="${INK}" stroke-width="1.5" stroke-linecap="round"/>`;
  // The middle of the curve is pulled up to a smaller y than its ends, so the corners of the mouth
  // hang down.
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
  // No separate ears are needed without a hat, since nothing covers those in the head's own
  // drawing.
  if (hat === 'none') return;
  const head = HEADS[design.head];
  const drop = -22 + design.headDrop + (head?.hy ?? 0) * (design.headSize / 32) * 0.9;
  const ears = head?.ear ? earsOf(design) : '';
  const above = head?.front || hat === 'knight' || hat === 'kettle';
  if (!above) add('ears', ears);
  // Hats are drawn for a head size of 60. A head of 45 gets its hat at 0.75.
  add('hat', place(HATS[hat](color), { y: drop, s: design.headSize / 60 }));
  if (above) add('ears', ears);
}

/** Cut out of the head once more, so that they can lie over a hat. */
function earsOf(design: Design): string {
  // Needs a head with `ear`, which `addHat` checks before the call.
  const { ear, rx = 1.6, edx = 0, edy = 0, er = 0 } = HEADS[design.head];
  const [x0, y0, x1, y1] = ear!;
  const middle = (x0 + x1) / 2;
  const icon = emojiBody(design.head, design.recolour);
  const both = draw((paint) =>
    [
      { x: x0, dx: edx, turn: er, around: middle },
      { x: 32 - x1, dx: -edx, turn: -er, around: 32 - middle },
    ]
      .map(({ x, dx, turn, around }) => {
        const window = paint.clip(
          `<rect x="${x}" y="${y0}" width="${x1 - x0}" height="${y1 - y0}" rx="${rx}"/>`,
        );
        // The right ear gets the opposite shift and turn, so a positive `edx` moves both ears
        // towards the middle.
        return `<g transform="translate(${dx} ${edy}) rotate(${turn} ${around} ${y1})"><g clip-path="${window}">${icon}</g></g>`;
      })
      .join(''),
  );
  return onNeck(both, design);
}

/**
 * Half a cosine wave, slow at both ends: 0.25 becomes about 0.15, while 0, 0.5 and 1 stay as they
 * are.
 */
const ease = (t: number): number => 0.5 - Math.cos(Math.PI * t) / 2;

/** All channels of a clip at a time of 0 to 1. */
export function poseAt(clip: string, time: number): Record<string, Pose> {
  const poses: Record<string, Pose> = {};
  for (const [channel, keys] of Object.entries(CLIPS[clip].channels)) {
    // Index of the key that ends the current stretch. It is at least 1, so that a key before it
    // exists, even at time 0. `parseKeys` makes sure that the keys reach 1, so times up to 1 find
    // their stretch.
    const next = Math.max(
      1,
      keys.findIndex(([at], i) => i > 0 && at >= time),
    );
    const [from, a] = keys[next - 1];
    const [to, b] = keys[next];
    // At 0.2, the torso of `idle` is 0.4 of the way to its key at 0.5. Eased, that is about 0.35,
    // so `sy` goes from 1 towards 0.96 and reaches about 0.986.
    const share = ease(Math.max(0, Math.min(1, (time - from) / (to - from))));
    const pose: Pose = {};
    // Takes the properties of both keys. One that only a single key names moves from or to its
    // rest value: in `slash`, `sy` 0.95 at 0.3 is back at 1 by 0.42.
    for (const key of new Set([...Object.keys(a), ...Object.keys(b)]) as Set<keyof Pose>) {
      const rest = ['sx', 'sy', 'a', 's'].includes(key) ? 1 : 0;
      pose[key] = (a[key] ?? rest) + ((b[key] ?? rest) - (a[key] ?? rest)) * share;
    }
    poses[channel] = pose;
  }
  return poses;
}

/**
 * SVG applies this from right to left: the piece is scaled and rotated around its own origin, then
 * moved to its place. The defaults turn a missing pose into no change.
 */
const turn = ({ x = 0, y = 0, r = 0, sx = 1, sy = 1 }: Pose = {}, px = 0, py = 0): string =>
  `translate(${px + x} ${py + y}) rotate(${r}) scale(${sx} ${sy})`;

export interface StillOptions {
  clip?: string;
  time?: number;
  shadow?: boolean;
  /** Only these pieces, for portraits. */
  only?: string[];
  line?: number;
}

/** A figure that stands still, for backgrounds and portraits. */
export function still(figure: FigureDesign, options: StillOptions = {}): string {
  const { clip = 'idle', time = 0.2, shadow = true, only, line = 1.5 } = options;
  const poses = poseAt(clip, time);
  const rest = REST[figure.horse ? 'cavalry' : figure.kind];
  const poseOf = (slot: string): Pose => {
    const base = rest[slot] ?? {};
    const own = poses[slot] ?? {};
    // Rest pose and clip add up for position and angle. The right hand of a `sword` figure stands
    // at 16 + 92 = 108 degrees at 0.42 of `slash`. Scale and opacity come from the clip alone.
    const sum = (key: 'x' | 'y' | 'r'): number => (base[key] ?? 0) + (own[key] ?? 0);
    return { ...own, x: sum('x'), y: sum('y'), r: sum('r') };
  };
  const parts = piecesOf(figure)
    .filter((piece) => !only || only.includes(piece.slot))
    .map(({ slot, svg, x, y, parent }) => {
      // A piece with a parent first takes the parent's pose at the shared position, then its own.
      // That way a hat follows each nod of the head and can still move by itself.
      const own = parent ? `${turn(poseOf(parent), x, y)} ${turn(poseOf(slot))}` : turn(poseOf(slot), x, y);
      // Feet and horse stay still when the torso bends. The horse is recognised by the "m" at the
      // start of its slots, so no slot of the rider may start with that letter.
      const stands = slot.startsWith('foot') || slot.startsWith('m');
      // Bends around the hips at (0, -7): the inner shift brings that point to the origin, and
      // `turn` puts it back. With `sy` 0.96, a point at y -30 goes to -7 - 23 * 0.96 = -29.08.
      const torso = stands || !poses.torso ? '' : `${turn(poses.torso, 0, -7)} translate(0 7) `;
      return `<g transform="${torso}${own}" opacity="${poses[slot]?.a ?? 1}">${outlined(svg, line)}</g>`;
    });
  const [rx, ry] = figure.horse || CLOTHES[figure.kind].horse ? [32, 8] : [21, 6.4];
  const ground = shadow ? `<ellipse cy="1" rx="${rx}" ry="${ry}" fill="#1d1030" opacity=".34"/>` : '';
  // `all` moves the pieces but not the shadow, which lies outside the group and stays on the
  // ground during a jump.
  return `${ground}<g transform="${turn(poses.all)}" opacity="${poses.all?.a ?? 1}">${parts.join('')}</g>`;
}
