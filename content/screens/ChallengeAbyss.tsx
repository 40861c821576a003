// Preparation for a floor of the tower: heroes and battle cards.

import { Component, Image, Instance, List, Package, Shape, StateController, Text } from '#screen/elements';
import { BACKGROUND_OVERSCAN } from '../art/landscape';
import { towerNight } from '../art/towerNight';
import { checkboxImage } from '../uiKit/buttonImages';
import { HudPanel } from '../uiKit/components';
import { RIBBON_TAIL, ribbon } from '../uiKit/ribbon';
import { style } from '../uiKit/text';

const CARD_SIZE = { width: 206, height: 392 };
/** Scale at which eight heroes fit on the page. */
const HERO_SCALE = 0.7;
const BOX_SCALE = 0.7;
const TITLE_WIDTH = 336;

/** Label on a dark plate, followed by small boxes. */
const LabelledStrip = ({
  name,
  id,
  label,
  item,
}: {
  name: string;
  id: string;
  label: string;
  item: string;
}) => (
  <Component name={name} id={id} size={[608, 92]} blocksTouches={false}>
    <HudPanel position={[0, 0]} size={[608, 92]} />
    <Text text={label} {...style.hudGold} fontSize={24} position={[14, 0]} size={[110, 88]} />
    <List
      name="list_role"
      item={item}
      layout="row"
      gap={[18, 0]}
      scroll="horizontal"
      padding={[8, 0, 8, 8]}
      scale={BOX_SCALE}
      position={[132, 5]}
      size={[468 / BOX_SCALE, 120]}
    />
  </Component>
);

export default (
  <Package name="ChallengeAbyss" id="i2lzev7v">
    <Component
      name="AbyssTitleComp"
      id="j61bj"
      size={[TITLE_WIDTH + 2 * RIBBON_TAIL, 80]}
      blocksTouches={false}
    >
      <Image name="img_ribbon" src={ribbon('indigo', 62)} size={[TITLE_WIDTH + 2 * RIBBON_TAIL, 80]} />
      <Text
        name="txt_layer"
        text="深渊 第{count=1}层"
        template
        {...style.ribbonIndigo}
        position={[RIBBON_TAIL, 2]}
        size={[TITLE_WIDTH, 58]}
        autoSize="shrink"
      />
    </Component>
    <LabelledStrip name="AbyssMonsterComp" id="j61bf" label="本层敌人" item="Common/C_MonsterBox" />
    <LabelledStrip name="AbyssHeroComp" id="j61bm" label="出战英雄" item="Common/C_HeroBox" />
    <LabelledStrip name="AbyssEffectPlusComp" id="j61bn" label="敌人强化" item="Common/C_ItemS" />

    {/* Hero or battle card that the player can select. */}
    <Component name="RoguelikeChooseItem" id="j61bl" size={[CARD_SIZE.width, CARD_SIZE.height]}>
      <StateController name="cntrl_select" states={['unselected', 'selected']} />
      <Instance name="comp_card" is="BattleUI/BattleRoguelikeItem" position={[4, 10]} touchable={false} />
      {/* Code adds an animated frame here. */}
      <Shape
        name="comp_effect"
        shape="none"
        position={[4, 10]}
        size={[198, 372]}
        touchable={false}
        show={{ cntrl_select: ['selected'] }}
      />
      <Image
        name="img_sel"
        src={checkboxImage('checked')}
        position={[150, 118]}
        size={[48, 48]}
        show={{ cntrl_select: ['selected'] }}
        touchable={false}
      />
    </Component>

    <Component name="ChallengeAbyssMain" id="j61b0" size={[640, 1000]}>
      {/* The player first selects heroes, then battle cards. */}
      <StateController name="cntlr_type" states={['heroes', 'cards']} />
      <Image
        name="img_background"
        src={towerNight()}
        position={[0, (1000 - 1136) / 2 - BACKGROUND_OVERSCAN]}
      />
      <Instance
        name="comp_title"
        is="AbyssTitleComp"
        position={[(640 - TITLE_WIDTH) / 2 - RIBBON_TAIL, 10]}
      />
      <Instance name="comp_monster" is="AbyssMonsterComp" position={[16, 104]} />
      <Instance name="comp_hero" is="AbyssHeroComp" position={[16, 204]} show={{ cntlr_type: ['cards'] }} />
      <Instance
        name="comp_effectPlus"
        is="AbyssEffectPlusComp"
        position={[16, 304]}
        show={{ cntlr_type: ['cards'] }}
      />
      <HudPanel position={[80, 206]} size={[480, 52]} show={{ cntlr_type: ['heroes'] }} />
      <HudPanel position={[80, 406]} size={[480, 52]} show={{ cntlr_type: ['cards'] }} />
      <Text
        name="txt_title"
        {...style.label}
        fontSize={28}
        position={[20, 212]}
        size={[600, 44]}
        autoSize="shrink"
        stateChanges={{ cntlr_type: { cards: { position: [20, 412] } } }}
      />
      <List
        name="list_hero"
        item="RoguelikeChooseItem"
        layout="flowRow"
        perLine={4}
        gap={[14, 14]}
        align="center"
        scale={HERO_SCALE}
        position={[8, 268]}
        size={[624 / HERO_SCALE, 810]}
        show={{ cntlr_type: ['heroes'] }}
      />
      <List
        name="list_card"
        item="RoguelikeChooseItem"
        layout="row"
        gap={[4, 0]}
        align="center"
        position={[0, 468]}
        size={[640, CARD_SIZE.height]}
        show={{ cntlr_type: ['cards'] }}
      />
      <Instance name="btn_ok" is="Common/C_ButtonP0" title="确定" position={[168, 892]} />
      <Instance name="btn_quite" is="Common/ButtonClose" position={[574, 20]} />
    </Component>
  </Package>
);
