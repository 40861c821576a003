// Common parts of both lotteries: progress to the guaranteed draw, buttons and prices.

import {
  Component,
  DynamicImage,
  Group,
  Image,
  Instance,
  StateController,
  Text,
  Transition,
} from '#screen/elements';
import type { Vec2 } from '../../../src/engine/ui/format';
import { rays } from '../../art/light';
import { outlinedText } from '../../art/outlinedText';
import { draw, svgImage, transform } from '../../art/svg';
import { BUTTON_SHADOW_HEIGHT, buttonBackground } from '../../uiKit/buttonImages';
import { Checkbox, SquareButton } from '../../uiKit/buttons';
import { HudPanel } from '../../uiKit/components';
import { BUTTON_COLORS, color, QUALITIES } from '../../uiKit/palette';
import { style } from '../../uiKit/text';
import { NotificationBadge, StageBackdrop } from '../common/components';

const BUTTON_WIDTH = 250;
export const TITLE_SIZE = [420, 92] as const;
/** Title image with a second line below it. */
export const lotteryTitle = (title: string, subtitle: string) =>
  svgImage(
    ...TITLE_SIZE,
    transform(outlinedText(title, { size: 50, outlineWidth: 11, fill: color.gold }), { x: 210, y: 34 }) +
      transform(outlinedText(subtitle, { size: 20, outlineWidth: 5 }), { x: 210, y: 78 }),
  );

const lotteryButton = (id: string) => (
  <Component name="LotteryButton" id={id} size={[BUTTON_WIDTH, 84]} button>
    <StateController name="ctrl" states={['ad', 'price']} />
    <Image
      name="img_priceBackground"
      src={buttonBackground('primary', 84)}
      size={[BUTTON_WIDTH, 84 + BUTTON_SHADOW_HEIGHT]}
      show={{ ctrl: ['price'] }}
    />
    <Image
      name="img_adBackground"
      src={buttonBackground('ad', 84)}
      size={[BUTTON_WIDTH, 84 + BUTTON_SHADOW_HEIGHT]}
      show={{ ctrl: ['ad'] }}
    />
    <Text
      name="title"
      {...style.button('primary', 84)}
      fontSize={28}
      position={[10, 4]}
      size={[BUTTON_WIDTH - 20, 42]}
      stateChanges={{ ctrl: { ad: { outline: BUTTON_COLORS.ad.outline } } }}
    />
    <Group name="ad" show={{ ctrl: ['ad'] }}>
      <Instance name="img_adIcon" is="Common/C_AdIcon" position={[78, 46]} />
      <Text
        name="txt_ad"
        text="免费"
        {...style.hud}
        fontSize={22}
        align="left"
        position={[118, 42]}
        size={[80, 34]}
      />
    </Group>
    <DynamicImage
      name="cost_icon"
      position={[82, 40]}
      size={[34, 34]}
      fit="contain"
      show={{ ctrl: ['price'] }}
    />
    <Text
      name="lb"
      {...style.hud}
      fontSize={22}
      align="left"
      position={[122, 42]}
      size={[90, 34]}
      show={{ ctrl: ['price'] }}
    />
    <NotificationBadge corner={[BUTTON_WIDTH, 0]} />
  </Component>
);
/** Components that both packages need: buttons and the check box that skips the animation. */
export const LotteryComponents = ({ id }: { id: string }) => [
  lotteryButton(id),
  <SquareButton name="HelpButton" kind="secondary" size={54} symbol="help" />,
  <Checkbox name="SkipCheck" title={{ text: '跳过动画', width: 118, extraTapHeight: 40 }} />,
];

const PINNED_TO_BOTTOM = 'bottom-bottom';
/** "Guaranteed within 8 draws", for two qualities. */
export const LotteryFooter = ({ qualities, itemName }: { qualities: [number, number]; itemName: string }) => [
  <HudPanel position={[60, 706]} size={[520, 106]} constraints={PINNED_TO_BOTTOM} />,
  ...qualities.map((quality, i) => (
    <Group name={`gp_${i + 1}`}>
      <Text
        text="再抽"
        {...style.caption}
        fontSize={21}
        align="right"
        position={[90, 714 + i * 44]}
        size={[110, 40]}
        constraints={PINNED_TO_BOTTOM}
      />
      <Text
        name={`lb_num${i + 1}`}
        {...style.hud}
        fontSize={30}
        color={color.gold}
        position={[204, 712 + i * 44]}
        size={[64, 42]}
        constraints={PINNED_TO_BOTTOM}
      />
      <Text
        text="次内必得"
        {...style.caption}
        fontSize={21}
        align="left"
        position={[272, 714 + i * 44]}
        size={[110, 40]}
        constraints={PINNED_TO_BOTTOM}
      />
      <Text
        name={['img_q1', 'img_q2'][i]}
        text={`${QUALITIES[quality]!.name}${itemName}`}
        {...style.hud}
        fontSize={25}
        color={QUALITIES[quality]!.frame.light}
        align="left"
        position={[374, 713 + i * 44]}
        size={[170, 40]}
        constraints={PINNED_TO_BOTTOM}
      />
    </Group>
  )),
  // Remaining draws of the day.
  <Group name="gp_3">
    <Text
      name="lb_remain"
      {...style.caption}
      align="left"
      position={[66, 826]}
      size={[300, 36]}
      constraints={PINNED_TO_BOTTOM}
    />
  </Group>,
  <Instance name="btn_check" is="SkipCheck" position={[416, 786]} constraints={PINNED_TO_BOTTOM} />,
  <Instance
    name="btn_1"
    is="LotteryButton"
    title="抽1次"
    position={[54, 880]}
    constraints={PINNED_TO_BOTTOM}
  />,
  <Instance
    name="btn_10"
    is="LotteryButton"
    title="抽10次"
    position={[336, 880]}
    constraints={PINNED_TO_BOTTOM}
  />,
  <Instance name="btn_help" is="HelpButton" position={[568, 82]} />,
];

