// Rewards of the hero handbook along a vertical progress bar, the highest at the top.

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
import { draw, OUTLINE_COLOR, svgImage } from '../art/svg';
import { star, tag } from '../uiKit/badges';
import { checkboxImage } from '../uiKit/buttonImages';
import { InlinePopupPanel, LightPanel } from '../uiKit/components';
import { barFill, barTrack, hudPanel } from '../uiKit/panels';
import { style } from '../uiKit/text';

const [WIDTH, HEIGHT] = [588, 900];
const CELL_SIZE = { width: 532, height: 172 };
/** Each bar reaches from its reward's badge down to the next badge. The lowest bar is shorter. */
const BADGE_Y = 102;
const LOWEST_BAR_HEIGHT = 118;
/** Centre of the bar. */
const BAR_X = 92;

const BUBBLE_PATH = 'M10 2 H64 Q72 2 73 9 L86 18 L73 27 Q72 34 64 34 H10 Q2 34 2 26 V10 Q2 2 10 2Z';
/** Points to the right, at the player's score on the bar. */
const scoreBubble = svgImage(
  88,
  36,
  draw(
    (defs) =>
      `<path d="${BUBBLE_PATH}" fill="${defs.gradient('#ffe98a', '#ffa51f')}" stroke="${OUTLINE_COLOR}" stroke-width="3" stroke-linejoin="round"/>`,
  ),
);

export default (
  <Package name="HandbookReward" id="118rzize">
    <Component name="HandbookBubble" id="xncte" size={[88, 36]} blocksTouches={false}>
      <Image name="img_bubble" src={scoreBubble} />
      <Text name="txt_value" {...style.hud} position={[4, 1]} size={[66, 32]} autoSize="shrink" />
    </Component>
    <Component
      name="TierBar"
      size={[24, CELL_SIZE.height]}
      progress={{ reverse: true }}
      blocksTouches={false}
    >
      <Image name="img_track" src={barTrack(24)} size={[24, CELL_SIZE.height]} constraints="height" />
      <Image name="bar_v" src={barFill('gold', 24)} position={[3, 3]} size={[18, CELL_SIZE.height - 6]} />
    </Component>
    <Component
      name="HandbookRewardCell"
      id="xnctc"
      size={[CELL_SIZE.width, CELL_SIZE.height]}
      blocksTouches={false}
    >
      <StateController name="ctrl" states={['notPassed', 'claimed', 'passed']} />
      {/* Whether the row is the last one, whose bar is shorter. */}
      <StateController name="barCtrl" states={['upper', 'lowest']} />
      <Instance
        name="bar_progress"
        is="TierBar"
        position={[BAR_X - 12, BADGE_Y]}
        size={[24, CELL_SIZE.height]}
        stateChanges={{ barCtrl: { lowest: { size: [24, LOWEST_BAR_HEIGHT] } } }}
        touchable={false}
      />
      <Image name="img_sign" src={hudPanel(14)} position={[BAR_X - 48, BADGE_Y - 22]} size={[96, 47]} />
      <Image name="img_star" src={star()} position={[BAR_X - 46, BADGE_Y - 16]} size={[30, 30]} />
      <Text
        name="txt_value"
        {...style.hudGold}
        position={[BAR_X - 18, BADGE_Y - 20]}
        size={[60, 40]}
        autoSize="shrink"
      />
      <LightPanel position={[148, 6]} size={[384, 156]} />
      <List
        name="list_reward"
        item="Common/C_ItemB"
        layout="row"
        gap={[10, 0]}
        position={[164, 18]}
        size={[330, 104]}
        scale={0.82}
      />
      <Text name="txt_attr" {...style.bodySecondary} position={[182, 110]} size={[330, 30]} visible={false} />
      <Group name="gp_attr">
        <Instance
          name="attr_atk"
          is="Common/C_AttrNum3"
          position={[158, 114]}
          scale={0.88}
          touchable={false}
        />
        <Instance
          name="attr_hp"
          is="Common/C_AttrNum3"
          position={[342, 114]}
          scale={0.88}
          touchable={false}
        />
      </Group>
      <Image
        name="img_claimed"
        src={checkboxImage('checked')}
        position={[484, 20]}
        show={{ ctrl: ['claimed'] }}
        touchable={false}
      />
      <Image
        name="img_claimable"
        src={tag('可领取', 'confirm')}
        position={[446, 14]}
        show={{ ctrl: ['passed'] }}
        touchable={false}
      />
      {/* Points at the player's current score on the bar. */}
      <Instance name="comp_curr" is="HandbookBubble" position={[0, 84]} touchable={false} visible={false} />
    </Component>
    <Component name="HandbookRewardMain" id="xnct0" size={[WIDTH, HEIGHT]}>
      <InlinePopupPanel title="图鉴奖励" size={[WIDTH, HEIGHT]} />
      <DynamicImage
        name="loader_bg"
        position={[18, 18]}
        size={[552, 176]}
        fit="fill"
        touchable={false}
        visible={false}
      />
      <List
        name="list_reward"
        item="HandbookRewardCell"
        layout="column"
        scroll="vertical"
        position={[28, 46]}
        size={[CELL_SIZE.width, HEIGHT - 74]}
      />
    </Component>
  </Package>
);
