// Backgrounds of the hero, castle and shop screens, and the buildings of the castle.

import type { SvgImage } from '#screen/elements';
import { buildingNames, careers, HOUSE } from '../../../src/data/careers';
import { battlefield } from '../battlefield';
import { BIOMES } from '../biomes';
import { camp } from '../camps';
import { DAY_PALETTE, landscape } from '../landscape';
import { rayFan } from '../light';
import { outlinedText } from '../outlinedText';
import { bush, house, tree } from '../scenery';
import { draw, svgImage, transform } from '../svg';

/** Lower than the usual 2, because full-screen images take much memory. */
const BACKGROUND_PIXEL_RATIO = 1.25;

/** Lawn of the formation screen. */
const formationLawn = svgImage(640, 470, battlefield(BIOMES.meadow), {
  topLeft: [0, 300],
  pixelRatio: BACKGROUND_PIXEL_RATIO,
  file: 'fguibg/hero/YingXiongBeiJing.png',
});

/** Round pedestal for a hero at the top of a popup. */
const heroPedestal = (name: string, top: string, bottom: string): SvgImage =>
  svgImage(
    552,
    300,
    draw((defs) => {
      const clipPath = defs.clipPath('<path d="M20 0 H532 Q552 0 552 20 V300 H0 V20 Q0 0 20 0Z"/>');
      return `<g clip-path="${clipPath}"><rect width="552" height="300" fill="${defs.gradient(top, bottom)}"/>
        <g transform="translate(276 170)" fill="#fff" opacity=".16">${rayFan(500, 14)}</g>
        <ellipse cx="276" cy="288" rx="240" ry="56" fill="#b99c68"/><ellipse cx="276" cy="282" rx="240" ry="54" fill="#f2e2b8"/>
        <ellipse cx="276" cy="280" rx="170" ry="34" fill="#e6d09a"/></g>`;
    }),
    { pixelRatio: 1.5, file: `fguibg/hero/${name}.png` },
  );

/** Hills with space for six buildings. */
const castleHills = svgImage(
  640,
  1472,
  landscape({
    palette: DAY_PALETTE,
    horizon: 250,
    sun: [520, 130],
    clouds: [
      [110, 170, 0.7, 0.9],
      [420, 90, 0.6, 0.9],
    ],
    drawForeground: (_defs, drawHill) =>
      drawHill('M0 300 Q160 240 330 262 Q500 240 640 300 V1304 H0Z', '#9bdc60', '#6fbb46'),
  }),
  { topLeft: [0, -168], pixelRatio: BACKGROUND_PIXEL_RATIO, file: 'fguibg/castle/ChengBaobj.png' },
);

/** Background for the card of a building in the castle: a meadow in a golden frame, with an outline and a shadow. */
const buildingCardBackground = (
  name: string,
  skyColors: [string, string],
  grassColors: [string, string],
): SvgImage => {
  const [width, height] = [300, 284];
  const markup = draw((defs) => {
    const shadow = `<rect y="5" width="${width}" height="${height - 5}" rx="26" fill="#140a28" opacity=".3"/>`;
    const outline = `<rect width="${width}" height="${height - 5}" rx="26" fill="#2b1a3c"/>`;
    const goldGradient = defs.gradient('#ffe98a', '#e58a12');
    const frame = `<rect x="4" y="4" width="${width - 8}" height="${height - 13}" rx="22" fill="${goldGradient}"/>`;
    const sky = `<rect width="${width}" height="${height}" fill="${defs.gradient(...skyColors)}"/>`;
    const hills = `<path d="M0 150 Q80 116 160 136 Q240 116 ${width} 146 V${height} H0Z" fill="${defs.gradient(...grassColors)}"/>`;
    const plants = tree(40, 158, 0.5) + tree(264, 160, 0.55) + bush(24, 206, 0.7) + bush(280, 208, 0.7);
    const insideFrame = defs.clipPath(
      `<rect x="8" y="8" width="${width - 16}" height="${height - 20}" rx="18"/>`,
    );
    return `${shadow}${outline}${frame}<g clip-path="${insideFrame}">${sky}${hills}${plants}</g>`;
  });
  return svgImage(width, height, markup, { file: `img/castle/${name}.png` });
};

/** Creates the images of a building, small and large, and of its name, on the castle screen and as a title. */
function buildingImages(id: number, building: string, name: string): SvgImage[] {
  const nameImage = (file: string, size: number, outlineColor?: string): SvgImage =>
    svgImage(264, 46, outlinedText(name, { size, outlineColor, outlineWidth: size * 0.22 }), {
      topLeft: [-132, -23],
      file: `img/castle/${file}.png`,
    });
  return [
    svgImage(210, 200, transform(building, { x: 105, y: 187 }), {
      file: `img/castle/buildings_s${id}.png`,
    }),
    svgImage(320, 304, transform(building, { x: 160, y: 280, scale: 1.5 }), {
      file: `img/castle/buildings_${id}.png`,
    }),
    nameImage(`name_${id}`, 27),
    nameImage(`title_${id}`, 34, '#6f0f28'),
  ];
}

/** Full background of the shop, despite its file name: a wooden wall with a striped awning at the top. */
const shopBackground = svgImage(
  640,
  1472,
  draw((defs) => {
    const woodGradient = defs.verticalGradient([
      [0, '#7a4a2c'],
      [0.3, '#9a6238'],
      [1, '#6b3b2a'],
    ]);
    const wall = `<rect width="640" height="1472" fill="${woodGradient}"/>`;
    const gaps = Array.from(
      { length: 12 },
      (_, i) => `<path d="M0 ${i * 130} H640" stroke="#4f2a1c" stroke-width="4" opacity=".35"/>`,
    );
    const awningStripes = Array.from({ length: 10 }, (_, i) => {
      const x = i * 64;
      return `<path d="M${x} 150 H${x + 64} V336 Q${x + 32} 366 ${x} 336Z" fill="${i % 2 ? '#fffaf0' : '#f0604e'}" stroke="#2b1a3c" stroke-width="3"/>`;
    });
    const awningTop = '<rect width="640" height="152" fill="#a31c38"/>';
    const shadowBelowTop = '<rect y="150" width="640" height="26" fill="#2b1a3c" opacity=".18"/>';
    return `${wall}${gaps.join('')}${awningTop}${awningStripes.join('')}${shadowBelowTop}`;
  }),
  { pixelRatio: BACKGROUND_PIXEL_RATIO, file: 'fguibg/shop/banner.png' },
);

export default [
  formationLawn,
  heroPedestal('YingXiongXiangQingbj', '#8fd2ff', '#4b6fe0'), // Hero details.
  heroPedestal('YingXiongJinJiebj', '#e3a1ff', '#6a35d6'), // Upgrade of a hero.
  castleHills,
  buildingCardBackground('banner_0', ['#8fd2ff', '#e6f7ff'], ['#9bdc60', '#63ad40']),
  buildingCardBackground('banner_1', ['#ffb38a', '#ffe9b0'], ['#b9e06a', '#74b23e']),
  ...careers.flatMap((id) => buildingImages(id, camp(id), buildingNames[id])),
  // `buildingNames` has a shorter word for the house, "base".
  ...buildingImages(HOUSE, house('own'), '爪爪大屋'),
  shopBackground,
] satisfies SvgImage[];
