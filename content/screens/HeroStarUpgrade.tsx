// Adds a star to a hero: power, effects per star, and the costs.

import {
  Component,
  DynamicImage,
  Group,
  Image,
  Instance,
  List,
  Package,
  RichText,
  StateController,
  Text,
} from '#screen/elements';
import { PushButton } from '../uiKit/buttons';
import { Heading, InsetPanel, PopupPanel } from '../uiKit/components';
import { color } from '../uiKit/palette';
import { hudPanel } from '../uiKit/panels';
import { style } from '../uiKit/text';
import { AnimationAnchor, NotificationBadge } from './common/components';

const [WIDTH, HEIGHT] = [588, 976];

export default (
  <Package name="HeroStarUpgrade" id="1dnmk7gg">
    <Component name="UpgradeCostComp" id="xnctl" size={[190, 52]} blocksTouches={false}>
      <Image name="img_background" src={hudPanel(14)} position={[14, 4]} size={[170, 47]} />
      <DynamicImage name="loader_icon" position={[0, 0]} size={[52, 52]} fit="contain" />
      <RichText name="txt_num" {...style.hud} fontSize={23} position={[56, 4]} size={[120, 42]} singleLine />
    </Component>
    <PushButton name="StarButton" kind="primary" size={[240, 84]} title="升星" hasShine>
      <NotificationBadge corner={[240, 0]} />
    </PushButton>

    <Component name="HeroStarUpgradeMain" id="xnct0" size={[WIDTH, HEIGHT]}>
      {/* Whether the player owns the hero. */}
      <StateController name="ctrl" states={['own', 'other']} />
      <PopupPanel title="英雄详情" size={[WIDTH, HEIGHT]} hasBanner constraints="height" />
      <Group name="gp_top">
        <AnimationAnchor name="gp_hero" position={[294, 296]} scale={1.72} />
        <DynamicImage name="img_banner" position={[40, 50]} size={[44, 132]} fit="fill" />
        <DynamicImage name="img_job" position={[32, 40]} size={[60, 60]} fit="contain" />
        <DynamicImage name="img_quality" position={[448, 50]} size={[104, 40]} fit="contain" />
        <Text
          name="lb_name"
          {...style.name}
          fontSize={28}
          position={[98, 48]}
          size={[170, 44]}
          autoSize="shrink"
        />
        <Instance name="comp_power" is="Common/C_PowerNum" position={[426, 98]} />
        {/* Hidden, because `star_new` replaces it. Code still updates both. */}
        <Instance name="star" is="Common/C_Star" position={[252, 292]} visible={false} />
        <Instance
          name="star_new"
          is="Common/C_StarHero"
          position={[252.5, 292]}
          pivot={[0.5, 0.5]}
          scale={1.5}
          constraints="center-center"
        />
      </Group>
      <Instance name="btn_l" is="Common/ButtonLeft" position={[28, 190]} />
      <Instance name="btn_r" is="Common/ButtonRight" position={[506, 190]} />
      <List
        name="list_attr"
        item="Common/C_AttrNum3"
        layout="flowRow"
        perLine={2}
        gap={[8, 6]}
        position={[30, 336]}
        size={[530, 100]}
      />
      <Heading text="星级技能" position={[34, 446]} width={520} />
      <InsetPanel position={[30, 484]} size={[528, 320]} />
      <List
        name="list_skill"
        item="Common/C_HeroComp2"
        layout="column"
        gap={[0, 8]}
        scroll="vertical"
        position={[44, 496]}
        size={[500, 296]}
      />
      <Instance
        name="btn_up_role"
        is="Common/C_ButtonP2"
        title="上阵"
        position={[60, 866]}
        show={{ ctrl: ['own'] }}
      />
      <Group name="gp_up" show={{ ctrl: ['own'] }}>
        <Instance name="comp_cost" is="UpgradeCostComp" position={[308, 804]} />
        <Instance name="comp_gold" is="Common/C_CostComp" position={[90, 810]} />
        <Instance name="btn_star_up" is="StarButton" position={[314, 856]} />
      </Group>
      <Text
        name="gp_is_max"
        text="已达最高星级"
        {...style.heading}
        color={color.positive}
        align="center"
        position={[314, 848]}
        size={[240, 50]}
        visible={false}
      />
    </Component>
  </Package>
);
