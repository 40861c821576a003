// A worn piece of equipment with the gems in it.

import { Component, Controller, Group, Image, List, Loader, Package, Text, Use } from '#screen/elements';
import { SquareButton } from '../kit/buttons';
import { emptyCell } from '../kit/frames';
import { tag } from '../kit/marks';
import { color } from '../kit/palette';
import { Card, Heading } from '../kit/parts';
import { style } from '../kit/text';
import { RedPoint } from './common/parts';
import { AttributeBlock } from './equip/attributes';

const [WIDTH, HEIGHT] = [588, 890];
const PAGE = { width: 548, height: 286 };
const GEM = { width: 540, height: 68 };
const MINE = { ownCtrl: [0] };

export default (
  <Package name="BodyEquipTips" id="gk3ovab3">
    <AttributeBlock name="BodyEquipPropComp" line="BodyEquipPropCell" ids={['r181g', 'r181i']} width={262} />
    <SquareButton name="LockButton" kind="second" size={48} picture="unlocked" />
    <SquareButton name="UnlockButton" kind="second" size={48} picture="locked" />
    <SquareButton name="OffButton" kind="danger" size={48} mark="minus" />

    <Component name="BodyEquipPropPage" id="r181l" size={[PAGE.width, PAGE.height]} opaque={false}>
      <Controller name="maxCtrl" pages={['grows', 'top']} />
      <Controller name="ownCtrl" pages={['mine', 'other']} />
      <List name="list_prop" item="BodyEquipPropComp" layout="column" at={[0, 0]} size={[262, 200]} />
      <Group name="gp_cost" show={{ ...MINE, maxCtrl: [0] }}>
        <Use name="cost_1" is="Common/C_CostComp" at={[318, 12]} size={[200, 38]} />
        <Use name="cost_2" is="Common/C_CostComp" at={[318, 58]} size={[200, 38]} />
        <Use name="btn_strengthen" is="Common/C_ButtonP1" title="强化" at={[318, 112]} />
      </Group>
      <RedPoint name="comp_red" corner={[518, 112]} />
      <Text
        name="txt_max"
        text="已达最高等级"
        {...style.heading}
        color={color.good}
        align="center"
        at={[300, 70]}
        size={[240, 40]}
        show={{ ...MINE, maxCtrl: [1] }}
      />
    </Component>

    <Component name="BodyGemCell" id="r1816" size={[GEM.width, GEM.height]}>
      <Controller name="ctrl" pages={['empty', 'gem']} />
      <Controller name="lockCtrl" pages={['free', 'locked']} />
      <Controller name="ownCtrl" pages={['mine', 'other']} />
      <Card at={[0, 0]} size={[GEM.width, GEM.height - 4]} />
      <Image name="img_socket" src={emptyCell()} at={[12, 4]} size={[54, 57]} show={{ ctrl: [0] }} />
      <Use name="comp_gem" is="Common/C_GemBox" at={[10, 5]} scale={0.54} show={{ ctrl: [1] }} />
      <Text
        name="txt_none"
        text="空的宝石槽"
        {...style.bodySoft}
        valign="middle"
        at={[78, 0]}
        size={[300, 62]}
        show={{ ctrl: [0] }}
      />
      <Text
        name="txt_effect"
        {...style.body}
        fontSize={18}
        leading={4}
        valign="middle"
        at={[78, 4]}
        size={[340, 56]}
        autoSize="shrink"
        show={{ ctrl: [1] }}
      />
      <Use name="btn_lock" is="LockButton" at={[428, 7]} show={{ ctrl: [1], lockCtrl: [0], ...MINE }} />
      <Use name="btn_unlock" is="UnlockButton" at={[428, 7]} show={{ ctrl: [1], lockCtrl: [1], ...MINE }} />
      <Use name="btn_off" is="OffButton" at={[484, 7]} show={{ ctrl: [1], ...MINE }} />
    </Component>

    <Component name="BodyEquipTipsMain" id="r1810" size={[WIDTH, HEIGHT]}>
      <Controller name="pageCtrl" pages={['all']} />
      <Controller name="ownCtrl" pages={['mine', 'other']} />
      <Loader name="loader_bg" size={[WIDTH, HEIGHT]} fit="fill" />
      <Use name="comp_equip" is="Common/C_EquipBox" at={[24, 24]} touchable={false} />
      <Text name="txt_name" {...style.name} fontSize={28} at={[144, 22]} size={[300, 40]} autoSize="shrink" />
      <Text name="txt_quality" {...style.dense} align="left" at={[144, 66]} size={[200, 28]} />
      <Text
        name="txt_effect"
        {...style.dense}
        align="left"
        at={[144, 96]}
        size={[400, 28]}
        autoSize="shrink"
      />
      <Image name="img_curr" src={tag('已穿戴', 'confirm')} at={[450, 62]} />
      <Use name="btn_close" is="Common/ButtonClose" at={[WIDTH - 48, -18]} />
      <RedPoint name="equip_red" corner={[124, 24]} />
      <Use name="comp_prop" is="BodyEquipPropPage" at={[22, 158]} />
      <Heading text="宝石" at={[34, 452]} width={520} />
      <RedPoint name="gem_red" corner={[340, 456]} />
      <List
        name="list_gem"
        item="BodyGemCell"
        layout="column"
        gap={[0, 6]}
        at={[24, 494]}
        size={[GEM.width, 370]}
      />
    </Component>
  </Package>
);
