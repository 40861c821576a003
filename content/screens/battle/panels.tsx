// Dialogs that pause the battle: the pause menu and the battle information.

import {
  Component,
  DynamicImage,
  Group,
  Image,
  Instance,
  List,
  RichText,
  StateController,
  Text,
} from '#screen/elements';
import { icon, tag } from '../../uiKit/badges';
import { ProgressBar } from '../../uiKit/bars';
import { SquareButton, TabButton } from '../../uiKit/buttons';
import { InsetPanel, LightPanel, PopupPanel } from '../../uiKit/components';
import { color } from '../../uiKit/palette';
import { lightPanel } from '../../uiKit/panels';
import { style } from '../../uiKit/text';
import { ItemRow, NoPickedCards, NotificationBadge, StageBackdrop } from '../common/components';
import { LevelRecord } from '../common/levelRecord';
import { TITLE_FONT } from './components';

const backdrop = (
  <Component name="Backdrop" size={[640, 1136]}>
    <StageBackdrop />
  </Component>
);

const pausePanel = (
  <Component name="BattlePauseMain" id="xjw75k" size={[640, 1136]}>
    {/* Only one state so far. */}
    <StateController name="cntlr_quit" states={['panel']} />
    <StateController name="ctrl_type" states={['reward', 'damage', 'skills']} />
    <Instance name="comp_mask" is="Backdrop" constraints={['width', 'height']} />
    <Group name="gp_con">
      <PopupPanel
        name="comp_bg"
        title="暂停"
        size={[588, 500]}
        position={[26, 300]}
        constraints="middle-middle"
      />
      <DynamicImage
        name="loader_titleBg"
        position={[160, 352]}
        size={[320, 56]}
        fit="fill"
        constraints="middle-middle"
      />
      <Text
        name="txt_copy"
        font={TITLE_FONT}
        fontSize={36}
        align="center"
        valign="middle"
        position={[160, 360]}
        size={[320, 36]}
        constraints="middle-middle"
      />
      {/* Backgrounds of the texts ("wenzidi"). */}
      <DynamicImage
        name="loader_wenzidi"
        position={[66, 420]}
        size={[508, 50]}
        fit="fill"
        constraints="middle-middle"
      />
      <Image name="img_progress" src={icon('castle', 36)} position={[218, 426]} constraints="middle-middle" />
      <Text
        name="txt_progress"
        {...style.heading}
        color={color.accent}
        align="left"
        position={[262, 420]}
        size={[250, 48]}
        constraints="middle-middle"
      />
      {/* Hidden background of a small heading ("xiaobiaoti"). */}
      <DynamicImage
        name="loader_xiaobiaoti"
        visible={false}
        position={[66, 480]}
        size={[508, 40]}
        fit="fill"
      />
      <DynamicImage
        name="loader_wenzidi2"
        position={[66, 524]}
        size={[508, 138]}
        fit="fill"
        constraints="middle-middle"
      />
      <Instance
        name="btn_quit"
        is="Common/C_ButtonP3"
        title="退出战斗"
        position={[76, 692]}
        constraints="middle-middle"
      />
      <Instance
        name="btn_goOn"
        is="Common/C_ButtonP1"
        title="继续战斗"
        position={[364, 692]}
        constraints="middle-middle"
      />
    </Group>
    <Group name="gp_reward" show={{ ctrl_type: ['reward'] }}>
      <Text
        name="txt_reward"
        text="当前奖励"
        {...style.heading}
        align="center"
        position={[66, 482]}
        size={[508, 36]}
        constraints="middle-middle"
      />
      <ItemRow
        name="list_item"
        gap={8}
        position={[78, 542]}
        size={[484, 108]}
        isScrollable
        constraints="middle-middle"
      />
    </Group>
    {/* Hidden, because the battle helper shows the battle statistics. */}
    <Group name="gp_hurt" visible={false}>
      <Instance name="btn_hurt" is="Common/C_ButtonP9" title="伤害" position={[76, 640]} />
      <List name="list_hurt" item="BattleHurtItem" layout="column" position={[66, 524]} size={[508, 138]} />
      <List name="list_hero" item="Common/C_HeroBox" layout="row" position={[66, 524]} size={[508, 138]} />
    </Group>
    <Group name="gp_skill" visible={false}>
      <Instance name="btn_skill" is="Common/C_ButtonP9" title="技能" position={[434, 640]} />
      <List
        name="list_skill"
        item="BattleRogueItem"
        layout="flowRow"
        position={[66, 524]}
        size={[508, 138]}
      />
      <List
        name="list_monster"
        item="Common/C_MonsterBox"
        layout="row"
        position={[66, 524]}
        size={[508, 138]}
      />
    </Group>
    {/* Unused so far. */}
    <Group name="gp_confirm" visible={false}>
      <Instance name="gp_confirmmask" is="Backdrop" constraints={['width', 'height']} />
      <Instance name="comp_title" is="Common/C_Title" position={[154, 420]} constraints="middle-middle" />
    </Group>
    {/* Details of a card. Unused so far. */}
    <Group name="gu_rogue" visible={false}>
      <Instance name="rogue" is="BattleRoguelikeItem" position={[221, 380]} constraints="middle-middle" />
    </Group>
  </Component>
);

