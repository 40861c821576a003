// Battle card that a camp can unlock, and its price.

import { Component, Instance, Package } from '#screen/elements';
import { Heading, PopupPanel } from '../uiKit/components';
import { ItemRow } from './common/components';

const [WIDTH, HEIGHT] = [520, 720];

export default (
  <Package name="CastleUnlockSkill" id="402ec0p4">
    <Component name="CastleUnlockSkillMain" id="hsm30" size={[WIDTH, HEIGHT]}>
      <PopupPanel title="解锁卡牌" size={[WIDTH, HEIGHT]} />
      <Instance name="sp_item" is="CardSlot" position={[161, 56]} />
      <Heading text="所需材料" position={[34, 452]} width={452} />
      <ItemRow name="list" gap={14} position={[34, 490]} size={[452, 104]} />
      <Instance name="btn_unlock" is="Common/C_ButtonP1" title="解锁" position={[160, 616]} />
    </Component>
    {/* Filled at runtime, because battle cards are in a package that loads later. */}
    <Component name="CardSlot" size={[198, 380]} />
  </Package>
);
