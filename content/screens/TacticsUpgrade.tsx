// Details of a tactic: effects, team slot, and the upgrade or its sources.

import {
  Component,
  DynamicImage,
  Group,
  Image,
  Instance,
  List,
  Package,
  StateController,
  Text,
} from '#screen/elements';
import type { Vec2 } from '../../src/engine/ui/format';
import { icon, tag } from '../uiKit/badges';
import { ProgressBar } from '../uiKit/bars';
import { InsetPanel, LightPanel, PopupPanel } from '../uiKit/components';
import { style } from '../uiKit/text';
import { PropertyTag, TacticLevelInfo, TacticsCell, TaskItems } from './hero/tactics';

const ROW_WIDTH = 520;
/** How a tactic is unlocked. Each type has its own list. */
const TASK_TYPES = ['event', 'tasks'];
const VISIBLE_IF_LOCKED = { skill_state: ['locked'] };
const VISIBLE_IF_UNLOCKED = { skill_state: ['unlocked'] };
const VISIBLE_IF_UPGRADABLE = { level_state: ['upgradable'] };
/** The buttons move up at the highest level, because there is no next one to show. */
const BUTTONS_Y = { upgradable: 556, maxLevel: 334 };
const deployButtonPosition = {
  position: [70, BUTTONS_Y.upgradable] satisfies Vec2,
  stateChanges: { level_state: { maxLevel: { position: [70, BUTTONS_Y.maxLevel] satisfies Vec2 } } },
};

export default (
  <Package name="TacticsUpgrade" id="r1enbdsf">
    <TacticsCell name="TacticsItem" id="hxlkl" />
    <PropertyTag name="TacticsTitleItem" id="hxlk1f" />
    <TacticLevelInfo name="TacticsInfoItem" id="hxlk1e" size={[ROW_WIDTH, 126]} />
    {/* Defines TacticsTaskItem1 and TacticsTaskItem2, the rows of the lists below. */}
    <TaskItems prefix="Tactics" ids={['hxlk5', 'hxlka']} width={500} />
    <ProgressBar name="ProficiencyBar" size={[ROW_WIDTH - 100, 28]} color="blue" title="valueAndMax" />

    <Component name="TacticsUpgradeMain" id="hxlk0" size={[588, 690]}>
      <StateController name="task_type" states={TASK_TYPES} />
      <StateController name="skill_state" states={['locked', 'unlocked']} />
      <StateController name="level_state" states={['upgradable', 'maxLevel']} />
      <PopupPanel size={[588, 690]} constraints="height" />
      {/* The state `detail` hides the name of the tactic. */}
      <Instance
        name="sp_skill"
        is="TacticsItem"
        position={[34, 50]}
        set={{ ctrl_loc: 'detail' }}
        touchable={false}
      />
      <DynamicImage name="img_quality" position={[186, 62]} size={[104, 36]} fit="contain" />

      <Group name="gp_unlock" show={VISIBLE_IF_UNLOCKED}>
        {[0, 1, 2, 3].map((i) => (
          <Instance
            name={`title${i}`}
            is="TacticsTitleItem"
            position={[308 + (i % 2) * 124, 62 + (i > 1 ? 48 : 0)]}
          />
        ))}
        <Instance name="info0" is="TacticsInfoItem" position={[34, 188]} texts={{ txt_title: '当前效果' }} />
        <Instance
          name="info1"
          is="TacticsInfoItem"
          position={[34, 322]}
          texts={{ txt_title: '下一级' }}
          show={VISIBLE_IF_UPGRADABLE}
        />
        <Text
          name="txt_proficiency"
          text="熟练度"
          {...style.attribute}
          position={[38, 462]}
          size={[96, 34]}
          show={VISIBLE_IF_UPGRADABLE}
        />
        <Instance
          name="bar"
          is="ProficiencyBar"
          position={[134, 464]}
          size={[ROW_WIDTH - 100, 28]}
          show={VISIBLE_IF_UPGRADABLE}
        />
        {/* Both buttons are at the same position: one adds the tactic to the team, the other one removes it. */}
        <Instance name="btn_down" is="Common/C_ButtonP2" title="卸下" {...deployButtonPosition} />
        <Instance name="btn_up" is="Common/C_ButtonP1" title="上阵" {...deployButtonPosition} />
        <Instance
          name="btn_upgrade"
          is="Common/C_ButtonP4"
          title="升级"
          position={[318, BUTTONS_Y.upgradable]}
          show={VISIBLE_IF_UPGRADABLE}
        />
        <Image
          name="img_maxLv"
          src={tag('已满级', 'confirm', 27)}
          position={[366, BUTTONS_Y.maxLevel + 14]}
          show={{ level_state: ['maxLevel'] }}
        />
      </Group>

      <Group name="gp_lock" show={VISIBLE_IF_LOCKED}>
        <LightPanel position={[184, 106]} size={[370, 104]} />
        <Text
          name="txt_desc"
          {...style.body}
          fontSize={19}
          leading={5}
          position={[200, 112]}
          size={[340, 88]}
          valign="middle"
          autoSize="shrink"
        />
        <Text text="满级效果" {...style.attribute} position={[300, 70]} size={[150, 30]} />
        <Image name="img_cd" src={icon('stopwatch', 24)} position={[470, 72]} />
        <Text name="txt_cd" {...style.bodySecondary} position={[500, 73]} size={[54, 26]} />
        <Text
          name="txt_name"
          {...style.heading}
          align="center"
          position={[34, 226]}
          size={[ROW_WIDTH, 36]}
          autoSize="shrink"
        />
        <InsetPanel position={[34, 270]} size={[ROW_WIDTH, 380]} constraints="height" />
        {TASK_TYPES.map((type, i) => (
          <List
            name={`list${i + 1}`}
            item={`TacticsTaskItem${i + 1}`}
            layout="column"
            gap={[0, 2]}
            scroll="vertical"
            position={[44, 280]}
            size={[500, 360]}
            constraints="height"
            show={{ task_type: [type] }}
          />
        ))}
      </Group>
    </Component>
  </Package>
);
