// Effects of the player's tactics, relative to the selected position or to the centre of the battlefield.

import { burst, healCross, magicProjectile, slash, smokeCloud } from '../art/effects';
import { emoji } from '../art/icons';
import { OUTLINE_COLOR, transform } from '../art/svg';
import { createPartsClip, drawAirTrail, hideParts, keyframesOf, radialGlow, ring } from './shared';
import type { AnimatedPart, FieldEffect } from './types';

type Position = [x: number, y: number];

const LIGHT_RADIUS = 36;
/** Light is drawn small and scaled up by its animation, because soft gradients need few pixels. */
const movingLight = (slot: string, color: string, radius: number, keyframes: string): AnimatedPart => [
  slot,
  radialGlow(color, LIGHT_RADIUS),
  keyframes.replace(
    /\b(scale|scaleX|scaleY) ([\d.]+)/g,
    (_, axis, size) => `${axis} ${((size * radius) / LIGHT_RADIUS).toFixed(2)}`,
  ),
];

const logSvg = `
  <rect x="-52" y="-15" width="104" height="30" rx="13" fill="#a8683c" stroke="${OUTLINE_COLOR}" stroke-width="3.4"/>
  <path d="M-38 -7 H10 M-20 1 H36 M-40 8 H-6 M14 8 H40" stroke="#7c4526" stroke-width="3" stroke-linecap="round"/>
  <path d="M-40 -11 H38" stroke="#d89a62" stroke-width="3" stroke-linecap="round"/>
  <ellipse cx="-45" rx="7" ry="12" fill="#e8bd84" stroke="${OUTLINE_COLOR}" stroke-width="2.6"/>
  <ellipse cx="-45" rx="3" ry="6" fill="none" stroke="#a8683c" stroke-width="2"/>`;
const iceSpike = `
  <path d="M-13 4 L-5 -46 L3 -30 L9 -52 L15 4 Q1 11 -13 4Z" fill="#bdefff" stroke="#1c4a9a" stroke-width="2.8" stroke-linejoin="round"/>
  <path d="M-5 -36 L-3 0 M9 -40 L8 0" stroke="#ffffff" stroke-width="3" stroke-linecap="round"/>`;
const raindrop = `<path d="M0 -22 Q9 -4 7 3 A8 8 0 0 1 -7 3 Q-9 -4 0 -22Z" fill="#9fe8ff" stroke="#2672c4" stroke-width="2"/><path d="M-3 0 Q-3 5 1 6" stroke="#fff" stroke-width="2" fill="none" stroke-linecap="round"/>`;

/**
 * Two logs that roll through the enemies, with dust and stones. Keyframes consist of a time from 0 to 1, and the values
 * at that time.
 */
const rollingLogs: AnimatedPart[] = [
  ...([-44, 0, 46] as const).map(
    (x, i): AnimatedPart => [
      `dust${i}`,
      smokeCloud(17, 'light'),
      `
        0: alpha 0 x ${x} y 90 scale 0.5,
        ${0.2 + i * 0.1}: alpha 0.9 x ${x} y 60 scale 0.8,
        1: alpha 0 x ${x * 1.4} y ${-20 * i} scale 1.5`,
    ],
  ),
  [
    'log0',
    logSvg,
    `
      0: y 150 x -30 rotate 5 alpha 0,
      0.1: y 122 x -30 rotate 5,
      0.75: y -84 x -24 rotate -4,
      1: y -112 x -22 rotate -6 alpha 0`,
  ],
  [
    'log1',
    logSvg,
    `
      0: y 200 x 34 rotate -6 alpha 0,
      0.2: y 140 x 34 rotate -6,
      0.85: y -66 x 28 rotate 4,
      1: y -96 x 26 rotate 7 alpha 0`,
  ],
  ...([-66, 74, 6] as const).map(
    (x, i): AnimatedPart => [
      `rock${i}`,
      emoji('rock', 30 - i * 4),
      `
        0: x ${x} y ${150 + i * 20} alpha 0,
        ${0.1 + i * 0.06}: x ${x} y 120 rotate 40,
        0.8: x ${x * 0.9} y ${-70 - i * 12} rotate 620,
        1: x ${x * 0.9} y ${-96 - i * 12} rotate 760 alpha 0`,
    ],
  ),
];

