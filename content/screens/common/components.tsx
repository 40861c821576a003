// Building blocks of shared components, such as notification badges and anchors for characters.

import {
  DynamicImage,
  Image,
  Instance,
  type InstanceProps,
  List,
  type ListProps,
  Shape,
  Text,
  type TextProps,
  Transition,
} from '#screen/elements';
import type { Vec2 } from '../../../src/engine/ui/format';
import { rays } from '../../art/light';
import { tag } from '../../uiKit/badges';
import { style } from '../../uiKit/text';

interface NotificationBadgeProps extends Pick<InstanceProps, 'constraints'> {
  name?: string;
  corner: Vec2;
}
/** Notification badge, hidden until code shows it. `corner` is the top right corner of its parent. */
export const NotificationBadge = ({
  name = 'comp_redPoint',
  corner,
  constraints = 'right-right',
}: NotificationBadgeProps) => (
  <Instance
    name={name}
    is="Common/C_RedPoint"
    position={[corner[0] - 19, corner[1] - 11]}
    visible={false}
    touchable={false}
    constraints={constraints}
  />
);

interface AnimationAnchorProps extends Pick<InstanceProps, 'constraints'> {
  name: string;
  position: Vec2;
  scale?: number;
}
/** Empty anchor for a character or an effect. Its feet or its centre are at this point. */
export const AnimationAnchor = ({ name, position, scale = 1, constraints }: AnimationAnchorProps) => (
  <Shape
    name={name}
    shape="none"
    position={position}
    size={[1, 1]}
    scale={scale}
    constraints={constraints}
    touchable={false}
  />
);

/** Stars over the bottom edge of a cell of 100 × 100, centred horizontally. */
export const StarRow = (props: Partial<InstanceProps> & Pick<InstanceProps, 'is'>) => (
  <Instance position={[8.5, 82]} constraints="center-center" touchable={false} {...props} />
);

/** Item count at the bottom of a cell of 100 × 100. */
export const Count = ({ name }: { name: string }) => (
  <Text name={name} {...style.count} position={[1, 65]} size={[95, 32]} />
);

interface ItemRowProps extends Pick<ListProps, 'constraints' | 'scale'> {
  name: string;
  gap: number;
  position: Vec2;
  size: Vec2;
  /** For more items than fit. */
  isScrollable?: boolean;
}
/** Horizontal, centred list of items. */
export const ItemRow = ({ gap, isScrollable, ...list }: ItemRowProps) => (
  <List
    {...list}
    item="Common/C_ItemB"
    layout="row"
    gap={[gap, 0]}
    align="center"
    scroll={isScrollable ? 'horizontal' : undefined}
  />
);

interface BackdropProps {
  name?: string;
  position?: Vec2;
  size: Vec2;
  alpha?: number;
  touchable?: boolean;
}
/** Dims the elements behind it and blocks their touches. */
export const Backdrop = ({ alpha = 0.72, ...layout }: BackdropProps) => (
  <Shape {...layout} shape="rect" color="#180e38" alpha={alpha} constraints={['width', 'height']} />
);

interface StageBackdropProps extends Pick<BackdropProps, 'name' | 'alpha' | 'touchable'> {
  /** Size of the component that contains the backdrop. It must be centred on the stage. */
  parentSize?: Vec2;
}
/** Covers the tallest screens, although layers start below their round corners, and the edges of screens that shake. */
const STAGE_BACKDROP_SIZE: Vec2 = [660, 1500];
/** Backdrop for the whole stage, including the area behind the camera notch of tall phones. */
export const StageBackdrop = ({
  parentSize: [width, height] = [640, 1136],
  ...props
}: StageBackdropProps) => (
  <Backdrop
    {...props}
    position={[(width - STAGE_BACKDROP_SIZE[0]) / 2, (height - STAGE_BACKDROP_SIZE[1]) / 2]}
    size={STAGE_BACKDROP_SIZE}
  />
);

/** Career badge on its pennant, inside the corner of a cell of 100 × 100, because lists clip the rest. */
export const CareerBadge = () => [
  // The pennant, in the colour of the quality.
  <DynamicImage name="Img_dot" position={[5, 3]} size={[30, 90]} />,
  <DynamicImage name="img_job" position={[0, 0]} size={[40, 40]} fit="contain" />,
];

/** Tag "S" of special heroes, hidden until code shows it. */
export const SpecialHeroTag = ({ position }: { position: Vec2 }) => (
  <Image name="img_s" src={tag('S', 'primary', 18)} position={position} visible={false} />
);

/** Rotating rays behind a presented item, 800 × 800. */
export const TurningRays = ({ position, constraints }: Pick<InstanceProps, 'position' | 'constraints'>) => [
  <Image
    name="img_light"
    src={rays()}
    position={position}
    pivot={[0.5, 0.5]}
    constraints={constraints}
    touchable={false}
  />,
  <Transition
    name="rotateRays"
    autoPlay={{ repeat: -1 }}
    steps={[
      { startMs: 0, target: 'img_light', prop: 'rotation', from: 0, to: 360, ms: 24000, ease: 'linear' },
    ]}
  />,
];

/** Hint at the bottom of screens that any tap closes. */
export const TapToContinue = ({
  y,
  constraints,
}: {
  y: number;
  constraints?: InstanceProps['constraints'];
}) => (
  <Text
    name="txt_close"
    text="点击任意位置继续"
    {...style.label}
    position={[120, y]}
    size={[400, 32]}
    constraints={constraints}
    touchable={false}
  />
);

/** Replaces the list of picked cards if it is empty. */
export const NoPickedCards = (layout: Pick<TextProps, 'position' | 'size' | 'show' | 'constraints'>) => (
  <Text name="txt_empty" text="没有选择技能卡" {...style.body} align="center" {...layout} />
);
