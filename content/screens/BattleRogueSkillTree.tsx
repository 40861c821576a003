// Card tree: the cards that a battle card requires, unlocks and excludes.

import {
  Component,
  Group,
  Image,
  Instance,
  List,
  type ListProps,
  Package,
  Shape,
  StateController,
  Text,
} from '#screen/elements';
import type { Vec2 } from '../../src/engine/ui/format';
import { OUTLINE_COLOR, svgImage } from '../art/svg';
import { CARD_OVERLAY, cardOverlay, icon, tag } from '../uiKit/badges';
import { TitleRibbon } from '../uiKit/components';
import { style } from '../uiKit/text';
import { NotificationBadge } from './common/components';
import { BackButton, MenuBackground, MenuBottom } from './common/menu';

const CARD_SIZE: Vec2 = [185, 356];
const CARD_GAP = 28;
/** The shared card component is 198 px wide. */
const CARD_SCALE = CARD_SIZE[0] / 198;
const CENTER_X = 320;
/** Between the title and the back button. */
const TREE_TOP = 84;
const VIEW_HEIGHT = 1036 - TREE_TOP;

/** Top edges of the three rows: required cards, the card itself, and unlocked cards. */
const REQUIRED_Y = 70;
const CARD_Y = 566;
const UNLOCKED_Y = 1118;
/** Height of the row of required cards, which is omitted if there are none. */
const REQUIRED_ROW_HEIGHT = 526;
/** Position in the tree. Moves up if `ctrl`, the number of required cards, is 0. */
const treePosition = ([x, y]: Vec2) => ({
  position: [x, y] as Vec2,
  stateChanges: { ctrl: { 0: { position: [x, y - REQUIRED_ROW_HEIGHT] as Vec2 } } },
});

/** The lines between the rows are as wide as three cards. */
const BRANCH_WIDTH = 3 * CARD_SIZE[0] + 2 * CARD_GAP;
const BRANCH_X = CENTER_X - BRANCH_WIDTH / 2;
const BRANCH_HEIGHT = 90;

/**
 * Lines between the card in the centre and the row of cards above or below it. The arrows point down: from the required
 * cards above to the card, and from the card to those that it unlocks.
 */
function branchLines(count: number, row: 'above' | 'below') {
  const centerX = BRANCH_WIDTH / 2;
  const spacing = CARD_SIZE[0] + CARD_GAP;
  const rowXs = Array.from({ length: count }, (_, i) => centerX + (i - (count - 1) / 2) * spacing);
  const [cardY, rowY] = row === 'below' ? [0, BRANCH_HEIGHT] : [BRANCH_HEIGHT, 0];
  const path = rowXs.map((x) => `M${centerX} ${cardY} V${BRANCH_HEIGHT / 2} H${x} V${rowY}`).join('');
  const arrowXs = row === 'below' ? rowXs : [centerX];
  const arrowheads = arrowXs.map(
    (x) => `M${x - 15} ${BRANCH_HEIGHT - 22} L${x} ${BRANCH_HEIGHT - 4} L${x + 15} ${BRANCH_HEIGHT - 22}`,
  );
  const line = (color: string, lineWidth: number): string =>
    `<path d="${path}${arrowheads.join('')}" fill="none" stroke="${color}" stroke-width="${lineWidth}" stroke-linejoin="round" stroke-linecap="round"/>`;
  return svgImage(BRANCH_WIDTH, BRANCH_HEIGHT, line(OUTLINE_COLOR, 16) + line('#ffc94a', 8));
}

/** List of required or unlocked cards. It stays centred while code adapts its width to the number of cards. */
const createCardRow = (name: string, y: number, overrides: Partial<ListProps> = {}) => (
  <List
    name={name}
    item="BattleRogueSkillTreeItem"
    layout="row"
    gap={[CARD_GAP, 0]}
    pivot={[0.5, 0]}
    anchor
    size={CARD_SIZE}
    touchable={false}
    {...treePosition([CENTER_X, y])}
    {...overrides}
  />
);

