// Top bar of the lobby with the player, and bottom bar with the six main tabs.

import {
  Component,
  DynamicImage,
  Image,
  ImageItem,
  Instance,
  List,
  StateController,
  Text,
} from '#screen/elements';
import { emoji } from '../../art/icons';
import { outlinedText } from '../../art/outlinedText';
import { draw, OUTLINE_COLOR, svgImage, transform } from '../../art/svg';
import { BUTTON_COLORS } from '../../uiKit/palette';
import { style } from '../../uiKit/text';
import { NotificationBadge } from '../common/components';

/** Extra height of both bars beyond the standard 1136 px, because tall phones show more. */
export const BAR_OVERSCAN = 110;

const barGradient = svgImage(
  16,
  260,
  draw((defs) => {
    const gradient = defs.verticalGradient([
      [0, '#1f1747', 0.8],
      [0.5, '#1f1747', 0.55],
      [1, '#1f1747', 0],
    ]);
    return `<rect width="16" height="260" fill="${gradient}"/>`;
  }),
  { pixelRatio: 1 },
);

/** Background of the player's data, on all pages except the first one. */
export const playerBackground = svgImage(
  648,
  100 + BAR_OVERSCAN,
  draw(
    (defs) => `
    <rect x="0" y="0" width="648" height="${100 + BAR_OVERSCAN}" rx="20" fill="${OUTLINE_COLOR}" />
    <rect x="4" y="0" width="640" height="${96 + BAR_OVERSCAN}" rx="16" fill="#1a1440" />
    <rect x="4" y="0" width="640" height="${91 + BAR_OVERSCAN}" rx="16" fill="${defs.gradient('#4a4299', '#2f2872')}" />`,
  ),
);

const topBar = (
  <Component name="LobbyTopComp" id="dsu02h" size={[640, 98]} blocksTouches={false}>
    <DynamicImage
      name="loader_bg"
      url={barGradient}
      position={[0, -BAR_OVERSCAN]}
      size={[640, 260]}
      fit="fill"
      touchable={false}
    />
    <Instance name="comp_head" is="Common/C_HeadFrameComp" position={[8, 8]} />
    <Text
      name="txt_name"
      {...style.name}
      valign="middle"
      position={[100, 8]}
      size={[146, 34]}
      autoSize="shrink"
    />
    <Instance name="comp_power" is="Common/C_PowerNum" position={[252, 8]} />
    <Instance name="comp_money1" is="Common/C_PropertyNumComp" position={[104, 50]} size={[168, 38]} />
    <Instance name="comp_money2" is="Common/C_PropertyNumComp" position={[284, 50]} size={[168, 38]} />
    <Instance name="comp_money3" is="Common/C_PropertyNumComp" position={[464, 50]} size={[168, 38]} />
  </Component>
);

/** `id` is the ID of the feature. */
const MAIN_TABS: [id: number, icon: string, name: string][] = [
  [400, 'shopping-bags', '商店'],
  [200, 'fox', '英雄'],
  [350, 'shield', '角色'],
  [10000, 'crossed-swords', '挑战'],
  [300, 'castle', '城堡'],
  [500, 'world-map', '冒险'],
];
const LOCKED_COLORS = { saturation: 0.1, lightness: -0.06 };
const TAB_WIDTH = 105;
const TAB_HEIGHT = 136;
/** Wider than the tab, because the selected one overlaps its neighbours. */
const TAB_IMAGE_WIDTH = TAB_WIDTH + 10;
const tabImage = (markup: string) => svgImage(TAB_IMAGE_WIDTH, TAB_HEIGHT, markup);

