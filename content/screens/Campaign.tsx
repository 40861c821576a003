// Where the kingdom fights beside its main war.

import { Component, Controller, Group, Image, List, Loader, Package, Text, Use } from '#screen/elements';
import { SquareButton } from '../kit/buttons';
import { icon } from '../kit/marks';
import { HudPlate } from '../kit/parts';
import { MENU_BEYOND } from '../kit/surfaces';
import { style } from '../kit/text';
import { BackButton, MenuWall } from './common/menu';
import { RedPoint } from './common/parts';

const CELL = { width: 600, height: 480 };

export default (
  <Package name="Campaign" id="1e1wae7c">
    <SquareButton name="RuleButton" kind="second" size={54} mark="help" />
    <SquareButton name="RankButton" kind="second" size={54} picture="trophy" />
    <BackButton />

    <Component name="CampaignCellComp" id="ci9r4" size={[CELL.width, CELL.height]} opaque={false}>
      <Controller name="c1" pages={['abyss', 'later']} />
      <Loader name="img_bg" size={[CELL.width, CELL.height]} fit="fill" follow="height" />
      <Group name="gp_abyss" show={{ c1: [0] }}>
        <HudPlate at={[20, 406]} size={[390, 50]} />
        <Text
          name="txt_layer"
          text="第{count=1}层"
          template
          {...style.hudGold}
          fontSize={26}
          at={[28, 406]}
          size={[150, 46]}
          autoSize="shrink"
          touchable={false}
        />
        <Image name="img_ticket" src={icon('ticket', 40)} at={[196, 409]} touchable={false} />
        <Text
          name="txt_count"
          text="门票 {value=0}/{maxValue=3}"
          template
          {...style.hud}
          fontSize={23}
          at={[240, 406]}
          size={[164, 46]}
          autoSize="shrink"
          touchable={false}
        />
        <Use name="btn_desc" is="RuleButton" at={[462, 398]} />
        <Use name="btn_rank" is="RankButton" at={[526, 398]} />
      </Group>
      <RedPoint name="comp_red" corner={[CELL.width - 6, 8]} />
    </Component>

    <Component name="CampaignMain" id="ci9r0" size={[640, 1136]}>
      <MenuWall />
      <List
        name="list_act"
        item="CampaignCellComp"
        layout="column"
        gap={[0, 18]}
        scroll="vertical"
        margin={[0, 0, 14, 20]}
        at={[20, 66]}
        size={[600, 964]}
        follow="height"
      />
      <Loader name="img_top" at={[-4, -MENU_BEYOND]} size={[648, 62 + MENU_BEYOND]} fit="fill" />
      <Use name="money_comp" is="Common/C_TopMoneyComp" at={[8, 10]} />
      <Loader
        name="img_bottom"
        at={[-4, 1036]}
        size={[648, 100 + MENU_BEYOND]}
        fit="fill"
        follow="bottom-bottom"
      />
      <Use name="btn_close" is="BackButton" at={[16, 1050]} follow="bottom-bottom" />
    </Component>
  </Package>
);
