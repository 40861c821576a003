import { measureInBrowser } from '../browserPage';
import { ms, type Result } from '../result';
import type { ListResult, ScreenResult } from './page';

/** How long a screen of 300 objects takes to build. */
export async function benchScreens(isShort = false): Promise<Result[]> {
  const { objects, build, firstPicture, bare } = await measureInBrowser<[number], ScreenResult>(
    'ui',
    'measureScreens',
    isShort,
    isShort ? 2 : 60,
  );
  return [
    {
      what: `screen of ${objects} objects, built (first picture ${ms(firstPicture)} more)`,
      value: ms(build),
      baseline: `${ms(bare)} bare objects`,
      ratio: build / bare,
      goal: 'under 16 ms',
      good: build < 16,
    },
  ];
}

/** How a list of 10,000 rows scrolls, beside one that has just enough rows to scroll. */
export async function benchLists(isShort = false): Promise<Result[]> {
  const rows = isShort ? 100 : 10_000;
  const { long, short } = await measureInBrowser<[number], ListResult>('ui', 'measureLists', isShort, rows);
  return [
    {
      what: `list of ${rows} rows, cells made while it scrolls`,
      value: `${long.cells} cells`,
      baseline: `${long.visible} seen at once`,
      ratio: long.cells / long.visible,
      goal: 'two more than seen',
      good: long.cells <= long.visible + 2,
    },
    {
      what: `list of ${rows} rows, a scrolled step`,
      value: ms(long.step),
      baseline: `${ms(short.step)} with ${short.rows} rows`,
      ratio: long.step / short.step,
      goal: 'ratio up to 1.5',
      good: long.step / short.step <= 1.5,
    },
  ];
}