const SPIKE_POSITIONS: Position[] = [
  [-86, -6],
  [-52, -40],
  [0, -54],
  [54, -38],
  [88, -4],
  [-44, 34],
  [40, 38],
];
/** Ice spikes that grow out of the ground one after the other. */
const iceSpikes: AnimatedPart[] = [
  movingLight(
    'coldLight',
    '#8fefff',
    110,
    `
      0: scaleX 0.3 scaleY 0.18 alpha 0 easeOut,
      0.25: scaleX 1.1 scaleY 0.66 alpha 1,
      1: scaleX 1.1 scaleY 0.66 alpha 0`,
  ),
  [
    'coldRing',
    ring('#dffaff', 70, 7),
    `
      0: scaleX 0.2 scaleY 0.12 alpha 1 easeOut,
      0.5: scaleX 1.7 scaleY 1 alpha 0.9,
      0.7: scaleX 1.8 scaleY 1.06 alpha 0,
      1: alpha 0`,
  ],
  ...SPIKE_POSITIONS.map(([x, y], i): AnimatedPart => {
    const start = 0.08 + (i % 4) * 0.05;
    const position = `x ${x} y ${y}`;
    return [
      `spike${i}`,
      iceSpike,
      `
        0: ${position} scaleY 0.05 alpha 0,
        ${start}: ${position} scaleY 0.05 alpha 0 easeOut,
        ${start + 0.14}: ${position} scaleY 1.15,
        ${start + 0.22}: ${position},
        0.82: ${position},
        1: ${position} scaleY 0.8 alpha 0`,
    ];
  }),
];

/** Pot of burning oil that is thrown, and bursts. */
const oilPot: AnimatedPart[] = [
  [
    'pot',
    emoji('amphora', 44),
    `
      0: x -50 y 260 scale 1.3 rotate -200 linear,
      0.4: x -10 y -40 scale 1.2 rotate -40 linear,
      0.55: x 0 y -8 scale 1 rotate 20,
      0.56: alpha 0,
      1: alpha 0`,
  ],
  movingLight(
    'potLight',
    '#ff7a2a',
    96,
    `
      0: alpha 0,
      0.54: scale 0.3 alpha 0 easeOut,
      0.66: scale 1.2 alpha 1,
      1: scale 1 alpha 0`,
  ),
  [
    'potBurst',
    burst(44),
    `
      0: alpha 0,
      0.54: scale 0.2 alpha 0 easeOut,
      0.68: scale 1.15 alpha 1,
      1: scale 1.3 alpha 0`,
  ],
];

const dustCloud = `<circle r="11" fill="#e6d5a8" stroke="#a98a55" stroke-width="2.4"/><circle cx="-3" cy="-3" r="4.6" fill="#fff4d6"/>`;
const drawWind = (): string =>
  drawAirTrail(
    '<path d="M0 0 Q60 -9 100 -5 V5 Q60 9 0 0Z"/><path d="M22 -13 Q60 -17 92 -15 V-12 Q60 -12 22 -13Z"/><path d="M14 13 Q60 17 86 15 V12 Q60 12 14 13Z"/>',
    [0.85, 0.85, 0.2],
  );

const stormCloud = `
  <g stroke="${OUTLINE_COLOR}" stroke-width="3.2"><circle cx="-52" cy="4" r="27" fill="#5d5288"/><circle cx="54" cy="5" r="25" fill="#5d5288"/><circle cx="-16" cy="-12" r="35" fill="#74689f"/><circle cx="28" cy="-9" r="31" fill="#74689f"/></g>
  <rect x="-66" y="2" width="134" height="27" rx="13" fill="#5d5288"/><path d="M-38 -20 Q-24 -38 -4 -36" stroke="#a89cd0" stroke-width="5" fill="none" stroke-linecap="round"/>`;
/** Storm cloud that flashes four times. */
const thunderstorm: AnimatedPart[] = [
  [
    'storm',
    stormCloud,
    `
      0: y -150 scale 0.3 alpha 0 easeOut,
      0.14: y -158 scale 1.1,
      0.2: y -154,
      0.85: y -158,
      1: y -166 scale 0.8 alpha 0`,
  ],
  movingLight(
    'stormLight',
    '#fff2a0',
    110,
    `
      0: alpha 0,
      0.16: y -130 scale 1 alpha 0,
      0.2: y -130 scale 1 alpha 1,
      0.3: y -130 scale 1 alpha 0,
      0.36: y -130 scale 1 alpha 0.9,
      0.46: y -130 scale 1 alpha 0,
      0.54: y -130 scale 1 alpha 1,
      0.64: y -130 scale 1 alpha 0,
      0.7: y -130 scale 1 alpha 0.9,
      0.8: y -130 scale 1 alpha 0,
      1: alpha 0`,
  ),
];

