// Heads are emojis. This file adds what the emoji itself doesn't define.
// All coordinates are in its box of 32 × 32.

export interface Head {
  furColor: string;
  /**
   * Rectangle with the left ear: x0, y0, x1, y1. It is cut out, so that it can be drawn over or under a hat. The
   * right ear is mirrored.
   */
  earBounds?: [number, number, number, number];
  /** Corner radius of the rectangle. */
  earCornerRadius?: number;
  /** Cut out instead of `earBounds`, if that would include parts of the forehead. */
  earShape?: string;
  /** Centre of the left eye. The right eye is at 32 - x. */
  eye?: [number, number];
  /** Offset and rotation of the ears under a hat. */
  earOffsetX?: number;
  earOffsetY?: number;
  earRotation?: number;
  /** Moves hats down. */
  hatOffsetY?: number;
  /** Draws the ears in front of hats instead of behind them. */
  hasEarsInFront?: boolean;
}

export const HEADS: Record<string, Head> = {
  fox: {
    furColor: '#ff9a4a',
    earBounds: [5, 1, 12.8, 11.5],
    earShape: 'M5.9 12 Q5.4 3.6 10.4 1.8 Q14 4.4 14.8 8.6 Q12.4 9.6 11.2 12Z',
    eye: [12.1, 18.4],
    earOffsetY: -2.8,
    hatOffsetY: 2,
  },
  wolf: {
    furColor: '#a9a9b4',
    earBounds: [5.6, 1, 13, 10.5],
    eye: [11.9, 15.4],
    earOffsetY: -2.2,
    hatOffsetY: 0,
  },
  bear: {
    furColor: '#9b624a',
    earBounds: [2.4, 3.6, 9.8, 11.2],
    earCornerRadius: 3.4,
    eye: [11.7, 16.2],
    earOffsetY: -3,
    earOffsetX: 1,
    hatOffsetY: 1,
  },
  'polar-bear': {
    furColor: '#f1eff7',
    earBounds: [2.4, 3.6, 9.8, 11],
    earCornerRadius: 3.4,
    eye: [11.7, 15.4],
    earOffsetY: -3,
    earOffsetX: 1,
    hatOffsetY: 1,
  },
  panda: {
    furColor: '#5a4a86',
    earBounds: [2.4, 4, 9.6, 11.4],
    earCornerRadius: 3.4,
    eye: [11.5, 15.9],
    earOffsetY: -3.2,
    earOffsetX: 1,
    hatOffsetY: 1,
  },
  'tiger-face': {
    furColor: '#ff8a3a',
    earBounds: [3.2, 2.4, 10, 9.6],
    earCornerRadius: 3.3,
    eye: [11.9, 15],
    earOffsetY: -2,
    earOffsetX: 0.6,
    hatOffsetY: 0,
  },
  lion: { furColor: '#f4a640', eye: [11.8, 14.4], hatOffsetY: -1 },
  'cat-face': {
    furColor: '#ffc23e',
    earBounds: [3.6, 4, 11.4, 12.6],
    eye: [12, 18.4],
    earOffsetY: -4,
    hatOffsetY: 2,
  },
  'dog-face': {
    furColor: '#f3b88a',
    earBounds: [1.6, 3.4, 9.4, 16.6],
    eye: [11.7, 13.4],
    earOffsetY: 0,
    earOffsetX: -0.6,
    hatOffsetY: -2.4,
  },
  'rabbit-face': {
    furColor: '#f3f0fa',
    earBounds: [8.4, 1.6, 14.6, 12],
    eye: [11.8, 18.4],
    earOffsetY: -9,
    earOffsetX: -2.6,
    earRotation: -12,
    hatOffsetY: 3,
  },
  'mouse-face': {
    furColor: '#d9d3e8',
    earBounds: [1.6, 3, 12.4, 13.6],
    earCornerRadius: 5,
    eye: [11.8, 20.3],
    earOffsetY: -2,
    earOffsetX: -0.6,
    hatOffsetY: 4,
  },
  raccoon: {
    furColor: '#8d8998',
    earBounds: [2, 6, 10.4, 13],
    eye: [11.8, 17.8],
    earOffsetY: -4,
    hatOffsetY: 2,
  },
  koala: {
    furColor: '#a3a1ad',
    earBounds: [1, 2.4, 9.4, 12],
    earCornerRadius: 4.2,
    eye: [9.9, 16.4],
    earOffsetY: -1.4,
    earOffsetX: -0.4,
    hatOffsetY: 1,
  },
  frog: {
    furColor: '#4ddb9a',
    earBounds: [5.2, 2.4, 13.8, 12],
    earCornerRadius: 4.3,
    earOffsetY: -0.8,
    earOffsetX: -0.5,
    hasEarsInFront: true,
    hatOffsetY: -3.4,
  },
  'monkey-face': { furColor: '#8d5a48', eye: [11.7, 14.8], hatOffsetY: -0.6 },
  'cow-face': {
    furColor: '#f0eef4',
    eye: [11.9, 14.4],
    earBounds: [1.4, 3, 9, 10],
    earOffsetY: 0.4,
    hatOffsetY: -1,
  },
  'pig-face': {
    furColor: '#ff8fb0',
    earBounds: [2.4, 4.4, 10, 14.4],
    eye: [12, 16.4],
    earOffsetY: -2,
    earOffsetX: -0.4,
    hatOffsetY: 1,
  },
  hamster: {
    furColor: '#f7b584',
    earBounds: [1.4, 3.4, 10, 13],
    earCornerRadius: 4.3,
    eye: [11.7, 17.3],
    earOffsetY: -2,
    hatOffsetY: 2.4,
  },

  'smiling-face-with-horns': { furColor: '#8a4fd0' },
  'jack-o-lantern': { furColor: '#3f8f4a' },
  skull: { furColor: '#e9e4f2' },
  ogre: { furColor: '#c4224e' },
  goblin: { furColor: '#e8283f' },
  moai: { furColor: '#9a9aa2' },
  robot: { furColor: '#cfc6dc' },
};
