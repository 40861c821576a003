// Compares an item with the equipped item of the same slot.

import {
  Component,
  DynamicImage,
  Image,
  Instance,
  List,
  Package,
  StateController,
  Text,
} from '#screen/elements';
import { tag } from '../uiKit/badges';
import { PushButton } from '../uiKit/buttons';
import { style } from '../uiKit/text';
import { NotificationBadge } from './common/components';
import { AttributeBlock } from './equip/attributes';

/**
 * Size of one cell, not of the whole tip. Two cells and the gap of 15 take 595 of the 600 in
 * `EquipTipMain`, so a cell can grow by only 2 before two no longer fit. The attribute block and
 * its list both use `WIDTH - 36`, which is 254, and must stay equal.
 */
const [WIDTH, HEIGHT] = [290, 576];
/**
 * Shows the recycle and equip buttons side by side: 20 to 140 and 144 to 270, which leaves 20 at
 * the right edge as well.
 */
const VISIBLE_IF_IN_INVENTORY = { ctrl: ['inventory'] };
/**
 * Shows the worn tag, both costs and the upgrade button. That button covers the same strip as the
 * two inventory buttons, so the two conditions must never hold together. One controller with two
 * states ensures this.
 */
const VISIBLE_IF_EQUIPPED = { ctrl: ['equipped'] };

/**
 * Every cell has its own `ctrl`, so in a comparison one cell can be in the `inventory` state while
 * its neighbour is `equipped`. The cell is stacked from fixed heights: attributes from 156 to 356,
 * the effect line to 390, costs to 474, then the buttons. The space of the costs stays free for an
 * inventory item. `EquipAttrItem` is the name given to `AttributeBlock`, and `list_attr` finds its
 * rows by it. The upgrade button gets its title where it is placed, the other two where they are
 * defined.
 */
export default (
  <Package name="EquipTip" id="l8y6x5du">
    <AttributeBlock
      name="EquipAttrItem"
      id="p0twb"
      rowName="EquipAttrDesc"
      rowId="p0twa"
      width={WIDTH - 36}
    />
    <PushButton name="EquipTipButton" id="f15d6" kind="primary" size={[200, 64]}>
      <NotificationBadge name="comp_red" corner={[200, 0]} />
    </PushButton>
    <PushButton name="RecycleButton" kind="secondary" size={[120, 52]} title="回收" />
    <PushButton name="EquipButton" kind="primary" size={[126, 52]} title="穿戴" />
    {/* An item in the inventory can be recycled or equipped, an equipped one can be upgraded. */}
    <Component name="EquipTipCell" id="f15d2" size={[WIDTH, HEIGHT]}>
      <StateController name="ctrl" states={['inventory', 'equipped']} />
      <DynamicImage name="loader_bg" size={[WIDTH, HEIGHT]} fit="fill" />
      <Instance name="comp_equip" is="Common/C_EquipBox" position={[16, 24]} touchable={false} />
      <Text
        name="txt_name"
        {...style.name}
        fontSize={23}
        position={[126, 22]}
        size={[152, 34]}
        autoSize="shrink"
        singleLine
      />
      <Text name="txt_quality" {...style.caption} align="left" position={[126, 60]} size={[152, 28]} />
      <Image name="img_curr" src={tag('已穿戴', 'confirm')} position={[126, 94]} show={VISIBLE_IF_EQUIPPED} />
      <List
        name="list_attr"
        item="EquipAttrItem"
        layout="column"
        position={[18, 156]}
        size={[WIDTH - 36, 200]}
      />
      <Text
        name="txt_effect"
        {...style.bodySecondary}
        weight={700}
        align="center"
        position={[14, 362]}
        size={[WIDTH - 28, 28]}
        autoSize="shrink"
      />
      <Instance
        name="cost_1"
        is="Common/C_CostComp"
        position={[50, 394]}
        size={[190, 38]}
        show={VISIBLE_IF_EQUIPPED}
      />
      <Instance
        name="cost_2"
        is="Common/C_CostComp"
        position={[50, 436]}
        size={[190, 38]}
        show={VISIBLE_IF_EQUIPPED}
      />
      <Instance
        name="btn_strengthen"
        is="EquipTipButton"
        title="强化"
        position={[45, 480]}
        show={VISIBLE_IF_EQUIPPED}
      />
      <Instance name="btn_recycle" is="RecycleButton" position={[20, 486]} show={VISIBLE_IF_IN_INVENTORY} />
      <Instance name="btn_use" is="EquipButton" position={[144, 486]} show={VISIBLE_IF_IN_INVENTORY} />
    </Component>
    {/* One or two cells: the tapped item, and the equipped one to compare with. */}
    <Component name="EquipTipMain" id="g7g30" size={[600, HEIGHT]} blocksTouches={false}>
      <List
        name="list_tip"
        item="EquipTipCell"
        layout="row"
        gap={[15, 0]}
        size={[600, HEIGHT]}
        constraints="center-center"
      />
    </Component>
  </Package>
);
