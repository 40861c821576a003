// Effects of the adventure screens: selected cards, the tower's gate, and the tools of the mine.

import { puff } from '../art/effects';
import { emoji } from '../art/icons';
import { INK, place } from '../art/svg';
import { drill } from '../art/tools';
import type { FrameDesign } from './types';

const formatNumber = (value: number): string => value.toFixed(2);
const framePath = (name: string): string => `ani/mc/${name}/${name}`;

/** Half the size of a card. Soft light can be scaled up. */
const CARD_SIZE = { width: 102, height: 192 };
/** Light that runs around the selected card. */
const selectedCard: FrameDesign = {
  path: framePath('kapaixuanzhong'),
  size: [CARD_SIZE.width + 18, CARD_SIZE.height + 18],
  frameRate: 12,
  blendMode: 'add',
  clips: {
    kapaixuanzhong: {
      frames: 12,
      at: (t) => {
        const { width, height } = CARD_SIZE;
        const halfPerimeter = width + height;
        const rectAttributes = `x="${-width / 2}" y="${-height / 2}" width="${width}" height="${height}" rx="14" fill="none"`;
        const glow = 0.45 + 0.25 * Math.sin(t * Math.PI * 2);
        return `<rect ${rectAttributes} stroke="#ffb02e" stroke-width="9" stroke-opacity="${formatNumber(glow * 0.5)}"/>
          <rect ${rectAttributes} stroke="#ffe27a" stroke-width="4" stroke-opacity="${formatNumber(glow + 0.3)}"/>
          <rect ${rectAttributes} stroke="#ffffff" stroke-width="2.5" stroke-linecap="round" stroke-dasharray="65 ${halfPerimeter - 65}" stroke-dashoffset="${formatNumber(-t * halfPerimeter)}"/>`;
      },
    },
  },
};

const SWIRL = 'M0 -8 C40 -30 66 6 46 34 C58 10 34 -8 6 4Z';
/** Violet light that rotates over the tower's gate. */
const abyss: FrameDesign = {
  path: framePath('shenyuan'),
  size: [170, 130],
  frameRate: 12,
  blendMode: 'add',
  clips: {
    shenyuan: {
      frames: 24,
      at: (t) => {
        const arms = [0, 1, 2, 3, 4].map(
          (i) =>
            `<path d="${SWIRL}" fill="${i % 2 ? '#c58bff' : '#7fd4ff'}" opacity=".42" transform="rotate(${formatNumber(i * 72 + t * 72)})"/>`,
        );
        const sparks = [0, 1, 2, 3, 4].map((i) => {
          const at = (t + i / 5) % 1;
          return `<circle cx="${i * 24 - 48}" cy="${formatNumber(30 - at * 84)}" r="${formatNumber(4 * Math.sin(at * Math.PI))}" fill="#f3dcff"/>`;
        });
        return `<g transform="scale(1 .55)">${arms.join('')}</g>${sparks.join('')}`;
      },
    },
  },
};

const SOIL_PIECES = [-80, -48, -14, 20, 55, 88].map((angle, i) => ({
  angle: (angle * Math.PI) / 180,
  size: 9 - (i % 3) * 2,
}));
/** Soil that flies upwards. */
const flyingSoil = (t: number, reach: number, color = '#b9794a'): string =>
  SOIL_PIECES.map(({ angle, size }) => {
    const x = Math.sin(angle) * reach * t;
    const y = -Math.cos(angle) * reach * t + 90 * t * t;
    return `<rect x="${formatNumber(x - size)}" y="${formatNumber(y - size)}" width="${size * 2}" height="${size * 1.7}" rx="3" fill="${color}" stroke="${INK}" stroke-width="3"
      opacity="${formatNumber(1 - t ** 3)}" transform="rotate(${formatNumber(t * 220)} ${formatNumber(x)} ${formatNumber(y)})"/>`;
  }).join('');

const pickaxe: FrameDesign = {
  path: framePath('gaozi'),
  size: [220, 220],
  frameRate: 30,
  clips: {
    gaozi: {
      frames: 14,
      at: (t) => {
        const angle =
          t < 0.55 ? -70 * Math.sin((t / 0.55) * Math.PI * 0.5) : -70 + 110 * Math.min(1, (t - 0.55) / 0.16);
        const pickaxeSvg = `<g transform="translate(34 26) rotate(${formatNumber(angle)}) translate(-34 -34)">${emoji('pick', 92)}</g>`;
        return pickaxeSvg + (t > 0.7 ? flyingSoil((t - 0.7) / 0.3, 70) : '');
      },
    },
  },
};

const drilling: FrameDesign = {
  path: framePath('zuantou'),
  size: [120, 150],
  frameRate: 30,
  clips: {
    zuantou: {
      frames: 6,
      at: (t) => `<g transform="translate(${formatNumber(2 * Math.sin(t * Math.PI * 4))} 0)">${drill(t)}</g>`,
    },
  },
};
const hole: FrameDesign = {
  path: framePath('didong'),
  size: [140, 110],
  frameRate: 30,
  clips: {
    didong: {
      frames: 6,
      at: (
        t,
      ) => `<ellipse rx="${formatNumber(34 + 10 * t)}" ry="${formatNumber(13 + 4 * t)}" fill="#3a2418" stroke="${INK}" stroke-width="4"/>
        ${flyingSoil(0.2 + 0.5 * t, 60)}`,
    },
  },
};

/** Drawn at half its size, because the mine scales it up. */
const bomb: FrameDesign = {
  path: framePath('zhadan'),
  size: [230, 230],
  frameRate: 30,
  clips: {
    zhadan: {
      frames: 15,
      at: (t) => {
        if (t < 0.4)
          return `<g transform="scale(${formatNumber(1 + 0.18 * Math.sin(t * 40))})">${emoji('bomb', 46)}</g>`;
        const at = (t - 0.4) / 0.6;
        const flash = 105 * Math.sqrt(at);
        const clouds = Array.from({ length: 8 }, (_, i) => {
          const angle = (i * Math.PI) / 4 + 0.3;
          return place(puff(19, 'light'), {
            x: Math.cos(angle) * 70 * Math.sqrt(at),
            y: Math.sin(angle) * 70 * Math.sqrt(at),
            scale: 1.5 - at,
          });
        });
        return `<g opacity="${formatNumber(1 - at)}"><circle r="${formatNumber(flash)}" fill="#ff8a3c" opacity=".55"/><circle r="${formatNumber(flash * 0.72)}" fill="#ffd04a" opacity=".8"/>
          <circle r="${formatNumber(flash * 0.4)}" fill="#fffbe0"/></g><g opacity="${formatNumber(1 - at ** 2)}">${clouds.join('')}</g>`;
      },
    },
  },
};
const breaking: FrameDesign = {
  path: framePath('suilie'),
  size: [240, 240],
  frameRate: 30,
  clips: { suilie: { frames: 12, at: (t) => flyingSoil(t, 100) } },
};

export default { effects: [], frames: [selectedCard, abyss, pickaxe, drilling, hole, bomb, breaking] };
