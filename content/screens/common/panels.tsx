// Popup frames, titles, bars, attribute rows and long texts.

import { Component, DynamicImage, Image, Instance, StateController, Text } from '#screen/elements';
import type { Vec2 } from '../../../src/engine/ui/format';
import { ScrollText } from '../../uiKit/components';
import { color } from '../../uiKit/palette';
import { barFill, barTrack, lightPanel, panel } from '../../uiKit/panels';
import { RIBBON_TAIL, type RibbonColor, ribbon } from '../../uiKit/ribbon';
import { style } from '../../uiKit/text';

/**
 * Builds popup frames from a panel, a title ribbon and a close button, and adds bars, a scrolling
 * text and rows for attributes. A frame refers to its title by component name, so the names in
 * `Frame` and in the list `panels` must agree. Attribute rows change through controllers: in the
 * state `next` of `C_AttrNum`, the current value moves left from 154 to 88, and the next value
 * appears with its right edge at 240, where the current one ended before.
 */
const PANEL_SIZE: Vec2 = [588, 760];
/**
 * The flat middle of the ribbon is 280 wide, with a tail on each side. Text and image in `Title`
 * are 264 wide and start 8 after the tail, which leaves 8 free on both sides (8 + 264 + 8 = 280).
 * Change 280 and 264 together, or the title is no longer centred.
 */
const TITLE_SIZE: Vec2 = [280 + 2 * RIBBON_TAIL, 80];

interface TitleProps {
  /**
   * Component name under which instances find the title, such as `C_PanelTitle2` in `Frame`.
   */
  name: string;
  id?: string;
  /**
   * Red if omitted. The colour also picks the text style: red gets `style.ribbon`, and every other
   * value gets `style.ribbonIndigo`, so a further colour needs its own case in `Title`.
   */
  ribbonColor?: RibbonColor;
  /** Child name of the image that can replace the title text. */
  imageName: string;
}

/** Title ribbon with a text or an image. */
const Title = ({ name, id, ribbonColor = 'red', imageName }: TitleProps) => (
  <Component name={name} id={id} size={TITLE_SIZE} blocksTouches={false}>
    <Image name="img_ribbon" src={ribbon(ribbonColor)} size={TITLE_SIZE} constraints="width" />
    <Text
      name="txtTitle"
      {...(ribbonColor === 'red' ? style.ribbon : style.ribbonIndigo)}
      position={[RIBBON_TAIL + 8, 2]}
      size={[264, 58]}
      autoSize="shrink"
      constraints="width"
    />
    <DynamicImage
      name={imageName}
      position={[RIBBON_TAIL + 8, 7]}
      size={[264, 46]}
      fit="contain"
      constraints="width"
    />
  </Component>
);

/**
 * `hasBanner` decides two things: whether the image `img_banner` exists at all, and which title
 * component is used. The panel image is 8 taller than the component, so it reaches below the lower
 * edge. Title and close button have negative y positions and stick out at the top. The title's x
 * is (588 - 280 - 2 * tail) / 2 = 154 - tail, so the middle of the ribbon starts at 154 for any
 * length of the tail.
 */
const Frame = ({ name, id, hasBanner }: { name: string; id?: string; hasBanner?: boolean }) => (
  <Component name={name} id={id} size={PANEL_SIZE}>
    <Image
      name="img_panel"
      src={panel()}
      size={[PANEL_SIZE[0], PANEL_SIZE[1] + 8]}
      constraints={['width', 'height']}
    />
    {hasBanner && (
      <DynamicImage
        name="img_banner"
        position={[18, 18]}
        size={[PANEL_SIZE[0] - 36, 300]}
        fit="width"
        valign="top"
        constraints="width"
      />
    )}
    <Instance
      name="comp_title"
      is={hasBanner ? 'C_PanelTitle2' : 'C_PanelTitle3'}
      position={[(PANEL_SIZE[0] - TITLE_SIZE[0]) / 2, -34]}
      constraints="center-center"
    />
    <Instance
      name="btn_close"
      is="ButtonClose"
      position={[PANEL_SIZE[0] - 52, -20]}
      constraints="right-right"
    />
  </Component>
);

/**
 * The two `title` ribbons differ just in name and ID, one for each kind of frame. `C_Title` has
 * another child name for its image, `img_title`, so code for one doesn't find the image in the
 * other. Both bars inset the fill by 3 on each side: 278 - 6 = 272 and 28 - 6 = 22 for the first,
 * 194 and 14 for the second. `C_CommonBar` has the `progress` setting and a label, while
 * `C_BarComp` has neither and is just a track with a fill at full length.
 */
