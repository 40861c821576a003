// Shows a hero's new star.

import { Component, DynamicImage, Image, Instance, List, Package, StateController } from '#screen/elements';
import { nextArrow } from '../uiKit/arrow';
import { InsetPanel, TitleRibbon } from '../uiKit/components';
import { panel } from '../uiKit/panels';
import { AnimationAnchor, TurningRays } from './common/components';

export default (
  <Package name="HeroStarUpSucc" id="de3c4com">
    <Component name="HeroName" size={[220, 48]} blocksTouches={false}>
      <DynamicImage name="img_title" size={[220, 48]} fit="contain" />
    </Component>
    <Component name="HeroStarUpSuccMain" id="urml4" size={[588, 756]} blocksTouches={false}>
      <StateController name="ctrl" states={['star', 'quality']} />
      <TurningRays position={[-106, -220]} />
      <AnimationAnchor name="gp_ani" position={[294, 40]} />
      <TitleRibbon text="升星成功" position={[94, 0]} width={400} height={80} color="gold" name="lbl_des" />
      <Instance
        name="gp_role_ani"
        is="Common/C_HeroAvatarComp"
        position={[183, 108]}
        scale={1.5}
        touchable={false}
      />
      <DynamicImage name="img_quality" position={[440, 130]} size={[104, 40]} fit="contain" />
      <Instance name="hero_name" is="HeroName" position={[184, 410]} />
      <Image name="img_panel" src={panel()} position={[0, 464]} size={[588, 168]} />
      <InsetPanel position={[28, 492]} size={[232, 108]} />
      <InsetPanel position={[328, 492]} size={[232, 108]} />
      <Image name="img_arrow" src={nextArrow()} position={[269, 521]} size={[50, 50]} />
      <List
        name="list_left"
        item="Common/C_AttrNum3"
        layout="column"
        gap={[0, 4]}
        position={[36, 500]}
        size={[216, 94]}
      />
      <List
        name="list_right"
        item="Common/C_AttrNum3"
        layout="column"
        gap={[0, 4]}
        position={[336, 500]}
        size={[216, 94]}
      />
      {/* Both lists below are unused so far. */}
      <List
        name="list_attr1"
        item="Common/C_AttrNum1"
        layout="column"
        position={[40, 504]}
        size={[216, 90]}
        visible={false}
      />
      <List
        name="list_attr2"
        item="Common/C_AttrNum1"
        layout="column"
        position={[340, 504]}
        size={[216, 90]}
        visible={false}
      />
      <Instance name="btn_close" is="Common/C_ButtonP1" position={[194, 652]} />
    </Component>
  </Package>
);
