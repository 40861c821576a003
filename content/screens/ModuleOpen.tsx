// Presents a newly unlocked feature. Its icon then flies to its button.

import { Component, DynamicImage, Group, Instance, Package, Text } from '#screen/elements';
import { TitleRibbon } from '../uiKit/components';
import { style } from '../uiKit/text';
import { TapToContinue, TurningRays } from './common/components';

export default (
  <Package name="ModuleOpen" id="252c8xmq">
    <Component name="FeatureButton" size={[140, 140]} button>
      <DynamicImage name="icon" size={[140, 140]} fit="contain" />
    </Component>
    <Component name="Backdrop" size={[640, 1136]} blocksTouches={false}>
      <TurningRays position={[-80, 108]} />
      <TitleRibbon
        text="新功能开启"
        position={[130, 268]}
        width={380}
        height={80}
        color="gold"
        name="img_title"
      />
      <TapToContinue y={730} />
    </Component>
    <Component name="ModuleOpenMain" id="ko2i0" size={[640, 1136]}>
      <Group name="gp_all">
        <DynamicImage
          name="loader_bg"
          position={[0, 330]}
          size={[640, 356]}
          fit="fill"
          constraints="middle-middle"
        />
        <DynamicImage
          name="loader_effect"
          position={[120, 308]}
          size={[400, 400]}
          fit="contain"
          constraints="middle-middle"
        />
      </Group>
      <Instance name="gp_bg" is="Backdrop" constraints="middle-middle" />
      <Instance name="btn_module" is="FeatureButton" position={[250, 438]} constraints="middle-middle" />
      <Text
        name="txt_name"
        {...style.label}
        fontSize={32}
        position={[120, 586]}
        size={[400, 44]}
        constraints="middle-middle"
      />
    </Component>
  </Package>
);
