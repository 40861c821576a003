// Hits, projectiles and magic, centred on (0, 0), in battlefield pixels. Projectiles fly to the right.

import { draw, OUTLINE_COLOR } from './svg';

const outlineAttributes = (width: number, color = OUTLINE_COLOR, opacity = 1): string =>
  `stroke="${color}" stroke-width="${width}" stroke-opacity="${opacity}" stroke-linejoin="round" paint-order="stroke"`;

/** Crescent-shaped trail of a blade, drawn as a light shape inside a coloured one. */
export function slash(reach = 46, coreColor = '#ffffff', edgeColor = '#ffd04a'): string {
  /** Returns a path of quadratic curves. Coordinates are fractions of `reach`. */
  const createPath = (
    start: [x: number, y: number],
    curves: [controlX: number, controlY: number, x: number, y: number][],
  ): string => {
    const scale = (values: number[]): string => values.map((value) => +(value * reach).toFixed(2)).join(' ');
    return `M${scale(start)} ${curves.map((curve) => `Q${scale(curve)}`).join(' ')}Z`;
  };
  const outer = createPath(
    [-1, 0.12],
    [
      [-0.7, -0.86, 0.2, -0.8],
      [0.86, -0.7, 1, 0.1],
      [0.56, -0.34, 0.08, -0.34],
      [-0.6, -0.36, -1, 0.12],
    ],
  );
  const inner = createPath(
    [-0.72, -0.22],
    [
      [-0.4, -0.72, 0.2, -0.68],
      [0.74, -0.64, 0.93, -0.04],
      [0.56, -0.5, 0.1, -0.48],
      [-0.4, -0.48, -0.72, -0.22],
    ],
  );
  return `<path d="${outer}" fill="${edgeColor}" ${outlineAttributes(3.6, OUTLINE_COLOR, 0.6)}/><path d="${inner}" fill="${coreColor}"/>`;
}

/** Lengths of successive rays of `burst`, as fractions of its radius. */
const RAY_LENGTHS = [1.1, 0.46, 0.8, 0.46];
/** Star at a point of impact. */
export function burst(radius = 18, coreColor = '#ffffff', edgeColor = '#ffd04a'): string {
  const star = (scale: number): string => {
    const points = Array.from({ length: 16 }, (_, i) => {
      const length = RAY_LENGTHS[i % RAY_LENGTHS.length] * scale;
      const angle = (i * Math.PI) / 8 + 0.2;
      return `${(Math.cos(angle) * length).toFixed(1)} ${(Math.sin(angle) * length).toFixed(1)}`;
    });
    return `M${points.join('L')}Z`;
  };
  return `<path d="${star(radius)}" fill="${edgeColor}" ${outlineAttributes(3.4)}/><path d="${star(radius * 0.56)}" fill="${coreColor}"/>`;
}

interface ArrowOptions {
  length?: number;
  trailLength?: number;
  /** By default the arrow isn't magic. The trail of a magic one is wider and has its colour. */
  magic?: { trailColor: string; headColor: string };
}
/** Arrow with a trail of light. */
export const arrow = ({ length = 30, trailLength = 46, magic }: ArrowOptions = {}): string =>
  draw((defs) => {
    const { trailColor, headColor } = magic ?? { trailColor: '#ffffff', headColor: '#f4f8ff' };
    const trailWidth = magic ? 5 : 2.6;
    const trailGradient = defs.horizontalGradient([
      [0, trailColor, 0],
      [1, trailColor, 0.9],
    ]);
    return `
    <path d="M${-length - trailLength} 0 L${-length * 0.6} ${-trailWidth} V${trailWidth}Z" fill="${trailGradient}"/>
    <g ${outlineAttributes(3.6)}>
      <rect x="${-length}" y="-1.6" width="${length - 6}" height="3.2" rx="1" fill="#c98a4b"/>
      <path d="M2 0 L-9 -5 L-7 0 L-9 5Z" fill="${headColor}"/>
      <path d="M${-length} 0 l-5 -5 h8 l5 5 -5 5 h-8z" fill="#ff6b5c"/>
    </g>`;
  });

/** Trail of a spear's thrust, drawn as a light shape inside a coloured one. */
export const spearTrail = (length = 100, coreColor = '#ffffff', edgeColor = '#ffd04a'): string => {
  const shape = (halfWidth: number, tipX: number): string =>
    `M${length * 0.12} 0 L${length * 0.76} ${-halfWidth} L${length * tipX} 0 L${length * 0.76} ${halfWidth}Z`;
  return `<path d="${shape(8, 1.04)}" fill="${edgeColor}" ${outlineAttributes(3.4, OUTLINE_COLOR, 0.6)}/><path d="${shape(4, 0.98)}" fill="${coreColor}"/>`;
};

/** Colours of magic projectiles, from the core to the outline. */
export const MAGIC_COLORS = {
  fire: { core: '#fff6b0', middle: '#ffb02e', edge: '#f0442a', outline: '#8a1f1a' },
  ice: { core: '#ffffff', middle: '#8fefff', edge: '#3f8ff0', outline: '#1c3a8a' },
  nature: { core: '#f4ffd0', middle: '#9ff06a', edge: '#2f9a4a', outline: '#14521f' },
  shadow: { core: '#f6e6ff', middle: '#c79bff', edge: '#7438d8', outline: '#34147c' },
  thunder: { core: '#ffffff', middle: '#fff2a0', edge: '#b07bff', outline: '#4f25ab' },
} as const;
type MagicKind = keyof typeof MAGIC_COLORS;

