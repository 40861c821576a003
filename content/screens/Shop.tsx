// Shop: daily goods, supplies and gems.

import {
  Component,
  DynamicImage,
  Group,
  Image,
  ImageItem,
  Instance,
  List,
  Package,
  StateController,
  Text,
} from '#screen/elements';
import { BACKGROUND_OVERSCAN } from '../art/landscape';
import { outlinedText } from '../art/outlinedText';
import { svgImage, transform } from '../art/svg';
import { icon, saleBadge, tag } from '../uiKit/badges';
import { BUTTON_SHADOW_HEIGHT, buttonBackground } from '../uiKit/buttonImages';
import { LightPanel } from '../uiKit/components';
import { BUTTON_KINDS_BY_PAYMENT, color } from '../uiKit/palette';
import { hudPanel } from '../uiKit/panels';
import { style } from '../uiKit/text';
import { NotificationBadge } from './common/components';

/** Three cells per row. The height must match `ROW_HEIGHT_PX` in `shop.ts`. */
const CELL_SIZE = { width: 198, height: 230 };
const HEADING_HEIGHT = 34;
const BUTTON_SIZE = { width: CELL_SIZE.width - 24, height: 52 };
/** Button at the bottom of a cell, which shows the price. */
const buttonLayout = {
  position: [12, 170] satisfies [number, number],
  size: [BUTTON_SIZE.width, BUTTON_SIZE.height] satisfies [number, number],
};

/** Section titles as images. "WenZi" means text. */
const sectionTitles = ['每日特惠', '资源补给', '钻石充值'].map((text, i) => (
  <ImageItem
    name={`WenZi-${i}`}
    image={svgImage(
      300,
      HEADING_HEIGHT,
      transform(outlinedText(text, { size: 27, outlineWidth: 6, fill: color.gold }), { x: 150, y: 17 }),
    )}
  />
));

/** Item for a price, a rewarded ad, or free. */
const goodsCell = (
  <Component name="ShopGoodsComp" id="n0zg27" size={[CELL_SIZE.width, CELL_SIZE.height]}>
    {/* Whether and how the goods can be bought. The state "none" is unused. */}
    <StateController name="c1" states={['ad', 'price', 'none', 'restocking', 'soldOut', 'free']} />
    <LightPanel position={[0, 0]} size={[CELL_SIZE.width, CELL_SIZE.height - 4]} />
    <Text
      name="txt_name"
      {...style.attribute}
      fontSize={19}
      align="center"
      position={[8, 6]}
      size={[CELL_SIZE.width - 16, 30]}
      autoSize="shrink"
    />
    <Instance
      name="btn_buy"
      is="BuyButton"
      icon={buttonBackground(BUTTON_KINDS_BY_PAYMENT.ad, 52)}
      {...buttonLayout}
      stateChanges={{
        c1: {
          price: { icon: buttonBackground(BUTTON_KINDS_BY_PAYMENT.goods, 52) },
          restocking: { icon: buttonBackground('off', 52) },
          soldOut: { icon: buttonBackground('off', 52) },
          free: { icon: buttonBackground(BUTTON_KINDS_BY_PAYMENT.free, 52) },
        },
      }}
    />
    <Instance name="comp_item" is="Common/C_ItemB" position={[49, 38]} />
    <Text
      name="txt_limitNum"
      {...style.bodySecondary}
      align="center"
      position={[6, 142]}
      size={[CELL_SIZE.width - 12, 26]}
      autoSize="shrink"
    />
    <Group name="group_price" show={{ c1: ['price', 'none'] }}>
      <DynamicImage
        name="img_priceType"
        position={[44, 176]}
        size={[36, 36]}
        fit="contain"
        touchable={false}
      />
      <Text
        name="txt_price"
        {...style.button('primary', 52)}
        align="left"
        position={[84, 168]}
        size={[100, 50]}
      />
    </Group>
    <Group name="group_ad" show={{ c1: ['ad'] }}>
      <Instance name="img_ad" is="Common/C_AdIcon" position={[46, 180]} touchable={false} />
      <Text
        name="txt_ad"
        text="免费"
        {...style.button('ad', 52)}
        align="left"
        position={[88, 168]}
        size={[90, 50]}
      />
    </Group>
    <Text
      name="txt_free"
      text="免费领取"
      {...style.button(BUTTON_KINDS_BY_PAYMENT.free, 52)}
      position={[12, 168]}
      size={[BUTTON_SIZE.width, 50]}
      show={{ c1: ['free'] }}
    />
    <Text
      name="txt_null"
      text="已售罄"
      {...style.button('off', 52)}
      position={[12, 168]}
      size={[BUTTON_SIZE.width, 50]}
      show={{ c1: ['soldOut'] }}
    />
    <Text
      name="txt_time"
      {...style.button('off', 52)}
      position={[12, 168]}
      size={[BUTTON_SIZE.width, 50]}
      show={{ c1: ['restocking'] }}
    />
    {/* Remaining price in tenths: 8折 is 20 % off. */}
    <Group name="group_discount" visible={false}>
      <DynamicImage name="img_quality" position={[-8, 30]} size={[66, 66]} fit="contain" />
      <Text name="txt_discount" {...style.hud} position={[-8, 46]} size={[66, 32]} />
    </Group>
    <NotificationBadge name="img_red" corner={[CELL_SIZE.width - 4, 4]} />
  </Component>
);

