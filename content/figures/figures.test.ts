/*
 * Checks the roster through what finally gets built or drawn. All figures pass through their
 * skeletons and portraits, while a single one, the rabbit, stands in for the poses over time.
 * Where looks matter, the SVG is turned into pixels and only their alpha is read, so colours can
 * change freely. The last test is independent of drawing and covers the grades of heroes.
 */
import sharp from 'sharp';
import { expect, test } from 'vitest';
import { heroGrade } from '../../src/data/qualities';
import { picture } from '../art/svg';
import { drawPose } from './drawPose';
import { piecesOf } from './figurePieces';
import { portrait } from './portrait';
import { BOSSES, design, HEROES, MONSTERS } from './roster';
import { drawingsOf, skeletonOf } from './skeleton';

const ALL = [...HEROES, ...MONSTERS, ...BOSSES];

/** Share of the pixels that are drawn on at all. */
async function inked(svg: string): Promise<number> {
  const { data } = await sharp(Buffer.from(picture(200, 200, svg, { from: [-100, -150] }).svg))
    .resize(100, 100)
    .ensureAlpha()
    .raw()
    .toBuffer({ resolveWithObject: true });
  let count = 0;
  // Four bytes per pixel, the fourth is alpha. Faint pixels, up to 128, don't count.
  for (let i = 3; i < data.length; i += 4) if (data[i] > 128) count++;
  return count / (data.length / 4);
}

test('every figure can do what a role is asked for', () => {
  expect(new Set(ALL.map(({ id }) => id)).size).toBe(ALL.length);
  for (const figure of ALL) {
    const { bones, slots, clips } = skeletonOf(figure, {});
    expect(Object.keys(clips)).toEqual(
      expect.arrayContaining(['in', 'idle', 'walk', 'run', 'hit', 'die', 'win']),
    );
    const names = bones.map(({ name }) => name);
    // Parents have to come before their children in the list.
    bones.forEach(({ parent }, i) => {
      if (parent)
        expect(names.indexOf(parent), `${figure.id}: ${names[i]} hangs on ${parent}`).toBeLessThan(i);
    });
    const drawn = drawingsOf(figure, 1.5).map(({ name }) => name);
    expect(slots.map(({ name }) => name)).toEqual(drawn);
  }
});

test('a figure is seen standing, gone when it has fallen, and draws its arrow only for the shot', async () => {
  const rabbit = design('rabbit');
  const quiet = { shadow: false };
  expect(await inked(drawPose(rabbit, quiet))).toBeGreaterThan(0.08);
  expect(await inked(drawPose(rabbit, { ...quiet, clip: 'die', time: 1 }))).toBe(0);
  // n marks cut the text into n + 1 strings, hence the - 1.
  const pieces = (clip: string, time: number): number =>
    drawPose(rabbit, { ...quiet, clip, time }).split('transform="matrix').length - 1;
  const all = piecesOf(rabbit).length;
  // `shoot` shows the arrow from 0.13 to 0.49, so it is there at 0.3 and gone at 0.8.
  expect([pieces('idle', 0.3), pieces('shoot', 0.3), pieces('shoot', 0.8)]).toEqual([all - 1, all, all - 1]);
});

test('a portrait shows the whole hat', async () => {
  const cut = await Promise.all(
    ALL.map(async (figure) => {
      const { svg, size } = portrait(figure);
      const upperEdge = { left: 0, top: 0, width: size[0], height: 1 };
      const pixels = await sharp(Buffer.from(svg)).extract(upperEdge).ensureAlpha().raw().toBuffer();
      // Any ink in the top row means a cut hat. Figures that pass return an empty list, which
      // `flat` removes, so a failure names the culprits.
      return pixels.some((value, i) => i % 4 === 3 && value > 0) ? figure.id : [];
    }),
  );
  expect(cut.flat()).toEqual([]);
});

test('heroes rise through the qualities in sixteen steps', () => {
  // The samples include both ends of a quality: 7 is 5+0, 10 is 5+3, and 11 starts the next at
  // 6+0.
  const steps = [1, 2, 3, 4, 6, 7, 10, 11, 15, 16].map(heroGrade);
  expect(steps.map(({ quality, plus }) => `${quality}+${plus}`).join(' ')).toBe(
    '1+0 2+0 3+0 4+0 4+2 5+0 5+3 6+0 6+4 7+0',
  );
});
