// Outpost map with its buildings, and the gates of the campaigns.

import type { SvgImage } from '#screen/elements';
import { menuEdge } from '../../uiKit/panels';
import { BACKGROUND_OVERSCAN } from '../landscape';
import { outlinedText } from '../outlinedText';
import { lockedDrawing, OUTPOST_DRAWINGS, type OutpostKind } from '../outposts';
import { bush, cloud, house, meadow, pine, tree } from '../scenery';
import { createSeededRandom, type DefsBuilder, draw, OUTLINE_COLOR, svgImage, transform } from '../svg';

/** Buildings of the map by file name. The last four names are pinyin initials, which the game also uses. */
const BUILDINGS: Record<string, [outpost: OutpostKind, name: string]> = {
  venture_1: ['bay', '藏宝海湾'],
  venture_2: ['darkTide', '暗潮秘境'],
  venture_3: ['forest', '低语森林'],
  venture_4: ['sawmill', '伐木场'],
  dlxg: ['research', '研究所'],
  smdx: ['mine', '矿洞'],
  ybyd: ['camp', '佣兵营地'],
  zz: ['tower', '战役'],
};
const BUILDING_SIZE: [number, number] = [184, 176];
const buildings = Object.entries(BUILDINGS).flatMap(([key, [outpost, name]]): SvgImage[] =>
  ['open', 'lock'].map((state) => {
    const drawing = OUTPOST_DRAWINGS[outpost]();
    const title = transform(outlinedText(name, { size: 24, outlineWidth: 6 }), { y: 30 });
    return svgImage(...BUILDING_SIZE, (state === 'open' ? drawing : lockedDrawing(drawing)) + title, {
      topLeft: [-92, -126],
      file: `img/adventure/${key}_${state}.png`,
    });
  }),
);
/** Images for the details of the four production sites. */
const detailImages = [1, 2, 3, 4].map((id) =>
  svgImage(184, 146, OUTPOST_DRAWINGS[BUILDINGS[`venture_${id}`][0]](), {
    topLeft: [-92, -124],
    file: `img/adventure/${id}.png`,
  }),
);

/** Roads between the buildings. */
const ROAD_PATH =
  'M112 300 Q210 330 320 300 T540 300 M320 300 Q330 400 200 520 Q330 590 452 530 Q420 400 320 300 M200 520 Q70 620 112 790 Q230 850 320 800 T540 780 Q600 640 452 530';
/** Lake with a beach in the top left corner. */
const drawLake = (defs: DefsBuilder): string => `
    <path d="M0 ${-BACKGROUND_OVERSCAN} H300 Q330 40 250 130 Q270 240 210 330 Q120 420 0 400Z" fill="#f3dd9a"/>
    <path d="M0 ${-BACKGROUND_OVERSCAN} H272 Q300 40 222 126 Q240 230 186 306 Q110 386 0 368Z" fill="#d6f6ff"/>
    <path d="M0 ${-BACKGROUND_OVERSCAN} H258 Q286 40 208 122 Q226 224 172 296 Q104 370 0 352Z" fill="${defs.gradient('#3f9df0', '#7fdcff')}"/>
    <g stroke="#fff" stroke-opacity=".6" stroke-width="4" stroke-linecap="round" fill="none">
      <path d="M30 120 q12 -8 24 0 t24 0 M150 60 q12 -8 24 0 t24 0 M20 330 q10 -7 20 0 t20 0 M60 -40 q12 -8 24 0 t24 0 M190 -90 q12 -8 24 0"/></g>`;
/** Dark rock with glowing cracks in the top right corner. */
const drawLavaLand = (defs: DefsBuilder): string => `
    <path d="M640 ${-BACKGROUND_OVERSCAN} H400 Q370 60 420 140 Q400 260 460 350 Q540 420 640 392Z" fill="#6a5488"/>
    <path d="M640 ${-BACKGROUND_OVERSCAN} H412 Q384 60 434 138 Q414 254 470 340 Q546 406 640 380Z" fill="${defs.gradient('#6b5391', '#a48cba')}"/>
    <g stroke="#ff8a3c" stroke-width="3.4" stroke-linecap="round" fill="none"><path d="M600 130 l-20 14 l6 16 l-18 12 M470 60 l18 10 l-4 16 M610 350 l-22 -8"/></g>`;
const roads = `
    <path d="${ROAD_PATH}" fill="none" stroke="#c9ac6a" stroke-width="36" stroke-linecap="round" stroke-linejoin="round"/>
    <path d="${ROAD_PATH}" fill="none" stroke="#f2e2b0" stroke-width="28" stroke-linecap="round" stroke-linejoin="round"/>`;
