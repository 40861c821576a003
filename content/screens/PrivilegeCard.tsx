// Offers the card that unlocks faster battles, during a battle.

import { Component, DynamicImage, Image, Instance, Package, Text } from '#screen/elements';
import { PaidCardType } from '../../src/data/products';
import { monthlyCardBasic } from '../tables/shop';
import { icon } from '../uiKit/badges';
import { PopupPanel } from '../uiKit/components';
import { color } from '../uiKit/palette';
import { lightPanel } from '../uiKit/panels';
import { style } from '../uiKit/text';
import { CardImage } from './offers/card';

const benefitTexts = monthlyCardBasic.find(({ id }) => id === PaidCardType.privilege)!.des.split('#');

export default (
  <Package name="PrivilegeCard" id="lnsd3j5u">
    <Component name="PrivilegeCardMain" id="bfyu0" size={[588, 460]}>
      <PopupPanel title="特权月卡" size={[588, 460]} />
      <DynamicImage
        name="img_bg"
        url={lightPanel()}
        position={[34, 54]}
        size={[520, 240]}
        fit="fill"
        touchable={false}
      />
      <CardImage kind="privilege" position={[54, 104]} />
      {benefitTexts.map((text, i) => [
        <Image src={icon('check-mark-button', 30)} position={[274, 74 + i * 42]} />,
        <Text text={text} {...style.attribute} position={[314, 70 + i * 42]} size={[230, 38]} />,
      ])}
      <Text
        name="txt_time"
        text="开通后有效30天"
        {...style.body}
        color={color.accent}
        align="center"
        position={[94, 308]}
        size={[400, 32]}
      />
      <Instance name="btn_buy" is="Common/C_ButtonPay" title="￥30" position={[194, 350]} />
      {/* On iOS in the Douyin app, `btn_buyDouyin` replaces `btn_buy`. Ten coins of the app are one yuan. */}
      <Instance
        name="btn_buyDouyin"
        is="Common/C_ButtonPay"
        title="300"
        position={[194, 350]}
        visible={false}
      />
    </Component>
  </Package>
);
