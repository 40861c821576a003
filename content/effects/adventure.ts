// Effects of the adventure screens: selected cards, the tower's gate, and the tools of the mine.

import { smokeCloud } from '../art/effects';
import { drill } from '../art/iconDrawing';
import { emoji } from '../art/icons';
import { OUTLINE_COLOR, transform } from '../art/svg';
import type { FrameAnimation } from './types';

const formatNumber = (value: number): string => value.toFixed(2);
/** Path of a frame animation. Names are in pinyin, because the game loads the files by them. */
const framePath = (name: string): string => `ani/mc/${name}/${name}`;

/** Drawn at half the size of a card. The game enlarges the effect, which is blurred anyway. */
const HALF_CARD_SIZE = { width: 102, height: 192 };
/** Light that runs around the selected card. */
const selectedCard: FrameAnimation = {
  path: framePath('kapaixuanzhong'),
  size: [HALF_CARD_SIZE.width + 18, HALF_CARD_SIZE.height + 18],
  frameRate: 12,
  blendMode: 'add',
  clips: {
    kapaixuanzhong: {
      frames: 12,
      drawFrame: (progress) => {
        const { width, height } = HALF_CARD_SIZE;
        const halfPerimeter = width + height;
        const rectAttributes = `x="${-width / 2}" y="${-height / 2}" width="${width}" height="${height}" rx="14" fill="none"`;
        const glowOpacity = 0.45 + 0.25 * Math.sin(progress * Math.PI * 2);
        return `<rect ${rectAttributes} stroke="#ffb02e" stroke-width="9" stroke-opacity="${formatNumber(glowOpacity * 0.5)}"/>
          <rect ${rectAttributes} stroke="#ffe27a" stroke-width="4" stroke-opacity="${formatNumber(glowOpacity + 0.3)}"/>
          <rect ${rectAttributes} stroke="#ffffff" stroke-width="2.5" stroke-linecap="round" stroke-dasharray="65 ${halfPerimeter - 65}" stroke-dashoffset="${formatNumber(-progress * halfPerimeter)}"/>`;
      },
    },
  },
};

const SWIRL = 'M0 -8 C40 -30 66 6 46 34 C58 10 34 -8 6 4Z';
/** Violet light that rotates over the tower's gate. */
const towerGate: FrameAnimation = {
  path: framePath('shenyuan'),
  size: [170, 130],
  frameRate: 12,
  blendMode: 'add',
  clips: {
    shenyuan: {
      frames: 24,
      drawFrame: (progress) => {
        // In one loop, each swirl moves to the position of the next one with the same colour.
        const swirls = [0, 1, 2, 3, 4, 5].map(
          (i) =>
            `<path d="${SWIRL}" fill="${i % 2 ? '#c58bff' : '#7fd4ff'}" opacity=".42" transform="rotate(${formatNumber((i + progress * 2) * 60)})"/>`,
        );
        const sparks = [0, 1, 2, 3, 4].map((i) => {
          const sparkProgress = (progress + i / 5) % 1;
          return `<circle cx="${i * 24 - 48}" cy="${formatNumber(30 - sparkProgress * 84)}" r="${formatNumber(4 * Math.sin(sparkProgress * Math.PI))}" fill="#f3dcff"/>`;
        });
        return `<g transform="scale(1 .55)">${swirls.join('')}</g>${sparks.join('')}`;
      },
    },
  },
};

const SOIL_PARTICLES = [-80, -48, -14, 20, 55, 88].map((angle, i) => ({
  angle: (angle * Math.PI) / 180,
  size: 9 - (i % 3) * 2,
}));
/** Soil that is thrown up to `distance` px, and falls down again. */
const flyingSoil = (progress: number, distance: number): string =>
  SOIL_PARTICLES.map(({ angle, size }) => {
    const x = Math.sin(angle) * distance * progress;
    const y = -Math.cos(angle) * distance * progress + 90 * progress * progress;
    return `<rect x="${formatNumber(x - size)}" y="${formatNumber(y - size)}" width="${size * 2}" height="${size * 1.7}" rx="3" fill="#b9794a" stroke="${OUTLINE_COLOR}" stroke-width="3"
      opacity="${formatNumber(1 - progress ** 3)}" transform="rotate(${formatNumber(progress * 220)} ${formatNumber(x)} ${formatNumber(y)})"/>`;
  }).join('');

