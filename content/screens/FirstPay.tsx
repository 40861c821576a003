// Rewards on three days after the first purchase, and further offers.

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
import { rays } from '../art/light';
import { tag } from '../uiKit/badges';
import { tabBackground } from '../uiKit/buttonImages';
import { SquareButton } from '../uiKit/buttons';
import { PopupPanel } from '../uiKit/components';
import { color } from '../uiKit/palette';
import { insetPanel, lightPanel } from '../uiKit/panels';
import { style } from '../uiKit/text';
import { AnimationAnchor, NotificationBadge } from './common/components';

/**
 * The popup panel and the root share this size, and the close button is placed from the right
 * edge: 588 - 52 = 536. The other positions are fixed numbers.
 */
const [WIDTH, HEIGHT] = [588, 900];
/**
 * Two tabs and the gap of 8 take 508, which leaves 40 on both sides of the 588. Texts on a tab are
 * 12 narrower, so 238.
 */
const TAB_WIDTH = 250;
/**
 * Top of the selected tab. The unselected image starts 8 lower and is 8 shorter, so both end at
 * 106 and the selected tab only grows upwards.
 */
const TAB_Y = 48;
/**
 * Also places the badge `comp_red`, which sits at the right end of the left tab, at 40 + 250 =
 * 290.
 */
const LEFT_TAB_X = 40;
/**
 * Results in 40 + 250 + 8 = 298, so the right tab ends at 548. The text `img_icon` is placed from
 * this as well and follows the tab.
 */
const RIGHT_TAB_X = LEFT_TAB_X + TAB_WIDTH + 8;
/**
 * Anchor of both skill animations. The rays and the avatar share only its x, with their own
 * heights of 264 and 382. The type keeps this a pair, as TypeScript would otherwise infer
 * `number[]`.
 */
const HERO_POSITION: [number, number] = [170, 300];
/**
 * Shared by the two payment buttons and the claim button, which therefore cover each other. They
 * have no display condition here, so code has to show one at a time. The x centres their width of
 * 220: (588 - 220) / 2 = 184.
 */
const BUTTON_POSITION: [number, number] = [184, 796];

/**
 * The two uses differ in all four values. The images and the button of a tab get separate names,
 * so code can address each of them directly.
 */
interface TabProps {
  /**
   * Becomes part of the element names, such as `img_leftUnselected` and `btn_leftNew`, so changing
   * a value renames them.
   */
  side: 'left' | 'right';
  /**
   * Left edge, shared by both images and the button so that they stay aligned.
   */
  x: number;
  /**
   * Goes to the `title` text of `TabLabel`. For the right tab, `img_icon` shows the text instead,
   * in exactly the same box: 6 from the left, 2 from the top and 238 wide.
   */
  title: string;
  /** Name of the image that code shows if the tab is selected. */
  selectedName: string;
}
/**
 * Returns a list of elements instead of a group, so they become direct children of `FirstPayMain`.
 * The order matters: the selected image covers the unselected one, so hiding it is enough to
 * deselect the tab, and the label comes last to stay on top. The images ignore touches, so taps
 * belong to the button. No controller is involved here.
 */
const Tab = ({ side, x, title, selectedName }: TabProps) => [
  <Image
    name={`img_${side}Unselected`}
    src={tabBackground('normal')}
    position={[x, TAB_Y + 8]}
    size={[TAB_WIDTH, 50]}
    touchable={false}
  />,
  <Image
    name={selectedName}
    src={tabBackground('selected')}
    position={[x, TAB_Y]}
    size={[TAB_WIDTH, 58]}
    touchable={false}
  />,
  <Instance name={`btn_${side}New`} is="TabLabel" title={title} position={[x, TAB_Y]} />,
];

/**
 * `c1` swaps the area from y 428: the list of days for `firstPurchase`, or a light panel with a
 * grid of items for `advancedPack`. Three days of 108 and two gaps of 6 need 336 of the list's
 * 348. The tabs do not set `c1` by themselves, so code must keep it in step with the tab images.
 * The rays use a centred pivot as their anchor, so their position is their middle, and they come
 * before the animations to stay behind them. The arrows and `list_tab` exist but start invisible,
 * so their names can still be looked up.
 */
