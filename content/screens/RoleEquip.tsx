// Equipment in the bag, as a page of the player's own screen.

import { Component, Image, List, Package, Use } from '#screen/elements';
import { PushButton } from '../kit/buttons';
import { tag } from '../kit/marks';
import { panel } from '../kit/surfaces';
import { RedPoint } from './common/parts';

const FOOT = 'bottom-bottom';

export default (
  <Package name="RoleEquip">
    <PushButton name="RoleEquipButton" kind="second" size={[180, 64]}>
      <RedPoint name="comp_red" corner={[180, 0]} />
      <RedPoint corner={[180, 0]} />
    </PushButton>
    <PushButton name="WearButton" kind="main" size={[180, 64]}>
      <RedPoint name="comp_red" corner={[180, 0]} />
    </PushButton>
    <Component name="RoleEquipMain" size={[640, 400]} opaque={false}>
      <Image name="img_panel" src={panel()} at={[6, 0]} size={[628, 400]} follow={['width', 'height']} />
      <Image name="img_null" src={tag('背包里还没有装备', 'off', 24)} at={[208, 130]} visible={false} />
      <List
        name="list_equip"
        item="Common/C_EquipBox"
        layout="flowRow"
        perLine={5}
        gap={[15, 12]}
        scroll="vertical"
        margin={[4, 0, 12, 6]}
        at={[34, 20]}
        size={[584, 282]}
        follow="height"
      />
      <Use name="btn_resolve" is="RoleEquipButton" title="回收" at={[34, 310]} follow={FOOT} />
      <Use name="btn_intensify" is="RoleEquipButton" title="一键强化" at={[230, 310]} follow={FOOT} />
      <Use name="btn_use" is="WearButton" title="一键穿戴" at={[426, 310]} follow={FOOT} />
    </Component>
  </Package>
);