/** Times of the pickaxe's movement, as fractions of the clip. */
const LIFT_END = 0.55;
const STRIKE_DURATION = 0.16;
/** The pickaxe is lifted by 70°, strikes the ground, and throws up soil. */
const pickaxe: FrameAnimation = {
  path: framePath('gaozi'),
  size: [220, 220],
  frameRate: 30,
  clips: {
    gaozi: {
      frames: 14,
      drawFrame: (progress) => {
        const angle =
          progress < LIFT_END
            ? -70 * Math.sin((progress / LIFT_END) * Math.PI * 0.5)
            : -70 + 110 * Math.min(1, (progress - LIFT_END) / STRIKE_DURATION);
        const pickaxeSvg = `<g transform="translate(34 26) rotate(${formatNumber(angle)}) translate(-34 -34)">${emoji('pick', 92)}</g>`;
        return pickaxeSvg + (progress > 0.7 ? flyingSoil((progress - 0.7) / 0.3, 70) : '');
      },
    },
  },
};

/** Drill that shakes while it digs. */
const drilling: FrameAnimation = {
  path: framePath('zuantou'),
  size: [120, 150],
  frameRate: 30,
  clips: {
    zuantou: {
      frames: 6,
      drawFrame: (progress) =>
        `<g transform="translate(${formatNumber(2 * Math.sin(progress * Math.PI * 4))} 0)">${drill(progress)}</g>`,
    },
  },
};
/** Hole under the drill. */
const hole: FrameAnimation = {
  path: framePath('didong'),
  size: [140, 110],
  frameRate: 30,
  clips: {
    didong: {
      frames: 6,
      drawFrame: (
        progress,
      ) => `<ellipse rx="${formatNumber(34 + 10 * progress)}" ry="${formatNumber(13 + 4 * progress)}" fill="#3a2418" stroke="${OUTLINE_COLOR}" stroke-width="4"/>
        ${flyingSoil(0.2 + 0.5 * progress, 60)}`,
    },
  },
};

/** Flash and clouds of an explosion. */
function drawExplosion(progress: number): string {
  const spread = Math.sqrt(progress);
  const flashRadius = 105 * spread;
  const clouds = Array.from({ length: 8 }, (_, i) => {
    const angle = (i * Math.PI) / 4 + 0.3;
    return transform(smokeCloud(19, 'light'), {
      x: Math.cos(angle) * 70 * spread,
      y: Math.sin(angle) * 70 * spread,
      scale: 1.5 - progress,
    });
  });
  return `<g opacity="${formatNumber(1 - progress)}"><circle r="${formatNumber(flashRadius)}" fill="#ff8a3c" opacity=".55"/><circle r="${formatNumber(flashRadius * 0.72)}" fill="#ffd04a" opacity=".8"/>
          <circle r="${formatNumber(flashRadius * 0.4)}" fill="#fffbe0"/></g><g opacity="${formatNumber(1 - progress ** 2)}">${clouds.join('')}</g>`;
}
const FUSE_END = 0.4;
/** The fuse burns, then the bomb explodes. Drawn at half its size, because the mine scales it up. */
const bomb: FrameAnimation = {
  path: framePath('zhadan'),
  size: [230, 230],
  frameRate: 30,
  clips: {
    zhadan: {
      frames: 15,
      drawFrame: (progress) => {
        if (progress >= FUSE_END) return drawExplosion((progress - FUSE_END) / (1 - FUSE_END));
        return `<g transform="scale(${formatNumber(1 + 0.18 * Math.sin(progress * 40))})">${emoji('bomb', 46)}</g>`;
      },
    },
  },
};
/** Fragments of a tile that was dug up. */
const breakingSoil: FrameAnimation = {
  path: framePath('suilie'),
  size: [240, 240],
  frameRate: 30,
  clips: { suilie: { frames: 12, drawFrame: (progress) => flyingSoil(progress, 100) } },
};

export default {
  effects: [],
  frames: [selectedCard, towerGate, pickaxe, drilling, hole, bomb, breakingSoil],
};
