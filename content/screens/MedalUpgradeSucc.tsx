// Presents a newly earned medal.

import { Component, DynamicImage, Image, Instance, List, Package, Text } from '#screen/elements';
import { rays } from '../art/light';
import { TitleRibbon } from '../uiKit/components';
import { hudPanel } from '../uiKit/panels';
import { style } from '../uiKit/text';
import { AnimationAnchor } from './common/components';

export default (
  <Package name="MedalUpgradeSucc" id="mkph8tcd">
    <Component name="AttributeText" size={[420, 32]} blocksTouches={false}>
      <Text name="txt" {...style.caption} size={[420, 32]} autoSize="shrink" />
    </Component>
    <Component name="MedalUpgradeSuccMain" id="ga1e0" size={[600, 680]} blocksTouches={false}>
      <Image name="img_rays" src={rays()} position={[0, 0]} size={[600, 520]} alpha={0.5} touchable={false} />
      {/* Rotating light behind the medal. */}
      <AnimationAnchor name="gp_role3" position={[300, 100]} />
      <TitleRibbon text="勋章晋升" position={[130, 20]} width={340} color="gold" height={80} />
      <DynamicImage name="img_icon" position={[180, 124]} size={[240, 240]} fit="contain" />
      <Text name="txt_level" {...style.result} fontSize={58} position={[220, 224]} size={[160, 60]} />
      <Image name="img_background" src={hudPanel(18)} position={[70, 390]} size={[460, 127]} />
      <List
        name="list_prop"
        item="AttributeText"
        layout="column"
        gap={[0, 4]}
        valign="middle"
        position={[90, 402]}
        size={[420, 104]}
      />
      <Instance name="sp_item" is="Common/C_ItemB" position={[250, 540]} />
    </Component>
  </Package>
);
