// Compares a gem with the gems that are already inserted.

import {
  Component,
  DynamicImage,
  Image,
  Instance,
  List,
  Package,
  StateController,
  Text,
} from '#screen/elements';
import { tag } from '../uiKit/badges';
import { PushButton, SquareButton } from '../uiKit/buttons';
import { Heading } from '../uiKit/components';
import { style } from '../uiKit/text';
import { NotificationBadge } from './common/components';
import { GemSlot } from './equip/sockets';

const [WIDTH, HEIGHT] = [560, 800];
const GEM_ROW_WIDTH = 512;

export default (
  <Package name="GemTips" id="gesxz5vw">
    <PushButton name="GemTipButton" id="r1817" kind="primary" size={[200, 64]}>
      <NotificationBadge name="comp_red" corner={[200, 0]} />
    </PushButton>
    <PushButton name="RerollButton" kind="secondary" size={[200, 64]} title="洗炼" />
    <SquareButton name="LockButton" kind="secondary" iconName="unlocked" />
    <SquareButton name="UnlockButton" kind="secondary" iconName="locked" />
    <GemSlot name="GemTipsWearComp" id="r181b" width={GEM_ROW_WIDTH} />

    <Component name="GemTipsMain" id="r1810" size={[WIDTH, HEIGHT]}>
      <StateController name="lockCtrl" states={['unlocked', 'locked']} />
      {/* Whether the gem is in the inventory. Others can only be viewed. */}
      <StateController name="showCtrl" states={['inventory', 'other']} />
      <DynamicImage name="loader_bg" size={[WIDTH, HEIGHT]} fit="fill" constraints="height" />
      <Instance name="comp_gem" is="Common/C_GemBox" position={[24, 24]} touchable={false} />
      <Text
        name="txt_name"
        {...style.name}
        fontSize={28}
        position={[144, 20]}
        size={[300, 40]}
        autoSize="shrink"
      />
      <Text name="txt_quality" {...style.caption} align="left" position={[144, 64]} size={[200, 28]} />
      <Text
        name="txt_valid"
        {...style.caption}
        align="left"
        position={[144, 94]}
        size={[300, 28]}
        autoSize="shrink"
      />
      <Instance
        name="btn_lock"
        is="LockButton"
        position={[478, 70]}
        show={{ lockCtrl: ['unlocked'], showCtrl: ['inventory'] }}
      />
      <Instance
        name="btn_unlock"
        is="UnlockButton"
        position={[478, 70]}
        show={{ lockCtrl: ['locked'], showCtrl: ['inventory'] }}
      />
      <Instance name="btn_close" is="Common/ButtonClose" position={[WIDTH - 48, -18]} />
      <Text name="txt_title" text="宝石效果" {...style.attribute} position={[28, 158]} size={[200, 30]} />
      <Text name="txt_desc" {...style.body} position={[28, 192]} size={[504, 62]} autoSize="shrink" />
      <Heading text="已镶嵌" position={[28, 262]} width={504} />
      <List
        name="list_wear"
        item="GemTipsWearComp"
        layout="flowRow"
        gap={[0, 6]}
        position={[24, 304]}
        size={[GEM_ROW_WIDTH, 364]}
        constraints="height"
      />
      {/* Visible while the player selects the gem to replace. */}
      <Image
        name="img_replace"
        src={tag('请选择要替换的宝石', 'danger', 22)}
        position={[170, 262]}
        visible={false}
      />
      <Instance
        name="btn_wash"
        is="RerollButton"
        position={[50, 692]}
        show={{ showCtrl: ['inventory'] }}
        constraints="bottom-bottom"
      />
      <Instance
        name="btn_use"
        is="GemTipButton"
        title="镶嵌"
        position={[310, 692]}
        show={{ showCtrl: ['inventory'] }}
        constraints="bottom-bottom"
      />
    </Component>
  </Package>
);
