// Monsters and rewards of a level.

import {
  Component,
  DynamicImage,
  Image,
  Instance,
  List,
  type ListProps,
  Package,
  StateController,
  Text,
} from '#screen/elements';
import { tag } from '../uiKit/badges';
import { Heading, InlinePopupPanel, InsetPanel } from '../uiKit/components';
import { style } from '../uiKit/text';

const WIDTH = 588;
const HEIGHT = 810;
const row: Pick<ListProps, 'layout' | 'gap' | 'align' | 'scroll'> = {
  layout: 'row',
  gap: [8, 0],
  align: 'center',
  scroll: 'horizontal',
};

export default (
  <Package name="LevelInfo" id="42pqyo61">
    {/* Monster, and below it the career that counters it. */}
    <Component name="LevelInfoEnemy" id="ns0w1" size={[100, 142]}>
      <StateController name="rank" states={['common', 'leader', 'boss']} />
      <Instance name="comp_monster" is="Common/C_MonsterBox" />
      <Image
        name="img_leader"
        src={tag('主力', 'secondary')}
        position={[22, 78]}
        touchable={false}
        show={{ rank: ['leader'] }}
      />
      <Image
        name="img_boss"
        src={tag('首领')}
        position={[22, 78]}
        touchable={false}
        show={{ rank: ['boss'] }}
      />
      <DynamicImage
        name="img_counterCareer"
        position={[2, 108]}
        size={[34, 34]}
        fit="contain"
        touchable={false}
      />
      <Text
        name="txt_counterCareer"
        {...style.attribute}
        fontSize={20}
        position={[38, 110]}
        size={[64, 30]}
      />
    </Component>
    <Component name="LevelInfoMain" id="ns0w0" size={[WIDTH, HEIGHT]}>
      <InlinePopupPanel title="关卡信息" size={[WIDTH, HEIGHT]} />
      <DynamicImage name="img_bg" position={[34, 46]} size={[520, 198]} fit="fill" />
      <Heading text="敌人与克制他们的职业" position={[34, 258]} width={520} />
      <InsetPanel position={[34, 296]} size={[520, 164]} />
      <List
        name="list_enemy"
        item="LevelInfoEnemy"
        {...row}
        gap={[12, 0]}
        padding={[10, 0, 0, 6]}
        position={[44, 302]}
        size={[500, 154]}
      />
      <Heading text="通关奖励" position={[34, 474]} width={520} />
      <InsetPanel position={[34, 512]} size={[520, 132]} />
      <List name="list_reward" item="Common/C_ItemB" {...row} position={[44, 528]} size={[500, 110]} />
      <Instance name="btn_helper" is="Common/C_ButtonP2" title="通关攻略" position={[194, 682]} />
    </Component>
  </Package>
);
