// Buttons as components: <PushButton name="C_ButtonP1" kind="primary" size={[200, 64]} title="确定" />

import {
  Component,
  DynamicImage,
  Image,
  Instance,
  type JsxNode,
  Shape,
  StateController,
  Text,
  Transition,
} from '#screen/elements';
import type { Vec2 } from '../../src/engine/ui/format';
import { icon } from './badges';
import {
  BUTTON_SHADOW_HEIGHT,
  type ButtonSymbol,
  buttonBackground,
  checkboxImage,
  SHINE_WIDTH,
  shineImage,
  squareButtonImage,
  tabBackground,
} from './buttonImages';
import { BUTTON_COLORS, BUTTON_KINDS_BY_PAYMENT, type ButtonKind, type Payment } from './palette';
import { type ButtonHeight, style } from './text';

/** Horizontal padding of button labels. */
const LABEL_PADDING = 14;
/** Raises labels by 3 px, because the bottom edge of a button is thicker than the top edge. */
const LABEL_Y = -3;

interface PushButtonProps {
  name: string;
  id?: string;
  /** Colours of a button that costs nothing. For other buttons, `payment` selects them. */
  kind?: 'primary' | 'secondary' | 'danger' | 'off';
  /** How the player pays, which selects the colours. */
  payment?: Payment;
  /** The height must be 52, 64 or 84, because the images are drawn in these heights. */
  size: [number, ButtonHeight];
  title?: string;
  /** Child name of the button image, for code that accesses it. */
  imageName?: string;
  /** Padding to the left of the label. */
  indent?: number;
  /** Plays a light sweep every 4 s. Only for the main button of a screen, whose size must not change. */
  hasShine?: boolean;
  /** Further elements, drawn above the label. */
  children?: JsxNode;
}

/** Standard button with a label. Screens can change its width, but not its height. */
export function PushButton(props: PushButtonProps) {
  const { name, id, payment, size, title = '', imageName = 'img_button', hasShine, children } = props;
  const { kind = payment ? BUTTON_KINDS_BY_PAYMENT[payment] : 'primary', indent = 0 } = props;
  const [width, height] = size;
  const background = {
    size: [width, height + BUTTON_SHADOW_HEIGHT] satisfies Vec2,
    constraints: 'width' as const,
  };
  return (
    <Component name={name} id={id} size={size} button>
      <StateController name="button" states={['up', 'disabled']} />
      <Image name={imageName} src={buttonBackground(kind, height)} {...background} />
      <Image src={buttonBackground('off', height)} {...background} show={{ button: ['disabled'] }} />
      <Text
        name="title"
        text={title}
        {...style.button(kind, height)}
        stateChanges={{ button: { disabled: { color: '#f4f1f8', outline: BUTTON_COLORS.off.outline } } }}
        position={[LABEL_PADDING + indent, LABEL_Y]}
        size={[width - 2 * LABEL_PADDING - indent, height]}
        constraints="width"
      />
      {hasShine && <Shine width={width} height={height} />}
      {children}
    </Component>
  );
}

interface BattleButtonProps extends Pick<PushButtonProps, 'name' | 'id' | 'title'> {
  /** Name of the icon for the currency that the battle costs. */
  priceIcon: string;
}

/** Button that starts a battle: the largest of its screen, with the price below the label. */
export const BattleButton = ({ name, id, title, priceIcon }: BattleButtonProps) => (
  <Component name={name} id={id} size={[304, 104]} button>
    <Image name="img_button" src={buttonBackground('primary', 84)} size={[304, 104 + BUTTON_SHADOW_HEIGHT]} />
    <Text
      name="title"
      text={title}
      {...style.button('primary', 84)}
      fontSize={41}
      position={[10, 8]}
      size={[284, 48]}
    />
    <Image name="img_price" src={icon(priceIcon, 34)} position={[112, 56]} />
    <Text
      name="lb_num"
      text="x5"
      {...style.button('primary', 64)}
      fontSize={25}
      align="left"
      position={[146, 56]}
      size={[90, 34]}
    />
    <Shine width={304} height={84} />
  </Component>
);