export const panels = [
  <Title name="C_Title" id="sgydx58" imageName="img_title" ribbonColor="indigo" />,
  <Title name="C_PanelTitle2" id="dsu01m" imageName="title" />,
  <Title name="C_PanelTitle3" id="urmlx5v" imageName="title" />,
  <Frame name="C_PanelBg2" id="dsu01f" hasBanner />,
  <Frame name="C_PanelBg3" id="urmlx5u" />,

  /** Progress bars for other screens, with and without a label. */
  <Component name="C_CommonBar" id="a88r4q" size={[278, 28]} progress={{ title: 'valueAndMax' }}>
    <Image name="bar_bg" src={barTrack(28)} size={[278, 28]} constraints="width" />
    <Image name="bar" src={barFill('green', 28)} position={[3, 3]} size={[272, 22]} />
    <Text name="title" {...style.hud} size={[278, 26]} constraints="width" />
  </Component>,
  <Component name="C_BarComp" id="xnctx9t" size={[200, 20]}>
    <Image name="img_track" src={barTrack(20)} size={[200, 20]} constraints="width" />
    <Image name="img_bar" src={barFill('gold', 20)} position={[3, 3]} size={[194, 14]} constraints="width" />
  </Component>,

  <ScrollText name="C_ScrollText" id="kwd2x89" size={[500, 400]} />,
];

/** Attribute rows. In the state `next`, they also show the next level's value. */
export const attributes = [
  <Component name="C_AttrNum" id="dsu01d" size={[250, 44]}>
    <StateController name="ctrl" states={['now', 'next']} />
    <Image name="img_card" src={lightPanel()} size={[250, 47]} constraints="width" />
    <DynamicImage name="loader_icon" position={[8, 5]} size={[34, 34]} fit="contain" />
    <Text name="txt_name" {...style.attribute} position={[48, 0]} size={[84, 43]} autoSize="shrink" />
    <Text
      name="txt_value"
      {...style.attribute}
      align="right"
      position={[154, 0]}
      size={[86, 43]}
      autoSize="shrink"
      constraints="right-right"
      stateChanges={{ ctrl: { next: { position: [88, 0] } } }}
    />
    <Text
      name="txt_r_value"
      {...style.attribute}
      color={color.positive}
      align="right"
      position={[142, 0]}
      size={[98, 43]}
      autoSize="shrink"
      singleLine
      constraints="right-right"
      show={{ ctrl: ['next'] }}
    />
  </Component>,
  /** Attribute without a background. */
  <Component name="C_AttrNum1" id="k58gx48" size={[240, 34]}>
    <Text
      name="txt_name"
      {...style.attribute}
      color={color.textSecondary}
      size={[130, 34]}
      autoSize="shrink"
    />
    <Text
      name="txt_value"
      {...style.attribute}
      align="right"
      position={[130, 0]}
      size={[110, 34]}
      constraints="right-right"
    />
  </Component>,
  /** Attribute as a single text. Inactive ones are lighter. */
  <Component name="C_AttrNum2" id="qye2x7s" size={[240, 34]}>
    <StateController name="ctrl" states={['on', 'off']} />
    <Text
      name="lb"
      {...style.attribute}
      size={[240, 34]}
      autoSize="shrink"
      constraints="width"
      stateChanges={{ ctrl: { off: { color: color.textSecondary } } }}
    />
  </Component>,
  /** Attribute with the increase at the next level. The state `plain` hides the background. */
  <Component name="C_AttrNum3" id="xnctx9j" size={[260, 44]}>
    <StateController name="c1" states={['bright', 'dark']} />
    <StateController name="c2" states={['card', 'plain']} />
    <Image name="img_card" src={lightPanel()} size={[260, 47]} constraints="width" show={{ c2: ['card'] }} />
    <DynamicImage name="loader_attr" position={[8, 5]} size={[34, 34]} fit="contain" />
    <Text
      name="txt_attr"
      {...style.attribute}
      position={[48, 0]}
      size={[132, 43]}
      autoSize="shrink"
      singleLine
      stateChanges={{ c1: { dark: { color: color.textSecondary } } }}
    />
    <Text
      name="txt_add"
      {...style.attribute}
      color={color.positive}
      align="right"
      position={[186, 0]}
      size={[64, 43]}
      autoSize="shrink"
      constraints="right-right"
    />
  </Component>,
];
