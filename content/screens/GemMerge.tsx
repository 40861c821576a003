// Lists the gems that a merge consumes.

import { Component, Instance, List, Package, Text } from '#screen/elements';
import { PushButton } from '../uiKit/buttons';
import { InsetPanel, PopupPanel } from '../uiKit/components';
import { style } from '../uiKit/text';
import { NotificationBadge } from './common/components';

const [WIDTH, HEIGHT] = [588, 688];

export default (
  <Package name="GemMerge" id="gjgm0gdg">
    <PushButton name="MergeGemButton" id="r1814" kind="primary" size={[200, 64]}>
      <NotificationBadge name="comp_red" corner={[200, 0]} />
    </PushButton>
    <Component name="MergeGemCell" id="r1813" size={[100, 112]}>
      <Instance name="comp_gem" is="Common/C_GemBox" position={[0, 8]} />
    </Component>
    <Component name="GemMergeMain" id="r1810" size={[WIDTH, HEIGHT]}>
      <PopupPanel name="com_panelBg3" title="宝石合成" size={[WIDTH, HEIGHT]} />
      <Text
        text="将消耗以下宝石，合成更好的宝石"
        {...style.body}
        align="center"
        position={[34, 50]}
        size={[520, 32]}
      />
      <InsetPanel position={[28, 92]} size={[532, 462]} />
      <List
        name="list_gem"
        item="MergeGemCell"
        layout="flowRow"
        perLine={4}
        gap={[26, 12]}
        scroll="vertical"
        padding={[8, 4, 12, 8]}
        position={[42, 100]}
        size={[508, 444]}
      />
      <Instance name="btn_NO" is="Common/C_ButtonP2" title="取消" position={[68, 578]} />
      <Instance name="btn_OK" is="MergeGemButton" title="合成" position={[320, 578]} />
    </Component>
  </Package>
);
