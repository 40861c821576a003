// Two monthly cards and their benefits.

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
import { icon, tag } from '../uiKit/badges';
import { PopupPanel } from '../uiKit/components';
import { color } from '../uiKit/palette';
import { lightPanel } from '../uiKit/panels';
import { style } from '../uiKit/text';
import { AnimationAnchor } from './common/components';
import { CardImage } from './offers/card';

const WIDTH = 520;
const MONTH_CARD_HEIGHT = 384;
const PRIVILEGE_CARD_HEIGHT = 312;
const BUTTON_POSITION: [number, number] = [296, 304];

const benefitList = (
  <List
    name="list_cardTQ"
    item="MonthCardPrivilegeCardDesc"
    layout="column"
    gap={[0, 4]}
    position={[232, 56]}
    size={[276, 170]}
  />
);

export default (
  <Package name="MonthCard" id="3ym6f6hl">
    <Component name="MonthCardPrivilegeCardDesc" id="bbmua" size={[276, 30]}>
      <StateController name="c1" states={['privilege', 'month']} />
      <Image name="img_tick" src={icon('check-mark-button', 26)} position={[0, 2]} />
      <Text
        name="txt_desc"
        {...style.body}
        fontSize={19}
        valign="middle"
        position={[34, 0]}
        size={[242, 30]}
        autoSize="shrink"
      />
    </Component>
    <Component name="GemButton" size={[130, 44]} button>
      <Image name="img_gem" src={icon('gem-stone', 40)} position={[0, 2]} />
    </Component>

    {/* Monthly card: diamonds immediately, and rewards every day. */}
    <Component name="MonthCardNormalCardComp" id="bbmu6" size={[WIDTH, MONTH_CARD_HEIGHT]}>
      <DynamicImage
        name="img_bg"
        url={lightPanel()}
        size={[WIDTH, MONTH_CARD_HEIGHT]}
        fit="fill"
        touchable={false}
      />
      <CardImage kind="month" position={[18, 18]} />
      <AnimationAnchor name="gp_base" position={[118, 83]} />
      <Text name="txt_desc" text="每天都有小惊喜" {...style.heading} position={[232, 14]} size={[276, 38]} />
      {benefitList}
      <Text text="立得" {...style.heading} position={[26, 158]} size={[60, 36]} />
      {/* Diamonds that the purchase grants immediately. */}
      <Instance name="Diamond" is="GemButton" position={[84, 154]} />
      <Text
        name="txt_num"
        {...style.heading}
        color={color.accent}
        position={[128, 158]}
        size={[80, 36]}
        touchable={false}
      />
      <Text text="每日领取" {...style.heading} position={[26, 208]} size={[130, 36]} />
      <List
        name="list_reward"
        item="Common/C_ItemB"
        layout="row"
        gap={[12, 0]}
        position={[26, 252]}
        size={[250, 104]}
      />
      <Text
        name="txt_time"
        {...style.body}
        color={color.accent}
        align="center"
        position={[276, 262]}
        size={[230, 32]}
      />
      <Instance name="btn_buy" is="Common/C_ButtonPay" title="￥30" position={BUTTON_POSITION} />
      {/* On iOS in the Douyin app, `btn_payDouyin` replaces `btn_buy`. Ten coins of the app are one yuan. */}
      <Instance
        name="btn_payDouyin"
        is="Common/C_ButtonPay"
        title="300"
        position={BUTTON_POSITION}
        visible={false}
      />
      {/* "ylq" stands for 已领取, claimed. */}
      <Image name="img_ylq" src={tag('今日已领取', 'confirm', 24)} position={[322, 312]} visible={false} />
    </Component>

    {/* Privilege card: only benefits. */}
    <Component name="MonthCardPrivilegeCardComp" id="bbmuc" size={[WIDTH, PRIVILEGE_CARD_HEIGHT]}>
      <DynamicImage
        name="img_bg"
        url={lightPanel()}
        size={[WIDTH, PRIVILEGE_CARD_HEIGHT]}
        fit="fill"
        touchable={false}
      />
      <CardImage kind="privilege" position={[18, 18]} />
      <AnimationAnchor name="gp_base" position={[118, 83]} />
      <Text name="txt_numTQ" {...style.heading} position={[232, 14]} size={[276, 38]} />
      {benefitList}
      <Text
        name="txt_time"
        {...style.body}
        color={color.accent}
        align="center"
        position={[18, 246]}
        size={[250, 32]}
      />
      <Instance name="btn_buy" is="Common/C_ButtonPay" title="￥30" position={[BUTTON_POSITION[0], 232]} />
      {/* The same button for iOS in the Douyin app. */}
      <Instance
        name="btn_buyDouyin"
        is="Common/C_ButtonPay"
        title="300"
        position={[BUTTON_POSITION[0], 232]}
        visible={false}
      />
      {/* "yjh" stands for 已激活, active. */}
      <Image name="img_yjh" src={tag('已激活', 'confirm', 26)} position={[344, 240]} visible={false} />
    </Component>

    <Component name="MonthCardMain" id="bbmu5" size={[588, 808]}>
      <PopupPanel title="超值月卡" size={[588, 808]} />
      <Instance name="comp_privilege" is="MonthCardPrivilegeCardComp" position={[34, 50]} />
      <Instance name="comp_normal" is="MonthCardNormalCardComp" position={[34, 374]} />
    </Component>
  </Package>
);