interface AdButtonProps extends Pick<PushButtonProps, 'name' | 'id' | 'size' | 'title' | 'children'> {
  /** Left padding of the label, which leaves space for the ad icon. */
  indent?: number;
}

/** Button that requires a rewarded ad. In its state "free" it is gold, and the ad icon is hidden. */
export function AdButton({ name, id, size, title, indent = 54, children }: AdButtonProps) {
  const [width, height] = size;
  const freeStyle = {
    outline: BUTTON_COLORS[BUTTON_KINDS_BY_PAYMENT.free].outline,
    position: [LABEL_PADDING, LABEL_Y] satisfies Vec2,
    size: [width - 2 * LABEL_PADDING, height] satisfies Vec2,
  };
  return (
    <Component name={name} id={id} size={size} button>
      <StateController name="price" states={['ad', 'free']} />
      <Image
        name="img"
        src={buttonBackground(BUTTON_KINDS_BY_PAYMENT.ad, height)}
        size={[width, height + BUTTON_SHADOW_HEIGHT]}
        stateChanges={{ price: { free: { icon: buttonBackground(BUTTON_KINDS_BY_PAYMENT.free, height) } } }}
      />
      <Instance
        name="img_ad"
        is="Common/C_AdIcon"
        position={[24, (height - 34) / 2]}
        show={{ price: ['ad'] }}
      />
      <Text
        name="title"
        text={title}
        {...style.button(BUTTON_KINDS_BY_PAYMENT.ad, height)}
        position={[indent, LABEL_Y]}
        size={[width - LABEL_PADDING - indent, height]}
        stateChanges={{ price: { free: freeStyle } }}
      />
      {children}
    </Component>
  );
}

const SHINE_INTERVAL_MS = 4000;
const SHINE_DURATION_MS = 400;
/** Distance between the light sweep and the button's edges at the start and the end. */
const SHINE_MARGIN = 16;

/** Light sweep over a button, every 4 s. `PushButton` includes it as `hasShine`. */
function Shine({ width, height }: { width: number; height: ButtonHeight }) {
  const target = 'img_shine';
  const [from, to] = [SHINE_MARGIN, width - SHINE_WIDTH - SHINE_MARGIN];
  const startMs = SHINE_INTERVAL_MS - SHINE_DURATION_MS;
  const fadeMs = SHINE_DURATION_MS / 2;
  return [
    <Image name={target} src={shineImage(height)} position={[from, 4]} alpha={0} touchable={false} />,
    <Transition
      name="shine"
      autoPlay={{ repeat: -1 }}
      steps={[
        {
          startMs,
          target,
          prop: 'xy',
          from: [from, 4],
          to: [to, 4],
          ms: SHINE_DURATION_MS,
          ease: 'sineInOut',
        },
        { startMs, target, prop: 'alpha', from: 0, to: 0.75, ms: fadeMs },
        { startMs: startMs + fadeMs, target, prop: 'alpha', from: 0.75, to: 0, ms: fadeMs },
      ]}
    />,
  ];
}

interface SquareButtonProps {
  name: string;
  id?: string;
  kind?: ButtonKind;
  size?: number;
  symbol?: ButtonSymbol;
  /** Name of an icon, displayed instead of a symbol. */
  iconName?: string;
  children?: JsxNode;
}

/** Small buttons also react to taps this close to them, because fingertips are larger. */
export const TOUCH_MARGIN = 8;
const MAX_SMALL_SIZE = 54;

