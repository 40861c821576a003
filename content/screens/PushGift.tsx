// Limited-time offers.

import {
  Component,
  DynamicImage,
  Group,
  Image,
  Instance,
  List,
  Package,
  StateController,
  Text,
} from '#screen/elements';
import { icon, saleBadge } from '../uiKit/badges';
import { SquareButton } from '../uiKit/buttons';
import { Heading, PopupPanel } from '../uiKit/components';
import { lightPanel } from '../uiKit/panels';
import { style } from '../uiKit/text';
import { ItemRow } from './common/components';

const [WIDTH, HEIGHT] = [588, 560];

export default (
  <Package name="PushGift" id="znpvisih">
    <SquareButton name="LeftButton" kind="primary" size={54} symbol="left" />
    <SquareButton name="RightButton" kind="primary" size={54} symbol="right" />
    <Component name="PageDot" size={[30, 24]} button={{ mode: 'radio', pressEffect: 'none' }}>
      <StateController name="button" states={['up', 'down']} />
      <Image name="img_off" src={icon('white-circle', 16)} position={[7, 4]} show={{ button: ['up'] }} />
      <Image name="img_on" src={icon('orange-circle', 22)} position={[4, 1]} show={{ button: ['down'] }} />
    </Component>
    <Component name="PushGiftComp" id="kojty" size={[WIDTH, HEIGHT]}>
      <PopupPanel title="限时礼包" size={[WIDTH, HEIGHT]} />
      <DynamicImage
        name="img_bg"
        url={lightPanel()}
        position={[34, 54]}
        size={[520, 176]}
        fit="fill"
        touchable={false}
      />
      <DynamicImage
        name="img_avatar"
        url={icon('wrapped-gift', 140)}
        position={[60, 72]}
        size={[140, 140]}
        fit="contain"
        touchable={false}
      />
      <DynamicImage name="img_desc" position={[216, 80]} size={[240, 60]} fit="contain" touchable={false} />
      <Text name="txt_time" {...style.hud} align="center" position={[220, 152]} size={[240, 36]} />
      <Group name="gp_sale">
        <Image name="img_sale" src={saleBadge()} position={[458, 60]} size={[96, 96]} />
        <Text name="txt_sale" {...style.hud} fontSize={25} position={[458, 84]} size={[96, 44]} />
      </Group>
      <Heading text="礼包内容" position={[34, 246]} width={520} />
      <ItemRow name="list_gift" gap={16} position={[44, 294]} size={[500, 104]} />
      <List
        name="list_tab"
        item="PageDot"
        layout="row"
        selection="single"
        align="center"
        position={[144, 410]}
        size={[300, 24]}
      />
      <Instance name="btn_left" is="LeftButton" position={[-14, 312]} />
      <Instance name="btn_right" is="RightButton" position={[548, 312]} />
      <Instance name="btn_pay" is="Common/C_ButtonPay" position={[184, 448]} size={[220, 64]} />
      {/* On iOS in the Douyin app, `btn_payDouyin` replaces `btn_pay`. */}
      <Instance name="btn_payDouyin" is="Common/C_ButtonPay" position={[184, 448]} size={[220, 64]} />
    </Component>
    <Component name="PushGiftMain" id="ta6o0" size={[WIDTH, HEIGHT]}>
      <Instance name="comp_gift" is="PushGiftComp" />
    </Component>
  </Package>
);
