// A single in-game mail.

import { Component, DynamicImage, Instance, List, Package, StateController, Text } from '#screen/elements';
import { Heading, InsetPanel, ScrollText, TitleRibbon } from '../uiKit/components';
import { panel } from '../uiKit/panels';
import { style } from '../uiKit/text';

const [WIDTH, HEIGHT] = [588, 720];
/** Only visible for mails with rewards. */
const WITH_REWARDS = { ctrl: ['rewards'] };

export default (
  <Package name="MailDetail" id="ijlueq6r">
    <ScrollText name="ScrollCom" id="9yn05c" size={[484, 300]} textName="lbl_msg" />
    <Component name="MailDetailMain" id="hqool" size={[WIDTH, HEIGHT]}>
      <StateController name="ctrl" states={['text', 'rewards']} />
      <DynamicImage name="img_bg" url={panel()} size={[WIDTH, HEIGHT + 8]} fit="fill" constraints="height" />
      <TitleRibbon text="邮件" position={[(WIDTH - 280) / 2, -34]} width={280} />
      <Text
        name="lbl_title"
        {...style.heading}
        align="center"
        position={[50, 42]}
        size={[488, 44]}
        autoSize="shrink"
      />
      <Instance name="btn_close" is="Common/ButtonClose" position={[WIDTH - 52, -20]} />
      <InsetPanel
        position={[34, 88]}
        size={[520, 330]}
        constraints="height"
        stateChanges={{ ctrl: { text: { size: [520, 500] } } }}
      />
      <Instance
        name="scroll_msg"
        is="ScrollCom"
        position={[52, 104]}
        size={[484, 300]}
        constraints="height"
        stateChanges={{ ctrl: { text: { size: [484, 470] } } }}
      />
      <Heading text="附件" position={[34, 430]} width={520} show={WITH_REWARDS} constraints="bottom-bottom" />
      <List
        name="gp_reward_list"
        item="Mail/MailRewardItem"
        layout="row"
        gap={[8, 0]}
        align="center"
        scroll="horizontal"
        position={[40, 470]}
        size={[508, 112]}
        show={WITH_REWARDS}
        constraints="bottom-bottom"
      />
      {/* Deletes the mail. While it has unclaimed rewards, code shows one of the buttons below instead. */}
      <Instance
        name="btn_ok"
        is="Common/C_ButtonP2"
        title="删除"
        position={[194, 608]}
        constraints="bottom-bottom"
      />
      <Instance
        name="btn_gain"
        is="Common/C_ButtonP1"
        title="领取"
        position={[194, 608]}
        show={WITH_REWARDS}
        constraints="bottom-bottom"
      />
      <Instance
        name="btn_gain_ad"
        is="Common/C_ButtonP10"
        position={[190, 608]}
        visible={false}
        constraints="bottom-bottom"
      />
    </Component>
  </Package>
);
