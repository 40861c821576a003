import sharp from 'sharp';
import { expect, test } from 'vitest';
import { heroGrade } from '../../src/data/qualities';
import { svgImage } from '../art/svg';
import { partsOf } from './characterParts';
import { BOSSES, getDesign, HEROES, MONSTERS } from './designs';
import { drawPose } from './drawPose';
import { portrait } from './portrait';
import { drawingsOf, skeletonOf } from './skeleton';

const ALL_CHARACTERS = [...HEROES, ...MONSTERS, ...BOSSES];

/** Returns the fraction of pixels that aren't transparent. */
async function opaqueFraction(svg: string): Promise<number> {
  const { data } = await sharp(Buffer.from(svgImage(200, 200, svg, { topLeft: [-100, -150] }).svg))
    .resize(100, 100)
    .ensureAlpha()
    .raw()
    .toBuffer({ resolveWithObject: true });
  let count = 0;
  for (let i = 3; i < data.length; i += 4) if (data[i] > 128) count++;
  return count / (data.length / 4);
}

test('every character has the clips that roles play', () => {
  expect(new Set(ALL_CHARACTERS.map(({ id }) => id)).size).toBe(ALL_CHARACTERS.length);
  for (const character of ALL_CHARACTERS) {
    const { bones, slots, clips } = skeletonOf(character, {});
    expect(Object.keys(clips)).toEqual(
      expect.arrayContaining(['in', 'idle', 'walk', 'run', 'hit', 'die', 'win']),
    );
    const names = bones.map(({ name }) => name);
    bones.forEach(({ parent }, i) => {
      if (parent)
        expect(
          names.indexOf(parent),
          `${character.id}: ${names[i]} must come after its parent ${parent}`,
        ).toBeLessThan(i);
    });
    const drawingNames = drawingsOf(character, 1.5).map(({ name }) => name);
    expect(slots.map(({ name }) => name)).toEqual(drawingNames);
  }
});

test('a character is visible when idle, invisible after dying, and shows its arrow only while shooting', async () => {
  const rabbit = getDesign('rabbit');
  const withoutShadow = { hasShadow: false };
  expect(await opaqueFraction(drawPose(rabbit, withoutShadow))).toBeGreaterThan(0.08);
  expect(await opaqueFraction(drawPose(rabbit, { ...withoutShadow, clip: 'die', time: 1 }))).toBe(0);
  const countParts = (clip: string, time: number): number =>
    drawPose(rabbit, { ...withoutShadow, clip, time }).split('transform="matrix').length - 1;
  const partCount = partsOf(rabbit).length;
  expect([countParts('idle', 0.3), countParts('shoot', 0.3), countParts('shoot', 0.8)]).toEqual([
    partCount - 1,
    partCount,
    partCount - 1,
  ]);
});

test('portraits contain the whole hat', async () => {
  const clippedCharacters = await Promise.all(
    ALL_CHARACTERS.map(async (character) => {
      const { svg, size } = portrait(character);
      const topRow = { left: 0, top: 0, width: size[0], height: 1 };
      const pixels = await sharp(Buffer.from(svg)).extract(topRow).ensureAlpha().raw().toBuffer();
      return pixels.some((value, i) => i % 4 === 3 && value > 0) ? character.id : [];
    }),
  );
  expect(clippedCharacters.flat()).toEqual([]);
});

test('heroes have sixteen grades in seven qualities', () => {
  const grades = [1, 2, 3, 4, 6, 7, 10, 11, 15, 16].map(heroGrade);
  expect(grades.map(({ quality, subgrade }) => `${quality}+${subgrade}`).join(' ')).toBe(
    '1+0 2+0 3+0 4+0 4+2 5+0 5+3 6+0 6+4 7+0',
  );
});
