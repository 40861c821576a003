// All tactics: the team's at the top, the others below, and details of the selected one.

import {
  Component,
  DynamicImage,
  Group,
  Image,
  Instance,
  List,
  Package,
  Shape,
  StateController,
  Text,
} from '#screen/elements';
import { tag } from '../uiKit/badges';
import { BUTTON_SHADOW_HEIGHT, buttonBackground } from '../uiKit/buttonImages';
import { InsetPanel, LightPanel, TitleRibbon } from '../uiKit/components';
import { panel } from '../uiKit/panels';
import { style } from '../uiKit/text';
import { BackButton, MenuBackground } from './common/menu';
import { PropertyTag, TacticLevelInfo, TacticsCell, TaskItems } from './hero/tactics';

const ROW_WIDTH = 552;
const PANEL_TOP = 606;
/** Stays centred on tall screens. */
const PINNED_TO_CENTER = 'middle-middle';
/** How a tactic is unlocked. Each type has its own list. */
const TASK_TYPES = ['event', 'tasks'];
const VISIBLE_IF_LOCKED = { skill_state: ['locked'] };
const VISIBLE_IF_UNLOCKED = { skill_state: ['unlocked'] };
const VISIBLE_IF_UPGRADABLE = { level_state: ['upgradable'] };
const LEVEL_INFO_HEIGHT = 162;

