// The cards around one card of a battle: what comes before it, what comes after it, and which one it shuts out.

import {
  Component,
  Controller,
  Graph,
  Group,
  Image,
  List,
  type ListProps,
  Package,
  Text,
  Use,
} from '#screen/elements';
import type { XY } from '../../src/engine/ui/format';
import { draw, INK, picture } from '../art/svg';
import { CARD_SHADE, cardShade, icon, tag } from '../kit/marks';
import { Ribbon } from '../kit/parts';
import { style } from '../kit/text';
import { BackButton, MenuBackground, MenuBottom } from './common/menu';
import { RedPoint } from './common/parts';

const CARD: XY = [185, 356];
const GAP = 28;
const SCALE = CARD[0] / 198;
const MIDDLE = 320;
/** Below the title, above the way back. */
const TOP = 84;
const VIEW = 1036 - TOP;

const FRONT_Y = 70;
const OWN_Y = 566;
const NEXT_Y = 1118;
/** Where no other card comes before the own one, it moves up so far, with all that is below it. */
const UP = 526;
const moved = ([x, y]: XY) => ({ at: [x, y] as XY, pages: { ctrl: { 0: { at: [x, y - UP] as XY } } } });

/** Lines between one card and the row of up to three others. */
function branches(count: number, height: number, down: boolean) {
  const width = 3 * CARD[0] + 2 * GAP;
  const step = CARD[0] + GAP;
  const ends = Array.from({ length: count }, (_, i) => width / 2 + (i - (count - 1) / 2) * step);
  const [own, row, bend] = down ? [0, height, height / 2] : [height, 0, height / 2];
  const path = ends.map((x) => `M${width / 2} ${own} V${bend} H${x} V${row}`).join('');
  const tips = (down ? ends : [width / 2]).map(
    (x) => `M${x - 15} ${height - 22} L${x} ${height - 4} L${x + 15} ${height - 22}`,
  );
  const line = (color: string, wide: number): string =>
    `<path d="${path}${tips.join('')}" fill="none" stroke="${color}" stroke-width="${wide}" stroke-linejoin="round" stroke-linecap="round"/>`;
  return picture(
    width,
    height,
    draw(() => line(INK, 16) + line('#ffc94a', 8)),
  );
}
const BRANCH_X = MIDDLE - (3 * CARD[0] + 2 * GAP) / 2;

const row = (name: string, y: number, more: Partial<ListProps> = {}) => (
  <List
    name={name}
    item="BattleRogueSkillTreeItem"
    layout="row"
    gap={[GAP, 0]}
    pivot={[0.5, 0]}
    anchor
    size={CARD}
    touchable={false}
    {...moved([MIDDLE, y])}
    {...more}
  />
);

export default (
  <Package name="BattleRogueSkillTree" id="kl5zlrnj">
    <Component name="BattleRogueSkillTreeItem" id="9cam2" size={CARD} button={{ downValue: 0.97 }}>
      <Controller name="ctrl" pages={['unknown', 'picked']} />
      <Controller name="ctrl_type" pages={['own', 'front', 'excluded', 'next']} />
      <Use name="sp_item" is="BattleUI/BattleRoguelikeItem" pivot={[0, 0]} scale={SCALE} touchable={false} />
      <Image
        name="img_dark"
        src={cardShade()}
        alpha={0.5}
        at={[CARD_SHADE.x * SCALE, CARD_SHADE.y * SCALE]}
        scale={SCALE}
        show={{ ctrl: [0], ctrl_type: [1, 2, 3] }}
        touchable={false}
      />
      <Image name="img_picked" src={tag('已选过', 'confirm', 20)} at={[50, -22]} show={{ ctrl: [1] }} />
      <Image
        name="img_unpicked"
        src={tag('未选过', 'off', 20)}
        at={[50, -22]}
        show={{ ctrl: [0], ctrl_type: [0, 1, 3] }}
      />
      <Image
        name="img_excluded"
        src={tag('互斥', 'danger', 20)}
        at={[60, -22]}
        show={{ ctrl: [0], ctrl_type: [2] }}
      />
      <RedPoint corner={[CARD[0], 6]} />
    </Component>

    <Component name="BattleRogueSkillTreeComp" id="9cam0" size={[640, 1136]} opaque={false}>
      <Controller name="ctrl" pages={4} />
      <Controller name="ctrlb" pages={4} />
      <Controller name="ctrlc" pages={['last', 'more']} />
      <Text
        name="txt_front"
        text="先要选过"
        {...style.tab}
        at={[170, 12]}
        size={[300, 36]}
        show={{ ctrl: [1, 2, 3] }}
      />
      {row('list1', FRONT_Y)}
      {[1, 2, 3].map((count) => (
        <Group name={`gp_${count}`} show={{ ctrl: [count] }}>
          <Image
            name={`img_from${count}`}
            src={branches(count, 90, false)}
            at={[BRANCH_X, FRONT_Y + CARD[1] + 12]}
          />
        </Group>
      ))}
      <Use
        name="sp_item"
        is="BattleRogueSkillTreeItem"
        pivot={[0.5, 0]}
        anchor
        scale={1.2}
        touchable={false}
        {...moved([MIDDLE, OWN_Y])}
      />
      <Graph
        name="sp_check"
        shape="none"
        size={[222, 427]}
        touchable={false}
        {...moved([MIDDLE - 111, OWN_Y])}
      />

      <Use name="comp_item" is="Common/C_ItemB" {...moved([52, OWN_Y + 140])} />
      <Text
        name="comp_item_tip"
        text={'首次选中\n可领奖励'}
        {...style.dense}
        leading={6}
        size={[180, 56]}
        {...moved([12, OWN_Y + 254])}
      />
      <Use
        name="red"
        is="Common/C_RedPoint"
        visible={false}
        touchable={false}
        {...moved([133, OWN_Y + 129])}
      />
      <Group name="gp_mutex">
        <Image name="img_mutex" src={icon('cross-mark', 44)} {...moved([516, OWN_Y + 4])} />
        <List
          name="list2"
          item="BattleRogueSkillTreeItem"
          layout="row"
          gap={[GAP, 0]}
          size={CARD}
          scale={0.88}
          touchable={false}
          {...moved([456, OWN_Y + 66])}
        />
      </Group>

      {[1, 2, 3].map((count) => (
        <Group name={`gp_b_${count}`} show={{ ctrlb: [count] }}>
          <Image
            name={`img_to${count}`}
            src={branches(count, 90, true)}
            {...moved([BRANCH_X, NEXT_Y - 104])}
          />
        </Group>
      ))}
      {row('list3', NEXT_Y, { show: { ctrlc: [1] } })}
    </Component>

    <BackButton />
    {/* Code makes it as high as the cards need. */}
    <Component name="TreeGround" size={[640, VIEW]} opaque={false}>
      <Use name="comp" is="BattleRogueSkillTreeComp" />
    </Component>
    <Component name="TreeView" size={[640, VIEW]} scroll="vertical">
      <Use name="sp_ground" is="TreeGround" />
    </Component>
    <Component name="BattleRogueSkillTreeMain" id="ppbva" size={[640, 1136]}>
      <MenuBackground />
      <Use name="sp_tree" is="TreeView" at={[0, TOP]} follow="height" />
      <Ribbon text="战技进阶" at={[180, 12]} width={280} />
      <MenuBottom />
      <Use name="gp_close" is="BackButton" at={[16, 1050]} follow="bottom-bottom" />
    </Component>
  </Package>
);
