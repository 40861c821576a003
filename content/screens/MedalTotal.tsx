// Total attributes of all medals.

import { Component, List, Package, Text } from '#screen/elements';
import { LightPanel, PopupPanel } from '../uiKit/components';
import { style } from '../uiKit/text';

const [WIDTH, HEIGHT] = [540, 620];

export default (
  <Package name="MedalTotal" id="mqhgip9t">
    <Component name="MedalTotalItem" id="ga1e2" size={[484, 52]}>
      <LightPanel position={[0, 0]} size={[484, 48]} />
      <Text
        name="txt"
        {...style.attribute}
        align="center"
        position={[12, 0]}
        size={[460, 47]}
        autoSize="shrink"
      />
    </Component>
    <Component name="MedalTotalMain" id="ga1e0" size={[WIDTH, HEIGHT]}>
      <PopupPanel title="勋章加成" size={[WIDTH, HEIGHT]} constraints="height" />
      <List
        name="list_prop"
        item="MedalTotalItem"
        layout="column"
        gap={[0, 6]}
        scroll="vertical"
        position={[28, 60]}
        size={[484, 520]}
        constraints="height"
      />
    </Component>
  </Package>
);
