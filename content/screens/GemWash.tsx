// Rerolls the effect of a gem: the possible effects scroll past until one is chosen.

import { Component, DynamicImage, Instance, Package, Text } from '#screen/elements';
import { InsetPanel, PopupPanel } from '../uiKit/components';
import { style } from '../uiKit/text';

const [WIDTH, HEIGHT] = [588, 560];
/** The height must match `ROW_HEIGHT` in `effectReel.ts`, which scrolls the texts. */
const ROW_SIZE = { width: 500, height: 58 };

export default (
  <Package name="GemWash" id="g6e0ed6j">
    <Component
      name="GemPropRollCell"
      id="wtjb7"
      size={[ROW_SIZE.width, ROW_SIZE.height]}
      blocksTouches={false}
    >
      <Text
        name="txt_effect"
        {...style.body}
        fontSize={19}
        leading={4}
        align="center"
        valign="middle"
        size={[ROW_SIZE.width, ROW_SIZE.height]}
        autoSize="shrink"
      />
    </Component>
    <Component
      name="GemPropRollComp"
      id="r1816"
      size={[ROW_SIZE.width, ROW_SIZE.height]}
      overflow="hidden"
      blocksTouches={false}
    >
      {[0, 1, 2].map((i) => (
        <Instance name={`scrollCell_${i}`} is="GemPropRollCell" position={[0, i * ROW_SIZE.height]} />
      ))}
    </Component>
    <Component name="GemWashMain" id="r1810" size={[WIDTH, HEIGHT]}>
      <PopupPanel name="comp_panelBg2" title="宝石洗炼" size={[WIDTH, HEIGHT]} hasBanner />
      <DynamicImage name="loader_baner" position={[18, 42]} size={[552, 176]} fit="fill" touchable={false} />
      <Instance name="comp_gem" is="Common/C_GemBox" position={[234, 62]} scale={1.2} touchable={false} />
      <Instance name="btn_lib" is="Common/ButtonHelp" position={[506, 158]} />
      <Text
        name="txt_effect"
        text="宝石效果"
        {...style.heading}
        align="center"
        position={[94, 234]}
        size={[400, 36]}
      />
      <InsetPanel position={[34, 278]} size={[520, 78]} />
      <Instance name="comp_effect" is="GemPropRollComp" position={[44, 288]} />
      <Instance name="comp_cost" is="Common/C_CostComp" position={[194, 374]} size={[200, 38]} />
      <Instance name="btn_wash" is="Common/C_ButtonP0" title="洗炼" position={[142, 424]} />
    </Component>
  </Package>
);
