// Icons of everything that players can own, by the icon names of the tables.

import type { SvgImage } from '#screen/elements';
import { profilePictureOf } from '../../../src/data/items';
import { portrait } from '../../characters/portrait';
import { equipItems, gemItems } from '../../tables/equipment';
import {
  basicCurrency,
  basicItems,
  buffItems,
  fashionBasicSetting,
  headFrameItems,
  headItems,
  randomItems,
} from '../../tables/items';
import { forgeSetting } from '../../tables/research';
import { characterOf } from '../../world/characters';
import { heroes } from '../../world/heroes';
import { iconDrawing } from '../iconDrawing';
import { emoji } from '../icons';
import { PAW } from '../paw';
import { draw, OUTLINE_COLOR, svgImage, transform } from '../svg';
import { coin } from '../treasure';

const ICON_SIZES = { small: 44, middle: 84, big: 128 };
const sizes = Object.entries(ICON_SIZES);

/** Draws the icon of a material. Gold coins have their own drawing. */
const createIcon = (name: string, size: number, file: string): SvgImage => {
  const markup =
    name === 'coin' ? transform(coin(), { scale: (size * 0.9) / 37 }) : iconDrawing(name, size * 0.84);
  return svgImage(size, size, markup, { topLeft: [-size / 2, -size / 2], file });
};
const uniqueIcons = (rows: { icon: string }[]): string[] => [...new Set(rows.map((row) => row.icon))];

const currencyAndItemIcons = [
  { folder: 'gold', rows: basicCurrency },
  { folder: 'basic', rows: basicItems },
  { folder: 'randomitems', rows: randomItems },
  { folder: 'buffItems', rows: buffItems },
].flatMap(({ folder, rows }) =>
  uniqueIcons(rows).flatMap((name) =>
    sizes.map(([size, pixels]) => createIcon(name, pixels, `img/material/${folder}/${size}/${name}.png`)),
  ),
);
const equipmentIcons = [
  { folder: 'equip', rows: equipItems },
  { folder: 'gem', rows: gemItems },
].flatMap(({ folder, rows }) =>
  uniqueIcons(rows).map((name) =>
    createIcon(name, ICON_SIZES.middle, `img/material/${folder}/middle/${name}.png`),
  ),
);

/** ID of the default profile picture, a lion without a hat. */
const DEFAULT_PROFILE_PICTURE_ID = 101;
const profilePictures = headItems.flatMap(({ id }) => {
  // All other profile pictures show a hero.
  const character =
    id === DEFAULT_PROFILE_PICTURE_ID
      ? { ...characterOf('lion'), hat: undefined }
      : characterOf(heroes.find((hero) => profilePictureOf(hero.id) === id)!.avatar);
  return sizes.map(([size, pixels]) => portrait(character, pixels, `img/material/head/${size}/${id}.png`));
});
const costumeIcons = fashionBasicSetting.flatMap(({ id, avatar }) =>
  (['small', 'middle'] as const).map((size) =>
    portrait(characterOf(avatar), ICON_SIZES[size], `img/material/fashionicon/${size}/${id}.png`),
  ),
);

const PAW_ORNAMENT = [-1, 1]
  .map((side) =>
    transform(
      `<g fill="#fff1d6" stroke="${OUTLINE_COLOR}" stroke-width="5" stroke-linejoin="round" paint-order="stroke">${PAW}</g>`,
      { x: 35 * side, y: 35, rotation: -18 * side, scale: 1.5 },
    ),
  )
  .join('');
const frameOrnament = (name: string): string => transform(emoji(name, 27, { outlineWidth: 2.4 }), { y: -34 });
/** Metal colours and ornament of each frame. */
const HEAD_FRAME_STYLES: Record<number, [light: string, dark: string, ornament?: string]> = {
  101: ['#d9a46a', '#8a5a34'],
  201: ['#ffc2a8', '#d0705a', PAW_ORNAMENT],
  202: ['#9ee07a', '#3f8f4a', frameOrnament('four-leaf-clover')],
  203: ['#f2f7ff', '#8fa3c7', frameOrnament('crossed-swords')],
  204: ['#ffe680', '#d98a1f', frameOrnament('crown')],
  205: ['#ff9d8a', '#c03a4a', frameOrnament('skull')],
  206: ['#c9a2ff', '#6a3fd0', frameOrnament('gem-stone')],
};
const headFrames = headFrameItems.flatMap(({ id }) =>
  sizes.map(([size, pixels]) => {
    const drawBorder = (width: number, stroke: string): string =>
      `<rect x="-41" y="-41" width="82" height="82" rx="20" fill="none" stroke="${stroke}" stroke-width="${width}"/>`;
    const scale = pixels / 100;
    if (!HEAD_FRAME_STYLES[id]) throw new Error(`frame ${id} needs its colours in HEAD_FRAME_STYLES`);
    const [light, dark, ornament = ''] = HEAD_FRAME_STYLES[id];
    const frameSvg = draw(
      (defs) => drawBorder(13, OUTLINE_COLOR) + drawBorder(8, defs.gradient(light, dark)) + ornament,
    );
    return svgImage(pixels, pixels, `<g transform="scale(${scale})">${frameSvg}</g>`, {
      topLeft: [-pixels / 2, -pixels / 2],
      file: `img/material/headframe/${size}/${id}.png`,
    });
  }),
);

const researchIcons = [
  ...uniqueIcons(forgeSetting).map((name) => createIcon(name, 80, `img/furnace/${name}.png`)),
  createIcon('test-tube', 80, 'img/furnace/1.png'),
  svgImage(80, 80, `<rect width="80" height="80" rx="16" fill="${OUTLINE_COLOR}" opacity=".6"/>`, {
    file: 'img/furnace/blackMask.png',
  }),
];

export default [
  ...currencyAndItemIcons,
  ...equipmentIcons,
  ...profilePictures,
  ...costumeIcons,
  ...headFrames,
  ...researchIcons,
];
