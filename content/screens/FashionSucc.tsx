// Shows a new fashion.

import { Component, DynamicImage, Image, Instance, Package, RichText, Text } from '#screen/elements';
import { TitleRibbon } from '../uiKit/components';
import { panel } from '../uiKit/panels';
import { style } from '../uiKit/text';
import { AnimationAnchor, TurningRays } from './common/components';

/**
 * Everything is centred on x 294, half of the 588. The rays come first so that they turn behind
 * the role, and `gp_ani` sits at the centre of the ribbon: 124 + 340 / 2 = 294 and 80 / 2 = 40.
 * The name picture is wrapped in the `OutfitName` component, so it is reached as `img_title`
 * inside `comp_name`. It ends at 478, just above the panel, which starts at 484 and holds the
 * skill. The button follows below the panel, at 718.
 */
export default (
  <Package name="FashionSucc" id="de7zq9gv">
    <Component name="OutfitName" size={[240, 50]} blocksTouches={false}>
      <DynamicImage name="img_title" size={[240, 50]} fit="contain" />
    </Component>
    <Component name="FashionSuccMain" id="g8f20" size={[588, 800]} blocksTouches={false}>
      <TurningRays position={[-106, -160]} />
      <AnimationAnchor name="loader_role" position={[294, 410]} scale={2.6} />
      <AnimationAnchor name="gp_ani" position={[294, 40]} />
      <TitleRibbon text="激活成功" position={[124, 0]} width={340} height={80} color="gold" />
      <Instance name="comp_name" is="OutfitName" position={[174, 428]} touchable={false} />
      <Image name="img_panel" src={panel()} position={[0, 484]} size={[588, 218]} />
      <Instance name="comp_skill" is="Common/C_SkillComp" position={[34, 512]} />
      <RichText
        name="txt_skillAttr"
        {...style.body}
        valign="middle"
        position={[174, 508]}
        size={[384, 40]}
        autoSize="shrink"
      />
      <Text
        name="txt_skillDesc"
        {...style.bodySecondary}
        valign="middle"
        position={[174, 550]}
        size={[384, 116]}
        autoSize="shrink"
      />
      <Instance name="btn_use" is="Common/C_ButtonP1" title="立即穿戴" position={[194, 718]} />
    </Component>
  </Package>
);
