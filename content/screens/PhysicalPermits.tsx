// Monthly pass: every level has rewards on three tracks.

import {
  Component,
  DynamicImage,
  Image,
  ImageItem,
  Instance,
  List,
  Package,
  Shape,
  StateController,
  Text,
} from '#screen/elements';
import { draw, OUTLINE_COLOR, svgImage } from '../art/svg';
import { icon, tag } from '../uiKit/badges';
import { ProgressBar } from '../uiKit/bars';
import { HudPanel, TitleRibbon } from '../uiKit/components';
import { color } from '../uiKit/palette';
import { lightPanel } from '../uiKit/panels';
import { style } from '../uiKit/text';
import { NotificationBadge } from './common/components';

const [ROW_WIDTH, ROW_HEIGHT] = [612, 112];
const CELL_SIZE = 88;
/** Size of `C_ItemB`, which cells scale down. */
const ITEM_SIZE = 100;
/** Left edges of the columns: free track, level, and the two paid tracks. */
const COLUMN_X = { free: 14, level: 120, brave: 236, royal: 400 };
/** Width of a paid track, which has up to two rewards per level. */
const TRACK_WIDTH = ROW_WIDTH - COLUMN_X.royal - 10;
/** Background of the level number ("DiBan"): gold if the player has reached the level. */
function levelTile(state: 'reached' | 'unreached') {
  const [top, bottom] = state === 'reached' ? ['#ffe98a', '#ffa51f'] : ['#d5d0de', '#aaa4b8'];
  const body = draw(
    (defs) => `<rect x="8" y="8" width="64" height="64" rx="22" fill="${OUTLINE_COLOR}" />
      <rect x="12" y="12" width="56" height="56" rx="18" fill="${defs.gradient(top, bottom)}" />`,
  );
  return svgImage(80, 80, body);
}

const COLUMN_TITLES = [
  { text: '免费', x: COLUMN_X.free, width: CELL_SIZE },
  { text: '勇士通行证', x: COLUMN_X.brave - 24, width: CELL_SIZE + 48 },
  { text: '王者通行证', x: COLUMN_X.royal, width: 2 * CELL_SIZE + 12 },
];
/**
 * On iOS in the Douyin app, `btn_1Douyin` replaces `btn_1`, and `btn_2Douyin` replaces `btn_2`. Ten coins of the app are
 * one yuan.
 */
const PAY_BUTTONS = [
  { name: 'btn_1', x: 226, title: '勇士 ￥30' },
  { name: 'btn_1Douyin', x: 226, title: '勇士 300' },
  { name: 'btn_2', x: 426, title: '王者 ￥68' },
  { name: 'btn_2Douyin', x: 426, title: '王者 680' },
];

export default (
  <Package name="PhysicalPermits" id="ixhbuqz7">
    <ImageItem name="DiBan01" image={levelTile('reached')} />
    <ImageItem name="DiBan02" image={levelTile('unreached')} />
    <Component name="PhysicalPermitsItemB" id="oc8mi" size={[CELL_SIZE, CELL_SIZE]}>
      <StateController name="ctrl" states={['unlocked', 'locked', 'claimed']} />
      <Instance name="sp_item" is="Common/C_ItemB" scale={CELL_SIZE / ITEM_SIZE} />
      <Shape
        name="img_overlay"
        shape="rect"
        color="#180e38"
        alpha={0.45}
        size={[CELL_SIZE, CELL_SIZE]}
        radius={16}
        touchable={false}
        show={{ ctrl: ['claimed'] }}
      />
      {/* The lock doesn't cover the quantity, so that players see what they can buy. */}
      <Image
        name="img_lock"
        src={icon('locked', 34)}
        position={[CELL_SIZE - 32, -4]}
        touchable={false}
        show={{ ctrl: ['locked'] }}
      />
      <Image
        name="img_claimed"
        src={tag('已领取', 'confirm', 17)}
        position={[7, 30]}
        touchable={false}
        show={{ ctrl: ['claimed'] }}
      />
      <NotificationBadge name="red" corner={[CELL_SIZE, 0]} />
    </Component>

    <Component name="PhysicalPermitsItem" id="oc8mk" size={[ROW_WIDTH, ROW_HEIGHT]}>
      <Image name="img_card" src={lightPanel()} size={[ROW_WIDTH, ROW_HEIGHT - 3]} />
      <DynamicImage name="img_bg" position={[COLUMN_X.level, 14]} size={[80, 80]} fit="contain" />
      <Text name="lb_level" {...style.hud} fontSize={30} position={[COLUMN_X.level, 16]} size={[80, 74]} />
      <Instance name="sp_item" is="PhysicalPermitsItemB" position={[COLUMN_X.free, 10]} />
      {(['brave', 'royal'] as const).map((track, i) => (
        <List
          name={`list${i + 1}`}
          item="PhysicalPermitsItemB"
          layout="row"
          gap={[12, 0]}
          position={[COLUMN_X[track], 10]}
          size={[TRACK_WIDTH, CELL_SIZE]}
        />
      ))}
    </Component>

    <ProgressBar name="LevelBar" size={[330, 30]} color="green" title="valueAndMax" />

    <Component name="PhysicalPermitsMain" id="oc8m0" size={[640, 1136]} blocksTouches={false}>
      <TitleRibbon text="体力通行证" position={[160, 76]} width={320} />
      <HudPanel position={[14, 150]} size={[612, 124]} />
      <DynamicImage
        name="img_banner"
        url={icon('high-voltage', 96)}
        position={[26, 164]}
        size={[96, 96]}
        fit="contain"
        touchable={false}
      />
      <Text text="等级" {...style.hud} position={[124, 158]} size={[60, 34]} />
      <Text
        name="lb_level"
        {...style.hud}
        fontSize={36}
        color={color.gold}
        position={[124, 186]}
        size={[60, 50]}
      />
      <Instance name="bar" is="LevelBar" position={[196, 164]} value={0} />
      <Text
        name="lb_desc"
        {...style.caption}
        align="left"
        position={[198, 198]}
        size={[296, 32]}
        autoSize="shrink"
      />
      <Text
        name="lb_time"
        {...style.caption}
        color={color.gold}
        align="left"
        position={[198, 230]}
        size={[296, 32]}
        autoSize="shrink"
      />
      {/* Restarts a completed pass. */}
      <Instance name="btn_reset" is="Common/C_ButtonP9" title="再来一轮" position={[500, 208]} scale={0.9} />
      {COLUMN_TITLES.map(({ text, x, width }) => (
        <Text text={text} {...style.label} position={[14 + x, 280]} size={[width, 34]} />
      ))}
      <List
        name="list"
        item="PhysicalPermitsItem"
        layout="column"
        gap={[0, 2]}
        scroll="vertical"
        position={[14, 318]}
        size={[ROW_WIDTH, 602]}
        constraints="height"
      />
      <Instance
        name="btn_onekey"
        is="Common/C_ButtonP4"
        title="一键领取"
        position={[43, 938]}
        size={[160, 64]}
        constraints="bottom-bottom"
      />
      {PAY_BUTTONS.map(({ name, x, title }) => (
        <Instance
          name={name}
          is="Common/C_ButtonPay"
          title={title}
          position={[x, 938]}
          size={[186, 64]}
          constraints="bottom-bottom"
        />
      ))}
    </Component>
  </Package>
);
