// Medals: requirements and rewards of the next one.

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
import { darken } from '../art/color';
import { svgImage, transform } from '../art/svg';
import { chest } from '../art/treasure';
import { medalBasicSetting } from '../tables/tasks';
import { icon, tag } from '../uiKit/badges';
import { ProgressBar } from '../uiKit/bars';
import { BitmapFont, DIGITS } from '../uiKit/bitmapFont';
import { checkboxImage } from '../uiKit/buttonImages';
import { PushButton, SquareButton } from '../uiKit/buttons';
import { LightPanel } from '../uiKit/components';
import { QUALITIES } from '../uiKit/palette';
import { panel } from '../uiKit/panels';
import { style } from '../uiKit/text';
import { NotificationBadge, TurningRays } from './common/components';

/** Medal ranks. Each has its own colour. */
const MEDAL_RANKS = [...new Set(medalBasicSetting.map(({ type }) => Number(type)))];
const MAX_TASKS = Math.max(...medalBasicSetting.map(({ needTask }) => needTask.split('#').length));
const ROW_LAYOUT = { width: 584, height: 96, gap: 6 };
const ROWS_HEIGHT = MAX_TASKS * (ROW_LAYOUT.height + ROW_LAYOUT.gap) - ROW_LAYOUT.gap;
const PANEL_LAYOUT = { top: 836 - ROWS_HEIGHT, height: ROWS_HEIGHT + 54 };
const ATTRIBUTE_SIZE = { width: 296, height: 44 };
const PINNED_TO_BOTTOM = 'bottom-bottom';
/** Centre and size of the medal, in the space above the tasks. */
const MEDAL_LAYOUT = { x: 320, y: 270, size: 280 };
const PINNED_TO_CENTER = 'middle-middle';
const dailyChest = svgImage(96, 84, transform(chest('royal'), { scale: 1.4 }), { topLeft: [-48, -42] });

