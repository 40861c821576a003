// Rewards that the player has just received.

import { Component, DynamicImage, List, Package } from '#screen/elements';
import { TitleRibbon } from '../uiKit/components';
import { AnimationAnchor, TapToContinue, TurningRays } from './common/components';

export default (
  <Package name="GetAward" id="l9d6wcws">
    <Component name="GetAwardMain" id="gd9m0" size={[640, 560]} blocksTouches={false}>
      <TurningRays position={[-80, -280]} />
      <DynamicImage name="img_bg" position={[0, 150]} size={[640, 300]} fit="fill" />
      <AnimationAnchor name="gp_ani" position={[320, 110]} />
      <TitleRibbon
        text="恭喜获得"
        position={[130, 78]}
        width={380}
        height={80}
        color="gold"
        name="img_title"
      />
      <List
        name="list_reward"
        item="Common/C_ItemB"
        layout="flowRow"
        perLine={5}
        gap={[20, 10]}
        align="center"
        valign="middle"
        scroll="vertical"
        position={[30, 192]}
        size={[580, 216]}
        constraints={['center-center', 'middle-middle']}
      />
      <TapToContinue y={478} />
    </Component>
  </Package>
);
