// Daily reward for sharing the game.

import { Component, Instance, Package, Text } from '#screen/elements';
import { style } from '../uiKit/text';
import { THANK_YOU_SIZE, ThankYouPopup } from './offers/thanks';

export default (
  <Package name="DailyShare" id="em8k1g4v">
    <Component name="DailyShareMain" id="qr870" size={THANK_YOU_SIZE}>
      <ThankYouPopup title="每日分享" symbol="megaphone" text="把爪印王国告诉朋友" list="list_reward" />
      <Text name="txt_timer" {...style.body} align="center" position={[34, 378]} size={[452, 30]} />
      <Instance name="btn_share" is="Common/C_ButtonP1" title="分享" position={[160, 416]} />
    </Component>
  </Package>
);
