import { partsOf } from '../../../content/characters/characterParts';
import { HEROES } from '../../../content/characters/designs';
import { skeletonOf } from '../../../content/characters/skeleton';
import type { SkeletonFile, SkinImage } from '../../../src/engine/anim/skeletonFormat';
import { measureInBrowser } from '../browserPage';
import { type BenchmarkResult, formatMs } from '../result';

const CHARACTER_COUNT = 300;
const FRAME_COUNT = 120;

/** Returns the skeleton of a hero with placeholder images. */
function createCharacter(): SkeletonFile {
  const slots = ['shadow', ...partsOf(HEROES[0]).map((part) => part.slot)];
  const createImage = (slot: string): [string, SkinImage] => [
    slot,
    { region: slot, bounds: [-12, -18, 24, 24] },
  ];
  return skeletonOf(HEROES[0], Object.fromEntries(slots.map(createImage)));
}

/** Compares 300 characters of the engine with plain sprites of the renderer. */
export async function benchCharacters(isSmokeTest = false): Promise<BenchmarkResult[]> {
  const scene = {
    file: createCharacter(),
    count: isSmokeTest ? 10 : CHARACTER_COUNT,
    frames: isSmokeTest ? 5 : FRAME_COUNT,
  };
  const { characters, parts, engineMs, spritesMs } = await measureInBrowser(
    'characters',
    isSmokeTest,
    (page) =>
      page.evaluate(({ file, count, frames }) => window.measureCharacters(file, count, frames), scene),
  );
  return [
    {
      label: `frame script time, ${characters} characters of ${parts} parts`,
      value: formatMs(engineMs),
      baseline: `${formatMs(spritesMs)} for plain sprites`,
      ratio: engineMs / spritesMs,
      limit: 'ratio up to 1.5',
      isMet: engineMs / spritesMs <= 1.5,
    },
  ];
}
