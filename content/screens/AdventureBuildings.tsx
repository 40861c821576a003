// Details of an outpost: output, dispatched heroes and upgrades.

import {
  Component,
  DynamicImage,
  Group,
  Image,
  ImageItem,
  Instance,
  List,
  Package,
  StateController,
  Text,
} from '#screen/elements';
import type { Vec2 } from '../../src/engine/ui/format';
import { nextArrow } from '../uiKit/arrow';
import { icon, tag } from '../uiKit/badges';
import { ProgressBar } from '../uiKit/bars';
import { PushButton } from '../uiKit/buttons';
import { Heading, InsetPanel, LightPanel, PopupPanel } from '../uiKit/components';
import { color } from '../uiKit/palette';
import { levelBackground } from '../uiKit/panels';
import { style } from '../uiKit/text';
import { NotificationBadge } from './common/components';

const WIDTH = 588;
const HEIGHT = 880;
const CARD_SIZE = { width: 257, height: 50 };
const BAR_LAYOUT = { position: [326, 182] satisfies Vec2, size: [216, 30] satisfies Vec2 };
/** Icons by type of output. */
const OUTPUT_ICONS = {
  4: 'crossed-swords',
  6: 'hammer-and-pick',
  8: 'military-medal',
  9: 'identification-card',
};

export default (
  <Package name="AdventureBuildings" id="ol4c109y">
    {Object.entries(OUTPUT_ICONS).map(([kind, name]) => (
      <ImageItem name={`output_${kind}`} image={icon(name, 36)} />
    ))}
    <ProgressBar name="StorageBar" size={BAR_LAYOUT.size} color="green" />
    {/* The first row is twice as wide, because it also shows the next level. */}
    <Component
      name="AdResOutputDetail"
      id="o0f127"
      size={[CARD_SIZE.width, CARD_SIZE.height]}
      blocksTouches={false}
    >
      <StateController name="c1" states={['bonus', 'base']} />
      <LightPanel position={[0, 0]} size={[CARD_SIZE.width, CARD_SIZE.height - 3]} constraints="width" />
      <DynamicImage name="img_kind" position={[10, 6]} size={[36, 36]} fit="contain" />
      <Text name="txtName" {...style.attribute} position={[54, 0]} size={[118, CARD_SIZE.height - 4]} />
      <Text
        name="txtNum"
        {...style.attribute}
        color={color.positive}
        align="right"
        position={[170, 0]}
        size={[74, CARD_SIZE.height - 4]}
        autoSize="shrink"
        stateChanges={{ c1: { base: { color: color.accent, size: [120, CARD_SIZE.height - 4] } } }}
      />
      <Group name="gp_next" show={{ c1: ['base'] }}>
        <Image name="img_next" src={nextArrow()} position={[316, 8]} size={[30, 30]} />
        <Text
          name="txt_nextNum"
          {...style.attribute}
          color={color.positive}
          position={[362, 0]}
          size={[146, CARD_SIZE.height - 4]}
          autoSize="shrink"
        />
      </Group>
    </Component>

    <Component name="CostRow" size={[500, 38]} blocksTouches={false}>
      <Instance name="cost_0" is="Common/C_CostComp" position={[0, 0]} size={[240, 38]} />
      <Instance name="cost_1" is="Common/C_CostComp" position={[260, 0]} size={[240, 38]} />
    </Component>
    <PushButton name="UpgradeButton" kind="primary" size={[210, 64]} title="升级">
      <NotificationBadge corner={[210, 0]} />
    </PushButton>

    <Component name="AdventureBuildingsMain" id="sjfu26" size={[WIDTH, HEIGHT]}>
      <PopupPanel name="compPanelBg" size={[WIDTH, HEIGHT]} />
      <InsetPanel position={[34, 50]} size={[520, 244]} />
      <DynamicImage name="imgIcon" position={[42, 56]} size={[284, 226]} fit="contain" />
      {/* Unused so far. */}
      <DynamicImage name="imgTitle" position={[44, 196]} size={[0, 0]} visible={false} />
      {/* Hidden, because the ribbon already names the outpost. */}
      <DynamicImage name="imgName" position={[262, 52]} size={[220, 46]} visible={false} />
      <Image name="img_level" src={levelBackground()} position={[46, 62]} size={[76, 34]} />
      <Text name="txt_level" {...style.hud} position={[46, 61]} size={[76, 32]} />
      <DynamicImage name="img_resType" position={[330, 104]} size={[56, 56]} fit="contain" />
      <Text
        name="txtResNum"
        {...style.heading}
        fontSize={30}
        color={color.accent}
        position={[396, 104]}
        size={[150, 56]}
        autoSize="shrink"
      />
      <Instance name="bar" is="StorageBar" position={BAR_LAYOUT.position} value={0} touchable={false} />
      <Text
        name="txtCurTime"
        {...style.hud}
        fontSize={18}
        position={[BAR_LAYOUT.position[0] + 8, BAR_LAYOUT.position[1]]}
        size={[BAR_LAYOUT.size[0] - 16, 28]}
        autoSize="shrink"
        touchable={false}
      />
      <Text
        name="txtMaxTime"
        {...style.bodySecondary}
        color={color.text}
        align="center"
        position={[BAR_LAYOUT.position[0], 218]}
        size={[BAR_LAYOUT.size[0], 30]}
        autoSize="shrink"
      />

      <Instance name="comp_base" is="AdResOutputDetail" position={[34, 304]} size={[520, CARD_SIZE.height]} />
      <List
        name="list_other"
        item="AdResOutputDetail"
        layout="flowRow"
        perLine={2}
        gap={[6, 6]}
        position={[34, 360]}
        size={[520, 2 * CARD_SIZE.height + 6]}
      />
      <Heading text="派遣英雄" position={[34, 476]} width={520} />
      <InsetPanel position={[34, 512]} size={[520, 158]} />
      <List
        name="listHero"
        item="Common/C_HeroBox2"
        layout="row"
        gap={[10, 0]}
        position={[50, 526]}
        size={[380, 140]}
      />
      <Instance name="btn_oneKey" is="Common/C_ButtonP9" title="一键派遣" position={[416, 566]} />
      {/* Hidden at the maximum level. */}
      <Group name="gp_upgrade">
        <Instance name="comp_cost" is="CostRow" position={[44, 700]} />
        <Instance name="btn_upgrade" is="UpgradeButton" position={[189, 756]} />
      </Group>
      <Image name="img_maxLv" src={tag('已满级', 'confirm', 27)} position={[242, 750]} visible={false} />
    </Component>
  </Package>
);