export default (
  <Package name="Medal" id="fxctlwdn">
    {MEDAL_RANKS.map((type) => (
      <BitmapFont
        name={`MedalFont${type}`}
        size={48}
        textByChar={DIGITS}
        outlineColor={darken(QUALITIES[type]!.frame.dark, 0.2)}
      />
    ))}
    <ProgressBar name="TaskBar" size={[250, 24]} color="green" title="valueAndMax" fontSize={18} />
    <ProgressBar name="MedalBar" size={[260, 24]} color="green" title="valueAndMax" fontSize={18} />
    {/* Shows the sum of all bonuses. */}
    <Component name="TotalBonusButton" size={[96, 100]} button>
      <Image src={icon('crossed-swords', 72)} position={[4, 0]} />
      <Image src={icon('red-heart', 44)} position={[50, 34]} />
      <Text text="总加成" {...style.label} position={[-12, 72]} size={[120, 28]} />
    </Component>
    {/* Opens the daily reward of the medal. */}
    <Component name="DailyRewardButton" size={[96, 100]} button>
      <Image src={dailyChest} />
      <Text text="每日奖励" {...style.label} position={[-12, 72]} size={[120, 28]} />
      <NotificationBadge corner={[96, 4]} />
    </Component>
    <SquareButton name="LeftButton" kind="primary" symbol="left">
      <NotificationBadge corner={[54, 0]} />
    </SquareButton>
    <SquareButton name="RightButton" kind="primary" symbol="right">
      <NotificationBadge corner={[54, 0]} />
    </SquareButton>
    <PushButton name="PromoteButton" kind="primary" size={[240, 84]} title="晋升" hasShine>
      <NotificationBadge corner={[240, 0]} />
    </PushButton>
    {/* Bonus of the displayed medal. */}
    <Component
      name="MedalPropItem"
      id="ga1e1m"
      size={[ATTRIBUTE_SIZE.width, ATTRIBUTE_SIZE.height]}
      blocksTouches={false}
    >
      <LightPanel
        position={[0, 0]}
        size={[ATTRIBUTE_SIZE.width, ATTRIBUTE_SIZE.height]}
        constraints="width"
      />
      <DynamicImage name="loader_icon" position={[10, 4]} size={[36, 36]} fit="contain" />
      <Text
        name="txt"
        {...style.attribute}
        position={[56, 0]}
        size={[ATTRIBUTE_SIZE.width - 68, ATTRIBUTE_SIZE.height - 1]}
        constraints="width"
        autoSize="shrink"
        singleLine
      />
    </Component>
    {/* Task that is required for the medal. */}
    <Component name="MedalTaskItem" id="ga1e1t" size={[ROW_LAYOUT.width, ROW_LAYOUT.height]}>
      <StateController name="ctrl" states={['locked', 'running', 'claimable', 'done']} />
      <LightPanel position={[0, 0]} size={[ROW_LAYOUT.width, ROW_LAYOUT.height - 4]} />
      <Instance name="sp_item" is="Common/C_ItemB" position={[12, 9]} scale={0.72} />
      <Text
        name="txt_name"
        {...style.attribute}
        position={[98, 8]}
        size={[330, 38]}
        autoSize="shrink"
        singleLine
      />
      <Instance name="bar" is="TaskBar" position={[98, 52]} touchable={false} />
      <Instance
        name="btn"
        is="Common/C_ButtonP8"
        title="领取"
        position={[436, 18]}
        show={{ ctrl: ['claimable'] }}
      />
      <Instance
        name="btn_jump"
        is="Common/C_ButtonP9"
        title="前往"
        position={[436, 18]}
        show={{ ctrl: ['locked', 'running'] }}
      />
      <Image name="img_done" src={checkboxImage('checked')} position={[486, 28]} show={{ ctrl: ['done'] }} />
    </Component>

    <Component name="MedalMain" id="xjdq0" size={[640, 1136]} blocksTouches={false}>
      <DynamicImage
        name="img_bg"
        size={[640, 1136]}
        fit="cover"
        constraints={['width', 'height']}
        touchable={false}
      />
      <TurningRays position={[MEDAL_LAYOUT.x - 400, MEDAL_LAYOUT.y - 400]} constraints={PINNED_TO_CENTER} />
      <Group name="gp_title">
        <DynamicImage
          name="img_icon"
          position={[MEDAL_LAYOUT.x - MEDAL_LAYOUT.size / 2, MEDAL_LAYOUT.y - MEDAL_LAYOUT.size / 2]}
          size={[MEDAL_LAYOUT.size, MEDAL_LAYOUT.size]}
          fit="contain"
          constraints={PINNED_TO_CENTER}
        />
        <Text
          name="txt_level"
          {...style.result}
          fontSize={74}
          position={[MEDAL_LAYOUT.x - 100, MEDAL_LAYOUT.y - 25]}
          size={[200, 76]}
          constraints={PINNED_TO_CENTER}
        />
      </Group>
      <Instance name="btn_help" is="Common/ButtonHelp" position={[576, 76]} />
      <Instance
        name="btn_left"
        is="LeftButton"
        position={[46, MEDAL_LAYOUT.y - 70]}
        constraints={PINNED_TO_CENTER}
      />
      <Instance
        name="btn_right"
        is="RightButton"
        position={[540, MEDAL_LAYOUT.y - 70]}
        constraints={PINNED_TO_CENTER}
      />
      <Instance
        name="btn_total"
        is="TotalBonusButton"
        position={[25, MEDAL_LAYOUT.y + 52]}
        constraints={PINNED_TO_CENTER}
      />
      <Instance
        name="btn_reward"
        is="DailyRewardButton"
        position={[519, MEDAL_LAYOUT.y + 52]}
        constraints={PINNED_TO_CENTER}
      />
      <Group name="gp_list">
        <List
          name="list_prop"
          item="MedalPropItem"
          layout="flowRow"
          perLine={2}
          gap={[8, 6]}
          align="center"
          valign="bottom"
          position={[20, PANEL_LAYOUT.top - 14 - 2 * ATTRIBUTE_SIZE.height - 6]}
          size={[600, 2 * ATTRIBUTE_SIZE.height + 9]}
          constraints={PINNED_TO_BOTTOM}
          touchable={false}
        />
      </Group>
      <Image
        name="img_panel"
        src={panel()}
        position={[8, PANEL_LAYOUT.top]}
        size={[624, PANEL_LAYOUT.height]}
        constraints={PINNED_TO_BOTTOM}
      />
      <List
        name="list_task"
        item="MedalTaskItem"
        layout="column"
        gap={[0, ROW_LAYOUT.gap]}
        scroll="vertical"
        position={[28, PANEL_LAYOUT.top + 22]}
        size={[ROW_LAYOUT.width, ROWS_HEIGHT]}
        constraints={PINNED_TO_BOTTOM}
      />
      {/* Number of completed tasks, and the first reward of the medal. */}
      <Group name="gp_bar">
        <Text
          text="完成任务"
          {...style.name}
          fontSize={21}
          position={[116, 916]}
          size={[200, 30]}
          constraints={PINNED_TO_BOTTOM}
        />
        <Instance
          name="bar"
          is="MedalBar"
          position={[114, 950]}
          constraints={PINNED_TO_BOTTOM}
          touchable={false}
        />
        <Instance
          name="sp_item"
          is="Common/C_ItemB"
          position={[16, 908]}
          scale={0.88}
          constraints={PINNED_TO_BOTTOM}
        />
      </Group>
      {/* The button covers this badge until the medal is earned. */}
      <Image
        name="img_earned"
        src={tag('已晋升', 'confirm', 24)}
        position={[463, 936]}
        constraints={PINNED_TO_BOTTOM}
      />
      <Instance name="btn_up" is="PromoteButton" position={[390, 912]} constraints={PINNED_TO_BOTTOM} />
    </Component>
  </Package>
);
