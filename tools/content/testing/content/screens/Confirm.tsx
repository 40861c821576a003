import { Component, Image, Instance, Package } from '#screen/elements';
import { BLUE, RED } from '../shapes';

export default (
  <Package name="Confirm" id="confirm0">
    <Component name="ConfirmMain" size={[300, 200]}>
      <Image name="img_own" src={BLUE} />
      <Image name="img_shared" src={RED} />
      <Instance name="btn_ok" is="Login/LoginKey" />
    </Component>
  </Package>
);
