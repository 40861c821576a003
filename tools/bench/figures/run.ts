import { piecesOf } from '../../../content/figures/figurePieces';
import { HEROES } from '../../../content/figures/roster';
import { skeletonOf } from '../../../content/figures/skeleton';
import type { Picture, SkeletonFile } from '../../../src/engine/anim/skeletonFormat';
import { measureInBrowser } from '../browserPage';
import { formatMs, type Result } from '../result';
import type { FiguresResult } from './page';

const FIGURE_COUNT = 300;
const FRAME_COUNT = 120;

/** Returns the skeleton of a hero with placeholder images. */
function createFigure(): SkeletonFile {
  const slots = ['shadow', ...piecesOf(HEROES[0]).map((piece) => piece.slot)];
  const picture = (slot: string): [string, Picture] => [slot, { region: slot, box: [-12, -18, 24, 24] }];
  return skeletonOf(HEROES[0], Object.fromEntries(slots.map(picture)));
}

/** Compares 300 figures of the engine with plain sprites of the renderer. */
export async function benchFigures(isSmokeTest = false): Promise<Result[]> {
  const { figures, pieces, engineMs, spritesMs } = await measureInBrowser<unknown[], FiguresResult>(
    'figures',
    'measureFigures',
    isSmokeTest,
    createFigure(),
    isSmokeTest ? 10 : FIGURE_COUNT,
    isSmokeTest ? 5 : FRAME_COUNT,
  );
  return [
    {
      label: `frame script time, ${figures} figures of ${pieces} parts`,
      value: formatMs(engineMs),
      baseline: `${formatMs(spritesMs)} for plain sprites`,
      ratio: engineMs / spritesMs,
      limit: 'ratio up to 1.5',
      isMet: engineMs / spritesMs <= 1.5,
    },
  ];
}
