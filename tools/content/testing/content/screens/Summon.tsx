import { Component, Image, Instance, Package } from '#screen/elements';
import { RED, rect } from '../shapes';

export default (
  <Package name="Summon" id="summon00">
    <Component name="SummonMain" size={[640, 1136]}>
      <Image name="img_own" src={rect([8, 8], '#ff0', [0, 0, 8, 4])} />
      <Image name="img_shared" src={RED} />
      <Instance name="btn_ok" is="Common/Key" />
    </Component>
  </Package>
);
