// Demonstrates the hero of an offer in action.

import { Component, Image, Package, Text } from '#screen/elements';
import { rays } from '../art/light';
import { InsetPanel, PopupPanel } from '../uiKit/components';
import { style } from '../uiKit/text';
import { AnimationAnchor } from './common/components';

/**
 * The rays are anchored at their middle, close to the centre of the inset panel, and come before
 * `gp_ani` so that the hero is drawn over them. The animation's anchor is at y 400, 32 above the
 * panel's lower edge at 432. The text below tells the player to tap outside to close; it has no
 * name, as it never changes.
 */
export default (
  <Package name="FirstPayGif" id="ixlkm8sh">
    <Component name="FirstPayGifMain" id="pvub1" size={[500, 520]}>
      <PopupPanel title="英雄演示" size={[500, 520]} />
      <InsetPanel position={[34, 52]} size={[432, 380]} />
      <Image
        name="img_rays"
        src={rays()}
        position={[250, 240]}
        pivot={[0.5, 0.5]}
        anchor
        scale={0.44}
        touchable={false}
      />
      <AnimationAnchor name="gp_ani" position={[250, 400]} />
      <Text
        text="点击空白处关闭"
        {...style.bodySecondary}
        align="center"
        position={[34, 444]}
        size={[432, 30]}
      />
    </Component>
  </Package>
);
