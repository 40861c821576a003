// Gem effects: the active ones, or all that a gem can have.

import { Component, DynamicImage, Instance, List, Package, StateController, Text } from '#screen/elements';
import { LightPanel, PopupPanel } from '../uiKit/components';
import { color } from '../uiKit/palette';
import { style } from '../uiKit/text';

const [WIDTH, HEIGHT] = [520, 720];
const ROW_SIZE = { width: 464, height: 52 };
const TEXT_WIDTH = 280;

export default (
  <Package name="RoleGemBook" id="6yi7583s">
    <Component name="EffectName" size={[TEXT_WIDTH, ROW_SIZE.height]} blocksTouches={false}>
      <Text name="title" {...style.attribute} size={[TEXT_WIDTH, ROW_SIZE.height - 1]} autoSize="shrink" />
    </Component>
    <Component name="RoleGemBookCmp" id="hcap5" size={[ROW_SIZE.width, ROW_SIZE.height]}>
      <LightPanel position={[0, 0]} size={[ROW_SIZE.width, ROW_SIZE.height]} />
      <DynamicImage name="img_job" position={[12, 6]} size={[40, 40]} fit="contain" />
      <Instance name="text_desc" is="EffectName" position={[66, 0]} />
      <Text
        name="txt_value"
        {...style.attribute}
        fontSize={24}
        color={color.positive}
        align="right"
        position={[ROW_SIZE.width - 118, 0]}
        size={[100, ROW_SIZE.height - 1]}
      />
    </Component>
    <Component name="RoleGemBookMain" id="hcap0" size={[WIDTH, HEIGHT]}>
      <StateController name="ctrl" states={['active', 'possible']} />
      <PopupPanel title="宝石效果" size={[WIDTH, HEIGHT]} constraints="height" />
      <Text
        name="txt_tip"
        text="还没有镶嵌宝石"
        {...style.heading}
        align="center"
        position={[60, 58]}
        size={[400, 90]}
      />
      <List
        name="list_desc"
        item="RoleGemBookCmp"
        layout="column"
        gap={[0, 8]}
        scroll="vertical"
        position={[28, 58]}
        size={[ROW_SIZE.width, 628]}
        constraints="height"
      />
    </Component>
  </Package>
);
