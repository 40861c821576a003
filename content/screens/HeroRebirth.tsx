// Previews the materials that resetting a hero returns.

import {
  Component,
  DynamicImage,
  Group,
  Image,
  Instance,
  List,
  Package,
  StateController,
} from '#screen/elements';
import { nextArrow } from '../uiKit/arrow';
import { TabButton } from '../uiKit/buttons';
import { Heading, InlinePopupPanel, InsetPanel } from '../uiKit/components';

const [WIDTH, HEIGHT] = [588, 664];

export default (
  <Package name="HeroRebirth" id="ljrbswrw">
    <TabButton name="KindButton" width={200} />
    <Component name="HeroRebirthMain" id="sgyd1" size={[WIDTH, HEIGHT]}>
      <StateController name="ctrl" states={['level', 'quality']} />
      <InlinePopupPanel title="英雄重生" size={[WIDTH, HEIGHT]}>
        <DynamicImage name="img_bg" position={[18, 18]} size={[552, 176]} fit="fill" touchable={false} />
      </InlinePopupPanel>
      <List
        name="tab"
        item="KindButton"
        layout="row"
        gap={[12, 0]}
        selection="single"
        align="center"
        position={[44, 206]}
        size={[500, 58]}
      />
      <Group name="gp_hero">
        <Instance
          name="sp_equip_main"
          is="Common/C_HeroBox"
          position={[134, 282]}
          scale={1.2}
          stateChanges={{ ctrl: { quality: { position: [234, 282] } } }}
        />
        <Image
          name="img_arrow"
          src={nextArrow()}
          position={[269, 314]}
          size={[50, 50]}
          show={{ ctrl: ['level'] }}
        />
        <Instance
          name="sp_equip_next"
          is="Common/C_HeroBox"
          position={[334, 282]}
          scale={1.2}
          show={{ ctrl: ['level'] }}
        />
      </Group>
      <Heading text="返还材料" position={[34, 420]} width={520} />
      <InsetPanel position={[34, 456]} size={[520, 92]} />
      <Group name="gp_tips" show={{ ctrl: ['level'] }}>
        <Instance name="sp_item0" is="Common/C_ItemBox" position={[196, 462]} scale={0.78} />
        <Instance name="sp_item1" is="Common/C_ItemBox" position={[314, 462]} scale={0.78} />
      </Group>
      {/* Unused so far. */}
      <List
        name="list_material"
        item="Common/C_ItemB"
        layout="row"
        position={[44, 462]}
        size={[500, 80]}
        visible={false}
      />
      <List
        name="list_star"
        item="Common/C_ItemB"
        layout="row"
        gap={[30, 0]}
        position={[60, 462]}
        size={[600, 104]}
        scale={0.78}
        show={{ ctrl: ['quality'] }}
      />
      <Instance name="btn_rebirth" is="Common/C_ButtonP1" title="重生" position={[194, 558]} />
    </Component>
  </Package>
);
