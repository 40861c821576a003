// The player's own role: equipment, tactics, and the pages about them.

import {
  Component,
  DynamicImage,
  Group,
  Instance,
  type InstanceProps,
  List,
  Package,
  Shape,
  StateController,
  Text,
} from '#screen/elements';
import { SquareButton, TabButton } from '../uiKit/buttons';
import { style } from '../uiKit/text';
import { AnimationAnchor, NotificationBadge } from './common/components';
import { EQUIPMENT_SLOTS } from './equip/slots';
import { TacticsCell } from './hero/tactics';

/** Layout constraints of the equipment rows, which distribute the height of taller screens. */
const ROW_CONSTRAINTS: InstanceProps['constraints'][] = [
  undefined,
  [{ to: 'stage', kinds: ['middle-middle'] }],
  [{ to: 'stage', kinds: ['bottom-bottom'] }],
];

const LabeledButton = ({ name, iconName, label }: { name: string; iconName: string; label: string }) => (
  <SquareButton name={name} kind="secondary" size={64} iconName={iconName}>
    <Text
      text={label}
      {...style.label}
      fontSize={20}
      position={[-18, 42]}
      size={[100, 28]}
      touchable={false}
    />
    <NotificationBadge corner={[64, 0]} />
  </SquareButton>
);

export default (
  <Package name="RoleRoot" id="lmpyd1pa">
    <TacticsCell name="HeroTacticsItem" id="g7g3b" nameFontSize={27} />
    <TabButton name="RoleTabButton" id="g7g36" width={190}>
      <NotificationBadge name="comp_red" corner={[190, 6]} />
    </TabButton>
    <LabeledButton name="SkinButton" iconName="kimono" label="时装" />
    <LabeledButton name="PropertyButton" iconName="bar-chart" label="属性" />
    <LabeledButton name="GemBookButton" iconName="gem-stone" label="效果" />
    <Component name="PageContainer" size={[640, 400]} blocksTouches={false} />

    <Component name="RoleRootMain" id="g7g30" size={[640, 1136]}>
      <StateController name="ctrl" states={['equipment', 'tactics', 'gems']} />
      <DynamicImage
        name="img_bg"
        position={[0, -80]}
        size={[640, 1296]}
        fit="cover"
        constraints="height"
        touchable={false}
      />
      {/* Unused so far. */}
      <DynamicImage name="loader_skin" visible={false} />
      {/* On taller screens, the role and the page below it each get half of the additional height. */}
      <Shape name="stage" shape="none" size={[640, 562]} constraints="bottomEdge-middle" touchable={false} />
      <AnimationAnchor name="loader_avatar" position={[320, 384]} scale={2.1} constraints="middle-middle" />
      <Group name="gp_equip">
        {EQUIPMENT_SLOTS.map(({ slot, column, row }) => (
          <Instance
            name={`equip_${slot}`}
            is="Common/C_BodyEquip"
            set={{ slot: slot - 1 }}
            position={[column === 'left' ? 20 : 520, 110 + row * 132]}
            constraints={ROW_CONSTRAINTS[row]}
          />
        ))}
      </Group>
      <Instance name="btn_skin" is="SkinButton" position={[140, 124]} />
      <Instance name="btn_property" is="PropertyButton" position={[436, 124]} />
      {/* Opens the list of gem effects ("baoshi": gem). */}
      <Instance name="btn_baoshi" is="GemBookButton" position={[436, 212]} />
      {/* Unused so far. */}
      <Instance name="btn_smithing" is="GemBookButton" visible={false} />
      <Group name="gp_skill">
        {[0, 1, 2].map((i) => (
          <Instance
            name={`sp_skill${i}`}
            is="HeroTacticsItem"
            position={[170 + i * 104, 442]}
            scale={0.68}
            constraints="middle-middle"
          />
        ))}
      </Group>
      <List
        name="list_tab"
        item="RoleTabButton"
        layout="row"
        gap={[8, 0]}
        selection="single"
        position={[27, 562]}
        size={[590, 58]}
        constraints="middle-middle"
      />
      {/* Code centres its pages by the screen height, relative to this point above the lobby's bottom bar. */}
      <Instance
        name="panel_container"
        is="PageContainer"
        position={[0, 248]}
        constraints={[{ to: 'stage', kinds: ['middle-middle'] }]}
      />
    </Component>
  </Package>
);
