// Buttons as components: <PushButton name="C_ButtonP1" kind="main" size={[200, 64]} title="确定" />

import { Component, Controller, Image, Loader, Text, Transition } from '#screen/elements';
import type { XY } from '../../src/engine/ui/format';
import { BUTTON_SHADOW, buttonFace, checkBox, type Mark, shineStroke, squareFace, tab } from './faces';
import { adIcon, icon } from './marks';
import { BUTTONS, type ButtonKind, PRICES, type Price } from './palette';
import { type ButtonHeight, style } from './text';

interface PushButtonProps {
  name: string;
  id?: string;
  /** The look of a button that costs nothing. For others, `price` chooses it. */
  kind?: 'main' | 'second' | 'danger' | 'off';
  price?: Price;
  /** The height is one of the baked ones: 52, 64 or 84. */
  size: [number, ButtonHeight];
  title?: string;
  /** Name of the face, where code asks for it. */
  face?: string;
  /** Free room to the left of the word. */
  indent?: number;
  /** A stroke of light runs over it now and then. For the one main button of a screen, which keeps its size. */
  shine?: boolean;
  /** More parts of the button, above its word. */
  children?: any;
}

/** A gold, blue, red … button. A screen may make it wider. */
export function PushButton(props: PushButtonProps) {
  const { name, id, price, size, title = '', face = 'img_face', shine, children } = props;
  const { kind = price ? PRICES[price] : 'main', indent = 0 } = props;
  const [width, height] = size;
  const whole = { size: [width, height + BUTTON_SHADOW] as XY, follow: 'width' as const };
  return (
    <Component name={name} id={id} size={size} button>
      <Controller name="button" pages={['up', 'disabled']} />
      <Image name={face} src={buttonFace(kind, height)} {...whole} />
      <Image src={buttonFace('off', height)} {...whole} show={{ button: [1] }} />
      <Text
        name="title"
        text={title}
        {...style.button(kind, height)}
        pages={{ button: { 1: { color: '#f4f1f8', outline: BUTTONS.off.line } } }}
        at={[14 + indent, -3]}
        size={[width - 28 - indent, height]}
        follow="width"
      />
      {shine && <Shine width={width} height={height} />}
      {children}
    </Component>
  );
}

interface BattleButtonProps extends Pick<PushButtonProps, 'name' | 'id' | 'title'> {
  /** Icon of what a battle costs. */
  price: string;
}

/** The way into a battle: the greatest button of its screen, with the price below its word. */
export const BattleButton = ({ name, id, title, price }: BattleButtonProps) => (
  <Component name={name} id={id} size={[304, 104]} button>
    <Image name="img_face" src={buttonFace('main', 84)} size={[304, 104 + BUTTON_SHADOW]} />
    <Text
      name="title"
      text={title}
      {...style.button('main', 84)}
      fontSize={41}
      at={[10, 8]}
      size={[284, 48]}
    />
    <Image name="img_power" src={icon(price, 34)} at={[112, 56]} />
    <Text
      name="lb_num"
      text="x5"
      {...style.button('main', 64)}
      fontSize={25}
      align="left"
      at={[146, 56]}
      size={[90, 34]}
    />
    <Shine width={304} height={84} />
  </Component>
);

interface AdButtonProps extends Pick<PushButtonProps, 'name' | 'id' | 'size' | 'title' | 'children'> {
  /** How far the word stands from the left edge, beside the film. */
  indent?: number;
}

/** A button that costs a video. On its page "free" it is gold, without the film. */
export function AdButton({ name, id, size, title, indent = 54, children }: AdButtonProps) {
  const [width, height] = size;
  const free = { outline: BUTTONS[PRICES.free].line, at: [14, -3] as XY, size: [width - 28, height] as XY };
  return (
    <Component name={name} id={id} size={size} button>
      <Controller name="price" pages={['video', 'free']} />
      <Image
        name="img"
        src={buttonFace(PRICES.video, height)}
        size={[width, height + BUTTON_SHADOW]}
        pages={{ price: { 1: { icon: buttonFace(PRICES.free, height) } } }}
      />
      <Image name="img_ad" src={adIcon()} at={[24, (height - 34) / 2]} show={{ price: [0] }} />
      <Text
        name="title"
        text={title}
        {...style.button(PRICES.video, height)}
        at={[indent, -3]}
        size={[width - 14 - indent, height]}
        pages={{ price: { 1: free } }}
      />
      {children}
    </Component>
  );
}

const SHINE_INTERVAL_MS = 4000;
const SHINE_DURATION_MS = 400;

