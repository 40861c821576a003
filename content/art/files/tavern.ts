// The tavern and its guests.

import type { SvgImage } from '#screen/elements';
import { getDesign } from '../../characters/designs';
import { portrait } from '../../characters/portrait';
import { barGuestSetting } from '../../tables/guests';
import { heroBackground } from '../../uiKit/frames';
import { emoji } from '../icons';
import { outlinedText } from '../outlinedText';
import { draw, OUTLINE_COLOR, svgImage, transform } from '../svg';

/** Names of the guests by character. They are part of the images, so that they can have outlines. */
const GUEST_NAMES: Record<string, string> = {
  dog: '忠犬老板',
  rabbit: '月兔信使',
  raccoon: '星狸学者',
  frog: '蛙蛙矿工',
  cat: '金猫骑士',
  polar: '霜原酒客',
  lion: '狮王陛下',
};
/**
 * Size of the backgrounds behind heroes, the same for each quality.
 */
const CELL_SIZE = { width: 112, height: 128 };

/**
 * Throws while the module loads if the table has a guest without a name here. Otherwise the image
 * would show "undefined" as its title.
 */
const nameOf = (guestId: string): string => {
  if (!GUEST_NAMES[guestId]) throw new Error(`the guest "${guestId}" has no name in GUEST_NAMES`);
  return GUEST_NAMES[guestId];
};

/** Portrait and name of each guest. */
const guests = barGuestSetting.flatMap(({ ani, nameArt, showIcon }): SvgImage[] => [
  portrait(getDesign(ani), 100, `img/barguest/${showIcon}.png`),
  svgImage(264, 46, outlinedText(nameOf(ani), { size: 34, fill: '#ffe27a', outlineWidth: 7.5 }), {
    topLeft: [-132, -23],
    file: `img/barguest/${nameArt}.png`,
  }),
]);
/**
 * The quality is both the input of the background and the number in its file name, so the list has
 * to start at 1.
 */
const backgrounds = [1, 2, 3, 4, 5, 6].map((quality) => ({
  ...heroBackground(quality, CELL_SIZE.width, CELL_SIZE.height),
  file: `img/bartender/quality_${quality}.png`,
}));

/**
 * The step of 3 in `drawShelf` reaches every drink only if their number isn't a multiple of 3.
 * With nine drinks, a shelf would show just three of them.
 */
const DRINK_ICONS = [
  'beer-mug',
  'honey-pot',
  'wine-glass',
  'tropical-drink',
  'teapot',
  'cup-with-straw',
  'sake',
];

/**
 * All that differs between the rooms. Everything else is derived from these values.
 */
interface Room {
  width: number;
  height: number;
  /** Y coordinate at which the floor starts. */
  floorY: number;
  /**
   * Upper edges of the boards. The position in the list is the row, which shifts the drinks.
   */
  shelfYs: number[];
}

/** Shelf with drinks. */
function drawShelf(width: number, y: number, row: number): string {
  // Row 0 shows the drinks 0, 3, 6, 2, 5, 1, 4, and row 1 starts at drink 2. Seven places for
  // seven drinks mean that each appears once per shelf.
  const drinks = Array.from({ length: 7 }, (_, i) => {
    // Steps of 3 and 2 mix the drinks, so that no shelf repeats another.
    const icon = DRINK_ICONS[(i * 3 + row * 2) % DRINK_ICONS.length];
    // The first and last drink are 62 px from the sides, with equal gaps between. In a room 640 px
    // wide, the gap is 516 / 6 = 86 px.
    return transform(emoji(icon, 46), { x: 62 + (i * (width - 124)) / 6, y: y - 25 });
  });
  return `${drinks.join('')}<rect x="20" y="${y}" width="${width - 40}" height="16" rx="5" fill="#c98a4e" stroke="${OUTLINE_COLOR}" stroke-width="3"/>
        <rect x="24" y="${y + 16}" width="${width - 48}" height="9" fill="#000" opacity=".18"/>`;
}

/** Round carpet in the centre of the floor. */
const carpet = (x: number, y: number, width: number): string =>
  `<ellipse cx="${x}" cy="${y}" rx="${width * 0.36}" ry="${width * 0.09}" fill="#b3304a"/>
      <ellipse cx="${x}" cy="${y}" rx="${width * 0.31}" ry="${width * 0.07}" fill="none" stroke="#ffd34d" stroke-width="4"/>`;

/** Draws wooden walls with shelves and lamps, and a floor with a carpet. */
function drawRoom({ width, height, floorY, shelfYs }: Room): string {
  // The wall fill covers the whole room, and the floor is painted over its lower part.
  return draw((defs) => {
    const wallGradient = defs.verticalGradient([
      [0, '#5a3422'],
      [0.6, '#8a5634'],
      [1, '#9c6640'],
    ]);
    // One gradient for both lamps. It ends with opacity 0, so that the light has no visible rim.
    const lampGlowGradient = defs.radialGradient([
      [0, '#ffe6a0', 0.75],
      [1, '#ffb04a', 0],
    ]);
    // Rounded up, so that the planks reach the right side of any width: 552 px give 9 lines, the
    // last at x = 512.
    const planks = Array.from(
      { length: Math.ceil(width / 64) },
      (_, i) => `<path d="M${i * 64} 0 V${floorY}" stroke="#4a2818" stroke-width="4" opacity=".5"/>`,
    );
    const shelves = shelfYs.map((y, row) => drawShelf(width, y, row));
    // Position and radius depend on the height of the wall, so the light fits both rooms. With a
    // floor at 760, the centre is at 228 and the radius is about 258.
    const drawLamp = (x: number): string =>
      `<circle cx="${x}" cy="${floorY * 0.3}" r="${floorY * 0.34}" fill="${lampGlowGradient}"/>`;
    // Floorboards become wider towards the viewer, for perspective.
    const floorBoards = Array.from(
      { length: 7 },
      (_, i) =>
        `<path d="M0 ${floorY + 14 + i * i * 10} H${width}" stroke="#5d3822" stroke-width="3" opacity=".45"/>`,
    );
    // Shelves come before the light, so that the lamps shine on the drinks. The strip comes after
    // the floor and hides the seam, from 10 px above it to 4 px below. In the low room, the
    // floorboards from the fourth on start at y = 318, below the image, and aren't seen.
    return `<rect width="${width}" height="${height}" fill="${wallGradient}"/>${planks.join('')}${shelves.join('')}
      ${drawLamp(width * 0.16)}${drawLamp(width * 0.84)}
      <rect y="${floorY}" width="${width}" height="${height - floorY}" fill="${defs.gradient('#b67a48', '#6e4328')}"/>${floorBoards.join('')}
      <rect y="${floorY - 10}" width="${width}" height="14" fill="#4a2818"/>
      ${carpet(width / 2, floorY + 70, width)}`;
  });
}

/**
 * The same drawing serves a full screen and a low banner. Boards 135 px apart leave enough space
 * for drinks of 46 px.
 */
export default [
  ...guests,
  ...backgrounds,
  svgImage(640, 1472, drawRoom({ width: 640, height: 1472, floorY: 760, shelfYs: [490, 625] }), {
    pixelRatio: 1.25,
    file: 'fguibg/bartender/QiShibj.jpg',
  }),
  svgImage(552, 300, drawRoom({ width: 552, height: 300, floorY: 214, shelfYs: [128] }), {
    pixelRatio: 1.5,
    file: 'fguibg/bartender/Favorbj.png',
  }),
] satisfies SvgImage[];
