// Cells for items, equipment, gems, skills and monsters.

import {
  type CommonProps,
  Component,
  DynamicImage,
  Group,
  Image,
  Instance,
  StateController,
  Text,
} from '#screen/elements';
import type { Vec2 } from '../../../src/engine/ui/format';
import { icon, saleBadge, tag } from '../../uiKit/badges';
import { checkboxImage } from '../../uiKit/buttonImages';
import { emptyCell } from '../../uiKit/frames';
import { levelBackground } from '../../uiKit/panels';
import { style } from '../../uiKit/text';
import { CareerBadge, Count, NotificationBadge, SpecialHeroTag, StarRow } from './components';

/** Size of all cells. Lists and tooltips scale them down. */
const CELL_SIZE: Vec2 = [100, 100];
/** Frames are higher than cells, because of their shadow. */
const FRAME_SIZE: Vec2 = [100, 103.6];

const Frame = ({ name, show }: { name: string; show?: CommonProps['show'] }) => (
  <DynamicImage name={name} url="quality_1" size={FRAME_SIZE} fit="fill" show={show} />
);
const Icon = ({ name = 'img_icon' }: { name?: string }) => (
  <DynamicImage name={name} position={[18, 15]} size={[64, 64]} fit="contain" />
);

export const cells = [
  /** Cell for all kinds of items. Its controller `state` selects what the cell shows. */
  <Component name="C_ItemB" id="igrex6z" size={CELL_SIZE}>
    <StateController name="state" states={['empty', 'item', 'hero', 'equipment', 'gem']} />
    {/* Star design. Code always selects the new one. */}
    <StateController name="ver" states={['old', 'new']} selected={1} />
    <Image name="img_empty" src={emptyCell()} size={FRAME_SIZE} show={{ state: ['empty'] }} />
    <Frame name="loader_quality" show={{ state: ['item', 'hero', 'equipment', 'gem'] }} />
    <DynamicImage
      name="img_icon"
      position={[18, 15]}
      size={[64, 64]}
      fit="contain"
      stateChanges={{ state: { hero: { position: [9, 7], size: [82, 82] } } }}
    />
    <Group name="gp_title" show={{ state: ['hero'] }}>
      <Text name="lb_lv" {...style.hud} align="right" position={[36, 3]} size={[58, 26]} />
    </Group>
    <Group name="gp_job" show={{ state: ['hero'] }}>
      <CareerBadge />
      <SpecialHeroTag position={[70, 30]} />
    </Group>
    <StarRow name="star" is="C_Star" show={{ state: ['hero'], ver: ['old'] }} />
    <StarRow name="starNew" is="C_StarHero" show={{ state: ['hero'], ver: ['new'] }} />
    {/* For heroes that are in the team (上阵) or dispatched to an outpost (派遣). */}
    <Group name="gp_bj" visible={false} show={{ state: ['hero'] }}>
      <Image name="img_bj" src={levelBackground()} position={[6, 48]} size={[88, 30]} alpha={0.85} />
      <Image name="img_battle" src={tag('上阵', 'confirm')} position={[22, 48]} />
      <Image name="img_send" src={tag('派遣', 'secondary')} position={[22, 48]} />
    </Group>
    <Group name="gp_num">
      <Count name="lb_num" />
    </Group>
    <Group name="gp_gem" show={{ state: ['gem'] }}>
      <DynamicImage name="img_type" position={[5, 5]} size={[28, 28]} fit="contain" />
      <Image name="img_new" src={tag('新')} position={[66, -8]} visible={false} />
    </Group>
    <NotificationBadge name="redPoint" corner={[97, 8]} />
  </Component>,

  /** Simpler cell with icon, quality and count. */
  <Component name="C_ItemBox" id="dsu014" size={CELL_SIZE}>
    <StateController name="cntlr_lock" states={['unlocked', 'locked']} />
    {/* Only one state so far. */}
    <StateController name="cntlr_add" states={['plain']} />
    <StateController name="cntlr_select" states={['plain', 'selected']} />
    <Frame name="loader_quality" />
    <Icon />
    <Count name="title" />
    <Image name="img_lock" src={icon('locked', 46)} position={[27, 25]} show={{ cntlr_lock: ['locked'] }} />
    <Image
      name="img_select"
      src={checkboxImage('checked')}
      position={[62, 60]}
      show={{ cntlr_select: ['selected'] }}
    />
    <NotificationBadge name="redPoint" corner={[97, 8]} />
  </Component>,

  /** Item icon without a cell, and the same with a count. */
  <Component name="C_ItemEasyComp" id="rr5sx27" size={[44, 44]}>
    <DynamicImage name="loader_icon" size={[44, 44]} fit="contain" constraints={['width', 'height']} />
  </Component>,
  <Component name="C_ItemNumComp" id="dfj9x25" size={[120, 44]}>
    <Instance name="comp_icon" is="C_ItemEasyComp" />
    <Text name="txt_num" {...style.hud} align="left" position={[48, 0]} size={[72, 44]} />
  </Component>,

  /** Equipment. `ownCtrl` tells whether it belongs to the player or to another one. */
  <Component name="C_EquipBox" id="dsu01n" size={CELL_SIZE}>
    <StateController name="ctrl" states={['empty', 'filled']} />
    <StateController name="ownCtrl" states={['own', 'other']} />
    <Image name="img_empty" src={emptyCell()} size={FRAME_SIZE} show={{ ctrl: ['empty'] }} />
    <Frame name="img_quality" show={{ ctrl: ['filled'] }} />
    <DynamicImage
      name="img_icon"
      position={[15, 12]}
      size={[70, 70]}
      fit="contain"
      show={{ ctrl: ['filled'] }}
    />
    <Group name="gp_level" visible={false} show={{ ctrl: ['filled'] }}>
      <Text name="txt_lv" {...style.hud} align="left" position={[6, 2]} size={[88, 26]} />
    </Group>
    {/* Marks items that are better than the equipped one. */}
    <Image
      name="img_up"
      src={icon('up-arrow', 32)}
      position={[66, 62]}
      visible={false}
      show={{ ctrl: ['filled'], ownCtrl: ['own'] }}
    />
    <NotificationBadge name="comp_red" corner={[97, 8]} />
  </Component>,

  /** Equipment slot. Its controller `slot` selects the type: weapon, helmet, armour, gloves, boots, necklace. */
  <Component name="C_BodyEquip" id="7523xb6" size={[100, 122]}>
    <StateController name="infoCtrl" states={['equipped', 'empty']} selected={1} />
    <StateController name="slot" states={6} />
    <Image name="gp_null" src={emptyCell()} size={FRAME_SIZE} show={{ infoCtrl: ['empty'] }} />
    <DynamicImage
      name="eqp_type"
      url="EquipSlot_1"
      position={[20, 18]}
      size={[60, 60]}
      fit="contain"
      alpha={0.55}
      show={{ infoCtrl: ['empty'] }}
      stateChanges={{
        slot: {
          1: { icon: 'EquipSlot_2' },
          2: { icon: 'EquipSlot_3' },
          3: { icon: 'EquipSlot_4' },
          4: { icon: 'EquipSlot_5' },
          5: { icon: 'EquipSlot_6' },
        },
      }}
    />
    <Group name="gp_equip" show={{ infoCtrl: ['equipped'] }}>
      <Instance name="comp_equip" is="C_EquipBox" />
      {[1, 2, 3, 4, 5].map((gem) => (
        <Instance name={`gem_${gem}`} is="C_Gem" position={[gem * 19 - 17, 100]} />
      ))}
    </Group>
  </Component>,
  <Component name="C_Gem" id="7523xbf" size={[20, 20]}>
    <DynamicImage name="gem" size={[20, 20]} fit="contain" />
  </Component>,
  <Component name="C_GemBox" id="r181xab" size={CELL_SIZE}>
    {/* Only one state so far. */}
    <StateController name="ctrl" states={['filled']} />
    <Frame name="img_quality" />
    <Icon />
    <Group name="gp_type">
      <DynamicImage name="img_type" position={[5, 5]} size={[28, 28]} fit="contain" />
    </Group>
    <Group name="gp_count">
      <Count name="txt_count" />
    </Group>
    <Image name="img_new" src={tag('新')} position={[60, 0]} visible={false} />
  </Component>,

  <Component name="C_MonsterBox" id="9ye3x6q" size={CELL_SIZE}>
    <Frame name="loader_quality" />
    <DynamicImage name="img_icon" position={[9, 7]} size={[82, 82]} fit="contain" />
    <CareerBadge />
    <Text name="title" {...style.hud} align="right" position={[36, 3]} size={[58, 26]} />
    <StarRow name="star" is="C_Star" visible={false} />
  </Component>,

  /** Skill icon, optionally with a level. */
  <Component name="C_ItemS" id="qw47x8j" size={CELL_SIZE}>
    <StateController name="cntrl_showName" states={['plain', 'level']} selected={1} />
    <Frame name="loader_quality" />
    <DynamicImage name="img_icon" position={[10, 9]} size={[80, 80]} fit="contain" />
    <Group name="group_lv" show={{ cntrl_showName: ['level'] }}>
      <Image name="img_lv" src={levelBackground()} position={[60, 76]} size={[42, 27]} />
      <Text name="txt_lv" {...style.hud} position={[60, 75]} size={[42, 27]} />
    </Group>
  </Component>,
  <Component name="C_SkillComp" id="g8f2xa3" size={[120, 134]}>
    <Instance name="comp_item" is="C_ItemS" position={[10, 0]} touchable={false} />
    <Text
      name="txt_name"
      {...style.attribute}
      fontSize={20}
      align="center"
      position={[0, 104]}
      size={[120, 30]}
      autoSize="shrink"
    />
  </Component>,

  /** Discount badge. */
  <Component name="C_SaleComp" id="dsylx8i" size={[74, 74]} blocksTouches={false}>
    <DynamicImage name="sale" url={saleBadge()} size={[74, 74]} fit="contain" />
    <Text name="title" {...style.hud} fontSize={23} position={[4, 18]} size={[66, 36]} />
  </Component>,
];
