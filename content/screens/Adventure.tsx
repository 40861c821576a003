// Outpost map: outposts that produce while the player is offline, and the entries to mine, camp and
// campaigns.

import {
  Component,
  DynamicImage,
  Group,
  Image,
  ImageItem,
  Instance,
  type JsxNode,
  Package,
  Text,
} from '#screen/elements';
import { BACKGROUND_OVERSCAN } from '../art/landscape';
import { outlinedText } from '../art/outlinedText';
import { draw, OUTLINE_COLOR, svgImage } from '../art/svg';
import { tag } from '../uiKit/badges';
import { color } from '../uiKit/palette';
import { hudPanel, levelBackground } from '../uiKit/panels';
import { style } from '../uiKit/text';
import { AnimationAnchor, NotificationBadge } from './common/components';

const OUTPOST_NAMES = ['藏宝海湾', '暗潮秘境', '低语森林', '伐木场'];
const outpostNames = OUTPOST_NAMES.map((name, i) => (
  <ImageItem
    name={`venture_name_${i + 1}`}
    image={svgImage(140, 34, outlinedText(name, { size: 26, fill: color.heading, outlineWidth: 0 }), {
      topLeft: [-70, -17],
    })}
  />
));

const ENTRY_SIZE = { width: 184, height: 176 };
/** Space above an outpost for its rising speech bubble. */
const BUBBLE_SPACE = 24;
const bubble = svgImage(
  76,
  84,
  draw(
    (defs) => `
    <path d="M38 80 L26 64 H50Z" fill="#fff1d6" stroke="${OUTLINE_COLOR}" stroke-width="4" stroke-linejoin="round"/>
    <circle cx="38" cy="36" r="33" fill="${defs.gradient('#ffffff', '#ffe6b0')}" stroke="${OUTLINE_COLOR}" stroke-width="4"/>
    <path d="M28 64 H48 L38 76Z" fill="#ffe6b0"/><path d="M16 26 Q22 13 36 11" fill="none" stroke="#fff" stroke-width="5" stroke-linecap="round"/>`,
  ),
);

/** Outpost that produces resources. */
const Outpost = ({ name, id }: { name: string; id?: string }) => (
  <Component
    name={name}
    id={id}
    size={[ENTRY_SIZE.width, ENTRY_SIZE.height + BUBBLE_SPACE]}
    blocksTouches={false}
  >
    <Instance name="btn_entry" is="VentureEntryButton" position={[0, BUBBLE_SPACE]} />
    <Instance name="flyNum" is="AdResFlyComp" position={[32, 79]} touchable={false} />
    <Instance name="comp_Bubble" is="AdventureBubbleComp" position={[54, 0]} />
    <NotificationBadge name="comp_red" corner={[158, 60]} />
  </Component>
);
/** Entry to another feature. */
const FeatureEntry = ({ name, id, children }: { name: string; id?: string; children?: JsxNode }) => (
  <Component
    name={name}
    id={id}
    size={[ENTRY_SIZE.width, ENTRY_SIZE.height + BUBBLE_SPACE]}
    blocksTouches={false}
  >
    <Instance name="btn_entry" is="FeatureButton" position={[0, BUBBLE_SPACE]} />
    {children}
    <NotificationBadge corner={[158, 60]} />
  </Component>
);

/** Layout of an entry whose button is at this position. The space for the bubble is above it. */
const entryLayout = (x: number, y: number) => ({
  position: [x, y - BUBBLE_SPACE] satisfies [number, number],
  constraints: 'middle-middle' as const,
});