/** Pedestal for the crystal ball or the chest. */
export const pedestal = svgImage(
  520,
  150,
  draw(
    (defs) => `<ellipse cx="260" cy="80" rx="256" ry="66" fill="#1a1440" opacity=".55"/>
    <ellipse cx="260" cy="72" rx="250" ry="62" fill="${defs.gradient('#6b69cf', '#37329a')}" stroke="#a5a8f7" stroke-width="5"/>
    <ellipse cx="260" cy="72" rx="196" ry="44" fill="none" stroke="#ffd04a" stroke-width="4" stroke-dasharray="14 9"/>`,
  ),
);

/**
 * Slowly rotating light behind the crystal ball or the chest. `fadeToDarkStep` dims it, so that colours stand
 * out.
 */
export const BackLight = ({ position }: { position: Vec2 }) => [
  <Image
    name="img_bg"
    src={rays()}
    position={position}
    pivot={[0.5, 0.5]}
    anchor
    alpha={0.8}
    constraints="middle-middle"
    touchable={false}
  />,
  <Transition
    name="rotateRays"
    autoPlay={{ repeat: -1 }}
    steps={[{ startMs: 0, target: 'img_bg', prop: 'rotation', from: 0, to: 360, ms: 40000 }]}
  />,
  <StageBackdrop name="img_overlay" alpha={0} touchable={false} />,
];
const fadeStep = (from: number, to: number, ms: number) => ({
  startMs: 0,
  target: 'img_overlay',
  prop: 'alpha' as const,
  from,
  to,
  ms,
});
export const fadeToDarkStep = fadeStep(0, 0.75, 300);
export const fadeFromDarkStep = fadeStep(0.75, 0, 900);

const SWING_MS = 70;
/** Transition steps that rotate `target` to each angle in turn. */
export const createShakeSteps = (target: string, start: number, angles: number[]) =>
  angles.map((to, i) => ({
    startMs: start + i * SWING_MS,
    target,
    prop: 'rotation' as const,
    from: i === 0 ? 0 : angles[i - 1],
    to,
    ms: SWING_MS,
  }));

const flashImage = svgImage(
  40,
  40,
  draw((defs) => {
    const gradient = defs.radialGradient([
      [0, '#ffffff'],
      [0.6, '#fffbe6', 0.95],
      [1, '#ffe9a0', 0],
    ]);
    return `<circle cx="20" cy="20" r="20" fill="${gradient}"/>`;
  }),
);
/** Full-screen flash from one point: `expandFlashSteps` expands it, and `fadeFlashSteps` fades it out. */
export const Flash = ({ name, position }: { name: string; position: Vec2 }) => (
  <Group name={name}>
    <Image
      name="img_flash"
      src={flashImage}
      position={position}
      pivot={[0.5, 0.5]}
      anchor
      alpha={0}
      constraints="middle-middle"
      touchable={false}
    />
  </Group>
);
/** The flash is 40 px wide, and grows beyond the edges of the tallest screens. */
const FULL_SCALE = [70, 70];
export const expandFlashSteps = [
  { startMs: 0, target: 'img_flash', prop: 'alpha' as const, from: 0, to: 1, ms: 120 },
  {
    startMs: 0,
    target: 'img_flash',
    prop: 'scale' as const,
    from: [4, 4],
    to: FULL_SCALE,
    ms: 260,
    ease: 'quadIn' as const,
  },
];
export const fadeFlashSteps = [
  { startMs: 0, target: 'img_flash', prop: 'scale' as const, to: FULL_SCALE },
  { startMs: 0, target: 'img_flash', prop: 'alpha' as const, from: 1, to: 0, ms: 360 },
];
