// Daily, weekly and monthly packs, and long-term purchase rewards.

import {
  Component,
  DynamicImage,
  Image,
  Instance,
  type JsxNode,
  List,
  Package,
  StateController,
  Text,
} from '#screen/elements';
import { emoji } from '../art/icons';
import { svgImage, transform } from '../art/svg';
import { getDesign } from '../characters/designs';
import { drawPose } from '../characters/drawPose';
import { tag } from '../uiKit/badges';
import { color } from '../uiKit/palette';
import { lightPanel } from '../uiKit/panels';
import { style } from '../uiKit/text';

const [ROW_WIDTH, ROW_HEIGHT] = [612, 158];
const BUTTON_POSITION: [number, number] = [420, 62];

/** Elements of both kinds of rows, which differ in their buttons. */
const row = (buttons: JsxNode) => [
  <Image name="img_card" src={lightPanel()} size={[ROW_WIDTH, ROW_HEIGHT - 3]} />,
  <Text name="lb_name" {...style.heading} position={[20, 6]} size={[300, 38]} autoSize="shrink" />,
  <Text name="lb_limit" {...style.bodySecondary} align="right" position={[330, 12]} size={[264, 28]} />,
  <List
    name="sp_reward"
    item="Common/C_ItemB"
    layout="row"
    gap={[8, 0]}
    position={[16, 46]}
    size={[396, 100]}
  />,
  <Instance name="btn_ad" is="Common/C_ButtonP10" title="领取" position={BUTTON_POSITION} scale={0.84} />,
  buttons,
  <Image
    name="img_getted"
    src={tag('已领取', 'confirm', 22)}
    position={[456, 76]}
    show={{ ctrl: ['claimed'] }}
  />,
];
/** Merchant below the packs. A long list covers him. */
const merchant = svgImage(
  400,
  200,
  [
    `<ellipse cx="200" cy="184" rx="180" ry="15" fill="#1b1248" opacity=".35"/>`,
    transform(emoji('wrapped-gift', 96), { x: 84, y: 136 }),
    transform(emoji('wrapped-gift', 70), { x: 148, y: 150 }),
    transform(emoji('money-bag', 92), { x: 316, y: 138 }),
    transform(drawPose(getDesign('rabbit'), { clip: 'win', time: 0.2 }), { x: 220, y: 182, scale: 1.25 }),
  ].join(''),
  { file: 'fguibg/menu/seller.webp' },
);

const list = (name: string, item: string, state: 'packs' | 'recharge') => (
  <List
    name={name}
    item={item}
    layout="column"
    gap={[0, 6]}
    scroll="vertical"
    position={[14, 200]}
    size={[ROW_WIDTH, 816]}
    constraints="height"
    show={{ ctrl: [state] }}
  />
);

export default (
  <Package name="Gift" id="i2xpqjng">
    <Component name="GiftItem" id="oc8mg" size={[ROW_WIDTH, ROW_HEIGHT]}>
      {/* Sold-out packs are "claimed" if they were free, and "bought" if they were paid for. */}
      <StateController name="ctrl" states={['available', 'claimed', 'bought']} />
      {row([
        // Shown for paid packs only. The others have `btn_ad`, which `row` adds.
        <Instance name="btn_buy" is="Common/C_ButtonPay" position={BUTTON_POSITION} size={[176, 64]} />,
        // On iOS in the Douyin app, this button replaces `btn_buy`.
        <Instance name="btn_buyDouyin" is="Common/C_ButtonPay" position={BUTTON_POSITION} size={[176, 64]} />,
      ])}
    </Component>
    {/* R for recharge: a reward for the total of all payments. */}
    <Component name="GiftRItem" id="oc8mi" size={[ROW_WIDTH, ROW_HEIGHT]}>
      <StateController name="ctrl" states={['available', 'claimed']} />
      {row(
        <Instance
          name="btn_get"
          is="Common/C_ButtonP4"
          position={BUTTON_POSITION}
          size={[176, 64]}
          show={{ ctrl: ['available'] }}
        />,
      )}
    </Component>

    <Component name="GiftMain" id="oc8m0" size={[640, 1136]} blocksTouches={false}>
      <StateController name="ctrl" states={['packs', 'recharge']} />
      <DynamicImage name="img_banner" position={[14, 78]} size={[612, 113]} fit="fill" touchable={false} />
      <Text
        name="lb_desc"
        {...style.caption}
        align="left"
        position={[186, 88]}
        size={[428, 50]}
        autoSize="shrink"
      />
      <Text
        name="lb_time"
        {...style.caption}
        color={color.gold}
        align="left"
        position={[186, 142]}
        size={[428, 32]}
      />
      <Image
        name="img_seller"
        src={merchant}
        position={[120, 830]}
        constraints="bottom-bottom"
        show={{ ctrl: ['packs'] }}
        touchable={false}
      />
      {list('list', 'GiftItem', 'packs')}
      {list('list_r', 'GiftRItem', 'recharge')}
    </Component>
  </Package>
);
