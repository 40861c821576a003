// Tooltip of a skill.

import { Component, Instance, Package, Text } from '#screen/elements';
import { PopupPanel } from '../uiKit/components';
import { style } from '../uiKit/text';

const [WIDTH, HEIGHT] = [520, 260];

export default (
  <Package name="SkillTip" id="bsm5ngln">
    <Component name="SkillTipMain" id="qw470" size={[WIDTH, HEIGHT]}>
      <PopupPanel name="comp_bg" size={[WIDTH, HEIGHT]} constraints="height" />
      <Instance name="comp_item" is="Common/C_ItemS" position={[36, 70]} touchable={false} />
      <Text
        name="txt_desc"
        {...style.body}
        weight={500}
        valign="middle"
        position={[156, 70]}
        size={[328, 146]}
        autoSize="shrink"
        constraints="height"
      />
    </Component>
  </Package>
);
