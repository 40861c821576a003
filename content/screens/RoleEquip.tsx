// Equipment inventory, a page of the player's role screen.

import { Component, Instance, Package } from '#screen/elements';
import { PushButton } from '../uiKit/buttons';
import { NotificationBadge } from './common/components';
import { Inventory } from './equip/inventory';

const PINNED_TO_BOTTOM = 'bottom-bottom';

export default (
  <Package name="RoleEquip" id="lalqhb8t">
    <PushButton name="RoleEquipButton" id="p0twa" kind="secondary" size={[180, 64]}>
      {/* Unused so far: code shows the other badge. */}
      <NotificationBadge name="comp_red" corner={[180, 0]} />
      <NotificationBadge corner={[180, 0]} />
    </PushButton>
    <PushButton name="EquipButton" kind="primary" size={[180, 64]}>
      <NotificationBadge name="comp_red" corner={[180, 0]} />
    </PushButton>
    <Component name="RoleEquipMain" id="g7g30" size={[640, 400]} blocksTouches={false}>
      <Inventory
        name="list_equip"
        item="Common/C_EquipBox"
        gap={12}
        emptyText="还没有多余的装备，打开装备箱就能获得"
      />
      <Instance
        name="btn_resolve"
        is="RoleEquipButton"
        title="回收"
        position={[34, 298]}
        constraints={PINNED_TO_BOTTOM}
      />
      <Instance
        name="btn_intensify"
        is="RoleEquipButton"
        title="一键强化"
        position={[230, 298]}
        constraints={PINNED_TO_BOTTOM}
      />
      <Instance
        name="btn_use"
        is="EquipButton"
        title="一键穿戴"
        position={[426, 298]}
        constraints={PINNED_TO_BOTTOM}
      />
    </Component>
  </Package>
);
