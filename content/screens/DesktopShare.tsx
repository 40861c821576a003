// Reward for adding the game to the desktop.

import { Component, Instance, Package, Text } from '#screen/elements';
import { style } from '../uiKit/text';
import { THANK_YOU_SIZE, ThankYouPopup } from './offers/thanks';

export default (
  <Package name="DesktopShare" id="6e5jmk55">
    <Component name="DesktopShareMain" id="hcap0" size={THANK_YOU_SIZE}>
      <ThankYouPopup
        title="添加桌面"
        symbol="mobile-phone"
        text="添加到桌面，随时回到王国"
        list="list_reward"
      />
      <Text
        name="txt_award"
        text="奖励已领取"
        {...style.body}
        align="center"
        position={[34, 378]}
        size={[452, 30]}
      />
      <Instance name="btn_share" is="Common/C_ButtonP1" title="添加" position={[160, 416]} />
    </Component>
  </Package>
);