export default (
  <Package name="FirstPay" id="9fqhkyrf">
    <Component name="TabLabel" size={[TAB_WIDTH, 58]} button={{ pressEffect: 'none' }}>
      <Text name="title" {...style.tab} position={[6, 2]} size={[TAB_WIDTH - 12, 52]} />
    </Component>
    <SquareButton name="LeftButton" kind="primary" size={54} symbol="left" />
    <SquareButton name="RightButton" kind="primary" size={54} symbol="right" />
    {/* Rewards of one of the three days. */}
    <Component name="FirstPayDailyAward" id="sw3gb" size={[520, 108]}>
      <Image name="img_card" src={lightPanel()} size={[520, 106]} />
      <Text name="txt_day" {...style.heading} align="center" position={[6, 30]} size={[110, 44]} />
      <List
        name="list_reward"
        item="Common/C_ItemB"
        layout="row"
        gap={[6, 0]}
        position={[118, 6]}
        size={[316, 104]}
        scale={0.86}
      />
      <Group name="group_end">
        <Image name="img_claimed" src={tag('已领取', 'confirm', 20)} position={[432, 36]} />
      </Group>
      <NotificationBadge name="img_red" corner={[518, 2]} />
    </Component>

    <Component name="FirstPayMain" id="sw3g0" size={[WIDTH, HEIGHT]}>
      <StateController name="c1" states={['firstPurchase', 'advancedPack']} />
      <PopupPanel title="超值豪礼" size={[WIDTH, HEIGHT]} />
      <Tab side="left" x={LEFT_TAB_X} title="三日豪礼" selectedName="img_left" />
      <Tab side="right" x={RIGHT_TAB_X} title="" selectedName="img_tight" />
      {/* Title of the right tab, which contains the price. */}
      <Text
        name="img_icon"
        {...style.tab}
        position={[RIGHT_TAB_X + 6, TAB_Y + 2]}
        size={[TAB_WIDTH - 12, 52]}
        touchable={false}
      />
      <NotificationBadge name="comp_red" corner={[LEFT_TAB_X + TAB_WIDTH, TAB_Y + 4]} />
      <DynamicImage
        name="img_bg"
        url={insetPanel()}
        position={[34, 114]}
        size={[520, 300]}
        fit="fill"
        touchable={false}
      />
      <Image
        name="img_rays"
        src={rays()}
        position={[HERO_POSITION[0], 264]}
        pivot={[0.5, 0.5]}
        anchor
        scale={0.36}
        touchable={false}
      />
      {/* The hero of the rewards with an effect, or the icon of the first item if there is no hero. */}
      <AnimationAnchor name="ani_avatar" position={[HERO_POSITION[0], 382]} />
      <AnimationAnchor name="ani_skill" position={HERO_POSITION} />
      <AnimationAnchor name="ani_skill1" position={HERO_POSITION} />
      <DynamicImage name="img_skill" position={[44, 122]} size={[64, 64]} fit="contain" touchable={false} />
      <DynamicImage name="img_quality" position={[46, 120]} size={[32, 96]} fit="fill" touchable={false} />
      <DynamicImage name="img_job" position={[40, 118]} size={[46, 46]} fit="contain" touchable={false} />
      <Text
        name="img_desc"
        {...style.heading}
        color={color.accent}
        fontSize={28}
        leading={12}
        align="center"
        position={[300, 140]}
        size={[240, 150]}
      />
      <Instance name="btn_see" is="Common/C_ButtonP9" title="查看" position={[306, 330]} scale={0.86} />
      {/* Shows an animation of the hero. */}
      <Instance name="btn_gif" is="Common/C_ButtonP9" title="演示" position={[428, 330]} scale={0.86} />
      <List
        name="list_reward"
        item="FirstPayDailyAward"
        layout="column"
        gap={[0, 6]}
        position={[34, 428]}
        size={[520, 348]}
        show={{ c1: ['firstPurchase'] }}
      />
      <Image
        name="img_gift"
        src={lightPanel()}
        position={[34, 428]}
        size={[520, 346]}
        show={{ c1: ['advancedPack'] }}
      />
      <List
        name="list_gift"
        item="Common/C_ItemB"
        layout="flowRow"
        perLine={4}
        gap={[16, 16]}
        align="center"
        valign="middle"
        position={[54, 448]}
        size={[480, 306]}
        show={{ c1: ['advancedPack'] }}
      />
      <Instance name="btn_pay" is="Common/C_ButtonPay" position={BUTTON_POSITION} size={[220, 64]} />
      {/* On iOS in the Douyin app, `btn_payDouyin` replaces `btn_pay`. */}
      <Instance name="btn_payDouyin" is="Common/C_ButtonPay" position={BUTTON_POSITION} size={[220, 64]} />
      <Instance
        name="btn_get"
        is="Common/C_ButtonP4"
        title="领取"
        position={BUTTON_POSITION}
        size={[220, 64]}
      />
      <Instance name="btn_close" is="Common/ButtonClose" position={[WIDTH - 52, -20]} />
      {/* Only needed for more than two offers. */}
      <Instance name="btn_left" is="LeftButton" position={[-10, 240]} visible={false} />
      <Instance name="btn_right" is="RightButton" position={[544, 240]} visible={false} />
      <List
        name="list_tab"
        item="TabLabel"
        layout="row"
        position={[34, 108]}
        size={[520, 6]}
        visible={false}
      />
    </Component>
  </Package>
);
