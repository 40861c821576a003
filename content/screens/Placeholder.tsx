// One plain panel for every feature that is still being built.

import { Component, Image, Package, Text, Use } from '#screen/elements';
import { PushButton } from '../kit/buttons';
import { icon } from '../kit/marks';
import { panel } from '../kit/surfaces';
import { style } from '../kit/text';

export default (
  <Package name="Placeholder" id="plchld00">
    <PushButton name="BackButton" kind="second" size={[200, 64]} title="返回" />
    <Component name="PlaceholderMain" size={[640, 1136]} opaque={false}>
      <Image name="img_panel" src={panel()} at={[90, 380]} size={[460, 328]} follow="middle-middle" />
      <Image name="img_icon" src={icon('hammer-and-wrench', 84)} at={[278, 416]} follow="middle-middle" />
      <Text
        name="txt_desc"
        text="这里还在修建,很快开放!"
        {...style.heading}
        align="center"
        at={[120, 516]}
        size={[400, 50]}
        follow="middle-middle"
      />
      <Use name="btn_close" is="BackButton" at={[220, 604]} follow="middle-middle" />
    </Component>
  </Package>
);
