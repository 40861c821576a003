// Raises a hero to the next quality, which consumes other heroes.

import { Component, Group, Image, Instance, List, Package, StateController, Text } from '#screen/elements';
import { nextArrow } from '../uiKit/arrow';
import { PopupPanel } from '../uiKit/components';
import { color } from '../uiKit/palette';
import { insetPanel } from '../uiKit/panels';
import { style } from '../uiKit/text';
import { NotificationBadge } from './common/components';

const [WIDTH, HEIGHT] = [588, 980];

export default (
  <Package name="HeroUpgrade" id="f6oma45b">
    <Component name="HeroUpgradeMain" id="k58g0" size={[WIDTH, HEIGHT]}>
      <StateController name="ctrl" states={['selected', 'unselected']} />
      <StateController name="ctrl_select" states={['all', 'selected']} />
      <PopupPanel title="英雄升阶" size={[WIDTH, HEIGHT]} hasBanner />
      {/* The hero to upgrade, and a preview of the result. */}
      <Instance name="sp_selhero" is="Common/C_HeroBox2" position={[72, 84]} scale={1.5} />
      <Image name="img_arrow" src={nextArrow()} position={[266, 140]} size={[56, 56]} />
      <Instance name="sp_prehero" is="Common/C_HeroBox2" position={[351, 84]} scale={1.5} />
      <List
        name="list_attr1"
        item="Common/C_AttrNum1"
        layout="column"
        position={[40, 312]}
        size={[240, 104]}
      />
      <List
        name="list_attr2"
        item="Common/C_AttrNum1"
        layout="column"
        position={[308, 312]}
        size={[240, 104]}
      />

      <Text
        name="txt_choose"
        text="先选择要升阶的英雄"
        {...style.body}
        align="center"
        position={[34, 326]}
        size={[520, 34]}
        show={{ ctrl: ['unselected'] }}
      />
      <Group name="gp_up" show={{ ctrl: ['selected'] }}>
        {/* Heroes that the upgrade consumes. */}
        {[0, 1, 2, 3].map((i) => (
          <Instance
            name={`sp_subhero${i}`}
            is="Common/C_HeroBox2"
            position={[62 + i * 118, 418]}
            scale={0.92}
          />
        ))}
        <Instance name="btn_up" is="Common/C_ButtonP1" title="升阶" position={[194, 556]} />
      </Group>
      <Text
        name="lbl_max"
        text={'已达最高品质\n升星可以让英雄继续变强'}
        {...style.heading}
        leading={14}
        color={color.positive}
        align="center"
        position={[34, 400]}
        size={[520, 110]}
        visible={false}
      />
      <Instance name="btn_star" is="Common/C_ButtonP1" title="去升星" position={[194, 540]} visible={false} />
      <Group name="gp_onekey" show={{ ctrl: ['unselected'] }}>
        {/* Always disabled, because the server can't upgrade all heroes at once yet. */}
        <Instance name="btn_onekey_up" is="Common/C_ButtonP4" title="一键升阶" position={[194, 372]} grayed />
        <NotificationBadge name="img_red" corner={[394, 372]} />
      </Group>
      {/* Before a hero is selected, the list uses the additional space. */}
      <Instance
        name="tab"
        is="Common/C_HeroTab"
        position={[24, 630]}
        scale={0.882}
        stateChanges={{ ctrl_select: { all: { position: [24, 450] } } }}
      />
      <Image
        name="img_inset"
        src={insetPanel()}
        position={[28, 694]}
        size={[532, 246]}
        stateChanges={{ ctrl_select: { all: { position: [28, 514], size: [532, 426] } } }}
      />
      <List
        name="list_hero"
        item="Common/C_HeroBox2"
        layout="flowRow"
        perLine={4}
        gap={[18, 14]}
        scroll="vertical"
        position={[47, 704]}
        size={[496, 226]}
        stateChanges={{ ctrl_select: { all: { position: [47, 524], size: [496, 406] } } }}
      />
    </Component>
  </Package>
);
