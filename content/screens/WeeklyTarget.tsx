// Weekly target, with packs that help to reach it.

import {
  Component,
  DynamicImage,
  Group,
  Image,
  ImageItem,
  Instance,
  List,
  Package,
  StateController,
  Text,
} from '#screen/elements';
import { WeeklyTargetKind } from '../../src/data/products';
import { emoji } from '../art/icons';
import { outlinedText } from '../art/outlinedText';
import { svgImage, transform } from '../art/svg';
import { tag } from '../uiKit/badges';
import { ProgressBar } from '../uiKit/bars';
import { TabButton } from '../uiKit/buttons';
import { TitleRibbon } from '../uiKit/components';
import { color } from '../uiKit/palette';
import { lightPanel } from '../uiKit/panels';
import { style } from '../uiKit/text';
import { NotificationBadge } from './common/components';
import { BackButton, MenuBackground, MenuBottom, MenuTop } from './common/menu';

const [ROW_WIDTH, PACK_HEIGHT] = [612, 168];
const TARGET_HEIGHT = 122;
const titleImage = (text: string, iconName: string) =>
  svgImage(
    560,
    110,
    transform(outlinedText(text, { size: 36, outlineWidth: 7, outlineColor: '#6f0f28' }), { x: 280, y: 52 }) +
      transform(emoji(iconName, 84), { x: 100, y: 55 }),
  );
/** Titles of both pages, for each kind of weekly target. */
const titles = [
  { kind: WeeklyTargetKind.heroes, text: '英雄集结周', iconName: 'fox' },
  { kind: WeeklyTargetKind.mine, text: '矿洞寻宝周', iconName: 'pick' },
].map(({ kind, text, iconName }) => [
  <ImageItem name={`act_type_${kind}_task`} image={titleImage(text, iconName)} />,
  <ImageItem name={`act_type_${kind}_gift`} image={titleImage(text, 'wrapped-gift')} />,
]);

/** Title, remaining time and list, which both pages have. */
const pageElements = (item: string) => [
  <TitleRibbon position={[150, 24]} width={340} />,
  <DynamicImage name="img_title" position={[40, 0]} size={[560, 110]} fit="none" touchable={false} />,
  <Text name="txt_time" {...style.caption} color={color.gold} position={[120, 116]} size={[400, 32]} />,
  <List
    name="list_task"
    item={item}
    layout="column"
    gap={[0, 4]}
    scroll="vertical"
    position={[14, 196]}
    size={[ROW_WIDTH, 590]}
    constraints="height"
  />,
];
const rewards = (
  <List
    name="list_reward"
    item="Common/C_ItemB"
    layout="row"
    gap={[0, 0]}
    position={[18, 56]}
    size={[390, 100]}
  />
);

export default (
  <Package name="WeeklyTarget" id="smpqwx0q">
    {titles}
    <TabButton name="PageTab" width={240} />
    <BackButton />
    <ProgressBar name="TargetBar" size={[460, 30]} color="green" />

    <Component name="WeeklyTargetItem" id="mdj6k" size={[ROW_WIDTH, TARGET_HEIGHT]}>
      <Image name="img_bg" src={lightPanel()} size={[ROW_WIDTH, TARGET_HEIGHT - 3]} />
      <List name="list_reward" item="Common/C_ItemB" layout="row" position={[14, 9]} size={[100, 100]} />
      <Text name="txt_target" {...style.heading} position={[132, 14]} size={[340, 38]} autoSize="shrink" />
      <Instance name="bar_progress" is="TargetBar" position={[132, 62]} value={0} />
      <Text name="txt_progress" {...style.hud} position={[132, 61]} size={[460, 30]} touchable={false} />
      <Group name="gp_finish">
        <Image name="img_done" src={tag('已达成', 'confirm', 22)} position={[484, 16]} />
      </Group>
    </Component>
    <Component name="WeeklyGiftItem" id="mdj6r" size={[ROW_WIDTH, PACK_HEIGHT]}>
      <Image name="img_bar" src={lightPanel()} size={[ROW_WIDTH, PACK_HEIGHT - 3]} />
      <Text name="txt_title" {...style.heading} position={[20, 10]} size={[380, 38]} autoSize="shrink" />
      <Text name="txt_count" {...style.bodySecondary} align="right" position={[400, 14]} size={[194, 30]} />
      {rewards}
      {/* Code shows one of these buttons, depending on how the player pays. */}
      <Instance name="btn_ad" is="Common/C_ButtonP10" position={[418, 72]} scale={0.84} />
      <Instance name="btn_buy" is="Common/C_ButtonPay" position={[418, 72]} size={[176, 64]} />
      {/* On iOS in the Douyin app, `btn_buyDouyin` replaces `btn_buy`. */}
      <Instance name="btn_buyDouyin" is="Common/C_ButtonPay" position={[418, 72]} size={[176, 64]} />
      {/* "ygm" stands for 已购买, bought. */}
      <Group name="gp_ygm">
        <Image name="img_finish" src={tag('已领完', 'confirm', 22)} position={[458, 84]} />
      </Group>
    </Component>

    <Component name="WeeklyTargetPage" id="mdj6u" size={[640, 880]} blocksTouches={false}>
      {pageElements('WeeklyTargetItem')}
      <Text name="txt_num" {...style.caption} position={[120, 150]} size={[400, 32]} />
      <Instance
        name="btn_go"
        is="Common/C_ButtonP1"
        title="前往"
        position={[220, 802]}
        constraints="bottom-bottom"
      />
      <Text
        text="奖励会寄到邮箱"
        {...style.caption}
        align="left"
        position={[436, 812]}
        size={[190, 44]}
        constraints="bottom-bottom"
      />
    </Component>
    <Component name="WeeklyGiftPage" id="mdj6t" size={[640, 880]} blocksTouches={false}>
      {pageElements('WeeklyGiftItem')}
    </Component>

    <Component name="WeeklyTargetMain" id="mdj64" size={[640, 1136]}>
      <StateController name="c1" states={['targets', 'packs']} />
      <MenuBackground />
      <Instance
        name="comp_target"
        is="WeeklyTargetPage"
        position={[0, 148]}
        constraints="height"
        show={{ c1: ['targets'] }}
      />
      <Instance
        name="comp_gift"
        is="WeeklyGiftPage"
        position={[0, 148]}
        constraints="height"
        show={{ c1: ['packs'] }}
      />
      <MenuTop />
      <Instance
        name="btn_target"
        is="PageTab"
        title="目标"
        position={[74, 78]}
        stateLink={{ controller: 'c1', state: 'targets' }}
      />
      <Instance
        name="btn_gift"
        is="PageTab"
        title="礼包"
        position={[326, 78]}
        stateLink={{ controller: 'c1', state: 'packs' }}
      />
      <NotificationBadge name="img_red" corner={[562, 80]} />
      <MenuBottom />
      <Instance name="btn_close" is="BackButton" position={[16, 1050]} constraints="bottom-bottom" />
    </Component>
  </Package>
);
