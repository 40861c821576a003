// Recycles unneeded equipment, and shows the materials it returns.

import { Component, Image, Instance, List, Package, StateController } from '#screen/elements';
import { checkboxImage } from '../uiKit/buttonImages';
import { Heading, InsetPanel, PopupPanel } from '../uiKit/components';
import { ItemRow } from './common/components';

/**
 * The root component and the popup panel both take this size, so the frame always fills the
 * screen. The other positions are fixed numbers chosen for it: the inset panel, for example,
 * leaves 28 on both sides, as 28 + 532 + 28 = 588. Changing the width means moving them by hand.
 */
const [WIDTH, HEIGHT] = [588, 820];

/**
 * The list is filled with `RecycleEquipCell` by name. Multiple selection works with the cell's
 * `check` mode: a tap toggles the `button` controller, and `down` shows the check mark. The
 * equipment box inside is not touchable, so that the tap belongs to the cell. Four cells of 100
 * and three gaps of 26 take 478 of the list's 508, which leaves room for the padding. The check
 * mark starts 4 above its cell, so the padding must stay at least 4. `list_result` is a separate
 * row below for the returned materials.
 */
export default (
  <Package name="EquipRecycle" id="n7znudn3">
    <Component name="RecycleEquipCell" id="odsa4" size={[100, 104]} button={{ mode: 'check' }}>
      <StateController name="button" states={['up', 'down']} />
      <Instance name="com_equip" is="Common/C_EquipBox" touchable={false} />
      <Image
        name="img_sel"
        src={checkboxImage('checked')}
        position={[66, -4]}
        show={{ button: ['down'] }}
        touchable={false}
      />
    </Component>
    <Component name="EquipRecycleMain" id="odsa0" size={[WIDTH, HEIGHT]}>
      <PopupPanel name="comp_panel" title="装备回收" size={[WIDTH, HEIGHT]} />
      <InsetPanel position={[28, 54]} size={[532, 430]} />
      <List
        name="list_equip"
        item="RecycleEquipCell"
        layout="flowRow"
        perLine={4}
        gap={[26, 12]}
        selection="multiple"
        scroll="vertical"
        padding={[8, 4, 12, 8]}
        position={[42, 62]}
        size={[508, 412]}
      />
      <Heading text="可获得" position={[34, 498]} width={520} />
      <ItemRow name="list_result" gap={16} position={[34, 544]} size={[520, 106]} />
      <Instance name="btn_recycle" is="Common/C_ButtonP0" title="回收" position={[142, 684]} />
    </Component>
  </Package>
);
