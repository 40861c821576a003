// Another player's profile.

import { Component, DynamicImage, Instance, Package, StateController, Text } from '#screen/elements';
import { PopupPanel } from '../uiKit/components';
import { style } from '../uiKit/text';
import { AnimationAnchor } from './common/components';
import { EQUIPMENT_SLOTS } from './equip/slots';
import { FightingHeroes } from './social/players';

const [WIDTH, HEIGHT] = [588, 960];

export default (
  <Package name="SeePlayer" id="oyx3ttug">
    <Component name="SeePlayerMain" id="75230" size={[WIDTH, HEIGHT]}>
      <StateController name="c1" states={['stranger', 'friend']} />
      <PopupPanel name="comp_panelBg2" size={[WIDTH, HEIGHT]} hasBanner title="玩家信息" />
      {/* Hidden, because the panel has its own image below the ribbon. */}
      <DynamicImage name="loader_bg" visible={false} />
      <Instance name="comp_head" is="Common/C_HeadFrameComp" position={[36, 50]} touchable={false} />
      <Text
        name="txt_name"
        {...style.name}
        fontSize={23}
        position={[130, 50]}
        size={[250, 36]}
        autoSize="shrink"
        singleLine
      />
      <Instance name="comp_power" is="Common/C_PowerNum" position={[130, 92]} touchable={false} />
      <AnimationAnchor name="gp_avatar" position={[294, 424]} scale={2} />
      {EQUIPMENT_SLOTS.map(({ slot, column, row }) => (
        <Instance
          name={`equip_${slot}`}
          is="Common/C_BodyEquip"
          set={{ slot: slot - 1 }}
          scale={0.86}
          position={[column === 'left' ? 34 : 468, 144 + row * 104]}
        />
      ))}
      <FightingHeroes y={468} />
      <Instance
        name="btn_friend"
        is="Common/C_ButtonP1"
        title="加为好友"
        position={[68, 840]}
        stateChanges={{ c1: { friend: { text: '删除好友' } } }}
      />
      <Instance name="btn_addblack" is="Common/C_ButtonP3" title="拉黑" position={[320, 840]} />
    </Component>
  </Package>
);