// Trees at both edges, alternately nearer and further away, in different sizes.
const pinesAtRightEdge = [420, 452, 520, 640, 700, 860, 930].map((y, i) =>
  pine(i % 2 ? 624 : 596, y, 0.66 + (i % 3) * 0.1),
);
const treesAtLeftEdge = [470, 560, 650, 900, 960].map((y, i) =>
  tree(i % 2 ? 18 : 44, y, 0.7 + (i % 2) * 0.15),
);
const drawMap = (): string => {
  const random = createSeededRandom(77);
  const lastY = 1136 + BACKGROUND_OVERSCAN;
  return draw(
    (defs) => `
    <rect y="${-BACKGROUND_OVERSCAN}" width="640" height="${lastY + BACKGROUND_OVERSCAN}" fill="${defs.gradient('#a9e470', '#6fb84a')}"/>${drawLake(defs)}${drawLavaLand(defs)}${roads}
    ${meadow(random, 90, { left: 0, right: 640, top: 430, bottom: lastY })}
    ${pinesAtRightEdge.join('')}
    ${treesAtLeftEdge.join('')}
    ${tree(330, 690, 0.7)}${pine(296, 676, 0.6)}${bush(362, 694, 0.6)}${bush(320, 930, 0.8)}${tree(240, 960, 0.8)}${bush(590, 1010, 1)}
    ${cloud(70, -60, 0.7, 0.9)}${cloud(560, -100, 0.7, 0.85)}${cloud(320, -130, 0.6, 0.8)}`,
  );
};
const mapBackground = svgImage(640, 1136 + 2 * BACKGROUND_OVERSCAN, drawMap(), {
  topLeft: [0, -BACKGROUND_OVERSCAN],
  pixelRatio: 1.75,
  file: 'fguibg/adventure/adventureBg.jpg',
});

const drawHills = (color: string, shadowColor: string): string =>
  `<path d="M0 -90 Q140 -170 300 -104 Q460 -180 600 -100 V0 H0Z" fill="${color}"/><path d="M0 -50 Q300 -110 600 -50 V0 H0Z" fill="${shadowColor}"/>`;
const nightSky = (): string => {
  const random = createSeededRandom(11);
  const stars = Array.from({ length: 60 }, () => {
    const [x, y, r] = [random() * 600, -330 - random() * 760, 1 + random() * 2.2];
    return `<circle cx="${x.toFixed(0)}" cy="${y.toFixed(0)}" r="${r.toFixed(1)}"/>`;
  });
  return `<g fill="#fff" opacity=".75">${stars.join('')}</g>
    <circle cx="486" cy="-610" r="62" fill="#ffe9b0"/>
    <g fill="#f2cf8a"><circle cx="466" cy="-626" r="13"/><circle cx="504" cy="-588" r="17"/><circle cx="508" cy="-638" r="7"/></g>`;
};
/** Strip of the campaign that isn't available yet. */
const lockedStrip = [
  `<rect x="0" y="0" width="594" height="52" rx="26" fill="${OUTLINE_COLOR}" />`,
  '<rect x="3" y="3" width="588" height="46" rx="23" fill="#8f88ac" />',
  '<rect x="3" y="5" width="588" height="44" rx="22" fill="#7a7399" />',
].join('');
/** Height of the image. Its origin is the bottom left corner, so that all y coordinates are negative. */
const CAMPAIGN_IMAGE_HEIGHT = 1100;
const campaignImages = [
  /** Current campaign: the enemy's castles at night. Its card shows the bottom of the image, as much as fits. */
  svgImage(
    600,
    CAMPAIGN_IMAGE_HEIGHT,
    draw((defs) => {
      const skyGradient = defs.verticalGradient([
        [0, '#1d1450'],
        [0.5, '#3a2a78'],
        [1, '#b07ad8'],
      ]);
      return `<rect y="${-CAMPAIGN_IMAGE_HEIGHT}" width="600" height="${CAMPAIGN_IMAGE_HEIGHT}" fill="${skyGradient}"/>
        ${nightSky()}<g transform="translate(0 -60) scale(1 1.5)">${drawHills('#6b5391', '#4a3670')}</g>
        <rect y="-61" width="600" height="61" fill="#4a3670"/>
        ${transform(house('enemy'), { x: 84, y: -346, scale: 0.8 })}${transform(house('enemy'), { x: 520, y: -334, scale: 0.7 })}
        ${transform(house('enemy'), { x: 300, y: -240, scale: 2.6 })}`;
    }),
    { topLeft: [0, -CAMPAIGN_IMAGE_HEIGHT], pixelRatio: 1.25, file: 'img/campaign/act_0.png' },
  ),
  /** Strip for a campaign that isn't available yet: "distant realms, coming soon". */
  svgImage(
    594,
    52,
    `${lockedStrip}
     ${transform(outlinedText('远方的国度', { size: 24, fill: '#e4e0f0', outlineWidth: 6 }), { x: 92, y: 26 })}
     ${transform(outlinedText('敬请期待', { size: 20, fill: '#cdc7de', outlineWidth: 5 }), { x: 528, y: 26 })}`,
    { pixelRatio: 1.25, file: 'img/campaign/act_1.png' },
  ),
];

/** Top and bottom edges for menus that load them as files. */
const menuEdges: SvgImage[] = [
  { ...menuEdge(62, 'top'), file: 'fguibg/common/topDi1.png' },
  { ...menuEdge(100, 'bottom'), file: 'fguibg/common/DiBuDi1.png' },
];

export default [
  ...buildings,
  ...detailImages,
  mapBackground,
  ...campaignImages,
  ...menuEdges,
] satisfies SvgImage[];
