// Full-screen backgrounds.

import type { SvgImage } from '#screen/elements';
import { battlefield, FIELD_OVERSCAN } from '../battlefield';
import { BIOMES } from '../biomes';
import { BACKGROUND_OVERSCAN, LANDSCAPE_HEIGHT } from '../landscape';
import { menuWallpaper } from '../paw';
import { plazaView } from '../plaza';
import { svgImage } from '../svg';
import { HALLS, towerField } from '../towerField';

/**
 * The view starts above the screen by the overscan, so y = 0 remains the top of the normal screen.
 */
const lobby = svgImage(640, LANDSCAPE_HEIGHT, plazaView(), {
  topLeft: [0, -BACKGROUND_OVERSCAN],
  pixelRatio: 1.75,
  file: 'fguibg/lobby/lobby_bg.jpg',
});

/**
 * File numbers come from the position in this list, with biomes before halls. A biome added at the
 * end of BIOMES therefore takes the number of the first hall and moves all halls up by one.
 */
const battlefields = [
  ...Object.values(BIOMES).map(battlefield),
  ...HALLS.map((hall) => towerField(hall, -FIELD_OVERSCAN, 1136 + FIELD_OVERSCAN)),
].map((markup, i) =>
  svgImage(640, 1136 + 2 * FIELD_OVERSCAN, markup, {
    topLeft: [0, -FIELD_OVERSCAN],
    pixelRatio: 1.75,
    file: `img/battlebg/bg${i + 1}.jpg`,
  }),
);

const MENUS = ['furnace', 'medal'];
/**
 * `file` comes after the spread, so it replaces any file name that the wallpaper brings along.
 */
const menus = MENUS.map((name): SvgImage => ({ ...menuWallpaper(), file: `fguibg/${name}/BeiJing.png` }));

export default [lobby, ...battlefields, ...menus];
