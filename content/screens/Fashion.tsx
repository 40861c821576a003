// Fashion screen. Every owned fashion strengthens all heroes, but only one is displayed.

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
import { BACKGROUND_OVERSCAN } from '../art/landscape';
import { icon, tag } from '../uiKit/badges';
import { panel } from '../uiKit/panels';
import { style } from '../uiKit/text';
import { AnimationAnchor } from './common/components';

/**
 * Both the card and the main screen declare a `cntrl_type` controller with these states, but each
 * keeps its own value. The panel can thus show `notOwned` for the selected fashion while another
 * card is marked as `equipped`. The conditions below repeat these names as strings, so renaming a
 * state means changing them too. A card has no mark for `owned`.
 */
const FASHION_STATES = ['notOwned', 'owned', 'equipped'];
/**
 * Four cards with three gaps of 10 take 558 of the list's 584, so a fifth makes it scroll. The
 * card is 12 higher than its pictures: they rest at y 10 and move to 0 when the card is selected,
 * without leaving its bounds. The background and the picture must move by the same amount, or they
 * drift apart.
 */
const CARD_SIZE = { width: 132, height: 160 };
/**
 * Top of the panel at the bottom of the screen. Its contents are placed relative to this, so
 * changing it moves them together: the buttons are at 640 + 96 = 736 and the list at 640 + 196 =
 * 836. The panel itself ends at 640 + 392 = 1032.
 */
const SHEET_Y = 640;
/**
 * Each part of the bottom panel carries this constraint itself, including the children of
 * `gp_center`, as the group has none. A part without it would leave the panel when the screen
 * height differs from 1136. The background and the role use `middle-middle` instead.
 */
const PINNED_TO_BOTTOM = 'bottom-bottom';

/**
 * Two independent controllers drive a card: `button` raises the pictures on selection, and
 * `cntrl_type` shows the worn tag or the lock. On the main screen, `cntrl_type` picks one of three
 * buttons that share the position 408, 736, so their conditions must stay exclusive; the cost
 * appears with the `notOwned` one. The background extends beyond the screen by the overscan at
 * both ends: with 100, it would run from -100 to 1236. `lbl_attr` is a template, so its text comes
 * from setting the `count` variable. The pictures named `loader_...` have no source here and stay
 * without one until it is set.
 */
export default (
  <Package name="Fashion" id="5vaajmv3">
    <Component
      name="FashionCard"
      id="g8f2ro"
      size={[CARD_SIZE.width, CARD_SIZE.height]}
      button={{ mode: 'radio', pressEffect: 'none' }}
    >
      <StateController name="button" states={['up', 'down']} />
      <StateController name="cntrl_type" states={FASHION_STATES} />
      <DynamicImage
        name="loader_bg"
        position={[4, 10]}
        size={[124, 148]}
        fit="fill"
        stateChanges={{ button: { down: { position: [4, 0] } } }}
      />
      <DynamicImage
        name="loader_card"
        position={[4, 10]}
        size={[124, 148]}
        fit="contain"
        stateChanges={{ button: { down: { position: [4, 0] } } }}
      />
      <Group name="inuse" show={{ cntrl_type: ['equipped'] }}>
        <Image name="img_equipped" src={tag('穿戴中', 'confirm', 18)} position={[28, 122]} />
      </Group>
      <Group name="lock" show={{ cntrl_type: ['notOwned'] }}>
        <Image name="img_lock" src={icon('locked', 40)} position={[84, 108]} />
      </Group>
    </Component>

    <Component name="FashionMain" id="f4fs0" size={[640, 1136]} blocksTouches={false}>
      <StateController name="cntrl_type" states={FASHION_STATES} />
      <DynamicImage
        name="loader_bg"
        position={[0, -BACKGROUND_OVERSCAN]}
        size={[640, 1136 + 2 * BACKGROUND_OVERSCAN]}
        fit="cover"
        constraints="middle-middle"
        touchable={false}
      />
      {/* The player's role, wearing the selected fashion. */}
      <AnimationAnchor name="loader_role" position={[320, 586]} scale={2.9} constraints="middle-middle" />
      <DynamicImage
        name="loader_name"
        position={[180, 140]}
        size={[280, 60]}
        fit="contain"
        touchable={false}
        constraints="middle-middle"
      />
      <Instance name="btn_Left" is="Common/ButtonLeft" position={[24, 380]} constraints="middle-middle" />
      <Instance name="btn_right" is="Common/ButtonRight" position={[562, 380]} constraints="middle-middle" />

      <Image
        name="img_panel"
        src={panel()}
        position={[8, SHEET_Y]}
        size={[624, 392]}
        constraints={PINNED_TO_BOTTOM}
      />
      {/* Skill and attribute bonus of the selected fashion, with one button per state. */}
      <Group name="gp_center">
        <Instance
          name="comp_skill"
          is="Common/C_SkillComp"
          position={[34, SHEET_Y + 28]}
          constraints={PINNED_TO_BOTTOM}
        />
        <Text
          name="txt_skill"
          {...style.heading}
          position={[174, SHEET_Y + 30]}
          size={[250, 34]}
          autoSize="shrink"
          constraints={PINNED_TO_BOTTOM}
        />
        <Text
          name="lbl_attr"
          text="{count=}"
          template
          {...style.body}
          valign="middle"
          position={[174, SHEET_Y + 68]}
          size={[236, 40]}
          autoSize="shrink"
          singleLine
          constraints={PINNED_TO_BOTTOM}
        />
        <Instance
          name="comp_cost"
          is="Common/C_CostComp"
          position={[408, SHEET_Y + 38]}
          constraints={PINNED_TO_BOTTOM}
          show={{ cntrl_type: ['notOwned'] }}
        />
        <Instance
          name="btn_hasNo"
          is="Common/C_ButtonP2"
          title="未拥有"
          grayed
          position={[408, SHEET_Y + 96]}
          constraints={PINNED_TO_BOTTOM}
          show={{ cntrl_type: ['notOwned'] }}
        />
        <Instance
          name="btn_used"
          is="Common/C_ButtonP1"
          title="穿戴"
          position={[408, SHEET_Y + 96]}
          constraints={PINNED_TO_BOTTOM}
          show={{ cntrl_type: ['owned'] }}
        />
        <Instance
          name="btn_noUsed"
          is="Common/C_ButtonP2"
          title="脱下"
          position={[408, SHEET_Y + 96]}
          constraints={PINNED_TO_BOTTOM}
          show={{ cntrl_type: ['equipped'] }}
        />
      </Group>
      {/* All fashions. The selected card is higher. */}
      <List
        name="gp_list"
        item="FashionCard"
        layout="row"
        gap={[10, 0]}
        selection="single"
        align="center"
        scroll="horizontal"
        position={[28, SHEET_Y + 196]}
        size={[584, 164]}
        constraints={PINNED_TO_BOTTOM}
      />
    </Component>
  </Package>
);