/** Impact positions of meteors, all over the battlefield. They come from the top left. */
const IMPACT_POSITIONS: Position[] = [
  [-190, -230],
  [70, -270],
  [-60, -130],
  [200, -170],
  [-210, 10],
  [40, -10],
  [180, 90],
  [-90, 130],
  [130, -90],
  [-170, -90],
];
const meteorSvg = transform(magicProjectile('fire', 32), { rotation: 58 });
const meteors = IMPACT_POSITIONS.flatMap(([x, y], i): AnimatedPart[] => {
  const impactTime = 0.33 + i * 0.04;
  const start = (impactTime - 0.24).toFixed(3);
  const startPosition = `x ${x - 250} y ${y - 400}`;
  const impactPosition = `x ${x} y ${y}`;
  return [
    movingLight(
      `meteorLight${i}`,
      '#ff7a2a',
      80,
      `
        0: ${impactPosition} alpha 0,
        ${impactTime}: ${impactPosition} scale 0.3 alpha 0 easeOut,
        ${impactTime + 0.05}: ${impactPosition} scale 1.3 alpha 1,
        ${impactTime + 0.17}: ${impactPosition} scale 1 alpha 0,
        1: ${impactPosition} alpha 0`,
    ),
    [
      `meteorBurst${i}`,
      burst(38, '#fff6b0', '#ff7a2a'),
      `
        0: ${impactPosition} alpha 0,
        ${impactTime}: ${impactPosition} scale 0.2 alpha 0 easeOut,
        ${impactTime + 0.05}: ${impactPosition} scale 1.1 alpha 1,
        ${impactTime + 0.13}: ${impactPosition} scale 1.3 alpha 0,
        1: ${impactPosition} alpha 0`,
    ],
    [
      `meteor${i}`,
      meteorSvg,
      `
        0: ${startPosition} alpha 0,
        ${start}: ${startPosition} alpha 0 easeIn,
        ${impactTime}: ${impactPosition},
        ${impactTime + 0.01}: ${impactPosition} alpha 0,
        1: ${impactPosition} alpha 0`,
    ],
  ];
});

/** Drops and healing crosses that fall all over the battlefield. */
const healingRain: AnimatedPart[] = Array.from({ length: 20 }, (_, i): AnimatedPart => {
  // The remainders distribute positions and times irregularly, but in the same way in every build.
  const x = -250 + ((i * 187) % 500);
  const y = -260 + ((i * 131) % 520);
  const start = ((i * 7) % 20) * 0.032;
  return [
    `drop${i}`,
    i % 3 === 2 ? healCross() : raindrop,
    `
      0: x ${x} y ${y - 150} alpha 0,
      ${start + 0.01}: x ${x} y ${y - 150} alpha 0 easeIn,
      ${start + 0.06}: x ${x} y ${y - 120} alpha 1,
      ${start + 0.3}: x ${x} y ${y},
      ${start + 0.36}: x ${x} y ${y} scaleX 1.7 scaleY 0.2 alpha 0,
      1: x ${x} y ${y} alpha 0`,
  ];
});

/**
 * Effect for all allies: a pulsing symbol in the centre of two rings. Keyframes consist of a time from 0 to 1, and the
 * values at that time.
 */
const pulsingSymbol = (slot: string, svg: string, color: string): AnimatedPart[] => [
  movingLight(
    `${slot}Light`,
    color,
    120,
    '0: scale 0.3 alpha 0 easeOut, 0.2: scale 1.1 alpha 0.7, 1: scale 1.3 alpha 0',
  ),
  [`${slot}Ring0`, ring(color, 80, 6), '0: scale 0.2 alpha 0.9 easeOut, 0.55: scale 2.2 alpha 0, 1: alpha 0'],
  [
    `${slot}Ring1`,
    ring(color, 80, 6),
    '0: alpha 0, 0.3: scale 0.2 alpha 0.9 easeOut, 0.9: scale 2.4 alpha 0, 1: alpha 0',
  ],
  [
    slot,
    svg,
    `
      0: scale 0.3 alpha 0 easeOut,
      0.12: scale 1.2,
      0.2: scale 0.95,
      0.34: scale 1.18,
      0.44: scale 0.96,
      0.58: scale 1.1,
      0.78: scale 1,
      1: y -20 scale 0.9 alpha 0`,
  ],
];
const drumSymbol = pulsingSymbol('drum', emoji('drum', 88), '#ffd04a');
const shieldSymbol = pulsingSymbol('shield', emoji('shield', 92), '#8fe6ff');

