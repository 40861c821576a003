import { Component, Image, Instance, Package } from '#screen/elements';
import { GREEN, RED } from '../shapes';

export default (
  <Package name="Login" id="login000">
    <Component name="LoginMain" size={[640, 1136]}>
      <Image name="img_shared" src={GREEN} />
      <Instance name="btn_start" is="LoginKey" />
    </Component>
    <Component name="LoginKey" size={[90, 30]} button>
      <Image name="img_face" src={RED} />
    </Component>
  </Package>
);
