// Mine: the grid to dig for ores and treasures, the tools, and a visitor.

import {
  Component,
  DynamicImage,
  Group,
  Image,
  ImageItem,
  Instance,
  Package,
  RichText,
  Shape,
  StateController,
  Text,
} from '#screen/elements';
import { emoji } from '../art/icons';
import { BACKGROUND_OVERSCAN } from '../art/landscape';
import { draw, OUTLINE_COLOR, svgImage, transform } from '../art/svg';
import { chest } from '../art/treasure';
import { icon } from '../uiKit/badges';
import { BUTTON_SHADOW_HEIGHT, buttonBackground } from '../uiKit/buttonImages';
import { SquareButton } from '../uiKit/buttons';
import { HudPanel } from '../uiKit/components';
import { hudPanel } from '../uiKit/panels';
import { style } from '../uiKit/text';
import { BackButton, MenuBottom, MenuTop } from './common/menu';

const TILE_SIZE = 103;
const COLUMNS = 7;
const FIELD_SIZE = COLUMNS * TILE_SIZE;
const FIELD_SCALE = 0.87;

/** Colours of a block: gradient of its top face, and its side. */
const SOIL = { top: '#c98a55', bottom: '#a8683a', side: '#74431f' };
const STONE = { top: '#c9cfe6', bottom: '#969dbd', side: '#646b8e' };
/** Block of the mine, with details on its top face. */
const createBlock = ({ top, bottom, side }: typeof SOIL, details: string) =>
  svgImage(
    TILE_SIZE,
    TILE_SIZE,
    draw((defs) => {
      const outline = `<rect x="1" y="1" width="101" height="101" rx="20" fill="${OUTLINE_COLOR}" />`;
      const sideFace = `<rect x="5" y="5" width="93" height="93" rx="16" fill="${side}" />`;
      const topFace = `<rect x="5" y="5" width="93" height="84" rx="16" fill="${defs.gradient(top, bottom)}" />`;
      return `
      ${outline}${sideFace}${topFace}
      <path d="M14 20 Q16 11 28 11 H60" fill="none" stroke="#fff" stroke-opacity=".45" stroke-width="5" stroke-linecap="round"/>${details}`;
    }),
  );
/** Details of soil, stone, and broken stone. */
const pebbles = `<g fill="#8a5230" opacity=".7"><circle cx="30" cy="46" r="6"/><circle cx="70" cy="34" r="5"/><circle cx="60" cy="68" r="7"/><circle cx="26" cy="72" r="4"/></g>`;
const seams = `<path d="M22 40 H50 L60 30 M60 62 L78 56 M28 74 H48" stroke="#6f7596" stroke-width="5" stroke-linecap="round" stroke-linejoin="round" fill="none"/>`;
const cracks = `<path d="M50 8 L42 30 L58 46 L44 66 L54 90 M42 30 L20 40 M58 46 L82 40 M44 66 L22 74" stroke="${OUTLINE_COLOR}" stroke-width="5" stroke-linecap="round" stroke-linejoin="round" fill="none"/>`;
const holeImage = svgImage(
  TILE_SIZE,
  TILE_SIZE,
  `<rect width="${TILE_SIZE}" height="${TILE_SIZE}" fill="#3a2540"/><g fill="#4b3252"><ellipse cx="30" cy="34" rx="16" ry="9"/><ellipse cx="74" cy="72" rx="18" ry="10"/></g>`,
);
const selectionFrame = (color: string) =>
  svgImage(
    TILE_SIZE,
    TILE_SIZE,
    `<rect x="6" y="6" width="91" height="91" rx="16" fill="${color}" fill-opacity=".3" stroke="${color}" stroke-width="8"/>`,
  );
const chestBackground = svgImage(
  2 * TILE_SIZE,
  2 * TILE_SIZE,
  draw((defs) => {
    const outline = `<rect x="2" y="2" width="202" height="202" rx="26" fill="${OUTLINE_COLOR}" />`;
    const surface = `<rect x="7" y="7" width="192" height="192" rx="22" fill="${defs.gradient('#a58bd8', '#5b3f96')}" />`;
    const glowGradient = defs.radialGradient([
      [0, '#fff2a0', 0.9],
      [1, '#ffc94a', 0],
    ]);
    return `
    ${outline}${surface}
    <circle cx="103" cy="112" r="86" fill="${glowGradient}"/>`;
  }),
);
const treasureChest = svgImage(170, 150, transform(chest('royal'), { x: 85, y: 78, scale: 2.3 }));
/** Spare pickaxe, which players use up after the normal ones. */
const spareTool = svgImage(76, 76, emoji('pick', 66, { recolor: { hue: 160 } }), { topLeft: [-38, -38] });

