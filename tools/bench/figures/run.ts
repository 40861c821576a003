import { piecesOf } from '../../../content/figures/figurePieces';
import { HEROES } from '../../../content/figures/roster';
import { skeletonOf } from '../../../content/figures/skeleton';
import type { Picture, SkeletonFile } from '../../../src/engine/anim/skeletonFormat';
import { measureInBrowser } from '../browserPage';
import { ms, type Result } from '../result';
import type { FiguresResult } from './page';

const FIGURES = 300;
const FRAMES = 120;

/** A figure of the game; what its pieces show doesn't matter here. */
function anyFigure(): SkeletonFile {
  const slots = ['shadow', ...piecesOf(HEROES[0]).map((piece) => piece.slot)];
  const picture = (slot: string): [string, Picture] => [slot, { region: slot, box: [-12, -18, 24, 24] }];
  return skeletonOf(HEROES[0], Object.fromEntries(slots.map(picture)));
}

/** 300 figures in the engine against the same pieces moved by the bare renderer. */
export async function benchFigures(isShort = false): Promise<Result[]> {
  const { figures, pieces, engineMs, spritesMs } = await measureInBrowser<unknown[], FiguresResult>(
    'figures',
    'measureFigures',
    isShort,
    anyFigure(),
    isShort ? 10 : FIGURES,
    isShort ? 5 : FRAMES,
  );
  return [
    {
      what: `${figures} figures of ${pieces} pieces, script of a frame`,
      value: ms(engineMs),
      baseline: `${ms(spritesMs)} bare sprites`,
      ratio: engineMs / spritesMs,
      goal: 'ratio up to 1.5',
      good: engineMs / spritesMs <= 1.5,
    },
  ];
}