/** Shock wave around a role, drawn for a radius of 100 px. */
const shockWave = (slot: string, color: string): AnimatedPart[] => [
  movingLight(
    `${slot}Glow`,
    color,
    100,
    `
      0: scaleX 0.2 scaleY 0.12 alpha 0 easeOut,
      0.35: scaleX 1 scaleY 0.62 alpha 0.7,
      1: scaleX 1.1 scaleY 0.68 alpha 0`,
  ),
  [
    slot,
    ring(color, 50, 5),
    `
      0: scaleX 0.2 scaleY 0.12 alpha 1 easeOut,
      0.6: scaleX 2 scaleY 1.24 alpha 0.9,
      1: scaleX 2.1 scaleY 1.3 alpha 0`,
  ],
];
/** Two blade trails that rotate around a role. */
const whirlwind: AnimatedPart[] = [0, 180].map((rotation, i) => [
  `whirl${i}`,
  slash(64),
  `
    0: rotate ${rotation - 70} scale 0.6 alpha 0.2 easeOut,
    0.3: rotate ${rotation + 60} scale 1 alpha 0.6,
    0.75: rotate ${rotation + 230} scale 1 alpha 0.5,
    1: rotate ${rotation + 300} scale 0.8 alpha 0`,
]);

/** The ground breaks under a heavy attack. */
const groundSlam: AnimatedPart[] = [
  [
    'slamRing',
    ring('#fff2c0', 50, 6),
    `
      0: scaleX 0.3 scaleY 0.18 alpha 1 easeOut,
      0.6: scaleX 2 scaleY 1.24 alpha 0.8,
      1: scaleX 2.1 scaleY 1.3 alpha 0`,
  ],
  ...[0, 1, 2, 3, 4, 5, 6, 7].map((i): AnimatedPart => {
    // Eight directions, in steps of 45°.
    const angle = ((i + 0.5) * Math.PI) / 4;
    const positionAt = (distance: number): string =>
      `x ${(Math.cos(angle) * distance).toFixed(0)} y ${(Math.sin(angle) * 0.6 * distance).toFixed(0)}`;
    const near = positionAt(45);
    const far = positionAt(105);
    return [
      `slamDust${i}`,
      dustCloud,
      `
        0: ${near} scale 0.3 alpha 0 easeOut,
        0.15: ${near} scale 0.8 alpha 1 easeOut,
        0.6: ${far} scale 1.2 alpha 0.9,
        1: ${far} scale 1.4 alpha 0`,
    ];
  }),
];

/** Trail behind a role that rushes at its target. It points to the right, and the battle rotates and stretches it. */
const rushTrail: AnimatedPart[] = [
  [
    'wind',
    drawWind(),
    `
      0: scaleX 0.5 alpha 0.9 easeOut,
      0.3: scaleX 1 alpha 0.9,
      1: scaleX 1 scaleY 0.2 alpha 0`,
  ],
];

/** Clips by the names that skill scripts use. */
const TACTIC_CLIPS: Record<string, [ms: number, parts: AnimatedPart[]]> = {
  whirl: [380, whirlwind],
  slam: [560, groundSlam],
  rush: [420, rushTrail],
  fireWave: [480, shockWave('fireRing', '#ff9a3a')],
  iceWave: [480, shockWave('iceRing', '#8fefff')],
  thunderWave: [480, shockWave('thunderRing', '#ffe27a')],
  logs: [760, rollingLogs],
  cold: [1100, iceSpikes],
  oil: [620, oilPot],
  thunder: [1250, thunderstorm],
  meteors: [1350, meteors],
  rain: [1300, healingRain],
  drum: [1000, drumSymbol],
  wall: [1000, shieldSymbol],
};

export const tactics: FieldEffect = {
  path: 'battle/role/effect/tactics/tactics',
  pixelRatio: 1.3,
  parts: hideParts(
    Object.values(TACTIC_CLIPS).flatMap(([, parts]) => parts.map(([slot, svg]) => ({ slot, svg }))),
  ),
  clips: Object.fromEntries(
    Object.entries(TACTIC_CLIPS).map(([name, [ms, parts]]) => [
      name,
      createPartsClip(ms, keyframesOf(parts)),
    ]),
  ),
};