/** Diamonds for money ("recharge"). */
const diamondCell = (
  <Component name="ShopRechargeComp" id="n0zg2a" size={[CELL_SIZE.width, CELL_SIZE.height]}>
    <LightPanel position={[0, 0]} size={[CELL_SIZE.width, CELL_SIZE.height - 4]} />
    <Text
      name="txt_num"
      {...style.attribute}
      align="center"
      position={[8, 12]}
      size={[CELL_SIZE.width - 16, 30]}
      autoSize="shrink"
    />
    <DynamicImage name="img_icon" position={[29, 36]} size={[140, 104]} fit="contain" />
    <Instance
      name="btn_buy"
      is="BuyButton"
      icon={buttonBackground(BUTTON_KINDS_BY_PAYMENT.money, 52)}
      {...buttonLayout}
    />
    <Text
      name="txt_price"
      {...style.button('confirm', 52)}
      position={[12, 168]}
      size={[BUTTON_SIZE.width, 50]}
    />
    {/* On iOS in the Douyin app, the price is in the currency of that app. */}
    <Image name="img_douyinDia" src={icon('gem-stone', 36)} position={[40, 176]} visible={false} />
    <Text
      name="txt_priceDouyin"
      {...style.button('confirm', 52)}
      align="left"
      position={[82, 168]}
      size={[100, 50]}
      visible={false}
    />
    {/* The first purchase of each pack grants twice the diamonds. */}
    <Image name="img_double" src={tag('双倍', 'danger', 20)} position={[146, -16]} />
    <Group name="group_first">
      <Text
        name="txt_first"
        {...style.bodySecondary}
        color={color.accent}
        weight={700}
        align="center"
        position={[6, 140]}
        size={[CELL_SIZE.width - 12, 28]}
        autoSize="shrink"
      />
    </Group>
  </Component>
);

export default (
  <Package name="Shop" id="obajnoky">
    {sectionTitles}
    <ImageItem name="sale" image={saleBadge()} />
    <Component name="BuyButton" size={[BUTTON_SIZE.width, BUTTON_SIZE.height]} button>
      <DynamicImage
        name="icon"
        size={[BUTTON_SIZE.width, BUTTON_SIZE.height + BUTTON_SHADOW_HEIGHT]}
        fit="fill"
      />
    </Component>
    {goodsCell}
    {diamondCell}
    {/* Cell of all sections, because their lists use the same component. */}
    <Component name="ShopCellComp" id="ycgl30" size={[CELL_SIZE.width, CELL_SIZE.height]}>
      <StateController name="c1" states={['daily', 'supplies', 'gems']} />
      <Instance name="comp_goods" is="ShopGoodsComp" show={{ c1: ['daily', 'supplies'] }} />
      <Instance name="comp_recharge" is="ShopRechargeComp" show={{ c1: ['gems'] }} />
    </Component>
    {/* Section of the shop: a title and its goods. */}
    <Component name="ShopGoodsComp2" id="mquo2g" size={[612, HEADING_HEIGHT + 8 + CELL_SIZE.height]}>
      <Image name="img_background" src={hudPanel(12)} position={[156, 0]} size={[300, 40]} />
      <DynamicImage name="img_title" position={[156, 1]} size={[300, HEADING_HEIGHT]} fit="none" />
      <List
        name="list_goods"
        item="ShopCellComp"
        layout="flowRow"
        perLine={3}
        gap={[9, 8]}
        position={[0, HEADING_HEIGHT + 8]}
        size={[612, CELL_SIZE.height]}
      />
    </Component>

    <Component name="ShopMain" id="ycgl2s" size={[640, 1136]}>
      {/* The awning at the top of the image belongs to the top edge of the screen. */}
      <DynamicImage
        name="img_bg"
        position={[0, -BACKGROUND_OVERSCAN]}
        size={[640, 1136 + BACKGROUND_OVERSCAN]}
        fit="cover"
        valign="top"
        constraints={['width', 'height']}
        placeholder="#8a5532"
        touchable={false}
      />
      <List
        name="list_goods"
        item="ShopGoodsComp2"
        layout="column"
        gap={[0, 18]}
        scroll="vertical"
        padding={[4, 0, 14, 30]}
        position={[10, 204]}
        size={[624, 808]}
        constraints="height"
      />
    </Component>
  </Package>
);
