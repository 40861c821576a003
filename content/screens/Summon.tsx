// Background light of both recruiting screens.

import { Component, Image, Package } from '#screen/elements';
import { pedestal } from './lottery/components';

export default (
  <Package name="Summon" id="sumb4ck0">
    <Component name="SummonMain" size={[640, 1136]} blocksTouches={false}>
      <Image
        name="img_bg"
        src={pedestal}
        position={[60, 526]}
        constraints="middle-middle"
        touchable={false}
      />
    </Component>
  </Package>
);
