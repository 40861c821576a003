// Rewards of a pass track, before its purchase.

import { Component, Image, Instance, List, Package, Text } from '#screen/elements';
import { nextArrow } from '../uiKit/arrow';
import { Heading, InsetPanel, LightPanel, PopupPanel } from '../uiKit/components';
import { color } from '../uiKit/palette';
import { style } from '../uiKit/text';

const level = { ...style.heading, fontSize: 42, color: color.accent, align: 'center' as const };

export default (
  <Package name="PhysicalPermitsBuy" id="i6ofemv5">
    <Component name="PhysicalPermitsBuyMain" id="oc8m0" size={[588, 740]}>
      <PopupPanel title="开通通行证" size={[588, 740]} constraints="height" />
      <LightPanel position={[34, 54]} size={[520, 120]} />
      <Text text="等级" {...style.heading} position={[70, 90]} size={[60, 48]} />
      <Text name="lb_level" {...level} position={[128, 84]} size={[80, 58]} />
      <Image name="img_arrow" src={nextArrow()} position={[252, 76]} size={[50, 50]} />
      <Text name="lb_exp" {...style.heading} align="center" position={[222, 128]} size={[110, 34]} />
      <Text text="等级" {...style.heading} position={[370, 90]} size={[60, 48]} />
      <Text name="lb_level2" {...level} position={[428, 84]} size={[80, 58]} />
      <Heading text="全部奖励" position={[34, 190]} width={520} />
      <InsetPanel position={[34, 228]} size={[520, 386]} constraints="height" />
      <List
        name="list"
        item="Common/C_ItemB"
        layout="flowRow"
        perLine={4}
        gap={[20, 14]}
        scroll="vertical"
        position={[64, 240]}
        size={[462, 364]}
        constraints="height"
      />
      <Instance
        name="btn_buy"
        is="Common/C_ButtonPay"
        position={[184, 634]}
        size={[220, 64]}
        constraints="bottom-bottom"
      />
      {/* On iOS in the Douyin app, `btn_buyDouyin` replaces `btn_buy`. */}
      <Instance
        name="btn_buyDouyin"
        is="Common/C_ButtonPay"
        position={[184, 634]}
        size={[220, 64]}
        constraints="bottom-bottom"
      />
    </Component>
  </Package>
);