/** Square button with a symbol, an icon or other content. By default it is a red close button. */
export function SquareButton(props: SquareButtonProps) {
  const { name, id, kind = 'danger', size = 54, iconName, children } = props;
  const hasOtherContent = Boolean(iconName || children);
  const { symbol = hasOtherContent ? 'none' : 'cross' } = props;
  const iconMargin = Math.round(size * 0.15);
  return (
    <Component name={name} id={id} size={[size, size]} button>
      {size <= MAX_SMALL_SIZE && (
        <Shape
          shape="none"
          position={[-TOUCH_MARGIN, -TOUCH_MARGIN]}
          size={[size + 2 * TOUCH_MARGIN, size + 2 * TOUCH_MARGIN]}
        />
      )}
      <Image name="img_button" src={squareButtonImage(kind, size, symbol)} />
      {iconName && (
        <Image
          name="img_mark"
          src={icon(iconName, size - 2 * iconMargin)}
          position={[iconMargin, iconMargin - 2]}
          touchable={false}
        />
      )}
      {children}
    </Component>
  );
}

interface IconButtonProps {
  name: string;
  id?: string;
  size?: Vec2;
  iconSize?: number;
  children?: JsxNode;
}

/** Blue square button with an icon, and a label over its bottom edge. */
export function IconButton({ name, id, size = [64, 60], iconSize = 44, children }: IconButtonProps) {
  const [width, height] = size;
  return (
    <Component name={name} id={id} size={size} button>
      <Image
        name="img_button"
        src={buttonBackground('secondary', 52)}
        size={[width, height + BUTTON_SHADOW_HEIGHT]}
      />
      <DynamicImage
        name="icon"
        position={[(width - iconSize) / 2, 2]}
        size={[iconSize, iconSize]}
        fit="contain"
      />
      <Text name="title" {...style.label} position={[-20, height - 20]} size={[width + 40, 28]} />
      {children}
    </Component>
  );
}

interface CheckboxProps {
  name: string;
  id?: string;
  size?: number;
  /** Label to the right of the box. `extraTapHeight` extends the area that reacts to taps upwards. */
  title?: { text: string; width: number; extraTapHeight: number };
}

/** Check box that toggles when tapped. */
export function Checkbox({ name, id, size = 34, title }: CheckboxProps) {
  const { text, width, extraTapHeight: boxY } = title ?? { text: '', width: 0, extraTapHeight: 0 };
  return (
    <Component name={name} id={id} size={[size + width, size + boxY]} button={{ mode: 'check' }}>
      <StateController name="button" states={['up', 'down']} />
      <Image
        name="img_off"
        src={checkboxImage('empty')}
        position={[0, boxY]}
        size={[size, size]}
        show={{ button: ['up'] }}
      />
      <Image
        name="img_on"
        src={checkboxImage('checked')}
        position={[0, boxY]}
        size={[size, size]}
        show={{ button: ['down'] }}
      />
      {title && (
        <Text
          text={text}
          {...style.caption}
          align="left"
          position={[size + 8, boxY]}
          size={[width - 8, size]}
        />
      )}
    </Component>
  );
}

interface TabButtonProps {
  name: string;
  id?: string;
  width?: number;
  children?: JsxNode;
}
/** Tab of a radio group. The selected tab is gold and 8 px higher. */
export function TabButton({ name, id, width = 180, children }: TabButtonProps) {
  return (
    <Component name={name} id={id} size={[width, 58]} button={{ mode: 'radio', pressEffect: 'none' }}>
      <StateController name="button" states={['up', 'down']} />
      <Image
        name="imgUp"
        src={tabBackground('normal')}
        position={[0, 8]}
        size={[width, 50]}
        show={{ button: ['up'] }}
        constraints="width"
      />
      <Image
        name="imgDown"
        src={tabBackground('selected')}
        size={[width, 58]}
        show={{ button: ['down'] }}
        constraints="width"
      />
      <Text
        name="title"
        {...style.tab}
        position={[6, 0]}
        size={[width - 12, 56]}
        autoSize="shrink"
        stateChanges={{ button: { up: { position: [6, 6], fontSize: 22 } } }}
        constraints="width"
      />
      {children}
    </Component>
  );
}
