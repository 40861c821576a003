// Upgrades equipped items: current and next level, and the costs.

import {
  Component,
  Group,
  Image,
  ImageItem,
  Instance,
  List,
  Package,
  RichText,
  StateController,
  Text,
} from '#screen/elements';
import { emoji } from '../art/icons';
import { outlinedText } from '../art/outlinedText';
import { svgImage, transform } from '../art/svg';
import { nextArrow } from '../uiKit/arrow';
import { Heading, InsetPanel, LightPanel, TitleRibbon } from '../uiKit/components';
import { selectionRing } from '../uiKit/frames';
import { color } from '../uiKit/palette';
import { panel } from '../uiKit/panels';
import { style } from '../uiKit/text';
import { NotificationBadge } from './common/components';

/**
 * Size of the info panel, not of the screen. It centres on the 640 wide screen, as 14 + 612 + 14 =
 * 640. The background image is 8 taller than the component, so it ends at 640 instead of 632. The
 * ribbon is centred from the width, (612 - 280) / 2 = 166, and rises 34 above the top edge.
 */
const PANEL_SIZE = { width: 612, height: 632 };
/**
 * One item in the top list, whose height is the same 104. The selection ring is 100 wide and
 * starts at -2, so it stands out by 2 on the left and right. Six items of 96 take 576 of the
 * list's 580.
 */
const ITEM_SIZE = { width: 96, height: 104 };
/**
 * One of the two columns, for the levels and, with the width only, for the costs. Columns at 46
 * and 326 leave exactly the 40 of the arrow between them: 46 + 240 = 286, and 286 + 40 = 326. The
 * right one ends at 566, which again leaves 46 of the 612. A wider column would run into the
 * arrow.
 */
const COLUMN_SIZE = { width: 240, height: 130 };
/**
 * One attribute line. The width is the column's 240 less 16 on both sides. The name takes 110 of
 * it and the value the remaining 98, and both shrink long text. `Level` makes its list two rows
 * high, so 68, which ends at 298, inside the light panel that ends at 306. A third attribute would
 * need a taller column.
 */
const ROW_SIZE = { width: 208, height: 34 };
/**
 * Refers to the `ctrl` controller of `SmithingEquipInfo` by name, so it works only for elements
 * inside that component. At `maxLevel` it hides the arrow, the next level, the costs with their
 * heading, and the single upgrade button. `btn_onekey` has no such condition and stays visible in
 * both states.
 */
const VISIBLE_IF_UPGRADABLE = { ctrl: ['upgradable'] };

/**
 * Used twice in the same component, once per column, so the two uses must differ in `level` to
 * keep the child names distinct.
 */
interface LevelProps {
  /** Current or next level. */
  level: 'curr' | 'next';
  /**
   * Left edge of the column inside `SmithingEquipInfo`. The panel and the level text start here,
   * and the attribute list 16 further right: 326 gives a list at 342.
   */
  x: number;
  /**
   * Left out for the current level, which therefore stays visible at the maximum level. The next
   * level passes it and disappears there.
   */
  show?: typeof VISIBLE_IF_UPGRADABLE;
}
/** Level and its attributes. */
const Level = ({ level, x, show }: LevelProps) => (
  <Group name={`gp_${level}`} show={show}>
    <LightPanel position={[x, 176]} size={[COLUMN_SIZE.width, COLUMN_SIZE.height]} />
    <Text
      name={`txt_${level}`}
      {...style.heading}
      align="center"
      position={[x, 184]}
      size={[COLUMN_SIZE.width, 38]}
    />
    <List
      name={`list_${level}`}
      item="SmithingAttrItem"
      layout="column"
      position={[x + 16, 230]}
      size={[ROW_SIZE.width, 2 * ROW_SIZE.height]}
    />
  </Group>
);
/** One of the two materials. Tapping it shows its sources. */
const Cost = ({ index, x }: { index: 1 | 2; x: number }) => (
  <Group name={`cost_${index}`} show={VISIBLE_IF_UPGRADABLE}>
    <InsetPanel position={[x, 374]} size={[COLUMN_SIZE.width, 92]} />
    <Instance name={`comp_cost${index}`} is="Common/C_ItemB" position={[x + 10, 382]} scale={0.76} />
    <RichText
      name={`txt_cost${index}`}
      {...style.attribute}
      align="center"
      position={[x + 92, 382]}
      size={[COLUMN_SIZE.width - 102, 76]}
      autoSize="shrink"
    />
  </Group>
);

