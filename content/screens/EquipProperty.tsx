// Total attributes of all equipped items, per camp.

import { Component, DynamicImage, List, Package, Text } from '#screen/elements';
import { LightPanel, PopupPanel } from '../uiKit/components';
import { style } from '../uiKit/text';

const [WIDTH, HEIGHT] = [588, 560];
const ROW_SIZE = { width: 532, height: 84 };

export default (
  <Package name="EquipProperty" id="33x8kk2p">
    <Component name="EquipPropertyCmp" id="bbmu8" size={[ROW_SIZE.width, ROW_SIZE.height]}>
      <LightPanel position={[0, 0]} size={[ROW_SIZE.width, ROW_SIZE.height - 4]} />
      <DynamicImage name="loader_title" position={[12, 10]} size={[60, 60]} fit="contain" />
      {/* Attributes from left to right. The names end with their IDs in `Attr`. */}
      {[19, 21, 11].map((id, i) => (
        <Text
          name={`txt_con${id}`}
          {...style.attribute}
          fontSize={20}
          align="center"
          position={[84 + i * 148, 0]}
          size={[140, 78]}
          autoSize="shrink"
          singleLine
        />
      ))}
    </Component>
    <Component name="EquipPropertyMain" id="bbmu0" size={[WIDTH, HEIGHT]}>
      <PopupPanel title="装备属性" size={[WIDTH, HEIGHT]} />
      <List
        name="list_property"
        item="EquipPropertyCmp"
        layout="column"
        gap={[0, 6]}
        position={[28, 62]}
        size={[ROW_SIZE.width, 450]}
      />
    </Component>
  </Package>
);