export default (
  <Package name="Adventure" id="3gzq9xmr">
    {outpostNames}
    <Component name="AdventureBubbleComp" id="d6k6f" size={[76, 84]}>
      <Image name="img_bubble" src={bubble} />
      <DynamicImage name="imgResType" position={[15, 13]} size={[46, 46]} fit="contain" />
      <Image name="imgFull" src={tag('已满', 'danger', 20)} position={[8, 46]} visible={false} />
    </Component>
    <Component name="AdResFlyComp" id="qspv2p" size={[120, 40]} blocksTouches={false}>
      <DynamicImage name="imgResType" size={[38, 38]} fit="contain" />
      <Text
        name="txtValue"
        {...style.hudGold}
        fontSize={26}
        align="left"
        position={[42, 0]}
        size={[84, 38]}
      />
    </Component>
    <Component name="VentureEntryButton" id="e3da2t" size={[ENTRY_SIZE.width, ENTRY_SIZE.height]} button>
      <DynamicImage name="icon" size={[ENTRY_SIZE.width, ENTRY_SIZE.height]} fit="contain" />
      <Group name="gp_level" visible={false}>
        <Image name="imgName" src={levelBackground()} position={[2, 96]} size={[52, 30]} />
        <Text name="txt_lv" {...style.hud} fontSize={21} position={[2, 95]} size={[52, 29]} />
      </Group>
    </Component>
    <Component name="FeatureButton" size={[ENTRY_SIZE.width, ENTRY_SIZE.height]} button>
      <DynamicImage name="icon" size={[ENTRY_SIZE.width, ENTRY_SIZE.height]} fit="contain" />
    </Component>
    <Component name="DispatchAllButton" size={[176, 74]} button>
      <Image name="img_background" src={hudPanel(20)} size={[176, 77]} />
      <Text name="title" text="一键派遣" {...style.label} fontSize={27} position={[8, 0]} size={[160, 70]} />
      <NotificationBadge corner={[174, 2]} />
    </Component>

    {/* Named by their initials: CBHW is 藏宝海湾, ACMJ 暗潮秘境, DYSL 低语森林, and FMC 伐木场. */}
    <Outpost name="AdventureEntryCBHWComp" id="d6k61y" />
    <Outpost name="AdventureEntryACMJComp" id="d6k61z" />
    <Outpost name="AdventureEntryDYSLComp" id="d6k622" />
    <Outpost name="AdventureEntryFMCComp" id="e3da2u" />
    {/* DLXG opens research, SMDX the mine, YBYD the hero shop, and ZZ the campaigns. */}
    <FeatureEntry name="AdventureEntryDLXGComp" id="d6k620" />
    <FeatureEntry name="AdventureEntrySMDXComp" id="d6k623" />
    <FeatureEntry name="AdventureEntryYBYDComp" id="d6k624" />
    <FeatureEntry name="AdventureEntryZZComp" id="d6k625">
      <AnimationAnchor name="gp_ani" position={[92, 76]} />
    </FeatureEntry>

    <Component name="AdventureMain" id="d6k60" size={[640, 1136]}>
      <DynamicImage
        name="imgBg"
        position={[0, -BACKGROUND_OVERSCAN]}
        size={[640, 1136 + 2 * BACKGROUND_OVERSCAN]}
        fit="cover"
        constraints="middle-middle"
        placeholder="#8fd35a"
        touchable={false}
      />
      <Instance name="comp_cbhw" is="AdventureEntryCBHWComp" {...entryLayout(16, 172)} />
      <Instance name="comp_zz" is="AdventureEntryZZComp" {...entryLayout(228, 152)} />
      <Instance name="comp_acmj" is="AdventureEntryACMJComp" {...entryLayout(440, 172)} />
      <Instance name="comp_ybyd" is="AdventureEntryYBYDComp" {...entryLayout(104, 404)} />
      <Instance name="comp_dlxg" is="AdventureEntryDLXGComp" {...entryLayout(356, 412)} />
      <Instance name="comp_fmc" is="AdventureEntryFMCComp" {...entryLayout(16, 660)} />
      <Instance name="comp_smdx" is="AdventureEntrySMDXComp" {...entryLayout(228, 688)} />
      <Instance name="comp_dysl" is="AdventureEntryDYSLComp" {...entryLayout(440, 660)} />
      <Instance name="btnOnekey" is="DispatchAllButton" position={[448, 904]} constraints="bottom-bottom" />
    </Component>
  </Package>
);
