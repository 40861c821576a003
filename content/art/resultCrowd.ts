// Crowds for the battle result: the player's heroes, or monsters.

import type { SvgImage } from '#screen/elements';
import { getDesign } from '../characters/designs';
import { drawPose } from '../characters/drawPose';
import { createSeededRandom, svgImage, transform } from './svg';

const CONFETTI_COLORS = ['#ff7565', '#ffd04a', '#58c6ff', '#83d84a', '#a87bff', '#ff9fc4'];

function confetti(): string {
  const random = createSeededRandom(21);
  return Array.from({ length: 60 }, () => {
    const [x, y, rotation] = [random() * 640, 6 + random() * 300, random() * 180];
    return `<rect x="-5" y="-3" width="${(8 + random() * 6).toFixed(1)}" height="${(5 + random() * 3).toFixed(1)}" rx="1.5" transform="translate(${x.toFixed(0)} ${y.toFixed(0)}) rotate(${rotation.toFixed(0)})" fill="${CONFETTI_COLORS[Math.floor(random() * 6)]}"/>`;
  }).join('');
}

const CHARACTERS: Record<'victory' | 'defeat', [character: string, x: number, size: number, time: number][]> =
  {
    victory: [
      ['bear', 166, 1.15, 0.1],
      ['rabbit', 474, 1.15, 0.2],
      ['fox', 320, 1.5, 0.3],
    ],
    defeat: [
      ['imp', 160, 1.15, 0.1],
      ['skeleton', 480, 1.15, 0.2],
      ['ogre', 320, 1.35, 0.3],
    ],
  };

/** 640 × 290. The panel below covers their feet. */
export function resultCrowd(result: keyof typeof CHARACTERS): SvgImage {
  const characters = CHARACTERS[result].map(([name, x, size, time]) =>
    transform(drawPose(getDesign(name), { clip: 'win', time }), { x, y: 266, scale: size }),
  );
  const confettiSvg = result === 'victory' ? confetti() : '';
  return svgImage(640, 290, confettiSvg + characters.join(''), { file: `fguibg/result/${result}.webp` });
}
