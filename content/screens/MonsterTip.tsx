// Tooltip of a monster.

import { Component, Instance, Package, Text } from '#screen/elements';
import { InsetPanel, PopupPanel } from '../uiKit/components';
import { style } from '../uiKit/text';

const [WIDTH, HEIGHT] = [500, 380];

export default (
  <Package name="MonsterTip" id="k70nqqe1">
    <Component name="MonsterTipMain" id="9ye30" size={[WIDTH, HEIGHT]}>
      <PopupPanel name="comp_bg" title="敌人" size={[WIDTH, HEIGHT]} constraints="height" />
      <Instance name="comp_monster" is="Common/C_MonsterBox" position={[200, 56]} touchable={false} />
      <Text
        name="txt_name"
        {...style.heading}
        align="center"
        position={[40, 164]}
        size={[420, 36]}
        autoSize="shrink"
      />
      <InsetPanel position={[34, 206]} size={[432, 130]} constraints="height" />
      <Text
        name="txt_desc"
        {...style.body}
        leading={8}
        align="center"
        valign="middle"
        position={[50, 222]}
        size={[400, 98]}
        autoSize="shrink"
        constraints="height"
      />
    </Component>
  </Package>
);