const TOOL_BUTTON_SIZE = { width: 128, height: 116 };
/** Tools from left to right. `x` is the left edge of the button. */
const TOOLS = [
  { iconName: 'drill', x: 100 },
  { iconName: 'pick', x: 256 },
  { iconName: 'bomb', x: 412 },
];

export default (
  <Package name="MineCave" id="swvasjcb">
    <ImageItem name="block_grass" image={createBlock(SOIL, pebbles)} />
    <ImageItem name="block_stone" image={createBlock(STONE, seams)} />
    <ImageItem name="block_broken" image={createBlock(STONE, cracks)} />
    <ImageItem name="tool_pick" image={icon('pick', 76)} />
    <ImageItem name="tool_spare" image={spareTool} />

    <Component name="ProgressMark" size={[80, 10]} blocksTouches={false} />
    <Component name="MineCaveTile" id="r8mh10" size={[TILE_SIZE, TILE_SIZE]}>
      {/* Green tiles can be mined with the dragged tool, red ones can't. Masked tiles aren't reachable yet. */}
      <StateController name="selectStatus" states={['normal', 'green', 'red', 'mask', 'empty']} />
      <Image name="img_hole" src={holeImage} />
      <DynamicImage name="loader_tile" size={[TILE_SIZE, TILE_SIZE]} fit="fill" />
      <DynamicImage name="loader_tool" position={[21, 19]} size={[62, 62]} fit="contain" />
      {/* Darkens unreachable tiles. Shown by code, because a green tile can be unreachable, too. */}
      <Shape
        name="img_mask"
        shape="rect"
        color="#1b1030"
        alpha={0.5}
        radius={18}
        position={[2, 2]}
        size={[99, 99]}
        visible={false}
      />
      <Image name="img_green" src={selectionFrame('#7dff5a')} show={{ selectStatus: ['green'] }} />
      <Image name="img_red" src={selectionFrame('#ff4a4a')} show={{ selectStatus: ['red'] }} />
      <Text name="lbl_name" {...style.caption} size={[TILE_SIZE, TILE_SIZE]} touchable={false} />
      {/* Unused so far. */}
      <Instance name="progBar" is="ProgressMark" position={[12, 86]} visible={false} />
    </Component>
    {/* Treasure chest. Its image extends below the area that can be tapped. */}
    <Component name="ButtonBox" id="r8mhx" size={[200, 146]} button={{ pressEffectValue: 0.95 }}>
      <DynamicImage
        name="loader_box"
        url={treasureChest}
        position={[15, 32]}
        size={[170, 150]}
        fit="contain"
      />
    </Component>
    {/* Area of a treasure chest, two by two tiles. */}
    <Component name="MineCaveBoxTile" id="r8mho" size={[2 * TILE_SIZE, 2 * TILE_SIZE]}>
      <Image name="img_bg" src={chestBackground} />
    </Component>
    {/* Dragged tool, which follows the pointer. */}
    <Component name="MineCaveToolClone" id="r8mhl" size={[100, 100]} blocksTouches={false}>
      <DynamicImage name="img_icon" size={[100, 100]} fit="contain" />
    </Component>
    <Component name="FieldView" size={[FIELD_SIZE, FIELD_SIZE]} overflow="hidden" />
    {/* Field of the mine. `space` contains the tiles. */}
    <Component name="MineCaveWay" id="r8mhm" size={[FIELD_SIZE, FIELD_SIZE]} blocksTouches={false}>
      <Shape
        name="img_frame"
        shape="rect"
        color="#2a1830"
        line={{ width: 6, color: OUTLINE_COLOR }}
        radius={16}
        position={[-6, -6]}
        size={[FIELD_SIZE + 12, FIELD_SIZE + 12]}
      />
      <Instance name="space" is="FieldView" />
      {/* Unused so far. */}
      <Shape name="gp_line" shape="none" size={[1, 1]} />
      {/* Holds the effects of tools. */}
      <Shape name="space_eft" shape="none" size={[1, 1]} touchable={false} />
      <Image name="img_depth" src={hudPanel(14)} position={[220, -50]} size={[281, 55]} touchable={false} />
      <Text
        name="text_depth"
        {...style.hudGold}
        fontSize={27}
        position={[226, -50]}
        size={[269, 50]}
        autoSize="shrink"
        touchable={false}
      />
    </Component>

    <Component name="ToolButton" size={[TOOL_BUTTON_SIZE.width, TOOL_BUTTON_SIZE.height]} button>
      <StateController name="selection" states={['unselected', 'selected']} />
      <HudPanel position={[0, 0]} size={[TOOL_BUTTON_SIZE.width, TOOL_BUTTON_SIZE.height]} />
      <Shape
        name="img_selected"
        shape="rect"
        color="#ffc94a55"
        line={{ width: 5, color: '#ffe27a' }}
        radius={13}
        position={[4, 4]}
        size={[TOOL_BUTTON_SIZE.width - 8, TOOL_BUTTON_SIZE.height - 8]}
        show={{ selection: ['selected'] }}
      />
      <DynamicImage name="icon" position={[26, 12]} size={[76, 76]} fit="contain" />
      <Text name="title" {...style.count} position={[10, 78]} size={[108, 34]} />
    </Component>
    <Component name="RefillButton" size={[TOOL_BUTTON_SIZE.width, TOOL_BUTTON_SIZE.height]} button>
      <Image
        name="img_button"
        src={buttonBackground('ad', 84)}
        size={[TOOL_BUTTON_SIZE.width, TOOL_BUTTON_SIZE.height + BUTTON_SHADOW_HEIGHT]}
      />
      <Instance name="img_adIcon" is="Common/C_AdIcon" position={[14, 80]} />
      <Text name="title" {...style.hud} fontSize={22} position={[46, 76]} size={[78, 34]} autoSize="shrink" />
    </Component>
    <Component name="MerchantItem" size={[56, 56]} blocksTouches={false} />
    <BackButton />
    <SquareButton name="HelpButton" kind="secondary" size={64} symbol="help" />

    <Component name="MineCaveMain" id="r8mh0" size={[640, 1136]}>
      <DynamicImage
        name="img_bg"
        position={[0, -BACKGROUND_OVERSCAN]}
        size={[640, 1136 + 2 * BACKGROUND_OVERSCAN]}
        fit="cover"
        constraints="middle-middle"
      />
      <DynamicImage name="img_bg1" size={[640, 230]} fit="width" valign="top" />
      <MenuTop />
      <Instance
        name="way"
        is="MineCaveWay"
        scale={FIELD_SCALE}
        position={[6, 248]}
        constraints="middle-middle"
      />
      {/* Travelling merchant, who is only visible while the shop is open. */}
      <Group name="gp_miner" visible={false}>
        <Image name="img_miner" src={icon('construction-worker', 84)} position={[250, 112]} />
        <Instance name="icon1" is="MerchantItem" position={[340, 120]} />
        <Instance name="icon2" is="MerchantItem" position={[400, 120]} />
        <Instance name="icon3" is="MerchantItem" position={[460, 120]} />
        <Instance name="com_cost" is="Common/C_CostComp" position={[300, 78]} />
        <Instance name="btnBuy" is="Common/C_ButtonP8" title="购买" position={[508, 76]} scale={0.8} />
      </Group>
      {/* Owned amounts of the two ores. */}
      <Instance name="sp_check1" is="Common/C_PropertyNumComp" position={[20, 72]} />
      <Instance name="sp_check2" is="Common/C_PropertyNumComp" position={[448, 72]} />

      <MenuBottom />
      {TOOLS.map(({ iconName, x }, i) => [
        // Refills the tool for a rewarded ad. Replaces the tool while the player has none.
        <Instance name={`btn${i + 1}`} is="RefillButton" position={[x, 900]} constraints="bottom-bottom" />,
        <Group name={`gp_t${i + 1}_count`}>
          <Image
            name={`img_tool${i + 1}`}
            src={icon(iconName, 54)}
            position={[x + 10, 912]}
            touchable={false}
            constraints="bottom-bottom"
          />
          <Text
            name={`lbl_t${i + 1}_count`}
            {...style.hudGold}
            fontSize={25}
            position={[x + 62, 922]}
            size={[62, 36]}
            touchable={false}
            constraints="bottom-bottom"
          />
        </Group>,
        <Instance
          name={`tool${i + 1}`}
          is="ToolButton"
          icon={icon(iconName, 76)}
          title="x0"
          position={[x, 900]}
          constraints="bottom-bottom"
        />,
      ])}
      <RichText
        name="lbl_recover_time"
        {...style.hud}
        fontSize={22}
        position={[240, 868]}
        size={[160, 34]}
        constraints="bottom-bottom"
        touchable={false}
      />
      <Instance name="btnBack" is="BackButton" position={[16, 1050]} constraints="bottom-bottom" />
      <Instance name="btn_help" is="HelpButton" position={[560, 1054]} constraints="bottom-bottom" />
    </Component>
  </Package>
);
