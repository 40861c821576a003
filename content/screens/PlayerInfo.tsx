// Short profile of another player, with his team.

import { Component, DynamicImage, Package, Text } from '#screen/elements';
import { PopupPanel } from '../uiKit/components';
import { style } from '../uiKit/text';
import { FightingHeroes } from './social/players';

const [WIDTH, HEIGHT] = [588, 592];

export default (
  <Package name="PlayerInfo" id="2on4si7p">
    <Component name="PlayerInfoMain" id="ko2i0" size={[WIDTH, HEIGHT]}>
      <PopupPanel name="comp_bg" title="玩家信息" size={[WIDTH, HEIGHT]} />
      <DynamicImage name="img_headF" position={[36, 62]} size={[124, 124]} fit="fill" />
      <DynamicImage name="img_head" position={[48, 74]} size={[100, 100]} fit="fill" />
      <Text
        name="txt_name"
        {...style.heading}
        position={[184, 82]}
        size={[340, 40]}
        autoSize="shrink"
        singleLine
      />
      <Text name="txt_id" {...style.bodySecondary} position={[184, 126]} size={[340, 28]} />
      <FightingHeroes y={206} />
    </Component>
  </Package>
);
