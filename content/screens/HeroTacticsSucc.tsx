// Presents a new tactic.

import { Component, DynamicImage, Image, Instance, Package, Text } from '#screen/elements';
import { TitleRibbon } from '../uiKit/components';
import { panel } from '../uiKit/panels';
import { style } from '../uiKit/text';
import { AnimationAnchor, TurningRays } from './common/components';
import { TacticsCell } from './hero/tactics';

export default (
  <Package name="HeroTacticsSucc" id="4yi32yar">
    <TacticsCell name="HeroTacticsItem" id="hsm33" />
    <Component name="HeroTacticsSuccMain" id="hsm30" size={[588, 560]} blocksTouches={false}>
      <TurningRays position={[-106, -180]} />
      <AnimationAnchor name="gp_ani" position={[294, 40]} />
      <TitleRibbon text="激活成功" position={[124, 0]} width={340} height={80} color="gold" />
      <Instance name="sp_skill" is="HeroTacticsItem" position={[189, 110]} scale={1.5} touchable={false} />
      <DynamicImage name="img_quality" position={[236, 356]} size={[116, 40]} fit="contain" />
      <Image name="img_panel" src={panel()} position={[44, 406]} size={[500, 140]} touchable={false} />
      <Text
        name="txt_desc"
        {...style.body}
        align="center"
        valign="middle"
        position={[74, 428]}
        size={[440, 86]}
        autoSize="shrink"
      />
    </Component>
  </Package>
);
