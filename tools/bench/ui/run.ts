import { measureInBrowser } from '../browserPage';
import { ms, type Result } from '../result';
import type { ListResult, ScreenResult } from './page';

/** Time to build a screen with 300 objects. */
export async function benchScreens(isShort = false): Promise<Result[]> {
  const { objects, build, firstFrame, bare } = await measureInBrowser<[number], ScreenResult>(
    'ui',
    'measureScreens',
    isShort,
    isShort ? 2 : 60,
  );
  return [
    {
      label: `build time of a screen with ${objects} objects (first frame + ${ms(firstFrame)})`,
      value: ms(build),
      baseline: `${ms(bare)} for plain objects`,
      ratio: build / bare,
      limit: 'under 16 ms',
      isMet: build < 16,
    },
  ];
}

/** Scrolling of a list with 10,000 rows, compared with a short list. */
export async function benchLists(isShort = false): Promise<Result[]> {
  const rows = isShort ? 100 : 10_000;
  const { long, short } = await measureInBrowser<[number], ListResult>('ui', 'measureLists', isShort, rows);
  return [
    {
      label: `cells created while scrolling ${rows} rows`,
      value: `${long.cells} cells`,
      baseline: `${long.visible} visible`,
      ratio: long.cells / long.visible,
      limit: 'two more than visible',
      isMet: long.cells <= long.visible + 2,
    },
    {
      label: `scroll step, ${rows} rows`,
      value: ms(long.step),
      baseline: `${ms(short.step)} with ${short.rows} rows`,
      ratio: long.step / short.step,
      limit: 'ratio up to 1.5',
      isMet: long.step / short.step <= 1.5,
    },
  ];
}
