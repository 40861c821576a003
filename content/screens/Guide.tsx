// Tutorial: pointing finger, short texts, and a dark overlay with a cutout around the target.

import {
  Component,
  DynamicImage,
  Group,
  Image,
  Instance,
  Package,
  Shape,
  Text,
  Transition,
} from '#screen/elements';
import { svgImage } from '../art/svg';
import { icon } from '../uiKit/badges';
import { color } from '../uiKit/palette';
import { lightPanel } from '../uiKit/panels';
import { style } from '../uiKit/text';
import { TapToContinue } from './common/components';

const MASK_SIDES = ['up', 'down', 'left', 'right'];
const OVERLAY_COLOR = '#180e38';
/** Size of the nine-slice images that give the cutout round corners and an outline. */
const FRAME_SIZE = 80;
const CORNER_RADIUS = 30;
/** Path of a square without its rounded inner part. */
function createFramePath(): string {
  const [size, r] = [FRAME_SIZE, CORNER_RADIUS];
  const arcTo = (x: number, y: number): string => `A${r} ${r} 0 0 0 ${x} ${y}`;
  const square = `M0 0 H${size} V${size} H0Z`;
  const left = `M${r} 0 ${arcTo(0, r)} V${size - r}`;
  const bottom = `${arcTo(r, size)} H${size - r}`;
  const right = `${arcTo(size, size - r)} V${r}`;
  return `${square} ${left} ${bottom} ${right} ${arcTo(size - r, 0)}Z`;
}
const createNineSlice = (svg: string) =>
  svgImage(FRAME_SIZE, FRAME_SIZE, svg, {
    nineSlice: [CORNER_RADIUS, CORNER_RADIUS, FRAME_SIZE - 2 * CORNER_RADIUS, FRAME_SIZE - 2 * CORNER_RADIUS],
  });

const PRESS_RING = svgImage(
  72,
  72,
  '<circle cx="36" cy="36" r="31" fill="#ffc94a" fill-opacity=".35" stroke="#ffc94a" stroke-width="6"/>',
);
const HAND_LIFTED: [number, number] = [-34, 26];
const HAND_PRESSED: [number, number] = [-34, 2];
const HAND_MOVE_MS = 420;
/** Transition step that moves the hand. */
const handStep = (startMs: number, from: [number, number], to: [number, number]) =>
  ({ startMs, target: 'img_hand', prop: 'xy', from, to, ms: HAND_MOVE_MS, ease: 'sineInOut' }) as const;

export default (
  <Package name="Guide" id="xl5egfq5">
    {/* Hand that shows a tap or a long press. Its position is the fingertip. */}
    <Component name="GuideHandComp" id="b1ppz" size={[1, 1]} blocksTouches={false}>
      <Group name="gp_ani">
        <Image
          name="img_ring"
          src={PRESS_RING}
          position={[-36, -36]}
          pivot={[0.5, 0.5]}
          alpha={0}
          touchable={false}
        />
        <Image
          name="img_hand"
          src={icon('backhand-index-pointing-up', 92)}
          position={HAND_LIFTED}
          touchable={false}
        />
      </Group>
      <Transition
        name="tap"
        steps={[handStep(0, HAND_LIFTED, HAND_PRESSED), handStep(HAND_MOVE_MS, HAND_PRESSED, HAND_LIFTED)]}
      />
      <Transition
        name="hold"
        steps={[
          handStep(0, HAND_LIFTED, HAND_PRESSED),
          { startMs: 300, target: 'img_ring', prop: 'scale', from: [0.3, 0.3], to: [1, 1], ms: 900 },
          { startMs: 300, target: 'img_ring', prop: 'alpha', from: 1, to: 0.6, ms: 900 },
          { startMs: 1250, target: 'img_ring', prop: 'alpha', to: 0 },
          handStep(1300, HAND_PRESSED, HAND_LIFTED),
        ]}
      />
    </Component>
    {/* Fits between the buttons of the lobby. */}
    <Component name="GuideTipsComp" id="b1pp10" size={[440, 112]} blocksTouches={false}>
      <Image name="img_card" src={lightPanel()} size={[440, 112]} touchable={false} />
      <Group name="gp_ani">
        <Image name="img_fox" src={icon('fox', 92)} position={[14, 8]} touchable={false} />
      </Group>
      <Text
        name="txt_tips"
        {...style.body}
        fontSize={22}
        valign="middle"
        position={[112, 8]}
        size={[318, 96]}
        autoSize="shrink"
      />
    </Component>
    {/* Dark overlay on the four sides of the cutout. */}
    <Component name="GuideMask" size={[640, 1136]}>
      {MASK_SIDES.map((side) => (
        <Shape name={side} shape="rect" color={OVERLAY_COLOR} size={[640, 10]} touchable={false} />
      ))}
    </Component>
    <Component name="GuideMain" id="b1ppy" size={[640, 1136]} blocksTouches={false}>
      {/* Image for story scenes, which covers the screen. */}
      <DynamicImage name="img_bg" size={[640, 1136]} fit="cover" visible={false} touchable={false} />
      <Instance name="sp_content" is="GuideMask" constraints={['width', 'height']} />
      <Image
        name="img_corners"
        src={createNineSlice(`<path fill-rule="evenodd" fill="${OVERLAY_COLOR}" d="${createFramePath()}"/>`)}
        touchable={false}
      />
      {/* Golden outline of the cutout. */}
      <Image
        name="img_light"
        src={createNineSlice(
          `<rect x="2" y="2" width="${FRAME_SIZE - 4}" height="${FRAME_SIZE - 4}" rx="${CORNER_RADIUS - 2}" fill="none" stroke="#ffc94a" stroke-width="4"/>`,
        )}
        touchable={false}
      />
      <Instance name="sp_tips" is="GuideTipsComp" position={[100, 420]} touchable={false} />
      <Instance name="sp_hand" is="GuideHandComp" touchable={false} />
      <Text
        name="txt_content"
        {...style.body}
        color={color.white}
        align="center"
        position={[60, 480]}
        size={[520, 160]}
        visible={false}
      />
      <TapToContinue y={560} />
    </Component>
  </Package>
);
