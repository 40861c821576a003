// A chapter with the rewards of its levels, and its final chest.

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
import { svgImage, transform } from '../art/svg';
import { chest } from '../art/treasure';
import { star, tag } from '../uiKit/badges';
import { SquareButton } from '../uiKit/buttons';
import { LightPanel, TitleRibbon } from '../uiKit/components';
import { color } from '../uiKit/palette';
import { hudPanel, lightPanel } from '../uiKit/panels';
import { style } from '../uiKit/text';
import { NotificationBadge } from './common/components';
import { StarRewards } from './common/starRewards';

const chapterChest = (state: 'open' | 'closed') =>
  svgImage(120, 104, transform(chest('royal', { isOpen: state === 'open' }), { x: 60, y: 56, scale: 1.6 }));
const ROW_WIDTH = 612;

const row = (
  <Component name="ChapterRewardCmp" id="dbn38" size={[ROW_WIDTH, 146]}>
    {/* Whether the player has reached the level. */}
    <StateController name="c1" states={['unreached', 'reached']} />
    {/* State: number of stars that the player has won in the level. */}
    <StateController name="c2" states={4} />
    <LightPanel position={[0, 0]} size={[ROW_WIDTH, 140]} />
    <Text
      name="txt_level"
      text="关卡"
      {...style.bodySecondary}
      align="center"
      position={[8, 14]}
      size={[96, 26]}
    />
    <Text
      name="txt_lv"
      {...style.heading}
      fontSize={32}
      align="center"
      position={[8, 40]}
      size={[96, 42]}
      autoSize="shrink"
    />
    {[0, 1, 2].map((i) => [
      <Image name={`img_emptyStar${i}`} src={star('off')} position={[11 + i * 30, 90]} size={[30, 30]} />,
      <Image
        name={`img_star${i}`}
        src={star('gold')}
        position={[11 + i * 30, 90]}
        size={[30, 30]}
        // Star i is gold if more than i stars were won.
        show={{ c1: ['reached'], c2: [1, 2, 3].slice(i) }}
      />,
    ])}
    <Instance name="comp_bar" is="StarBar" position={[155, 80]} value={0} />
    <List
      name="list_reward"
      item="LevelStarReward"
      layout="row"
      gap={[-10, 0]}
      position={[108, 16]}
      size={[370, 112]}
    />
    <Instance name="btn_detail" is="Common/C_ButtonP9" title="详情" position={[490, 14]} scale={0.86} />
    <Instance
      name="btn_goto"
      is="Common/C_ButtonP9"
      title="前往"
      position={[490, 76]}
      scale={0.86}
      show={{ c1: ['reached'] }}
    />
    <Image
      name="img_locked"
      src={tag('未到达', 'off', 19)}
      position={[504, 84]}
      show={{ c1: ['unreached'] }}
    />
  </Component>
);

const BANNER_POSITION = { x: 44, y: 118 };

export default (
  <Package name="ChapterReward" id="vq5z4yhu">
    <StarRewards id="b6dk14" labelStyle={{ ...style.body, align: 'center', valign: 'middle' }} />
    {row}
    {/* Switch between chapters. */}
    <SquareButton name="PreviousButton" kind="primary" size={54} symbol="left" />
    <SquareButton name="NextButton" kind="primary" size={54} symbol="right" />
    <Component name="ChapterChestButton" size={[120, 104]} button>
      <Image name="img_chest" src={chapterChest('closed')} />
    </Component>
    <Component name="ChestBackground" size={[150, 150]} blocksTouches={false}>
      <Image name="img_background" src={hudPanel(20)} size={[150, 153]} alpha={0.85} />
      <Text name="txt_caption" text="章节大奖" {...style.label} position={[0, 112]} size={[150, 32]} />
    </Component>

    <Component name="ChapterRewardMain" id="dbn30" size={[640, 1136]} blocksTouches={false}>
      <StateController name="cntr_state" states={['unreached', 'claimable', 'claimed']} />
      <Image
        name="img_frame"
        src={lightPanel()}
        position={[BANNER_POSITION.x - 6, BANNER_POSITION.y - 6]}
        size={[564, 225]}
      />
      <DynamicImage
        name="img_bg"
        position={[BANNER_POSITION.x, BANNER_POSITION.y]}
        size={[552, 210]}
        fit="fill"
      />
      <TitleRibbon text="第1章" position={[180, 72]} width={280} name="txt_chapter" />
      <Instance name="btn_l" is="PreviousButton" position={[12, 198]} />
      <Instance name="btn_r" is="NextButton" position={[574, 198]} />
      <NotificationBadge name="comp_redL" corner={[66, 200]} />
      <NotificationBadge name="comp_redR" corner={[628, 200]} />
      <Instance name="sp_box" is="ChestBackground" position={[430, 172]} touchable={false} />
      <Instance
        name="btn_reward"
        is="ChapterChestButton"
        position={[445, 176]}
        show={{ cntr_state: ['unreached', 'claimable'] }}
      />
      <Image
        name="img_claimed"
        src={chapterChest('open')}
        position={[445, 176]}
        show={{ cntr_state: ['claimed'] }}
      />
      <Text name="txt_next" {...style.caption} fontSize={20} position={[20, 342]} size={[600, 32]} />

      <List
        name="list_chapter"
        item="ChapterRewardCmp"
        layout="column"
        gap={[0, 4]}
        scroll="vertical"
        position={[14, 380]}
        size={[ROW_WIDTH, 550]}
        constraints="height"
      />
      {/* First level that was won without all stars, with a button to play it again. */}
      <Group name="gp_last">
        <Text
          name="txt_last"
          {...style.caption}
          color={color.gold}
          align="left"
          position={[20, 944]}
          size={[300, 60]}
          autoSize="shrink"
          constraints="bottom-bottom"
        />
        <Instance
          name="btn_jumplast"
          is="Common/C_ButtonP9"
          title="挑战"
          position={[324, 942]}
          constraints="bottom-bottom"
        />
      </Group>
      <Instance
        name="btn_onekey"
        is="Common/C_ButtonP4"
        title="一键领取"
        position={[466, 942]}
        scale={0.8}
        constraints="bottom-bottom"
      />
      <NotificationBadge name="comp_redO" corner={[626, 944]} constraints="bottom-bottom" />
    </Component>
  </Package>
);