export default (
  <Package name="HeroTactics" id="4wrcwha6">
    <TacticsCell name="HeroTacticsItem" id="hsm312" />
    <PropertyTag name="HeroTacticsTitleItem" id="hsm31s" />
    <TacticLevelInfo name="HeroTacticsInfoItem" id="hsm31t" size={[ROW_WIDTH / 2 - 4, LEVEL_INFO_HEIGHT]} />
    <TaskItems prefix="HeroTactics" ids={['hsm3h', 'hsm3i']} width={ROW_WIDTH - 20} />
    <BackButton />
    <Component name="HeroTacticsButton" id="hsm31a" size={[200, 64]} button>
      <Image
        name="img_button"
        src={buttonBackground('primary', 64)}
        size={[200, 64 + BUTTON_SHADOW_HEIGHT]}
      />
      <Text name="title" text="升级" {...style.button('primary', 64)} position={[14, -3]} size={[100, 64]} />
      <DynamicImage name="cost_icon" position={[104, 14]} size={[34, 34]} fit="contain" />
      <Text
        name="txt_num"
        {...style.hudGold}
        align="left"
        position={[118, 0]}
        size={[72, 58]}
        autoSize="shrink"
      />
    </Component>

    <Component name="HeroTacticsMain" id="hsm30" size={[640, 1136]}>
      <StateController name="task_type" states={TASK_TYPES} />
      <StateController name="skill_state" states={['locked', 'unlocked']} />
      <StateController name="level_state" states={['upgradable', 'maxLevel']} />
      <MenuBackground name="img_bg" />
      <TitleRibbon text="战术" position={[180, 24]} width={280} />
      <Group name="gp_body" constraints={PINNED_TO_CENTER}>
        <List
          name="list_skill"
          item="HeroTacticsItem"
          layout="flowRow"
          perLine={4}
          gap={[8, 4]}
          scroll="vertical"
          padding={[6, 0, 0, 0]}
          position={[24, 268]}
          size={[592, 330]}
        />
        <Image name="img_panel" src={panel()} position={[12, PANEL_TOP]} size={[616, 430]} />
        <Instance
          name="sp_skill"
          is="HeroTacticsItem"
          position={[36, PANEL_TOP + 22]}
          set={{ ctrl_loc: 'detail' }}
          touchable={false}
        />
        <DynamicImage name="img_quality" position={[190, PANEL_TOP + 34]} size={[104, 36]} fit="contain" />

        <Group name="gp_unlock" show={VISIBLE_IF_UNLOCKED}>
          {[0, 1, 2, 3].map((i) => (
            <Instance
              name={`title${i}`}
              is="HeroTacticsTitleItem"
              position={[326 + (i % 2) * 128, PANEL_TOP + 32 + (i > 1 ? 50 : 0)]}
            />
          ))}
          <Instance
            name="info0"
            is="HeroTacticsInfoItem"
            position={[44, PANEL_TOP + 154]}
            size={[ROW_WIDTH / 2 - 4, LEVEL_INFO_HEIGHT]}
            texts={{ txt_title: '当前效果' }}
            stateChanges={{ level_state: { maxLevel: { size: [ROW_WIDTH, LEVEL_INFO_HEIGHT] } } }}
          />
          <Instance
            name="info1"
            is="HeroTacticsInfoItem"
            position={[44 + ROW_WIDTH / 2 + 4, PANEL_TOP + 154]}
            texts={{ txt_title: '下一级' }}
            show={VISIBLE_IF_UPGRADABLE}
          />
          {/* Both buttons are at the same position: one adds the tactic to the team, the other one removes it. */}
          <Instance name="btn_down" is="Common/C_ButtonP2" title="卸下" position={[84, PANEL_TOP + 322]} />
          <Instance name="btn_up" is="Common/C_ButtonP1" title="上阵" position={[84, PANEL_TOP + 322]} />
          <Instance
            name="btn_upgrade"
            is="HeroTacticsButton"
            position={[356, PANEL_TOP + 322]}
            show={VISIBLE_IF_UPGRADABLE}
          />
          <Image
            name="img_maxLv"
            src={tag('已满级', 'confirm', 27)}
            position={[404, PANEL_TOP + 334]}
            show={{ level_state: ['maxLevel'] }}
          />
        </Group>

        <Group name="gp_lock" show={VISIBLE_IF_LOCKED}>
          <LightPanel position={[190, PANEL_TOP + 76]} size={[406, 84]} />
          <Text text="满级效果" {...style.attribute} position={[374, PANEL_TOP + 38]} size={[120, 30]} />
          <DynamicImage name="img_action" position={[306, PANEL_TOP + 38]} size={[56, 30]} fit="none" />
          <Text
            name="txt_cd"
            {...style.bodySecondary}
            align="right"
            position={[400, PANEL_TOP + 40]}
            size={[190, 26]}
          />
          <Text
            name="txt_desc"
            {...style.body}
            fontSize={19}
            leading={5}
            valign="middle"
            position={[206, PANEL_TOP + 82]}
            size={[376, 68]}
            autoSize="shrink"
          />
          <Text
            name="txt_name"
            {...style.heading}
            align="center"
            position={[44, PANEL_TOP + 172]}
            size={[ROW_WIDTH, 34]}
            autoSize="shrink"
          />
          <InsetPanel position={[44, PANEL_TOP + 208]} size={[ROW_WIDTH, 178]} />
          {TASK_TYPES.map((type, i) => (
            <List
              name={`list${i + 1}`}
              item={`HeroTacticsTaskItem${i + 1}`}
              layout="column"
              gap={[0, 2]}
              scroll="vertical"
              position={[54, PANEL_TOP + 216]}
              size={[ROW_WIDTH - 20, 162]}
              show={{ task_type: [type] }}
            />
          ))}
        </Group>
      </Group>
      <Instance name="btn_close" is="BackButton" position={[16, 1050]} constraints="bottom-bottom" />

      {/* Dims everything but the team's slots while the player selects the tactic to replace. */}
      <Group name="gp_mask" visible={false}>
        <Shape
          name="sp_content"
          shape="rect"
          color="#180e38"
          alpha={0.72}
          position={[0, -300]}
          size={[640, 1736]}
        />
        <Text
          name="sp_contentTip"
          text="选择要换下的战术"
          {...style.ribbonIndigo}
          position={[60, 300]}
          size={[520, 50]}
          constraints={PINNED_TO_CENTER}
          touchable={false}
        />
      </Group>
      {[0, 1, 2].map((i) => (
        <Instance
          name={`sp_skill${i}`}
          is="HeroTacticsItem"
          position={[70 + i * 180, 104]}
          constraints={PINNED_TO_CENTER}
        />
      ))}
    </Component>
  </Package>
);
