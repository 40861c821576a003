// Spends hourglasses to speed up a research.

import { Component, Instance, Package, Text } from '#screen/elements';
import { PopupPanel } from '../uiKit/components';
import { style } from '../uiKit/text';

const [WIDTH, HEIGHT] = [520, 470];

export default (
  <Package name="FurnaceSpeed" id="iyzrm28a">
    <Component name="FurnaceSpeedMain" id="oc8m1l" size={[WIDTH, HEIGHT]}>
      <PopupPanel title="研究加速" size={[WIDTH, HEIGHT]} />
      <Instance name="sp_item" is="Common/C_ItemB" position={[210, 54]} />
      <Text
        name="lbl_name"
        {...style.body}
        align="center"
        position={[40, 164]}
        size={[440, 60]}
        autoSize="shrink"
      />
      <Instance name="sp_numInput" is="Common/C_CalcInput" position={[135, 238]} />
      <Text name="lbl_duration" {...style.attribute} align="center" position={[40, 304]} size={[440, 34]} />
      <Instance name="btn_use" is="Common/C_ButtonP1" title="使用" position={[160, 356]} />
    </Component>
  </Package>
);