/** Images of the six main tabs: selected (`_S`), unlocked (`_B`) and locked (`_G`). */
const icons = MAIN_TABS.map(([id, icon, name]) => {
  const selectedText = outlinedText(name, {
    size: 28,
    outlineColor: BUTTON_COLORS.primary.outline,
    outlineWidth: 6.5,
  });
  const selected = transform(emoji(icon, 80), { x: 57, y: 42 }) + transform(selectedText, { x: 57, y: 100 });

  const unlockedText = outlinedText(name, { size: 23, outlineWidth: 5.5 });
  const unlocked = transform(emoji(icon, 58), { x: 57, y: 62 }) + transform(unlockedText, { x: 57, y: 106 });

  const lockedText = outlinedText(name, { size: 23, fill: '#bdb6d6', outlineWidth: 5.5 });
  const locked = `${transform(emoji(icon, 56, { recolor: LOCKED_COLORS }), { x: 57, y: 62, opacity: 0.75 })}
      ${transform(emoji('locked', 30), { x: 78, y: 76 })}${transform(lockedText, { x: 57, y: 106 })}`;

  return [
    <ImageItem name={`${id}_S`} image={tabImage(selected)} />,
    <ImageItem name={`${id}_B`} image={tabImage(unlocked)} />,
    <ImageItem name={`${id}_G`} image={tabImage(locked)} />,
  ];
});

/** The shapes in these two images are higher than the image, which hides their round bottom corners. */
const barBackground = svgImage(
  648,
  114 + BAR_OVERSCAN,
  draw((defs) => {
    const height = 160 + BAR_OVERSCAN;
    const gradient = defs.verticalGradient([
      [0, '#6b69dd'],
      [0.18, '#37329a'],
      [0.5, '#241e6a'],
    ]);
    const separators = [1, 2, 3, 4, 5].map(
      (i) =>
        `<rect x="${8 + i * TAB_WIDTH}" y="24" width="3" height="68" rx="1.5" fill="#1f1a5e" opacity=".6"/>`,
    );
    const outline = `<rect x="0" y="0" width="648" height="${height}" rx="26" fill="${OUTLINE_COLOR}" />`;
    const topEdge = `<rect x="4" y="4" width="640" height="${height}" rx="22" fill="#b9b8f7" />`;
    return `
    ${outline}${topEdge}
    <rect x="4" y="7" width="640" height="${height}" rx="21" fill="${gradient}" />
    ${separators.join('')}`;
  }),
);
const selectedTab = svgImage(
  TAB_IMAGE_WIDTH,
  TAB_HEIGHT + BAR_OVERSCAN,
  draw((defs) => {
    const height = 180 + BAR_OVERSCAN;
    const gradient = defs.verticalGradient([
      [0, '#ffe98a'],
      [0.45, '#ffa51f'],
      [1, '#ffa51f'],
    ]);
    const outline = `<rect x="0" y="0" width="${TAB_IMAGE_WIDTH}" height="${height}" rx="26" fill="${OUTLINE_COLOR}" />`;
    const topEdge = `<rect x="4" y="4" width="${TAB_IMAGE_WIDTH - 8}" height="${height}" rx="22" fill="#fffbe0" />`;
    return `
    ${outline}${topEdge}
    <rect x="4" y="7" width="${TAB_IMAGE_WIDTH - 8}" height="${height}" rx="21" fill="${gradient}" />`;
  }),
);

const bottomBar = [
  icons,
  <Component
    name="LobbyBottomButton"
    id="f6lk53"
    size={[TAB_WIDTH, TAB_HEIGHT]}
    button={{ mode: 'radio', pressEffect: 'none' }}
  >
    <StateController name="button" states={['up', 'down']} />
    <Image name="img_btn" src={selectedTab} position={[-5, 0]} show={{ button: ['down'] }} />
    <DynamicImage name="icon" position={[-5, 0]} size={[TAB_IMAGE_WIDTH, TAB_HEIGHT]} fit="none" />
    <NotificationBadge corner={[88, 38]} />
  </Component>,
  <Component name="LobbyBottomComp" id="dsu02p" size={[640, TAB_HEIGHT]} blocksTouches={false}>
    <DynamicImage
      name="loader_bg"
      url={barBackground}
      position={[-4, 22]}
      size={[648, 114 + BAR_OVERSCAN]}
      fit="fill"
    />
    <List
      name="group_menu"
      item="LobbyBottomButton"
      layout="row"
      selection="single"
      position={[5, 0]}
      size={[MAIN_TABS.length * TAB_WIDTH, TAB_HEIGHT]}
    />
  </Component>,
];

export const bars = [topBar, bottomBar];