export default (
  <Package name="BattleRogueSkillTree" id="kl5zlrnj">
    <Component
      name="BattleRogueSkillTreeItem"
      id="9cam2"
      size={CARD_SIZE}
      button={{ pressEffectValue: 0.97 }}
    >
      <StateController name="ctrl" states={['unknown', 'picked']} />
      {/* Relation to the card in the centre. */}
      <StateController name="ctrl_type" states={['current', 'required', 'excluded', 'next']} />
      <Instance
        name="sp_item"
        is="BattleUI/BattleRoguelikeItem"
        pivot={[0, 0]}
        scale={CARD_SCALE}
        touchable={false}
      />
      <Image
        name="img_overlay"
        src={cardOverlay()}
        alpha={0.5}
        position={[CARD_OVERLAY.x * CARD_SCALE, CARD_OVERLAY.y * CARD_SCALE]}
        scale={CARD_SCALE}
        show={{ ctrl: ['unknown'], ctrl_type: ['required', 'excluded', 'next'] }}
        touchable={false}
      />
      <Image
        name="img_picked"
        src={tag('已选过', 'confirm', 20)}
        position={[50, -22]}
        show={{ ctrl: ['picked'] }}
      />
      <Image
        name="img_unpicked"
        src={tag('未选过', 'off', 20)}
        position={[50, -22]}
        show={{ ctrl: ['unknown'], ctrl_type: ['current', 'required', 'next'] }}
      />
      <Image
        name="img_excluded"
        src={tag('互斥', 'danger', 20)}
        position={[60, -22]}
        show={{ ctrl: ['unknown'], ctrl_type: ['excluded'] }}
      />
      <NotificationBadge corner={[CARD_SIZE[0], 6]} />
    </Component>

    <Component name="BattleRogueSkillTreeComp" id="9cam0" size={[640, 1136]} blocksTouches={false}>
      {/* State of `ctrl`: number of required cards. State of `ctrlb`: number of unlocked cards. */}
      <StateController name="ctrl" states={4} />
      <StateController name="ctrlb" states={4} />
      <StateController name="ctrlc" states={['none', 'some']} />
      <Text
        name="txt_requirements"
        text="前置战技"
        {...style.tab}
        position={[170, 12]}
        size={[300, 36]}
        show={{ ctrl: [1, 2, 3] }}
      />
      {createCardRow('list1', REQUIRED_Y)}
      {[1, 2, 3].map((count) => (
        <Group name={`gp_${count}`} show={{ ctrl: [count] }}>
          <Image
            name={`img_from${count}`}
            src={branchLines(count, 'above')}
            position={[BRANCH_X, REQUIRED_Y + CARD_SIZE[1] + 12]}
          />
        </Group>
      ))}
      <Instance
        name="sp_item"
        is="BattleRogueSkillTreeItem"
        pivot={[0.5, 0]}
        anchor
        scale={1.2}
        touchable={false}
        {...treePosition([CENTER_X, CARD_Y])}
      />
      {/* Marks the area of the card in the centre, to which the code scrolls. */}
      <Shape
        name="sp_check"
        shape="none"
        size={[222, 427]}
        touchable={false}
        {...treePosition([CENTER_X - 111, CARD_Y])}
      />

      <Instance name="comp_item" is="Common/C_ItemB" {...treePosition([52, CARD_Y + 140])} />
      <Text
        name="comp_item_tip"
        text={'首次选中\n可领奖励'}
        {...style.caption}
        leading={6}
        size={[180, 56]}
        {...treePosition([12, CARD_Y + 254])}
      />
      <Instance
        name="red"
        is="Common/C_RedPoint"
        visible={false}
        touchable={false}
        {...treePosition([133, CARD_Y + 129])}
      />
      <Group name="gp_mutex">
        <Image name="img_mutex" src={icon('cross-mark', 44)} {...treePosition([516, CARD_Y + 4])} />
        <List
          name="list2"
          item="BattleRogueSkillTreeItem"
          layout="row"
          gap={[CARD_GAP, 0]}
          size={CARD_SIZE}
          scale={0.91}
          touchable={false}
          {...treePosition([454, CARD_Y + 66])}
        />
      </Group>

      {[1, 2, 3].map((count) => (
        <Group name={`gp_b_${count}`} show={{ ctrlb: [count] }}>
          <Image
            name={`img_to${count}`}
            src={branchLines(count, 'below')}
            {...treePosition([BRANCH_X, UNLOCKED_Y - 104])}
          />
        </Group>
      ))}
      {createCardRow('list3', UNLOCKED_Y, { show: { ctrlc: ['some'] } })}
    </Component>

    <BackButton />
    {/* `skillTree.ts` adapts the height to the cards. */}
    <Component name="TreeContent" size={[640, VIEW_HEIGHT]} blocksTouches={false}>
      <Instance name="comp" is="BattleRogueSkillTreeComp" />
    </Component>
    <Component name="TreeView" size={[640, VIEW_HEIGHT]} scroll="vertical">
      <Instance name="sp_content" is="TreeContent" />
    </Component>
    <Component name="BattleRogueSkillTreeMain" id="ppbva" size={[640, 1136]}>
      <MenuBackground />
      <Instance name="comp" is="TreeView" position={[0, TREE_TOP]} constraints="height" />
      <TitleRibbon text="战技进阶" position={[180, 12]} width={280} />
      <MenuBottom />
      <Instance name="gp_close" is="BackButton" position={[16, 1050]} constraints="bottom-bottom" />
    </Component>
  </Package>
);