const ROW_WIDTH = 508;

/** Rows of the battle helper, a panel with enemies, cards, damage and strategies. */
const battleHelperRows = [
  /** Monster of the level, with its abilities. */
  <Component name="BattleMonsterItem" id="xnxs8b" size={[ROW_WIDTH, 112]}>
    <LightPanel position={[0, 0]} size={[ROW_WIDTH, 108]} />
    <Instance name="comp_monster" is="Common/C_MonsterBox" position={[10, 10]} scale={0.88} />
    <Text name="txt_name" {...style.heading} position={[112, 8]} size={[384, 32]} autoSize="shrink" />
    <Text
      name="txt_desc"
      {...style.bodySecondary}
      leading={4}
      position={[112, 42]}
      size={[384, 58]}
      autoSize="shrink"
    />
  </Component>,

  <ProgressBar name="DamagePercentBar" size={[230, 26]} color="gold" title="percent" fontSize={19} />,
  <Component name="HurtNumber" size={[110, 30]} blocksTouches={false}>
    <Text name="txt_num" {...style.attribute} align="right" size={[110, 30]} autoSize="shrink" />
  </Component>,
  /** Damage of a hero, and its share of the total damage. */
  <Component name="BattleHurtItem" id="s1qd6i" size={[ROW_WIDTH, 76]}>
    <LightPanel position={[0, 0]} size={[ROW_WIDTH, 72]} />
    <DynamicImage name="img_rank" position={[8, 17]} size={[38, 38]} />
    <Instance name="sp_item" is="Common/C_ItemB" position={[50, 5]} scale={0.6} touchable={false} />
    <Text name="txt_name" {...style.attribute} position={[124, 4]} size={[280, 30]} autoSize="shrink" />
    <Text
      name="txt_hurt"
      text="伤害"
      {...style.bodySecondary}
      align="right"
      position={[430, 7]}
      size={[64, 26]}
    />
    <Instance name="bar" is="DamagePercentBar" position={[124, 38]} size={[230, 26]} value={0} />
    <Instance name="comp_hurt" is="HurtNumber" position={[384, 36]} />
  </Component>,

  <Component name="BattleRogueItem" id="m22u6s" size={[150, 34]}>
    <Text name="txt_skillname" {...style.attribute} fontSize={20} size={[150, 34]} autoSize="shrink" />
  </Component>,
  <Component name="BattleRogueItem2" id="hbnk8l" size={[ROW_WIDTH - 40, 66]}>
    <Image name="img_line" src={lightPanel()} size={[ROW_WIDTH - 40, 65]} />
    <Text
      name="txt_skillname"
      {...style.attribute}
      color={color.accent}
      position={[12, 4]}
      size={[134, 52]}
      autoSize="shrink"
    />
    <RichText
      name="txt_skilldes"
      {...style.bodySecondary}
      color={color.text}
      leading={3}
      valign="middle"
      position={[152, 5]}
      size={[ROW_WIDTH - 204, 52]}
      autoSize="shrink"
    />
  </Component>,
  /** Cards of one career, by name only. */
  <Component name="BattleSkillItem" id="s1qd6k" size={[ROW_WIDTH, 58]}>
    <Instance name="title_job" is="JobTitle" position={[0, 0]} />
    <List
      name="list"
      item="BattleRogueItem"
      layout="flowRow"
      gap={[8, 0]}
      position={[20, 40]}
      size={[ROW_WIDTH - 40, 100]}
    />
  </Component>,
  <Component name="JobTitle" size={[120, 36]} blocksTouches={false}>
    <DynamicImage name="img_title" size={[120, 36]} fit="contain" />
  </Component>,

  <SquareButton name="ExpandButton" kind="secondary" size={44} symbol="plus" />,
  <SquareButton name="CollapseButton" kind="secondary" size={44} symbol="minus" />,
  /** Cards of one career. `panels.ts` in `src/game/battle/hud` sets the height when players expand the row. */
  <Component name="BattleRogueSkillItem" id="hbnk8g" size={[ROW_WIDTH, 131]}>
    <StateController name="ctrl" states={['collapsed', 'expanded']} />
    <Image name="img_bg" src={lightPanel()} position={[0, 20]} size={[ROW_WIDTH, 107]} constraints="height" />
    <DynamicImage name="loader_titleBg" size={[ROW_WIDTH, 54]} fit="fill" />
    <DynamicImage name="img_icon" position={[6, -6]} size={[60, 60]} fit="contain" />
    <DynamicImage name="img_title" position={[70, 7]} size={[140, 40]} fit="contain" align="left" />
    <Instance name="btn_skill" is="ShowSkillsButton" title="战技" position={[318, 1]} />
    <Instance
      name="btn_down"
      is="ExpandButton"
      position={[454, 3]}
      stateLink={{ controller: 'ctrl', state: 'expanded' }}
      show={{ ctrl: ['collapsed'] }}
    />
    <Instance
      name="btn_up"
      is="CollapseButton"
      position={[454, 3]}
      stateLink={{ controller: 'ctrl', state: 'collapsed' }}
      show={{ ctrl: ['expanded'] }}
    />
    <Group name="gp_skill">
      <List
        name="list"
        item="BattleRogueItem2"
        layout="column"
        gap={[0, 4]}
        scroll="vertical"
        position={[20, 58]}
        size={[ROW_WIDTH - 40, 66]}
        constraints="height"
      />
    </Group>
  </Component>,
  <Component name="ShowSkillsButton" size={[126, 52]} button>
    <Image name="img_button" src={tag('查看', 'primary', 22)} position={[30, 8]} />
    <NotificationBadge corner={[104, 6]} />
  </Component>,

  <LevelRecord name="BattleStrategyItem" id="6c6h93" width={ROW_WIDTH} />,
];

