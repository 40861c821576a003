// Tactics as cells and in detail, for several screens.

import { Component, DynamicImage, Group, Image, Instance, StateController, Text } from '#screen/elements';
import type { Vec2 } from '../../../src/engine/ui/format';
import { icon, tag } from '../../uiKit/badges';
import { ProgressBar } from '../../uiKit/bars';
import { LightPanel } from '../../uiKit/components';
import { emptyCell } from '../../uiKit/frames';
import { hudPanel, insetPanel, levelBackground } from '../../uiKit/panels';
import { style } from '../../uiKit/text';
import { NotificationBadge } from '../common/components';

const CELL_SIZE: Vec2 = [140, 156];

/** Tactic in a slot, a list or a detail view, with its progress bar. Scaled-down cells need a larger `nameFontSize`. */
export const TacticsCell = ({
  name,
  id,
  nameFontSize = 20,
}: {
  name: string;
  id?: string;
  nameFontSize?: number;
}) => [
  <ProgressBar name="TacticsBar" size={[112, 22]} color="green" title="valueAndMax" fontSize={18} />,
  <Component name={name} id={id} size={CELL_SIZE} button={{ pressEffectValue: 0.97 }}>
    <StateController name="ctrl" states={['locked', 'unlocked']} selected={1} />
    {/* Where the cell is displayed. The detail view hides the name. */}
    <StateController name="ctrl_loc" states={['slot', 'list', 'detail']} />
    <Image name="img_background" src={emptyCell()} position={[15, 8]} size={[110, 114]} />
    <DynamicImage
      name="img_icon"
      position={[22, 14]}
      size={[96, 96]}
      fit="contain"
      stateChanges={{ ctrl: { locked: { alpha: 0.45 } } }}
    />
    <Image name="img_lock" src={icon('locked', 46)} position={[47, 36]} show={{ ctrl: ['locked'] }} />
    {/* Progress to unlock the tactic. Code shows it in lists. */}
    <Instance
      name="bar"
      is="TacticsBar"
      position={[14, 92]}
      size={[112, 22]}
      visible={false}
      touchable={false}
    />
    {/* How the tactic is triggered: manually or automatically. */}
    <DynamicImage name="img_action" position={[2, 0]} size={[56, 30]} fit="none" />
    <Group name="gp_level">
      <Image name="img_level" src={levelBackground()} position={[92, 90]} size={[42, 28]} />
      <Text name="txt_level" {...style.hud} fontSize={24} position={[92, 89]} size={[42, 28]} />
    </Group>
    <Group name="gp_name" show={{ ctrl_loc: ['slot', 'list'] }}>
      <Image name="img_name" src={hudPanel(11)} position={[2, 124]} size={[136, 1.6 * nameFontSize]} />
      <Text
        name="txt_name"
        {...style.caption}
        fontSize={nameFontSize}
        position={[8, 123]}
        size={[124, 1.6 * nameFontSize]}
        autoSize="shrink"
        singleLine
      />
    </Group>
    <NotificationBadge name="red" corner={[130, 12]} />
  </Component>,
];

/** Short property of a tactic, such as how it is triggered. */
export const PropertyTag = ({ name, id }: { name: string; id?: string }) => (
  <Component name={name} id={id} size={[116, 40]} blocksTouches={false}>
    <Image name="img_bg" src={insetPanel()} size={[116, 40]} />
    <Text
      name="txt"
      {...style.attribute}
      align="center"
      position={[6, 0]}
      size={[104, 40]}
      autoSize="shrink"
    />
  </Component>
);

/** Effects of a tactic's level. */
export const TacticLevelInfo = ({
  name,
  id,
  size: [width, height],
}: {
  name: string;
  id?: string;
  size: Vec2;
}) => (
  <Component name={name} id={id} size={[width, height]} blocksTouches={false}>
    <LightPanel position={[0, 0]} size={[width, height - 4]} constraints="width" />
    <Text
      name="txt_title"
      text="当前"
      {...style.heading}
      fontSize={21}
      position={[16, 6]}
      size={[width / 2, 30]}
    />
    <Text
      name="txt_cd"
      {...style.bodySecondary}
      align="right"
      valign="middle"
      position={[width / 2, 6]}
      size={[width / 2 - 16, 30]}
      constraints="right-right"
    />
    <Text
      name="txt_desc"
      {...style.body}
      fontSize={19}
      leading={5}
      position={[16, 38]}
      size={[width - 32, height - 48]}
      constraints="width"
      autoSize="shrink"
    />
  </Component>
);

/** Components `…TaskItem1` and `…TaskItem2`: a feature that sells the tactic, and a task that unlocks it. */
export const TaskItems = ({
  prefix,
  ids,
  width,
}: {
  prefix: string;
  ids: [string, string];
  width: number;
}) => [
  <Component name={`${prefix}TaskItem1`} id={ids[0]} size={[width, 88]}>
    <StateController name="ctrl" states={['plain', 'way']} />
    <LightPanel position={[0, 0]} size={[width, 82]} />
    <DynamicImage name="img_icon" position={[12, 8]} size={[68, 68]} fit="contain" />
    <Text
      name="txt_name"
      {...style.attribute}
      position={[96, 20]}
      size={[width - 250, 44]}
      autoSize="shrink"
    />
    <Instance name="btn" is="Common/C_ButtonP9" title="前往" position={[width - 144, 16]} />
  </Component>,
  <Component name={`${prefix}TaskItem2`} id={ids[1]} size={[width, 88]}>
    <StateController name="ctrl" states={['locked', 'running', 'claimable', 'done']} />
    <LightPanel position={[0, 0]} size={[width, 82]} />
    <Instance name="sp_item" is="Common/C_ItemB" position={[10, 6]} scale={0.7} />
    <Text
      name="txt_name"
      {...style.body}
      fontSize={19}
      leading={4}
      valign="middle"
      position={[92, 8]}
      size={[width - 244, 68]}
      autoSize="shrink"
    />
    <Image name="img_lock" src={icon('locked', 42)} position={[width - 96, 18]} show={{ ctrl: ['locked'] }} />
    <Instance
      name="btn"
      is="Common/C_ButtonP9"
      title="前往"
      position={[width - 144, 16]}
      show={{ ctrl: ['running'] }}
    />
    <Instance
      name="btn_get"
      is="Common/C_ButtonP8"
      title="领取"
      position={[width - 144, 16]}
      show={{ ctrl: ['claimable'] }}
    />
    <Image
      name="img_done"
      src={tag('已完成', 'confirm', 22)}
      position={[width - 124, 24]}
      show={{ ctrl: ['done'] }}
    />
  </Component>,
];
