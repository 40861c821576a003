// Daily sign-in rewards, a larger one on the seventh day, and chests for the number of sign-ins.

import {
  Component,
  DynamicImage,
  Image,
  Instance,
  List,
  Package,
  Shape,
  StateController,
  Text,
} from '#screen/elements';
import { svgImage, transform } from '../art/svg';
import { chest } from '../art/treasure';
import { icon, tag } from '../uiKit/badges';
import { ProgressBar } from '../uiKit/bars';
import { Heading, PopupPanel } from '../uiKit/components';
import { color } from '../uiKit/palette';
import { insetPanel, lightPanel } from '../uiKit/panels';
import { style } from '../uiKit/text';
import { ItemRow, NotificationBadge } from './common/components';

const WIDTH = 588;
const HEIGHT = 880;
const DAY_CELL_SIZE = { width: 162, height: 158 };
const CHEST_CELL_SIZE = { width: 100, height: 112 };
const largeChest = (state: 'open' | 'closed') =>
  svgImage(76, 66, transform(chest('royal', { isOpen: state === 'open' }), { x: 38, y: 36 }));

export default (
  <Package name="SignIn" id="8li1qbp2">
    {/* Reward of one day. */}
    <Component name="SignInDayComp" id="v55eu" size={[DAY_CELL_SIZE.width, DAY_CELL_SIZE.height]}>
      <StateController name="c1" states={['pending', 'signedIn']} />
      <Image name="img_card" src={lightPanel()} size={[DAY_CELL_SIZE.width, DAY_CELL_SIZE.height]} />
      <Text
        name="txt_day"
        {...style.heading}
        fontSize={22}
        align="center"
        position={[8, 6]}
        size={[DAY_CELL_SIZE.width - 16, 32]}
      />
      <Instance name="comp_itemB" is="Common/C_ItemB" position={[31, 42]} />
      <Shape
        name="img_overlay"
        shape="rect"
        color="#fff1d6"
        alpha={0.6}
        position={[4, 4]}
        size={[DAY_CELL_SIZE.width - 8, DAY_CELL_SIZE.height - 12]}
        radius={14}
        show={{ c1: ['signedIn'] }}
      />
      <Image
        name="img_signed"
        src={tag('已签到', 'confirm', 20)}
        position={[40, 74]}
        show={{ c1: ['signedIn'] }}
      />
      <NotificationBadge name="img_red" corner={[DAY_CELL_SIZE.width - 4, 6]} />
    </Component>

    <Component name="ChestButton" size={[76, 66]} button>
      <DynamicImage name="icon" size={[76, 66]} fit="contain" />
    </Component>
    <ProgressBar name="DayBar" size={[CHEST_CELL_SIZE.width - 14, 18]} color="green" />
    {/* Chest for a number of sign-ins, with the progress towards it. */}
    <Component name="SignInBoxComp" id="jffnt" size={[CHEST_CELL_SIZE.width, CHEST_CELL_SIZE.height]}>
      <StateController name="c1" states={['closed', 'claimed']} />
      <Instance name="bar_day" is="DayBar" position={[7, 78]} value={0} />
      <Instance
        name="btn_box"
        is="ChestButton"
        icon={largeChest('closed')}
        position={[12, 4]}
        stateChanges={{ c1: { claimed: { icon: largeChest('open') } } }}
      />
      <Text name="txt_num" {...style.hud} position={[10, 72]} size={[80, 30]} touchable={false} />
    </Component>

    <Component name="SignInMain" id="jffn1" size={[WIDTH, HEIGHT]}>
      <PopupPanel title="每日签到" size={[WIDTH, HEIGHT]} />
      {/* `loader_1` to `loader_5` are decorations. */}
      <DynamicImage
        name="loader_1"
        url={insetPanel()}
        position={[34, 50]}
        size={[520, 176]}
        fit="fill"
        touchable={false}
      />
      <DynamicImage
        name="loader_2"
        url={icon('spiral-calendar', 44)}
        position={[50, 56]}
        size={[44, 44]}
        fit="contain"
        touchable={false}
      />
      <Text text="累计签到" {...style.heading} position={[104, 58]} size={[110, 40]} />
      <Text
        name="txt_dayNum"
        {...style.heading}
        fontSize={34}
        color={color.accent}
        align="center"
        position={[214, 56]}
        size={[56, 44]}
      />
      <Text text="天" {...style.heading} position={[274, 58]} size={[40, 40]} />
      {/* Chests for the number of sign-ins. */}
      <List
        name="list_total"
        item="SignInBoxComp"
        layout="row"
        gap={[0, 0]}
        position={[44, 106]}
        size={[500, 112]}
      />

      {/* Days 1 to 6. The seventh day has its own card below. */}
      <List
        name="list_daily"
        item="SignInDayComp"
        layout="flowRow"
        perLine={3}
        gap={[17, 8]}
        position={[34, 240]}
        size={[520, 324]}
      />

      <DynamicImage
        name="loader_3"
        url={lightPanel()}
        position={[34, 574]}
        size={[520, 182]}
        fit="fill"
        touchable={false}
      />
      <DynamicImage
        name="loader_4"
        url={icon('party-popper', 54)}
        position={[48, 580]}
        size={[54, 54]}
        fit="contain"
        touchable={false}
      />
      <DynamicImage
        name="loader_5"
        url={icon('party-popper', 54)}
        position={[540, 580]}
        size={[54, 54]}
        scale={[-1, 1]}
        fit="contain"
        touchable={false}
      />
      <Heading text="第7天大奖" position={[114, 588]} width={360} />
      <ItemRow name="list_day7" gap={16} position={[54, 636]} size={[480, 104]} />
      {/* Both cover the seventh day after its reward was claimed. */}
      <Shape
        name="img_mask"
        shape="rect"
        color="#fff1d6"
        alpha={0.6}
        position={[38, 578]}
        size={[512, 170]}
        radius={14}
        visible={false}
      />
      {/* "ylq" stands for 已领取, claimed. */}
      <Image name="img_ylq" src={tag('已签到', 'confirm', 24)} position={[246, 670]} visible={false} />
      <NotificationBadge name="img_red" corner={[550, 580]} />
      <Instance
        name="btn_SignIn"
        is="Common/C_ButtonP1"
        title="签到"
        position={[184, 774]}
        size={[220, 64]}
      />
    </Component>
  </Package>
);
