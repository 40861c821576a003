// List of in-game mails with their rewards.

import { Component, Group, Image, Instance, List, Package, Text } from '#screen/elements';
import { icon, tag } from '../uiKit/badges';
import { EmptyNotice, InsetPanel, LightPanel, PopupPanel } from '../uiKit/components';
import { style } from '../uiKit/text';
import { NotificationBadge } from './common/components';

const ROW_WIDTH = 512;

export default (
  <Package name="Mail" id="bqivx5dr">
    <Component name="MailItem" id="hqooi" size={[ROW_WIDTH, 118]}>
      <LightPanel name="bg" position={[0, 0]} size={[ROW_WIDTH, 112]} />
      {/* Code shows one of these icons. */}
      <Image name="img_is_read" src={icon('envelope', 62)} position={[12, 24]} />
      <Image name="img_un_read" src={icon('envelope-with-arrow', 66)} position={[10, 20]} />
      <Text
        name="lbl_title"
        {...style.heading}
        fontSize={22}
        position={[88, 10]}
        size={[290, 34]}
        autoSize="shrink"
      />
      <Text name="lbl_send_time" {...style.bodySecondary} position={[88, 46]} size={[240, 26]} />
      <Text name="lbl_rest_time" {...style.bodySecondary} position={[88, 74]} size={[240, 26]} />
      <Instance name="sp_item" is="Common/C_ItemB" position={[316, 22]} scale={0.7} touchable={false} />
      <Instance name="btn_get" is="Common/C_ButtonP8" title="领取" position={[392, 32]} scale={0.84} />
      <Instance name="img_ad" is="Common/C_AdIcon" position={[400, 16]} visible={false} />
      <NotificationBadge name="img_red" corner={[ROW_WIDTH - 2, 4]} />
    </Component>
    {/* Reward of a mail, also displayed in `MailDetail`. */}
    <Component name="MailRewardItem" id="hqook" size={[100, 104]}>
      <Instance name="sp_item" is="Common/C_ItemB" />
      <Group name="gp_is_get" visible={false}>
        <Image name="img_got" src={tag('已领取', 'confirm', 19)} position={[12, 36]} />
      </Group>
      <NotificationBadge name="img_red" corner={[100, 0]} />
    </Component>

    <Component name="MailMain" id="goi00" size={[588, 860]}>
      <PopupPanel title="邮件" size={[588, 860]} />
      <InsetPanel position={[28, 50]} size={[532, 688]} />
      <List
        name="gp_list"
        item="MailItem"
        layout="column"
        gap={[0, 4]}
        scroll="vertical"
        position={[38, 60]}
        size={[ROW_WIDTH, 668]}
      />
      <Group name="gp_empty" visible={false}>
        <EmptyNotice iconName="open-mailbox-with-lowered-flag" text="还没有邮件" center={[294, 394]} />
      </Group>
      <Instance name="btn_delete_all" is="Common/C_ButtonP2" title="一键删除" position={[64, 756]} />
      <Instance name="btn_gain_all" is="Common/C_ButtonP1" title="一键领取" position={[324, 756]} />
    </Component>
  </Package>
);
