// Tooltip of an equipped item, with its gems.

import {
  Component,
  DynamicImage,
  Group,
  Image,
  Instance,
  List,
  Package,
  StateController,
  Text,
} from '#screen/elements';
import { tag } from '../uiKit/badges';
import { squareButtonImage } from '../uiKit/buttonImages';
import { SquareButton } from '../uiKit/buttons';
import { Heading } from '../uiKit/components';
import { color } from '../uiKit/palette';
import { style } from '../uiKit/text';
import { NotificationBadge } from './common/components';
import { AttributeBlock } from './equip/attributes';
import { GemSlot } from './equip/sockets';

const [WIDTH, HEIGHT] = [588, 816];
const PAGE_SIZE = { width: 548, height: 200 };
const GEM_ROW_WIDTH = 540;
const VISIBLE_IF_OWN_ITEM = { ownCtrl: ['own'] };

export default (
  <Package name="BodyEquipTips" id="gk3ovab3">
    <AttributeBlock
      name="BodyEquipPropComp"
      id="r181i"
      rowName="BodyEquipPropCell"
      rowId="r181g"
      width={262}
    />
    {/* The icons show the current state of the gem, not the action. */}
    <SquareButton name="LockButton" kind="secondary" size={48} iconName="unlocked" />
    <SquareButton name="UnlockButton" kind="secondary" size={48} iconName="locked" />
    <SquareButton name="RemoveGemButton" kind="danger" size={48} symbol="minus" />

    {/* Attributes of the item, and its upgrade. */}
    <Component
      name="BodyEquipPropPage"
      id="r181l"
      size={[PAGE_SIZE.width, PAGE_SIZE.height]}
      blocksTouches={false}
    >
      <StateController name="maxCtrl" states={['upgradable', 'maxLevel']} />
      <StateController name="ownCtrl" states={['own', 'other']} />
      <List name="list_prop" item="BodyEquipPropComp" layout="column" position={[0, 0]} size={[262, 200]} />
      <Group name="gp_cost" show={{ ...VISIBLE_IF_OWN_ITEM, maxCtrl: ['upgradable'] }}>
        <Instance name="cost_1" is="Common/C_CostComp" position={[318, 12]} size={[200, 38]} />
        <Instance name="cost_2" is="Common/C_CostComp" position={[318, 58]} size={[200, 38]} />
        <Instance name="btn_strengthen" is="Common/C_ButtonP1" title="强化" position={[318, 112]} />
      </Group>
      <NotificationBadge name="comp_red" corner={[518, 112]} />
      <Text
        name="txt_max"
        text="已达最高等级"
        {...style.heading}
        color={color.positive}
        align="center"
        position={[300, 70]}
        size={[240, 40]}
        show={{ ...VISIBLE_IF_OWN_ITEM, maxCtrl: ['maxLevel'] }}
      />
    </Component>

    <GemSlot name="BodyGemCell" id="r1816" width={GEM_ROW_WIDTH} buttonAreaWidth={112}>
      <StateController name="lockCtrl" states={['unlocked', 'locked']} />
      <StateController name="ownCtrl" states={['own', 'other']} />
      {/* Empty slots of the player can take a gem. */}
      <Image
        name="img_add"
        src={squareButtonImage('confirm', 30, 'plus')}
        position={[GEM_ROW_WIDTH / 2 - 15, 17]}
        constraints="center-center"
        show={{ ctrl: ['empty'], ...VISIBLE_IF_OWN_ITEM }}
      />
      <Instance
        name="btn_lock"
        is="LockButton"
        position={[428, 7]}
        show={{ ctrl: ['gem'], lockCtrl: ['unlocked'], ...VISIBLE_IF_OWN_ITEM }}
      />
      <Instance
        name="btn_unlock"
        is="UnlockButton"
        position={[428, 7]}
        show={{ ctrl: ['gem'], lockCtrl: ['locked'], ...VISIBLE_IF_OWN_ITEM }}
      />
      <Instance
        name="btn_off"
        is="RemoveGemButton"
        position={[484, 7]}
        show={{ ctrl: ['gem'], ...VISIBLE_IF_OWN_ITEM }}
      />
    </GemSlot>

    <Component name="BodyEquipTipsMain" id="r1810" size={[WIDTH, HEIGHT]}>
      {/* Only one state so far. */}
      <StateController name="pageCtrl" states={['all']} />
      <StateController name="ownCtrl" states={['own', 'other']} />
      <DynamicImage name="loader_bg" size={[WIDTH, HEIGHT]} fit="fill" constraints="height" />
      <Instance name="comp_equip" is="Common/C_EquipBox" position={[24, 24]} touchable={false} />
      <Text
        name="txt_name"
        {...style.name}
        fontSize={28}
        position={[144, 22]}
        size={[300, 40]}
        autoSize="shrink"
      />
      <Text name="txt_quality" {...style.caption} align="left" position={[144, 66]} size={[200, 28]} />
      <Text
        name="txt_effect"
        {...style.caption}
        align="left"
        position={[144, 96]}
        size={[400, 28]}
        autoSize="shrink"
      />
      <Image name="img_curr" src={tag('已穿戴', 'confirm')} position={[450, 62]} />
      <Instance name="btn_close" is="Common/ButtonClose" position={[WIDTH - 48, -18]} />
      <NotificationBadge name="equip_red" corner={[124, 24]} />
      <Instance name="comp_prop" is="BodyEquipPropPage" position={[22, 158]} />
      <Heading text="宝石" position={[34, 368]} width={520} />
      <NotificationBadge name="gem_red" corner={[340, 372]} />
      <List
        name="list_gem"
        item="BodyGemCell"
        layout="flowRow"
        gap={[0, 6]}
        position={[24, 410]}
        size={[GEM_ROW_WIDTH, 370]}
        constraints="height"
      />
    </Component>
  </Package>
);