/** The stroke of light that runs over a button now and then, for buttons that are put together elsewhere. */
export function Shine({ width, height }: { width: number; height: ButtonHeight }) {
  const target = 'img_shine';
  const [from, to] = [16, width - 78];
  return [
    <Image name={target} src={shineStroke(height)} at={[from, 4]} alpha={0} touchable={false} />,
    <Transition
      name="shine"
      auto={{ repeat: -1 }}
      steps={[
        {
          at: SHINE_INTERVAL_MS - SHINE_DURATION_MS,
          target,
          prop: 'xy',
          from: [from, 4],
          to: [to, 4],
          ms: SHINE_DURATION_MS,
          ease: 'sineInOut',
        },
        {
          at: SHINE_INTERVAL_MS - SHINE_DURATION_MS,
          target,
          prop: 'alpha',
          from: 0,
          to: 0.75,
          ms: SHINE_DURATION_MS / 2,
        },
        {
          at: SHINE_INTERVAL_MS - SHINE_DURATION_MS / 2,
          target,
          prop: 'alpha',
          from: 0.75,
          to: 0,
          ms: SHINE_DURATION_MS / 2,
        },
      ]}
    />,
  ];
}

interface SquareButtonProps {
  name: string;
  id?: string;
  kind?: ButtonKind;
  size?: number;
  mark?: Mark;
  /** Name of an icon in place of the mark. */
  picture?: string;
  /** How far beside the button, on all sides, a press still counts. */
  room?: number;
  children?: any;
}

export function SquareButton(props: SquareButtonProps) {
  const { name, id, kind = 'danger', size = 54, picture, room = 0, children } = props;
  const { mark = picture || children ? 'none' : 'cross' } = props;
  const edge = Math.round(size * 0.15);
  return (
    <Component name={name} id={id} size={[size + 2 * room, size + 2 * room]} button>
      <Image name="img_face" src={squareFace(kind, size, mark)} at={[room, room]} />
      {picture && (
        <Image
          name="img_mark"
          src={icon(picture, size - 2 * edge)}
          at={[room + edge, room + edge - 2]}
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
  size?: XY;
  /** Room for the icon. */
  icon?: number;
  children?: any;
}

/** A blue tile with an icon and its word over the lower edge. */
export function IconButton({ name, id, size = [64, 60], icon = 44, children }: IconButtonProps) {
  const [width, height] = size;
  return (
    <Component name={name} id={id} size={size} button>
      <Image name="img_face" src={buttonFace('second', 52)} size={[width, height + BUTTON_SHADOW]} />
      <Loader name="icon" at={[(width - icon) / 2, 2]} size={[icon, icon]} fit="contain" />
      <Text name="title" {...style.label} at={[-20, height - 20]} size={[width + 40, 28]} />
      {children}
    </Component>
  );
}

interface CheckButtonProps {
  name: string;
  id?: string;
  size?: number;
  /** Words beside the box can be pressed too, and so can a room of the height `above`. */
  title?: { text: string; width: number; above: number };
}

/** A box with a tick, in check mode. */
export function CheckButton({ name, id, size = 34, title }: CheckButtonProps) {
  const { text, width, above } = title ?? { text: '', width: 0, above: 0 };
  return (
    <Component name={name} id={id} size={[size + width, size + above]} button={{ mode: 'check' }}>
      <Controller name="button" pages={['up', 'down']} />
      <Image
        name="img_off"
        src={checkBox(false)}
        at={[0, above]}
        size={[size, size]}
        show={{ button: [0] }}
      />
      <Image name="img_on" src={checkBox(true)} at={[0, above]} size={[size, size]} show={{ button: [1] }} />
      {title && (
        <Text text={text} {...style.dense} align="left" at={[size + 8, above]} size={[width - 8, size]} />
      )}
    </Component>
  );
}

interface TabButtonProps {
  name: string;
  id?: string;
  width?: number;
  children?: any;
}
/** One of several of which one is chosen: the chosen one is gold and stands higher. */
export function TabButton({ name, id, width = 180, children }: TabButtonProps) {
  return (
    <Component name={name} id={id} size={[width, 58]} button={{ mode: 'radio', down: 'none' }}>
      <Controller name="button" pages={['up', 'down']} />
      <Image
        name="imgUp"
        src={tab(false)}
        at={[0, 8]}
        size={[width, 50]}
        show={{ button: [0] }}
        follow="width"
      />
      <Image name="imgDown" src={tab(true)} size={[width, 58]} show={{ button: [1] }} follow="width" />
      <Text
        name="title"
        {...style.tab}
        at={[6, 0]}
        size={[width - 12, 56]}
        autoSize="shrink"
        pages={{ button: { 0: { at: [6, 6], fontSize: 22 } } }}
        follow="width"
      />
      {children}
    </Component>
  );
}
