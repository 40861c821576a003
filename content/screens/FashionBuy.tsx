// Limited offer for a fashion.

import { Component, DynamicImage, Image, Instance, Package, Text } from '#screen/elements';
import { icon } from '../uiKit/badges';
import { Heading, InlinePopupPanel } from '../uiKit/components';
import { color } from '../uiKit/palette';
import { hudPanel } from '../uiKit/panels';
import { style } from '../uiKit/text';
import { AnimationAnchor, ItemRow } from './common/components';

/**
 * Shared by the root and the panel, so that they coincide. The contents are centred by fixed
 * numbers around x 294, half of the width: the name is at 154 and 280 wide, the button at 184 and
 * 220 wide. A new width would put all of these off centre.
 */
const [WIDTH, HEIGHT] = [588, 870];

/**
 * The order of the elements is the drawing order: the background belongs to the panel and comes
 * first, then the role, and then the labels that must stay readable over it. The stopwatch and
 * `txt_time` lie on their dark panel, which spans 378 to 554. `loader_descBg` runs from 430 to 534
 * and carries both text lines, the effect from 436 and the attributes from 484. The background,
 * the quality, the name and the description background are dynamic, as they depend on the fashion
 * on offer.
 */
export default (
  <Package name="FashionBuy" id="5fz2qcp7">
    <Component name="FashionBuyMain" id="llwi0" size={[WIDTH, HEIGHT]}>
      <InlinePopupPanel title="时装特卖" size={[WIDTH, HEIGHT]}>
        <DynamicImage name="loader_bg" position={[18, 18]} size={[552, 400]} fit="fill" touchable={false} />
      </InlinePopupPanel>
      <AnimationAnchor name="loader_role" position={[294, 346]} scale={2.5} />
      <DynamicImage name="img_quality" position={[36, 52]} size={[104, 40]} fit="contain" touchable={false} />
      <Image
        name="img_timePanel"
        src={hudPanel(14)}
        position={[378, 50]}
        size={[176, 43]}
        touchable={false}
      />
      <Image name="img_watch" src={icon('stopwatch', 34)} position={[382, 51]} touchable={false} />
      <Text
        name="txt_time"
        {...style.hud}
        position={[418, 50]}
        size={[130, 38]}
        autoSize="shrink"
        singleLine
      />
      <DynamicImage
        name="loader_name"
        position={[154, 362]}
        size={[280, 60]}
        fit="contain"
        touchable={false}
      />
      <DynamicImage
        name="loader_descBg"
        position={[34, 430]}
        size={[520, 104]}
        fit="fill"
        touchable={false}
      />
      <Text name="txt_effect" {...style.caption} position={[50, 436]} size={[488, 48]} autoSize="shrink" />
      <Text
        name="txt_attr"
        {...style.hud}
        color={color.gold}
        position={[50, 484]}
        size={[488, 40]}
        autoSize="shrink"
        singleLine
      />
      <Heading text="礼包内容" position={[34, 548]} width={520} />
      <ItemRow name="list_item" gap={16} position={[44, 596]} size={[500, 104]} />
      <Instance name="btn_buy" is="Common/C_ButtonPay" position={[184, 738]} size={[220, 64]} />
    </Component>
  </Package>
);