export const magicProjectile = (kind: MagicKind, radius = 10): string =>
  draw((defs) => {
    const { core, middle, edge, outline } = MAGIC_COLORS[kind];
    const r = radius;
    const tailGradient = defs.horizontalGradient([
      [0, edge, 0],
      [0.6, middle, 0.85],
      [1, middle],
    ]);
    const ballGradient = defs.radialGradient(
      [
        [0, '#ffffff'],
        [0.35, core],
        [0.72, middle],
        [1, edge],
      ],
      { center: [0.58, 0.4], radius: 0.62 },
    );
    return `
    <path d="M${r * 0.5} ${-r} Q${-r * 2.2} ${-r * 1.15} ${-r * 5} ${-r * 0.2} Q${-r * 3.4} 0 ${-r * 4.2} ${r * 0.5} Q${-r * 2} ${r * 1.15} ${r * 0.5} ${r}Z" fill="${tailGradient}"/>
    <circle r="${r}" fill="${ballGradient}" stroke="${outline}" stroke-width="1.6"/>`;
  });

const CROSS = 'M-3 -9 H3 V-3 H9 V3 H3 V9 H-3 V3 H-9 V-3 H-3Z';

/** Ring and column of light. `healCross` is separate, because the animation moves the crosses. */
export const healRing = (size = 28): string =>
  draw((defs) => {
    const gradient = defs.verticalGradient([
      [0, '#8cff7a', 0],
      [1, '#8cff7a', 0.5],
    ]);
    return `
    <ellipse cy="2" rx="${size}" ry="${size * 0.4}" fill="none" stroke="#a6ff8a" stroke-width="4" opacity=".9"/>
    <path d="M${-size} 2 V${-size * 1.5} H${size} V2 Q0 ${size * 0.8} ${-size} 2Z" fill="${gradient}"/>`;
  });
export const healCross = (): string =>
  `<path d="${CROSS}" fill="#eaffd6" ${outlineAttributes(3.4, '#2a8f3a')}/>`;

/** Bubble around a role. */
export const shieldBubble = (size = 34, color = '#8fe6ff', edge = '#2f9fe6'): string =>
  draw((defs) => {
    const glassGradient = defs.radialGradient([
      [0.6, color, 0.04],
      [0.88, color, 0.3],
      [1, '#ffffff', 0.8],
    ]);
    return `
    <ellipse cy="${-size * 0.86}" rx="${size}" ry="${size * 1.08}" fill="${glassGradient}" stroke="${edge}" stroke-width="2"/>
    <path d="M${-size * 0.62} ${-size * 1.16} Q${-size * 0.5} ${-size * 1.66} ${-size * 0.08} ${-size * 1.74}" stroke="#fff" stroke-width="5" stroke-linecap="round" fill="none"/>`;
  });

/** Small cloud for dust, smoke and dying roles. Violet clouds appear where enemies die. */
export const smokeCloud = (radius: number, tone: 'light' | 'violet'): string => {
  const [fill, outline, highlight] =
    tone === 'light' ? ['#dff0ff', '#7f9fd0', '#ffffff'] : ['#b99be6', '#6b4aa8', '#f1e6ff'];
  return `
    <circle r="${radius}" fill="${fill}" stroke="${outline}" stroke-width="2.6"/>
    <circle cx="${-radius * 0.2}" cy="${-radius * 0.24}" r="${radius * 0.44}" fill="${highlight}"/>`;
};
/** Positions and scales of the five clouds that appear when a role dies. */
export const DEATH_CLOUDS: [x: number, y: number, scale: number][] = [
  [0, -14, 1],
  [-18, -6, 0.72],
  [18, -8, 0.7],
  [-9, -26, 0.62],
  [11, -27, 0.55],
];

export const spawnLight = (size = 28): string =>
  draw((defs) => {
    const gradient = defs.verticalGradient([
      [0, '#aef0ff', 0],
      [0.6, '#aef0ff', 0.55],
      [1, '#ffffff', 0.95],
    ]);
    return `
    <path d="M${-size * 0.8} 2 L${-size * 0.5} ${-size * 3} H${size * 0.5} L${size * 0.8} 2 Q0 ${size * 0.5} ${-size * 0.8} 2Z" fill="${gradient}"/>
    <ellipse cy="2" rx="${size * 1.1}" ry="${size * 0.42}" fill="none" stroke="#fff" stroke-width="4"/>
    <ellipse cy="2" rx="${size * 1.1}" ry="${size * 0.42}" fill="none" stroke="#58c6ff" stroke-width="1.8"/>`;
  });

export const lightning = (height = 90): string =>
  `<path d="M-4 ${-height} L10 ${-height * 0.62} L-2 ${-height * 0.58} L12 ${-height * 0.26} L1 ${-height * 0.24} L4 0 L-13 ${-height * 0.34} L-2 ${-height * 0.36} L-16 ${-height * 0.68} L-3 ${-height * 0.7}Z" fill="#fff6b0" ${outlineAttributes(5, '#7b45ea')}/>`;

/** Ellipse under a role's feet, in the colour of its camp. A triangle shows the walking direction. */
export const campMarker = (camp: 'own' | 'enemy'): string => {
  const isOwn = camp === 'own';
  const [light, dark] = isOwn ? ['#4fc3ff', '#1c57c4'] : ['#ff5a55', '#a3142f'];
  const direction = isOwn ? -1 : 1;
  return `
    <ellipse rx="25" ry="9.5" fill="${light}" fill-opacity=".42" stroke="${dark}" stroke-width="4.6"/>
    <ellipse rx="25" ry="9.5" fill="none" stroke="${light}" stroke-width="2.4"/>
    <path d="M-6 0 L0 7.5 L6 0Z" transform="translate(0 ${direction * 8.5}) scale(1 ${direction})" fill="${light}" stroke="${dark}" stroke-width="1.6" stroke-linejoin="round"/>`;
};
