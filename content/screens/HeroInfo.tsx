// Details of a hero, and the costs of the next level.

import {
  Component,
  DynamicImage,
  Group,
  Instance,
  List,
  Package,
  StateController,
  Text,
} from '#screen/elements';
import { Heading, InsetPanel, LightPanel, PopupPanel } from '../uiKit/components';
import { color } from '../uiKit/palette';
import { style } from '../uiKit/text';
import { AnimationAnchor, SpecialHeroTag } from './common/components';

const [WIDTH, HEIGHT] = [588, 990];
const ATTRIBUTE_SIZE = { width: 262, height: 46 };
const MAX_SOLDIERS = 4;

/** Values of the attributes and their backgrounds ("di"). */
const attributes = Array.from({ length: 4 }, (_, i) => {
  const [x, y] = [30 + (i % 2) * 266, 336 + Math.floor(i / 2) * 52];
  return [
    <LightPanel name={`img_di${i}`} position={[x, y]} size={[ATTRIBUTE_SIZE.width, ATTRIBUTE_SIZE.height]} />,
    <Instance name={`comp_info${i}`} is="Common/C_HeroComp0" position={[x + 16, y + 10]} touchable={false} />,
  ];
});
/** One icon per soldier that the hero brings to a battle. */
const soldierIcons = Array.from({ length: MAX_SOLDIERS }, (_, i) => (
  <DynamicImage
    name={`img_soldier${i}`}
    position={[164 + i * 30, 395]}
    size={[34, 34]}
    fit="contain"
    touchable={false}
    visible={false}
  />
));

export default (
  <Package name="HeroInfo" id="lu7a5otq">
    <Component name="HeroInfoMain" id="sgyd0" size={[WIDTH, HEIGHT]}>
      {/* Whether the hero can gain levels, and what is missing. Heroes of other players are only displayed. */}
      <StateController name="ctrl" states={['upgradable', 'needsQuality', 'maxLevel', 'other']} />
      <PopupPanel title="英雄信息" size={[WIDTH, HEIGHT]} hasBanner constraints="height" />
      <Group name="gp_top">
        <AnimationAnchor name="gp_hero" position={[294, 296]} scale={1.72} />
        <DynamicImage name="img_banner" position={[40, 50]} size={[44, 132]} fit="fill" />
        <DynamicImage name="img_job" position={[32, 40]} size={[60, 60]} fit="contain" />
        <Text
          name="lb_name"
          {...style.name}
          fontSize={28}
          position={[98, 48]}
          size={[200, 44]}
          autoSize="shrink"
        />
        <Text name="lb_lv" {...style.hudGold} align="left" position={[98, 90]} size={[120, 32]} />
        <SpecialHeroTag position={[98, 126]} />
        <Instance name="comp_power" is="Common/C_PowerNum" position={[426, 50]} touchable={false} />
        <Instance name="star" is="Common/C_StarHero" position={[232, 286]} scale={1.5} touchable={false} />
      </Group>
      <Instance name="btn_l" is="Common/ButtonLeft" position={[28, 190]} />
      <Instance name="btn_r" is="Common/ButtonRight" position={[506, 190]} />
      {attributes}
      {soldierIcons}
      <Heading text="英雄技能" position={[34, 450]} width={520} />
      <InsetPanel position={[30, 488]} size={[528, 256]} />
      <List
        name="gp_list"
        item="Common/C_HeroComp2"
        layout="column"
        gap={[0, 8]}
        scroll="vertical"
        position={[44, 500]}
        size={[500, 232]}
      />
      {/* Costs of all affordable levels and of one level, each above its button. */}
      <Instance name="sp_check" is="Common/C_CostComp" position={[68, 756]} show={{ ctrl: ['upgradable'] }} />
      <Instance
        name="sp_check1"
        is="Common/C_CostComp"
        position={[320, 756]}
        show={{ ctrl: ['upgradable'] }}
      />
      <Instance
        name="btn_one_key_lv_up"
        is="Common/C_ButtonP2"
        title="一键升级"
        position={[68, 802]}
        show={{ ctrl: ['upgradable'] }}
      />
      <Instance
        name="btn_lv_up"
        is="Common/C_ButtonP1"
        title="升级"
        position={[320, 802]}
        show={{ ctrl: ['upgradable'] }}
      />
      {/* A higher quality would raise the maximum level. */}
      <Text
        name="gp_need_star"
        {...style.heading}
        align="center"
        position={[44, 782]}
        size={[500, 60]}
        autoSize="shrink"
        show={{ ctrl: ['needsQuality'] }}
      />
      <Text
        name="gp_is_max"
        text="已达最高等级"
        {...style.heading}
        color={color.positive}
        align="center"
        position={[44, 782]}
        size={[500, 60]}
        show={{ ctrl: ['maxLevel'] }}
      />
      {/* Actions for heroes that the player owns. */}
      <Group name="gp_own" show={{ ctrl: ['upgradable', 'needsQuality', 'maxLevel'] }}>
        <Instance name="btn_rebirth" is="Common/C_ButtonP3" title="重生" position={[68, 886]} />
        <Instance name="btn_up_role" is="Common/C_ButtonP2" title="上阵" position={[320, 886]} />
      </Group>
    </Component>
  </Package>
);
