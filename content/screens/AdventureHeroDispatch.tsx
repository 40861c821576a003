// Selects the heroes for an outpost.

import { Component, Image, Instance, List, Package, Text } from '#screen/elements';
import { Heading, HudPanel, InsetPanel, PopupPanel } from '../uiKit/components';
import { color } from '../uiKit/palette';
import { lightPanel } from '../uiKit/panels';
import { style } from '../uiKit/text';

const WIDTH = 620;
const HEIGHT = 960;

export default (
  <Package name="AdventureHeroDispatch" id="of1kwnpq">
    {/* Power that the heroes need, and the bonus that it adds to the output. */}
    <Component name="AdventurePowerAddComp" id="skcm2h" size={[290, 34]} blocksTouches={false}>
      <Text name="txtCondition" {...style.caption} fontSize={18} align="left" size={[146, 34]} />
      <Text
        name="txtAdd"
        {...style.caption}
        fontSize={18}
        align="right"
        position={[146, 0]}
        size={[144, 34]}
      />
    </Component>

    <Component name="AdventureHeroDispatchMain" id="febc2d" size={[WIDTH, HEIGHT]}>
      <PopupPanel name="compPanelBg" title="英雄派遣" size={[WIDTH, HEIGHT]} />
      <InsetPanel position={[30, 52]} size={[560, 164]} />
      <List
        name="listHero"
        item="Common/C_HeroBox2"
        layout="row"
        gap={[14, 0]}
        position={[42, 68]}
        size={[360, 140]}
      />
      <Instance name="btnOneKey" is="Common/C_ButtonP8" title="一键派遣" position={[438, 112]} />

      <Image name="imgTitleBg" src={lightPanel()} position={[30, 226]} size={[560, 163]} />
      <Text text="派遣总战力" {...style.attribute} position={[48, 236]} size={[130, 36]} />
      <Text
        name="lb_power"
        {...style.heading}
        fontSize={30}
        color={color.accent}
        position={[48, 276]}
        size={[190, 44]}
        autoSize="shrink"
      />
      <Text text="战力越高，产出越多" {...style.bodySecondary} position={[48, 330]} size={[200, 30]} />
      <HudPanel position={[268, 234]} size={[310, 140]} />
      <List
        name="listPowerAdd"
        item="AdventurePowerAddComp"
        layout="column"
        scroll="vertical"
        position={[279, 236]}
        size={[290, 136]}
      />
      <Heading text="空闲英雄" position={[30, 398]} width={560} />
      <Instance name="tabJob" is="Common/C_HeroTab" position={[24, 436]} scale={0.93} />
      <InsetPanel position={[30, 504]} size={[560, 412]} />
      <List
        name="listHeroAll"
        item="Common/C_HeroBox2"
        layout="flowRow"
        perLine={4}
        gap={[24, 12]}
        scroll="vertical"
        padding={[12, 0, 12, 10]}
        position={[36, 508]}
        size={[548, 404]}
      />
    </Component>
  </Package>
);
