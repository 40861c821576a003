// Entries to the campaigns besides the levels, such as the tower.

import {
  Component,
  DynamicImage,
  Group,
  Image,
  Instance,
  List,
  Package,
  Shape,
  StateController,
  Text,
} from '#screen/elements';
import type { Vec2 } from '../../src/engine/ui/format';
import { outlinedText } from '../art/outlinedText';
import { OUTLINE_COLOR, svgImage, transform } from '../art/svg';
import { BattleButton, SquareButton } from '../uiKit/buttons';
import { color } from '../uiKit/palette';
import { MENU_OVERSCAN } from '../uiKit/panels';
import { style } from '../uiKit/text';
import { AnimationAnchor, NotificationBadge } from './common/components';
import { BackButton, MenuBackground } from './common/menu';

const CELL_SIZE = { width: 600, height: 480 };
const IMAGE_SIZE = { width: CELL_SIZE.width - 6, height: CELL_SIZE.height - 10 };
const GROUND_Y = 356;
const frame = svgImage(
  80,
  84,
  `<rect x="2" y="6" width="76" height="76" rx="30" fill="none" stroke="#140a28" stroke-opacity=".35" stroke-width="4"/>
   <rect x="2.5" y="2.5" width="75" height="75" rx="29.5" fill="none" stroke="${OUTLINE_COLOR}" stroke-width="5"/>
   <rect x="7" y="7" width="66" height="66" rx="25" fill="none" stroke="#ffc94a" stroke-width="4"/>`,
  { nineSlice: [36, 36, 36, 40] },
);
/** The middle one is in front. */
const MONSTER_POSITIONS: Vec2[] = [
  [110, GROUND_Y - 46],
  [490, GROUND_Y - 46],
  [300, GROUND_Y - 22],
];
const towerTitle = svgImage(
  280,
  70,
  transform(outlinedText('深渊之塔', { size: 54, outlineWidth: 10 }), { x: 140, y: 35 }),
);

export default (
  <Package name="Campaign" id="1e1wae7c">
    <SquareButton name="RuleButton" kind="secondary" size={54} symbol="help" />
    <SquareButton name="RankButton" kind="secondary" size={54} iconName="trophy" />
    <BattleButton name="EnterButton" title="挑战" priceIcon="ticket" />
    <BackButton />

    {/* Image of a campaign, with the same corner radius as its frame. */}
    <Component
      name="CampaignImage"
      size={[IMAGE_SIZE.width, IMAGE_SIZE.height]}
      mask="gp_mask"
      button={{ pressEffect: 'none' }}
    >
      <Shape
        name="gp_mask"
        shape="rect"
        color="#ffffff"
        radius={28}
        size={[IMAGE_SIZE.width, IMAGE_SIZE.height]}
        constraints="height"
      />
      <DynamicImage
        name="icon"
        size={[IMAGE_SIZE.width, IMAGE_SIZE.height]}
        fit="cover"
        valign="bottom"
        constraints="height"
      />
    </Component>
    <Component
      name="CampaignCellComp"
      id="ci9r4"
      size={[CELL_SIZE.width, CELL_SIZE.height]}
      blocksTouches={false}
    >
      {/* In the order of `Campaign`. The second cell announces future campaigns. */}
      <StateController name="c1" states={['abyss', 'comingSoon']} />
      <Instance name="img_bg" is="CampaignImage" position={[3, 3]} constraints="height" />
      <Image
        name="img_frame"
        src={frame}
        size={[CELL_SIZE.width, CELL_SIZE.height]}
        constraints="height"
        show={{ c1: ['abyss'] }}
        touchable={false}
      />
      <Group name="gp_abyss" show={{ c1: ['abyss'] }}>
        <Image name="img_name" src={towerTitle} position={[2, 24]} touchable={false} />
        <Text
          name="txt_layer"
          text="第{count=1}层"
          template
          {...style.name}
          fontSize={46}
          color={color.gold}
          position={[32, 94]}
          size={[320, 56]}
          touchable={false}
        />
        <Text
          name="txt_count"
          text="门票 {value=0}/{maxValue=3}"
          template
          {...style.name}
          position={[32, 150]}
          size={[320, 36]}
          touchable={false}
        />
        <Instance name="btn_desc" is="RuleButton" position={[464, 26]} />
        <Instance name="btn_rank" is="RankButton" position={[526, 26]} />
        {MONSTER_POSITIONS.map((position, i) => (
          <AnimationAnchor
            name={`gp_monster${i}`}
            position={position}
            scale={1.5}
            constraints="bottom-bottom"
          />
        ))}
        <Instance name="btn_enter" is="EnterButton" position={[148, GROUND_Y]} constraints="bottom-bottom" />
      </Group>
      <NotificationBadge name="comp_red" corner={[CELL_SIZE.width - 6, 8]} />
    </Component>

    <Component name="CampaignMain" id="ci9r0" size={[640, 1136]}>
      <MenuBackground />
      <List
        name="list_act"
        item="CampaignCellComp"
        layout="column"
        gap={[0, 18]}
        scroll="vertical"
        padding={[0, 0, 14, 20]}
        position={[20, 66]}
        size={[600, 964]}
        constraints="height"
      />
      <DynamicImage
        name="img_top"
        position={[-4, -MENU_OVERSCAN]}
        size={[648, 62 + MENU_OVERSCAN]}
        fit="fill"
      />
      <Instance name="money_comp" is="Common/C_TopMoneyComp" position={[8, 10]} />
      <DynamicImage
        name="img_bottom"
        position={[-4, 1036]}
        size={[648, 100 + MENU_OVERSCAN]}
        fit="fill"
        constraints="bottom-bottom"
      />
      <Instance name="btn_close" is="BackButton" position={[16, 1050]} constraints="bottom-bottom" />
    </Component>
  </Package>
);
