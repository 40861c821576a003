// Medals of all ranks. The game writes the number on them.

import type { SvgImage } from '#screen/elements';
import { medalBasicSetting } from '../../tables/tasks';
import { QUALITIES } from '../../uiKit/palette';
import { draw, OUTLINE_COLOR, svgImage } from '../svg';

/**
 * Shared by the ribbons and the star. The two circles set their own stroke or have none.
 */
const line = `stroke="${OUTLINE_COLOR}" stroke-width="6" stroke-linejoin="round"`;
const POINT_COUNT = 14;

/**
 * `type` has to be 0 or more: only the upper end is clamped, so higher types reuse the last
 * palette entry.
 */
const medal = (type: number): string => {
  const { frame, fill } = QUALITIES[Math.min(type, QUALITIES.length - 1)]!;
  // Even corners are 92 from the centre, odd ones 76. Each step turns by half a point, so 28 steps
  // close the circle. Corner 0 has angle 0 and lands at 110 36, straight above the centre.
  const star = Array.from({ length: POINT_COUNT * 2 }, (_, i) => {
    const angle = (i / POINT_COUNT) * Math.PI;
    const distance = i % 2 ? 76 : 92;
    return `${(110 + Math.sin(angle) * distance).toFixed(1)} ${(128 - Math.cos(angle) * distance).toFixed(1)}`;
  });
  return draw(
    (defs) => `
    <path d="M46 4 H96 L122 74 L74 88Z" fill="${defs.gradient('#ff8474', '#b3203c')}" ${line}/>
    <path d="M174 4 H124 L98 74 L146 88Z" fill="${defs.gradient('#ff6a5e', '#9c1a3a')}" ${line}/>
    <path d="M${star.join(' L')}Z" fill="${defs.gradient(frame.light, frame.dark)}" ${line}/>
    <circle cx="110" cy="128" r="60" fill="${defs.gradient('#fffbe0', frame.light)}" stroke="${OUTLINE_COLOR}" stroke-width="4"/>
    <circle cx="110" cy="128" r="50" fill="${defs.gradient(fill.light, fill.dark)}"/>
    <path d="M70 112 Q82 84 112 82" fill="none" stroke="#fff" stroke-opacity=".7" stroke-width="7" stroke-linecap="round"/>`,
  );
};

/**
 * Types become numbers before they enter the set, so that "1" and 1 count as the same medal and no
 * file is produced twice.
 */
export default [...new Set(medalBasicSetting.map(({ type }) => Number(type)))].map((type) =>
  svgImage(220, 226, medal(type), { file: `img/medal/medal_${type}.png` }),
) satisfies SvgImage[];
