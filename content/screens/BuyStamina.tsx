// Buys stamina, for a rewarded ad or for diamonds.

import {
  Component,
  DynamicImage,
  Group,
  Image,
  ImageItem,
  Instance,
  Package,
  StateController,
  Text,
} from '#screen/elements';
import { emoji } from '../art/icons';
import { svgImage, transform } from '../art/svg';
import { icon } from '../uiKit/badges';
import { buttonBackground } from '../uiKit/buttonImages';
import { LightPanel, PopupPanel } from '../uiKit/components';
import { style } from '../uiKit/text';

const [WIDTH, HEIGHT] = [230, 276];
const BUTTON_LAYOUT = {
  position: [15, 206] satisfies [number, number],
  size: [200, 56] satisfies [number, number],
};

/** Images of the product: three lightning bolts for diamonds, which buy more stamina, and one for a rewarded ad. */
const leftBolt = transform(emoji('high-voltage', 80), { x: 28, y: 55, rotation: -14 });
const rightBolt = transform(emoji('high-voltage', 80), { x: 82, y: 55, rotation: 14 });
const largeBolt = transform(emoji('high-voltage', 100), { x: 55, y: 55 });
const threeBolts = svgImage(110, 110, leftBolt + rightBolt + largeBolt);
const oneBolt = svgImage(110, 110, largeBolt);

export default (
  <Package name="BuyStamina" id="7hv0vqz3">
    <ImageItem name="TiLi-icon0" image={threeBolts} />
    <ImageItem name="TiLi-icon1" image={oneBolt} />
    <Component name="BuyStaminaComp" id="ot274" size={[WIDTH, HEIGHT]}>
      {/* How the player pays, or that the daily limit is reached. */}
      <StateController name="c1" states={['ad', 'usedUp', 'price']} />
      <LightPanel position={[0, 0]} size={[WIDTH, HEIGHT]} />
      <Text
        name="txt_name"
        {...style.heading}
        align="center"
        position={[10, 10]}
        size={[WIDTH - 20, 34]}
        autoSize="shrink"
      />
      <DynamicImage
        name="img_icon"
        url={icon('high-voltage', 110)}
        position={[60, 50]}
        size={[110, 110]}
        fit="contain"
      />
      <Text
        name="txt_limit"
        {...style.bodySecondary}
        align="center"
        position={[10, 168]}
        size={[WIDTH - 20, 28]}
      />
      <Group name="group_ad" show={{ c1: ['ad'] }}>
        <Image name="img_adBackground" src={buttonBackground('ad', 52)} {...BUTTON_LAYOUT} />
        <Instance name="img_adIcon" is="Common/C_AdIcon" position={[58, 217]} />
        <Text
          name="txt_free"
          text="免费"
          {...style.button('ad', 52)}
          align="left"
          position={[100, 204]}
          size={[90, 50]}
        />
      </Group>
      <Group name="gp_price" show={{ c1: ['price'] }}>
        <Image name="img_buy" src={buttonBackground('primary', 52)} {...BUTTON_LAYOUT} />
        <DynamicImage name="img_priceType" position={[60, 212]} size={[38, 38]} fit="contain" />
        <Text
          name="txt_price"
          {...style.button('primary', 52)}
          align="left"
          position={[104, 204]}
          size={[90, 50]}
        />
      </Group>
      <Group name="gp_usedUp" show={{ c1: ['usedUp'] }}>
        <Image name="img_mask" src={buttonBackground('off', 52)} {...BUTTON_LAYOUT} />
        <Text
          name="txt_null"
          text="今日已用完"
          {...style.button('off', 52)}
          position={[15, 204]}
          size={[200, 50]}
        />
      </Group>
    </Component>
    <Component name="BuyStaminaMain" id="ot270" size={[588, 440]}>
      <PopupPanel name="comp_bg" title="补充体力" size={[588, 440]} />
      <Text name="txt_time" {...style.body} align="center" position={[34, 48]} size={[520, 36]} />
      <Instance name="comp_ad" is="BuyStaminaComp" position={[50, 100]} />
      <Instance name="comp_price" is="BuyStaminaComp" set={{ c1: 'price' }} position={[308, 100]} />
    </Component>
  </Package>
);
