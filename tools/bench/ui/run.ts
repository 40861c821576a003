import { measureInBrowser } from '../browserPage';
import { type BenchmarkResult, formatMs } from '../result';

/** Time to build a screen with 300 objects, and to scroll a list with 10,000 rows, compared with a short list. */
export async function benchUI(isSmokeTest = false): Promise<BenchmarkResult[]> {
  const size = isSmokeTest ? { rounds: 2, rows: 100 } : { rounds: 60, rows: 10_000 };
  const { objects, sprites, buildMs, firstFrameMs, spritesMs, longList, shortList } = await measureInBrowser(
    'ui',
    isSmokeTest,
    (page) => page.evaluate(({ rounds, rows }) => window.measureUI(rounds, rows), size),
  );
  return [
    {
      label: `build time of a screen with ${objects} objects (first frame + ${formatMs(firstFrameMs)})`,
      value: formatMs(buildMs),
      baseline: `${formatMs(spritesMs)} for ${sprites} plain sprites`,
      ratio: buildMs / spritesMs,
      limit: 'ratio under 3',
      isMet: buildMs < spritesMs * 3,
    },
    {
      label: `cells created while scrolling ${longList.rows} rows`,
      value: `${longList.cells} cells`,
      baseline: `${longList.visible} visible`,
      ratio: longList.cells / longList.visible,
      limit: 'two more than visible',
      isMet: longList.cells <= longList.visible + 2,
    },
    {
      label: `scroll step, ${longList.rows} rows`,
      value: formatMs(longList.stepMs),
      baseline: `${formatMs(shortList.stepMs)} with ${shortList.rows} rows`,
      ratio: longList.stepMs / shortList.stepMs,
      limit: 'ratio up to 1.5',
      isMet: longList.stepMs / shortList.stepMs <= 1.5,
    },
  ];
}
