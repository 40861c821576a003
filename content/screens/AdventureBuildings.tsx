// One outpost closely: what it makes, who helps there, what raises it.

import { Component, Controller, Group, Image, List, Loader, Package, Text, Use } from '#screen/elements';
import { nextArrow } from '../kit/arrow';
import { PushButton } from '../kit/buttons';
import { color } from '../kit/palette';
import { Card, Heading, PopupPanel, Well } from '../kit/parts';
import { levelPlate } from '../kit/surfaces';
import { style } from '../kit/text';
import { RedPoint } from './common/parts';

const WIDTH = 588;
const HEIGHT = 880;
const ROW = { width: 516, height: 40 };

export default (
  <Package name="AdventureBuildings" id="ol4c109y">
    <Component name="AdResOutputDetail" id="o0f127" size={[ROW.width, ROW.height]} opaque={false}>
      <Controller name="c1" pages={['bonus', 'base']} />
      <Text name="txtName" {...style.attribute} at={[12, 0]} size={[140, 38]} />
      <Text
        name="txtNum"
        {...style.attribute}
        color={color.good}
        at={[152, 0]}
        size={[140, 38]}
        autoSize="shrink"
        pages={{ c1: { 1: { color: color.strong } } }}
      />
      <Group name="gp_next" show={{ c1: [1] }}>
        <Image name="img_next" src={nextArrow()} at={[300, 5]} size={[30, 30]} />
        <Text
          name="txt_nextNum"
          {...style.attribute}
          color={color.good}
          at={[338, 0]}
          size={[170, 38]}
          autoSize="shrink"
        />
      </Group>
    </Component>

    <Component name="CostRow" size={[500, 38]} opaque={false}>
      <Use name="cost_0" is="Common/C_CostComp" at={[0, 0]} size={[240, 38]} />
      <Use name="cost_1" is="Common/C_CostComp" at={[260, 0]} size={[240, 38]} />
    </Component>
    <PushButton name="UpgradeButton" kind="main" size={[210, 64]} title="升级">
      <RedPoint corner={[210, 0]} />
    </PushButton>

    <Component name="AdventureBuildingsMain" id="sjfu26" size={[WIDTH, HEIGHT]}>
      <PopupPanel name="compPanelBg" size={[WIDTH, HEIGHT]} />
      <Well at={[34, 52]} size={[210, 180]} />
      <Loader name="imgIcon" at={[47, 66]} size={[184, 146]} fit="contain" />
      <Loader name="imgTitle" at={[44, 196]} size={[0, 0]} visible={false} />
      <Image name="img_level" src={levelPlate()} at={[46, 60]} size={[76, 34]} />
      <Text name="txt_level" {...style.hud} at={[46, 59]} size={[76, 32]} />
      <Loader name="imgName" at={[262, 52]} size={[220, 46]} fit="contain" align="left" />
      <Loader name="img_resType" at={[262, 108]} size={[48, 48]} fit="contain" />
      <Text
        name="txtResNum"
        {...style.heading}
        fontSize={30}
        color={color.strong}
        at={[320, 108]}
        size={[230, 48]}
        autoSize="shrink"
      />
      <Text name="txtCurTime" {...style.body} at={[262, 168]} size={[290, 30]} autoSize="shrink" />
      <Text name="txtMaxTime" {...style.bodySoft} at={[262, 202]} size={[290, 30]} autoSize="shrink" />

      <Card at={[34, 246]} size={[520, 46]} />
      <Use name="comp_base" is="AdResOutputDetail" at={[36, 249]} />
      <List
        name="list_other"
        item="AdResOutputDetail"
        layout="column"
        scroll="vertical"
        at={[36, 298]}
        size={[ROW.width, 164]}
      />
      <Heading text="派遣英雄" at={[34, 470]} width={520} />
      <Well at={[34, 508]} size={[520, 166]} />
      <List
        name="listHero"
        item="Common/C_HeroBox2"
        layout="row"
        gap={[10, 0]}
        at={[50, 524]}
        size={[380, 140]}
      />
      <Use name="btn_oneKey" is="Common/C_ButtonP9" title="一键派遣" at={[416, 566]} />
      <Group name="gp_upgrade">
        <Use name="comp_cost" is="CostRow" at={[44, 700]} />
        <Use name="btn_upgrade" is="UpgradeButton" at={[189, 756]} />
      </Group>
    </Component>
  </Package>
);
