// Claims the rewards of an already won level without another battle.

import { Component, Group, Image, Instance, Package, StateController, Text } from '#screen/elements';
import { icon } from '../uiKit/badges';
import { BUTTON_SHADOW_HEIGHT, buttonBackground } from '../uiKit/buttonImages';
import { Heading, InsetPanel, LightPanel, PopupPanel } from '../uiKit/components';
import { BUTTON_COLORS, color } from '../uiKit/palette';
import { style } from '../uiKit/text';
import { ItemRow } from './common/components';

const WIDTH = 588;
const FREE_STYLE = { price: { free: { outline: BUTTON_COLORS.primary.outline } } };

export default (
  <Package name="LevelSweep" id="kga4kllh">
    <Component name="SweepButton" id="qzrj3" size={[280, 84]} button>
      <StateController name="price" states={['ad', 'free']} />
      <Image
        name="img_button"
        src={buttonBackground('ad', 84)}
        size={[280, 84 + BUTTON_SHADOW_HEIGHT]}
        stateChanges={{ price: { free: { icon: buttonBackground('primary', 84) } } }}
      />
      <Instance name="img_ad" is="Common/C_AdIcon" position={[24, 26]} show={{ price: ['ad'] }} />
      <Text
        name="title"
        text="扫荡"
        {...style.button('ad', 84)}
        stateChanges={FREE_STYLE}
        fontSize={34}
        position={[62, -2]}
        size={[90, 80]}
      />
      <Image name="img_stamina" src={icon('high-voltage', 36)} position={[158, 20]} />
      <Text
        name="lb_num"
        text="x5"
        {...style.button('ad', 64)}
        stateChanges={FREE_STYLE}
        align="left"
        position={[194, -2]}
        size={[76, 80]}
      />
    </Component>

    <Component name="LevelSweepMain" id="9ye30" size={[WIDTH, 600]}>
      {/* Which cards the player owns: the monthly card, the privilege card, or both. */}
      <StateController name="c1" states={['none', 'month', 'privilege', 'both']} />
      <PopupPanel name="comp_bg" title="扫荡" size={[WIDTH, 600]} />
      <Text
        name="txt_lv"
        {...style.heading}
        fontSize={30}
        align="center"
        position={[34, 48]}
        size={[520, 42]}
      />
      <Heading text="可获得奖励" position={[34, 98]} width={520} />
      <InsetPanel position={[34, 136]} size={[520, 136]} />
      <ItemRow name="list_reward" gap={8} position={[44, 154]} size={[500, 110]} isScrollable />
      <Group name="gp_desc">
        <LightPanel position={[34, 288]} size={[520, 76]} />
        <Image name="img_card" src={icon('identification-card', 54)} position={[48, 299]} />
        <Text
          name="txt_up"
          {...style.attribute}
          color={color.positive}
          position={[112, 294]}
          size={[320, 32]}
          autoSize="shrink"
        />
        <Text
          name="txt_desc"
          {...style.bodySecondary}
          position={[112, 328]}
          size={[320, 28]}
          autoSize="shrink"
        />
        <Instance
          name="btn_add"
          is="Common/C_ButtonP9"
          title="开通"
          position={[440, 300]}
          scale={0.8}
          show={{ c1: ['none', 'month', 'privilege'] }}
        />
      </Group>
      <Text name="txt_num" {...style.body} align="center" position={[34, 384]} size={[520, 34]} />
      <Instance name="btn_sweep" is="SweepButton" position={[154, 438]} />
      <Text name="txt_cost" {...style.bodySecondary} align="center" position={[34, 532]} size={[520, 28]} />
    </Component>
  </Package>
);