/**
 * `Level` and `Cost` are helpers that put their elements directly into `SmithingEquipInfo`, so
 * their positions count from that panel, and names such as `txt_curr` or `comp_cost1` are built
 * from their arguments. The `ctrl` controller switches the panel between two layouts: at
 * `maxLevel`, `txt_max` takes the place of the arrow and the next level, so the two must not be
 * visible together. In the top list, single selection works with the `radio` mode of
 * `SmithingEquipItem`, whose `down` state shows the ring. The box inside that item is not
 * touchable, so that taps select the item.
 */
export default (
  <Package name="EquipSmithing" id="lwn8s5e1">
    {/* Icon for the tab of this screen. The name is the feature's ID. */}
    <ImageItem
      name="352"
      image={svgImage(
        100,
        96,
        transform(emoji('hammer', 54), { x: 50, y: 36 }) +
          transform(outlinedText('强化', { size: 22, outlineWidth: 5.4 }), { x: 50, y: 78 }),
      )}
    />
    {/* Attribute at a level. */}
    <Component
      name="SmithingAttrItem"
      id="g7g3a"
      size={[ROW_SIZE.width, ROW_SIZE.height]}
      blocksTouches={false}
    >
      <Text
        name="txt_name"
        {...style.attribute}
        color={color.textSecondary}
        size={[110, ROW_SIZE.height]}
        autoSize="shrink"
      />
      <Text
        name="txt_value"
        {...style.attribute}
        align="right"
        position={[110, 0]}
        size={[ROW_SIZE.width - 110, ROW_SIZE.height]}
        autoSize="shrink"
      />
    </Component>
    {/* Equipped item in the list at the top. */}
    <Component
      name="SmithingEquipItem"
      id="g7g33"
      size={[ITEM_SIZE.width, ITEM_SIZE.height]}
      button={{ mode: 'radio' }}
    >
      <StateController name="button" states={['up', 'down']} />
      <Instance name="comp_equip" is="Common/C_EquipBox" position={[4, 4]} scale={0.88} touchable={false} />
      <Image
        name="img_selected"
        src={selectionRing()}
        position={[-2, -2]}
        size={[100, 100]}
        show={{ button: ['down'] }}
        touchable={false}
      />
      <NotificationBadge name="comp_red" corner={[ITEM_SIZE.width - 2, 10]} />
    </Component>
    {/* The selected item and its upgrade. */}
    <Component
      name="SmithingEquipInfo"
      id="f15db"
      size={[PANEL_SIZE.width, PANEL_SIZE.height]}
      blocksTouches={false}
    >
      <StateController name="ctrl" states={['upgradable', 'maxLevel']} />
      <Image name="img_panel" src={panel()} size={[PANEL_SIZE.width, PANEL_SIZE.height + 8]} />
      <TitleRibbon text="装备强化" position={[(PANEL_SIZE.width - 280) / 2, -34]} width={280} />
      <Instance name="com_equip" is="Common/C_EquipBox" position={[46, 50]} />
      <Text
        name="txt_name"
        {...style.heading}
        fontSize={30}
        position={[166, 66]}
        size={[400, 60]}
        autoSize="shrink"
      />
      <Level level="curr" x={46} />
      <Image
        name="img_arrow"
        src={nextArrow()}
        position={[286, 222]}
        size={[40, 40]}
        show={VISIBLE_IF_UPGRADABLE}
      />
      <Level level="next" x={326} show={VISIBLE_IF_UPGRADABLE} />
      <Heading text="强化消耗" position={[46, 328]} width={520} show={VISIBLE_IF_UPGRADABLE} />
      <Cost index={1} x={46} />
      <Cost index={2} x={326} />
      <Text
        name="txt_max"
        text="已达最高等级"
        {...style.heading}
        color={color.positive}
        align="center"
        position={[306, 212]}
        size={[280, 60]}
        show={{ ctrl: ['maxLevel'] }}
      />
      <Instance name="btn_onekey" is="Common/C_ButtonP2" title="一键强化" position={[66, 504]} />
      <Instance
        name="btn_smithing"
        is="Common/C_ButtonP1"
        title="强化"
        position={[346, 504]}
        show={VISIBLE_IF_UPGRADABLE}
      />
    </Component>
    <Component name="EquipSmithingMain" id="g7g30" size={[640, 1136]} blocksTouches={false}>
      <Image name="img_bg" src={panel()} position={[14, 84]} size={[612, 152]} constraints="middle-middle" />
      <List
        name="list_equip"
        item="SmithingEquipItem"
        layout="row"
        selection="single"
        align="center"
        position={[30, 109]}
        size={[580, ITEM_SIZE.height]}
        constraints="middle-middle"
      />
      <Instance name="comp_info" is="SmithingEquipInfo" position={[14, 290]} constraints="middle-middle" />
    </Component>
  </Package>
);
