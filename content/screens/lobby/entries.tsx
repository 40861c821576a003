// Feature buttons on both sides of the lobby.

import {
  Component,
  DynamicImage,
  Group,
  Image,
  Instance,
  List,
  StateController,
  Text,
} from '#screen/elements';
import type { Vec2 } from '../../../src/engine/ui/format';
import { featureTile, SHORTCUT_NAME_SIZE } from '../../art/files/featureIcons';
import { svgImage } from '../../art/svg';
import { icon, star } from '../../uiKit/badges';
import { ProgressBar } from '../../uiKit/bars';
import { BitmapFont, DIGITS } from '../../uiKit/bitmapFont';
import { SquareButton, TOUCH_MARGIN } from '../../uiKit/buttons';
import { barFill, barTrack } from '../../uiKit/panels';
import { style } from '../../uiKit/text';
import { AnimationAnchor, NotificationBadge } from '../common/components';

const BUTTON_SIZE = 76;
/** Position of the notification badge. It is inside the button, because the list clips the rest. */
const BADGE_POSITION: Vec2 = [BUTTON_SIZE - 16, 14];
/** Code adapts the height to the number of buttons. Of more than four, the fifth is half visible. */
const LIST_SIZE: Vec2 = [BUTTON_SIZE, 4.5 * BUTTON_SIZE];

export const tile = (
  name: string,
  text: string,
  tileColor: 'blue' | 'green' | 'violet' = 'blue',
  nameSize?: number,
) => svgImage(BUTTON_SIZE, BUTTON_SIZE, featureTile({ icon: name, tileColor, nameSize }, text));

/** `SHORTCUT_WIDTH_PX` repeats the width, to place `comp_entryReward` next to the visible shortcuts. */
const SHORTCUT_SIZE: Vec2 = [70, 64];
const SHORTCUT_ICONS = {
  desktop: tile('mobile-phone', '桌面', 'blue', SHORTCUT_NAME_SIZE),
  share: tile('rocket', '分享', 'violet', SHORTCUT_NAME_SIZE),
  support: tile('headphone', '客服', 'green', SHORTCUT_NAME_SIZE),
};
const SHORTCUTS = [
  { name: 'btn_addDesktop', icon: SHORTCUT_ICONS.desktop },
  { name: 'btn_dailyShare', icon: SHORTCUT_ICONS.share },
  { name: 'btn_customer', icon: SHORTCUT_ICONS.support },
];

/** Lock over a feature that isn't unlocked yet. */
const Lock = () => <Image name="img_lock" src={icon('locked', 30)} position={[46, 28]} visible={false} />;

/** Size of the buttons that collapse and expand a bar. */
const TOGGLE_BUTTON_SIZE = 40;
const TOGGLE_BUTTONS = [
  { name: 'btn_collapse', component: 'CollapseButton' },
  { name: 'btn_expand', component: 'ExpandButton' },
];

const FeatureButtonList = () => (
  <List
    name="list_entry"
    item="LobbyDynamicEntry"
    layout="column"
    scroll="vertical"
    position={[0, BUTTON_SIZE]}
    size={LIST_SIZE}
  />
);

