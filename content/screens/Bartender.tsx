// Tavern: the current guest speaks, the others wait below.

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
import { draw, OUTLINE_COLOR, svgImage } from '../art/svg';
import { icon, tag } from '../uiKit/badges';
import { ProgressBar } from '../uiKit/bars';
import { color } from '../uiKit/palette';
import { hudPanel } from '../uiKit/panels';
import { style } from '../uiKit/text';
import { AnimationAnchor } from './common/components';

/** The sixth guest is half visible, as a hint that the list scrolls. */
const CELL_SIZE = { width: 104, height: 128 };
const PINNED_TO_BOTTOM = 'bottom-bottom';
const selectionRing = svgImage(
  CELL_SIZE.width + 8,
  CELL_SIZE.height + 8,
  `<rect x="4" y="4" width="${CELL_SIZE.width}" height="${CELL_SIZE.height}" rx="20" fill="none" stroke="#fff2a0" stroke-width="7"/>`,
);

const BUBBLE_PATH =
  'M26 3 H474 Q497 3 497 26 V64 Q497 87 474 87 H270 L250 108 L230 87 H26 Q3 87 3 64 V26 Q3 3 26 3Z';
/** Speech bubble that points to the guest. */
const bubble = svgImage(
  500,
  112,
  draw(
    (defs) =>
      `<path d="${BUBBLE_PATH}" fill="${defs.gradient('#fffaf0', '#fdebcb')}" stroke="${OUTLINE_COLOR}" stroke-width="4" stroke-linejoin="round"/>`,
  ),
);

export default (
  <Package name="Bartender" id="60yjqf63">
    <Component name="BartenderItem" id="aw54j" size={[CELL_SIZE.width, CELL_SIZE.height]}>
      <StateController name="cntr_state" states={['locked', 'unlocked', 'inUse']} />
      <DynamicImage name="img_bg" size={[CELL_SIZE.width, CELL_SIZE.height]} fit="fill" />
      <DynamicImage
        name="gp_role"
        position={[2, 14]}
        size={[100, 100]}
        fit="contain"
        stateChanges={{ cntr_state: { locked: { grayed: true } } }}
      />
      <Image name="img_lock" src={icon('locked', 34)} position={[64, 88]} show={{ cntr_state: ['locked'] }} />
      <Image
        name="img_use"
        src={tag('陪伴', 'confirm')}
        position={[22, 100]}
        show={{ cntr_state: ['inUse'] }}
      />
      <Image name="img_sel" src={selectionRing} position={[-4, -4]} visible={false} />
    </Component>
    <ProgressBar name="FavorBar" size={[420, 28]} color="red" title="valueAndMax" />

    <Component name="BartenderMain" id="aw540" size={[640, 1136]} blocksTouches={false}>
      {/* Whether the privilege of the guest is active. Otherwise its text is grey. */}
      <StateController name="ctrl_privilege" states={['inactive', 'active']} />
      <DynamicImage
        name="img_bg"
        position={[0, 0]}
        size={[640, 1136]}
        fit="cover"
        constraints={['width', 'height']}
        touchable={false}
      />
      <Image name="img_namePlate" src={hudPanel(18)} position={[170, 78]} size={[300, 63]} alpha={0.85} />
      <DynamicImage name="img_name" position={[188, 84]} size={[264, 46]} fit="contain" />
      <Instance name="btn_rule" is="Common/ButtonHelp" position={[576, 82]} />
      <AnimationAnchor name="gp_attendant" position={[320, 656]} scale={2.3} constraints="middle-middle" />
      {/* Taps on the guest show the next line of dialogue. */}
      <Shape
        name="gp_roleclick"
        shape="rect"
        color="#ffffff"
        alpha={0.01}
        position={[170, 340]}
        size={[300, 330]}
        constraints="middle-middle"
      />
      <Group name="gp_dialog" constraints="middle-middle">
        <Image name="img_bubble" src={bubble} position={[70, 160]} touchable={false} />
        <Text
          name="lb_tips"
          {...style.body}
          align="center"
          valign="middle"
          position={[92, 166]}
          size={[456, 74]}
          autoSize="shrink"
          touchable={false}
        />
      </Group>
      <Instance name="btn_l" is="Common/ButtonLeft" position={[24, 480]} constraints="middle-middle" />
      <Instance name="btn_r" is="Common/ButtonRight" position={[562, 480]} constraints="middle-middle" />

      {/* Privilege of the guest. */}
      <Group name="gp_des">
        <Image
          name="img_desbg"
          src={hudPanel(14)}
          position={[70, 716]}
          size={[500, 47]}
          constraints={PINNED_TO_BOTTOM}
          stateChanges={{ ctrl_privilege: { inactive: { icon: hudPanel(14, ['#8d86a3', '#5d5670']) } } }}
        />
        <Text
          name="txt_des"
          {...style.caption}
          color={color.gold}
          position={[84, 717]}
          size={[472, 40]}
          autoSize="shrink"
          constraints={PINNED_TO_BOTTOM}
        />
      </Group>
      <Group name="gp_favor">
        <Image
          name="img_heart"
          src={icon('red-heart', 44)}
          position={[20, 784]}
          constraints={PINNED_TO_BOTTOM}
        />
        <Text
          name="txt_favorlv"
          {...style.name}
          fontSize={22}
          position={[72, 772]}
          size={[320, 30]}
          constraints={PINNED_TO_BOTTOM}
        />
        <Instance
          name="bar_favor"
          is="FavorBar"
          position={[70, 804]}
          scale={[0.8, 1]}
          constraints={PINNED_TO_BOTTOM}
          touchable={false}
        />
      </Group>
      <Instance
        name="btn_favorability"
        is="Common/C_ButtonP1"
        title="送礼"
        position={[424, 774]}
        constraints={PINNED_TO_BOTTOM}
      />
      {/* `btn_accompany` and `btn_unsnatch` are unused so far. */}
      <Instance name="btn_accompany" is="Common/C_ButtonP2" visible={false} />
      <Instance name="btn_unsnatch" is="Common/C_ButtonP2" visible={false} />
      <List
        name="gp_list"
        item="BartenderItem"
        layout="row"
        gap={[8, 0]}
        scroll="horizontal"
        padding={[6, 6, 6, 6]}
        position={[8, 866]}
        size={[624, 144]}
        constraints={PINNED_TO_BOTTOM}
      />
    </Component>
  </Package>
);
