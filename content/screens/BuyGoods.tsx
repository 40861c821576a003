// Purchase dialog: quantity and price.

import {
  Component,
  DynamicImage,
  Group,
  Image,
  Instance,
  Package,
  StateController,
  Text,
} from '#screen/elements';
import { PopupPanel } from '../uiKit/components';
import { insetPanel } from '../uiKit/panels';
import { style } from '../uiKit/text';

const [WIDTH, HEIGHT] = [500, 470];

export default (
  <Package name="BuyGoods" id="7o5k67l9">
    <Component name="BuyGoodsComp" id="df3d4" size={[WIDTH, HEIGHT]}>
      <StateController name="c1" states={['many', 'one']} />
      <PopupPanel name="comp_bg" title="购买" size={[WIDTH, HEIGHT]} />
      <Group name="gp_item">
        <Instance name="comp_item" is="Common/C_ItemB" position={[200, 56]} />
        <Text
          name="txt_name"
          {...style.heading}
          align="center"
          position={[40, 164]}
          size={[420, 36]}
          autoSize="shrink"
        />
      </Group>
      <Instance name="comp_input" is="Common/C_CalcInput" position={[125, 214]} show={{ c1: ['many'] }} />
      <Image name="img_sum" src={insetPanel()} position={[150, 282]} size={[200, 46]} />
      <DynamicImage name="img_price" position={[170, 285]} size={[40, 40]} fit="contain" />
      <Text name="txt_num" {...style.heading} position={[220, 282]} size={[124, 44]} />
      <Instance name="btn_buy" is="Common/C_ButtonP1" title="购买" position={[150, 352]} />
    </Component>
    <Component name="BuyGoodsMain" id="ot270" size={[WIDTH, HEIGHT]} blocksTouches={false}>
      <Instance name="comp_buy" is="BuyGoodsComp" />
    </Component>
  </Package>
);