export const featureButtons = [
  <SquareButton name="CollapseButton" kind="secondary" size={TOGGLE_BUTTON_SIZE} symbol="minus" />,
  <SquareButton name="ExpandButton" kind="secondary" size={TOGGLE_BUTTON_SIZE} symbol="plus">
    <NotificationBadge corner={[TOGGLE_BUTTON_SIZE + 8, -2]} />
  </SquareButton>,
  <Component name="EntryButton" size={[BUTTON_SIZE, BUTTON_SIZE]} button>
    <DynamicImage
      name="icon"
      size={[BUTTON_SIZE, BUTTON_SIZE]}
      fit="contain"
      constraints={['width', 'height']}
    />
    <NotificationBadge corner={BADGE_POSITION} />
  </Component>,
  <Component name="LobbyDynamicEntry" id="sw3g5x" size={[BUTTON_SIZE, BUTTON_SIZE]}>
    <StateController name="c1" states={['plain', 'animated']} />
    <Instance name="btn_entry" is="EntryButton" constraints={['width', 'height']} />
    <AnimationAnchor name="gp_ani" position={[BUTTON_SIZE / 2, 30]} />
    <NotificationBadge name="comp_red" corner={BADGE_POSITION} />
    <Text
      name="txt_time"
      {...style.hudGold}
      fontSize={18}
      position={[1, 30]}
      size={[BUTTON_SIZE - 2, 24]}
      autoSize="shrink"
      singleLine
      visible={false}
    />
  </Component>,

  <Component
    name="LobbyLeftFunComp"
    id="f6lk4z"
    size={[BUTTON_SIZE, BUTTON_SIZE + LIST_SIZE[1]]}
    blocksTouches={false}
  >
    <StateController name="cntlr_close" states={['open', 'closed']} />
    <Instance name="comp_medal" is="LobbyDynamicEntry" visible={false} />
    <FeatureButtonList />
    <Group name="gp_toggle">
      {TOGGLE_BUTTONS.map(({ name, component }, state) => (
        <Instance
          name={name}
          is={component}
          position={[(BUTTON_SIZE - TOGGLE_BUTTON_SIZE) / 2, BUTTON_SIZE + LIST_SIZE[1] + TOUCH_MARGIN]}
          // Each button is visible in one state, and switches to the other one.
          stateLink={{ controller: 'cntlr_close', state: 1 - state }}
          show={{ cntlr_close: [state] }}
          constraints={[{ to: 'list_entry', kinds: ['top-bottom'] }]}
        />
      ))}
    </Group>
  </Component>,
  <Component
    name="LobbyFunComp"
    id="dsu02o"
    size={[BUTTON_SIZE, BUTTON_SIZE + LIST_SIZE[1]]}
    blocksTouches={false}
  >
    <StateController name="cntlr_close" states={['open', 'closed']} />
    {/* Recruitment ("zhaomu"), which is always the first button. */}
    <Instance name="comp_zhaomu" is="LobbyDynamicEntry" />
    <FeatureButtonList />
    {/* Buttons for the state `closed`. Unused so far: the player can't collapse this bar. */}
    <Group name="gp_closed" visible={false}>
      <Instance name="comp_zhaomu1" is="LobbyDynamicEntry" />
      <Instance name="comp_first" is="LobbyDynamicEntry" position={[0, BUTTON_SIZE + 4]} />
    </Group>
    <List
      name="list_chapter"
      item="ChapterEntryComp"
      layout="column"
      position={[0, 0]}
      size={[BUTTON_SIZE, 342]}
      visible={false}
    />
    <AnimationAnchor name="flypoint" position={[BUTTON_SIZE / 2, BUTTON_SIZE + 40]} />
  </Component>,

  <Component name="LobbyTopFunComp" id="qr876b" size={[280, 64]} blocksTouches={false}>
    <Group name="gp_buttons" layout="row">
      {SHORTCUTS.map(({ name, icon }, i) => (
        <Instance
          name={name}
          is="EntryButton"
          icon={icon}
          position={[i * SHORTCUT_SIZE[0], 0]}
          size={SHORTCUT_SIZE}
        />
      ))}
    </Group>
    <Instance
      name="comp_entryReward"
      is="LobbyDynamicEntry"
      position={[SHORTCUTS.length * SHORTCUT_SIZE[0], 0]}
      size={SHORTCUT_SIZE}
      visible={false}
    />
  </Component>,
  <Component name="LobbyTopFunWXComp" id="hcap6p" size={[BUTTON_SIZE, BUTTON_SIZE]} blocksTouches={false}>
    <Instance name="btn_dailyShare" is="EntryButton" icon={SHORTCUT_ICONS.share} />
  </Component>,

  <Component name="LobbyMonthCardComp" id="ycgl6g" size={[BUTTON_SIZE, BUTTON_SIZE]}>
    <Image name="img_card" src={tile('identification-card', '月卡')} />
    <Lock />
    <NotificationBadge name="red" corner={[BUTTON_SIZE - 4, 8]} />
  </Component>,
  <ProgressBar name="PermitBar" size={[72, 16]} color="gold" />,
  <Component name="LobbyPermitComp" id="f6lk4u" size={[BUTTON_SIZE, 96]}>
    <Image name="img_card" src={tile('high-voltage', '通行证', 'green')} />
    <Lock />
    <Instance name="comp_bar" is="PermitBar" position={[2, 80]} value={0} touchable={false} />
    <Text name="lb_level" {...style.hudGold} position={[2, 72]} size={[72, 30]} />
    <NotificationBadge name="red" corner={[BUTTON_SIZE - 4, 8]} />
  </Component>,
];

/** "d3z" is displayed as 第3章. */
const CHAPTER_FONT = 'ui://Lobby/ChapterFont';

/** Chapters, each with its levels along a road of stars. */
export const chapters = [
  <BitmapFont name="ChapterFont" size={22} textByChar={{ ...DIGITS, d: '第', z: '章' }} />,
  <Component name="ChapterButton" size={[100, 90]} button>
    <DynamicImage name="icon" size={[100, 90]} fit="contain" />
    <NotificationBadge corner={[96, 6]} />
  </Component>,
  <Component name="ChapterEntryComp" id="ns0w5p" size={[100, 116]}>
    <Instance name="btn_chapter" is="ChapterButton" />
    <Text
      name="lb_chapter"
      font={CHAPTER_FONT}
      fontSize={32}
      align="center"
      valign="middle"
      position={[0, 80]}
      size={[100, 32]}
    />
  </Component>,
  /** Level of a chapter, displayed as a star. */
  <Component name="LobbyCopyStarComp" id="f6lk4y" size={[86, 70]}>
    <Image name="bar_1" src={barTrack(16)} position={[-30, 26]} size={[60, 16]} />
    <Image name="bar_2" src={barFill('gold', 16)} position={[-27, 29]} size={[54, 10]} />
    <Image name="img_selected" src={star('tier4')} position={[17, 8]} size={[52, 52]} visible={false} />
    <Image name="img_lock" src={star('off')} position={[22, 13]} size={[42, 42]} />
    <Image name="img_unlock" src={star('gold')} position={[22, 13]} size={[42, 42]} visible={false} />
    <Text name="lb_star" {...style.hud} position={[8, 44]} size={[70, 26]} />
    <Instance name="comp_star" is="Common/C_Star" position={[2, 46]} visible={false} />
    <NotificationBadge name="img_red" corner={[66, 10]} />
  </Component>,
  /** Chapter with its levels and the reward. */
  <Component name="LobbyCopyComp" id="f6lk4x" size={[520, 120]} blocksTouches={false}>
    <Instance name="comp_chapter" is="ChapterEntryComp" />
    <List name="list_level" item="LobbyCopyStarComp" layout="row" position={[110, 24]} size={[310, 70]} />
    <Instance name="btn_reward" is="ChapterButton" icon="Common/quality_5" position={[420, 10]} />
    <Image name="img_Null" src={icon('check-mark-button', 44)} position={[448, 34]} visible={false} />
    {/* `btn_copy` and `lb_copy` are unused so far. */}
    <Instance name="btn_copy" is="ChapterButton" position={[420, 10]} visible={false} />
    <Text name="lb_copy" {...style.label} position={[110, 92]} size={[310, 28]} />
  </Component>,
];
