// Packs after a chapter, with a selectable reward.

import {
  Component,
  DynamicImage,
  Image,
  Instance,
  List,
  Package,
  StateController,
  Text,
} from '#screen/elements';
import { draw, OUTLINE_COLOR, svgImage } from '../art/svg';
import { tag } from '../uiKit/badges';
import { PushButton, SquareButton } from '../uiKit/buttons';
import { Heading, InsetPanel, PopupPanel } from '../uiKit/components';
import { selectionRing } from '../uiKit/frames';
import { cacheImage } from '../uiKit/shapes';
import { style } from '../uiKit/text';

const WIDTH = 588;
const HEIGHT = 830;
const CELL_SIZE: [number, number] = [100, 132];
const CHOICE_INDICES = [0, 1, 2, 3, 4];
/** Distance between the left edges of two choices. */
const CHOICE_SPACING = 101;

/** Page indicator: a dot for each offered pack. */
const pageDot = (state: 'selected' | 'unselected') =>
  cacheImage(`page dot ${state}`, () =>
    svgImage(
      20,
      20,
      draw(
        (defs) =>
          `<circle cx="10" cy="10" r="8" fill="${state === 'selected' ? defs.gradient('#ffe98a', '#ffa51f') : '#d9b27c'}" stroke="${OUTLINE_COLOR}" stroke-width="3"/>`,
      ),
    ),
  );

export default (
  <Package name="LevelGift" id="7lyejf2u">
    <Component name="levelGiftComp" id="eqqxo" size={CELL_SIZE} button={{ pressEffect: 'none' }}>
      <Instance name="comp_item" is="Common/C_ItemB" />
      <Text
        name="txt_name"
        {...style.attribute}
        fontSize={18}
        align="center"
        position={[-4, 104]}
        size={[108, 28]}
        autoSize="shrink"
      />
    </Component>
    <Component name="PageDot" size={[20, 20]} button={{ mode: 'radio', pressEffect: 'none' }}>
      <StateController name="button" states={['up', 'down']} />
      <Image name="img_off" src={pageDot('unselected')} show={{ button: ['up'] }} />
      <Image name="img_on" src={pageDot('selected')} show={{ button: ['down'] }} />
    </Component>
    <SquareButton name="PreviousButton" kind="primary" size={54} symbol="left" />
    <SquareButton name="NextButton" kind="primary" size={54} symbol="right" />
    <PushButton name="PayButton" payment="money" size={[280, 84]} hasShine />

    <Component name="LevelGiftMain" id="eqqx0" size={[WIDTH, HEIGHT]}>
      {/* State: index of the selected reward. */}
      <StateController name="c1" states={5} />
      <PopupPanel title="庆功礼包" size={[WIDTH, HEIGHT]} />
      <DynamicImage name="img_bg" position={[18, 42]} size={[552, 188]} fit="fill" />
      <Text
        name="txt_level"
        {...style.name}
        fontSize={32}
        position={[44, 66]}
        size={[250, 48]}
        autoSize="shrink"
      />
      <Image name="img_value" src={tag('超值', 'danger', 24)} position={[44, 124]} rotation={-4} />
      <Text
        name="txt_value"
        {...style.hudGold}
        fontSize={24}
        align="left"
        position={[120, 122]}
        size={[170, 36]}
      />
      <Text
        name="txt_time"
        {...style.hud}
        align="left"
        position={[44, 176]}
        size={[290, 34]}
        autoSize="shrink"
      />

      <Heading text="购买即得" position={[34, 240]} width={520} />
      <InsetPanel position={[34, 278]} size={[520, 156]} />
      <List
        name="list_gift"
        item="levelGiftComp"
        layout="row"
        gap={[18, 0]}
        align="center"
        scroll="horizontal"
        padding={[6, 6, 8, 0]}
        position={[42, 284]}
        size={[504, 148]}
      />
      <Heading text="任选一份" position={[34, 446]} width={520} />
      <InsetPanel position={[34, 484]} size={[520, 158]} />
      {CHOICE_INDICES.map((i) => [
        <Image
          name={`img_selected${i}`}
          src={selectionRing()}
          position={[38 + i * CHOICE_SPACING, 492]}
          show={{ c1: [i] }}
        />,
        <Instance
          name={`btn_gift${i}`}
          is="levelGiftComp"
          position={[48 + i * CHOICE_SPACING, 502]}
          scale={0.92}
        />,
      ])}
      <List
        name="list_tab"
        item="PageDot"
        layout="row"
        gap={[10, 0]}
        align="center"
        selection="single"
        position={[94, 654]}
        size={[400, 22]}
      />
      <Instance name="btn_last" is="PreviousButton" position={[62, 706]} />
      <Instance name="btn_next" is="NextButton" position={[472, 706]} />
      <Instance name="btn_pay" is="PayButton" position={[154, 690]} />
      {/* On iOS in the Douyin app, `btn_payDouyin` replaces `btn_pay`. */}
      <Instance name="btn_payDouyin" is="PayButton" position={[154, 690]} visible={false} />
    </Component>
  </Package>
);
