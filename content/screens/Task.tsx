// Daily tasks and achievements.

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
import { tag } from '../uiKit/badges';
import { ProgressBar } from '../uiKit/bars';
import { TabButton } from '../uiKit/buttons';
import { EmptyNotice, InsetPanel, LightPanel, PopupPanel } from '../uiKit/components';
import { color } from '../uiKit/palette';
import { style } from '../uiKit/text';
import { NotificationBadge } from './common/components';

const ROW_WIDTH = 512;

export default (
  <Package name="Task" id="zbwcorp1">
    <TabButton name="TaskTab" width={240} />
    <ProgressBar name="TaskProgressBar" size={[256, 28]} color="green" />
    {/* Row of the list. */}
    <Component name="TaskBarComp" id="qk0b5" size={[ROW_WIDTH, 112]}>
      <LightPanel position={[0, 0]} size={[ROW_WIDTH, 106]} />
      <Instance name="comp_item" is="Common/C_ItemB" position={[10, 10]} scale={0.86} />
      <Text
        name="txt_task"
        {...style.body}
        valign="middle"
        position={[108, 8]}
        size={[260, 52]}
        leading={3}
        autoSize="shrink"
      />
      <Instance name="bar_progress" is="TaskProgressBar" position={[108, 66]} size={[256, 28]} value={0} />
      <Text name="txt_progress" {...style.hud} position={[108, 64]} size={[256, 30]} />
      <Instance name="btn_go" is="Common/C_ButtonP9" title="前往" position={[376, 28]} scale={0.96} />
      <Instance name="btn_get" is="Common/C_ButtonP8" title="领取" position={[376, 28]} scale={0.96} />
      {/* Covers completed tasks. */}
      <DynamicImage
        name="img_mask"
        position={[0, 0]}
        size={[ROW_WIDTH, 106]}
        fit="fill"
        visible={false}
        touchable={false}
      />
      <Image name="img_finish" src={tag('已完成', 'confirm', 22)} position={[394, 36]} visible={false} />
    </Component>

    <Component name="TaskMain" id="dom50" size={[588, 920]}>
      <StateController name="c1" states={['daily', 'achievements']} />
      <PopupPanel name="comp_bg" title="任务" size={[588, 920]} />
      <Instance
        name="btn_daily"
        is="TaskTab"
        position={[50, 48]}
        stateLink={{ controller: 'c1', state: 'daily' }}
      />
      <Instance
        name="btn_achievement"
        is="TaskTab"
        position={[298, 48]}
        stateLink={{ controller: 'c1', state: 'achievements' }}
      />
      {/* Labels, drawn in front of the tab buttons. */}
      <Text
        name="img_title1"
        text="每日任务"
        {...style.tab}
        position={[50, 50]}
        size={[240, 54]}
        touchable={false}
      />
      <Text
        name="img_title2"
        text="成就"
        {...style.tab}
        color={color.white}
        position={[298, 50]}
        size={[240, 54]}
        touchable={false}
      />
      <NotificationBadge name="img_red1" corner={[290, 50]} />
      <NotificationBadge name="img_red2" corner={[538, 50]} />
      <InsetPanel position={[28, 112]} size={[532, 768]} />
      <List
        name="list_task"
        item="TaskBarComp"
        layout="column"
        gap={[0, 4]}
        scroll="vertical"
        position={[38, 122]}
        size={[ROW_WIDTH, 748]}
      />
      <Group name="gp_empty" visible={false}>
        <EmptyNotice iconName="trophy" text="全部完成，太厉害了！" center={[294, 496]} />
      </Group>
    </Component>
  </Package>
);