const PANEL_Y = 148;
const LIST_LAYOUT = {
  position: [66, PANEL_Y + 124] satisfies [number, number],
  size: [ROW_WIDTH, 640] satisfies [number, number],
};
/** Tabs from left to right, with the state of `tab_ctrl` that each one selects. */
const TABS = [
  { name: 'btn_tab1', state: 'monsters', text: '敌人' },
  { name: 'btn_tab2', state: 'skills', text: '技能' },
  { name: 'btn_tab0', state: 'damage', text: '伤害' },
  { name: 'btn_strategy', state: 'strategy', text: '攻略' },
];

const battleHelperPanel = (
  <Component name="BattleHelperMain" id="xnxs7x" size={[640, 1136]}>
    <StateController name="tab_ctrl" states={['damage', 'monsters', 'skills', 'strategy']} selected={1} />
    <Instance name="comp_mask" is="Backdrop" constraints={['width', 'height']} />
    <PopupPanel
      name="comp_panel"
      title="战斗助手"
      size={[588, 820]}
      position={[26, PANEL_Y]}
      constraints="middle-middle"
    />
    <Instance
      name="btn_help"
      is="Common/ButtonHelp"
      position={[42, PANEL_Y - 18]}
      constraints="middle-middle"
    />
    {TABS.map(({ name, state, text }, i) => (
      <Instance
        name={name}
        is="BattleHelperTab"
        title={text}
        position={[60 + i * 132, PANEL_Y + 46]}
        stateLink={{ controller: 'tab_ctrl', state }}
        constraints="middle-middle"
      />
    ))}
    <InsetPanel position={[56, PANEL_Y + 112]} size={[528, 664]} constraints="middle-middle" />
    <Group name="gp_hero" show={{ tab_ctrl: ['damage'] }}>
      <List
        name="list_hurt"
        item="BattleHurtItem"
        layout="column"
        scroll="vertical"
        gap={[0, 4]}
        {...LIST_LAYOUT}
        constraints="middle-middle"
      />
    </Group>
    <Group name="gp_monster" show={{ tab_ctrl: ['monsters'] }}>
      <List
        name="list_monster"
        item="BattleMonsterItem"
        layout="column"
        scroll="vertical"
        gap={[0, 4]}
        {...LIST_LAYOUT}
        constraints="middle-middle"
      />
    </Group>
    <Group name="gp_skill" show={{ tab_ctrl: ['skills'] }}>
      <List
        name="list_skill"
        item="BattleRogueSkillItem"
        layout="column"
        scroll="vertical"
        gap={[0, 10]}
        {...LIST_LAYOUT}
        constraints="middle-middle"
      />
      <NoPickedCards position={[66, PANEL_Y + 400]} size={[ROW_WIDTH, 40]} constraints="middle-middle" />
    </Group>
    {/* How other players won the level. */}
    <Group name="gp_strategy" show={{ tab_ctrl: ['strategy'] }}>
      <Instance
        name="sp_strategy0"
        is="BattleStrategyItem"
        position={[66, PANEL_Y + 126]}
        constraints="middle-middle"
      />
      <Instance
        name="sp_strategy1"
        is="BattleStrategyItem"
        set={{ cntr_type: 'weakest' }}
        position={[66, PANEL_Y + 396]}
        constraints="middle-middle"
      />
    </Group>
  </Component>
);

export const panels = [
  backdrop,
  <TabButton name="BattleHelperTab" width={126} />,
  pausePanel,
  battleHelperRows,
  battleHelperPanel,
];
