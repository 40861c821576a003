// Tooltip of an item.

import { Component, Instance, Package, Text } from '#screen/elements';
import { PopupPanel } from '../uiKit/components';
import { style } from '../uiKit/text';

const [WIDTH, HEIGHT] = [520, 290];

export default (
  <Package name="ItemTip" id="7d1k5l11">
    <Component name="ItemTipMain" id="ot270" size={[WIDTH, HEIGHT]}>
      <PopupPanel name="comp_bg" title="物品" size={[WIDTH, HEIGHT]} constraints="height" />
      <Instance name="comp_item" is="Common/C_ItemB" position={[36, 66]} touchable={false} />
      <Text name="txt_name" {...style.heading} position={[156, 60]} size={[328, 36]} autoSize="shrink" />
      <Text
        name="txt_desc"
        {...style.body}
        weight={500}
        position={[156, 102]}
        size={[328, 150]}
        autoSize="shrink"
        constraints="height"
      />
    </Component>
  </Package>
);
