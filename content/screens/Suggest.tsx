// Recommended teams.

import { Component, Image, Instance, List, Package, StateController, Text } from '#screen/elements';
import { emoji } from '../art/icons';
import { svgImage, transform } from '../art/svg';
import { tag } from '../uiKit/badges';
import { InsetPanel, PopupPanel } from '../uiKit/components';
import { color } from '../uiKit/palette';
import { lightPanel } from '../uiKit/panels';
import { style } from '../uiKit/text';

const ROW_WIDTH = 512;
/** Must match `ROW_HEIGHTS` in `suggest.ts`, which resizes a row when the player expands it. */
const [COLLAPSED_HEIGHT, EXPANDED_HEIGHT] = [237, 347];
const HERO_SIZE = 98;
const arrow = (direction: 'up' | 'down') =>
  svgImage(40, 40, transform(emoji(`${direction}wards-button`, 36), { x: 20, y: 20 }));

export default (
  <Package name="Suggest" id="z78ix2ri">
    <Component name="SuggestHeroCell" id="ta6ob" size={[HERO_SIZE, 216]}>
      <Instance name="comp_hero" is="Common/C_ItemB" position={[3, 6]} scale={0.92} />
      <Image name="img_core" src={tag('核心', 'danger', 16)} position={[24, 76]} touchable={false} />
      <Text
        name="txt_effect"
        {...style.bodySecondary}
        fontSize={18}
        leading={3}
        align="center"
        position={[2, 118]}
        size={[HERO_SIZE - 4, 94]}
      />
    </Component>
    <Component name="ExpandButton" size={[64, 56]} button={{ mode: 'check' }}>
      <StateController name="button" states={['up', 'down']} />
      {/* The states of the button. It is pressed while the row is expanded. */}
      <Image name="img_down" src={arrow('down')} position={[12, 8]} show={{ button: ['up'] }} />
      <Image name="img_up" src={arrow('up')} position={[12, 8]} show={{ button: ['down'] }} />
    </Component>
    <Component name="SuggestCell" id="ta6oa" size={[ROW_WIDTH, COLLAPSED_HEIGHT]} overflow="hidden">
      <StateController name="c1" states={['collapsed', 'open']} />
      <Image
        name="img_card"
        src={lightPanel()}
        size={[ROW_WIDTH, COLLAPSED_HEIGHT - 4]}
        constraints="height"
      />
      <Text name="txt_name" {...style.heading} position={[20, 8]} size={[330, 38]} autoSize="shrink" />
      <Text
        name="txt_num"
        {...style.heading}
        color={color.negative}
        align="right"
        position={[360, 8]}
        size={[76, 38]}
      />
      <Image name="img_full" src={tag('已集齐', 'confirm', 18)} position={[358, 12]} />
      <Instance
        name="btn_hide"
        is="ExpandButton"
        position={[440, 0]}
        stateLink={{ controller: 'c1', state: 'open' }}
      />
      <Text
        name="txt_desc"
        {...style.bodySecondary}
        fontSize={18}
        leading={4}
        position={[20, 48]}
        size={[ROW_WIDTH - 40, 74]}
        autoSize="shrink"
      />
      <List
        name="list_hero"
        item="SuggestHeroCell"
        layout="row"
        gap={[0, 0]}
        position={[10, 124]}
        size={[ROW_WIDTH - 20, EXPANDED_HEIGHT - 132]}
      />
    </Component>
    <Component name="SuggestMain" id="ta6o0" size={[588, 880]}>
      <PopupPanel name="comp_bg" title="推荐阵容" size={[588, 880]} />
      <InsetPanel position={[28, 50]} size={[532, 788]} />
      <List
        name="list_team"
        item="SuggestCell"
        layout="column"
        gap={[0, 4]}
        scroll="vertical"
        position={[38, 60]}
        size={[ROW_WIDTH, 768]}
      />
    </Component>
  </Package>
);
