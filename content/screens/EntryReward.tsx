// Reward for starting the game from the platform's sidebar.

import { Component, Instance, Package, StateController } from '#screen/elements';
import { THANK_YOU_SIZE, ThankYouPopup } from './offers/thanks';

export default (
  <Package name="EntryReward" id="e1sgd3yn">
    <Component name="EntryRewardMain" id="qh2u0" size={THANK_YOU_SIZE}>
      <StateController name="cntrl_type" states={['go', 'get']} />
      <ThankYouPopup title="入口奖励" symbol="door" text="从侧边栏进入，领取好礼" list="list_item" />
      <Instance
        name="btn_go"
        is="Common/C_ButtonP2"
        title="前往"
        position={[160, 402]}
        show={{ cntrl_type: ['go'] }}
      />
      <Instance
        name="btn_get"
        is="Common/C_ButtonP4"
        title="领取"
        position={[160, 402]}
        show={{ cntrl_type: ['get'] }}
      />
    </Component>
  </Package>
);
