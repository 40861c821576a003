// Buttons as components: <PushButton name="C_ButtonP1" kind="main" size={[200, 64]} title="确定" />

import { Component, Controller, Image, Loader, Text } from '#screen/elements';
import type { XY } from '../../src/engine/ui/format';
import type { ButtonKind } from './palette';
import { BUTTON_SHADOW, buttonFace, checkBox, squareFace } from './surfaces';
import { type ButtonHeight, style } from './text';

interface PushButtonProps {
  name: string;
  id?: string;
  kind?: ButtonKind;
  /** The height is one of the baked ones: 52, 64 or 84. */
  size: [number, ButtonHeight];
  title?: string;
  /** More parts of the button, above its word. */
  children?: any;
}

/** Face and word of a push button, for components that hold more than that. */
export function buttonParts(kind: ButtonKind, [width, height]: [number, ButtonHeight], title = ''): any[] {
  return [
    <Image
      name="img_face"
      src={buttonFace(kind, height)}
      size={[width, height + BUTTON_SHADOW]}
      follow="width"
    />,
    <Text
      name="title"
      text={title}
      {...style.button(kind, height)}
      at={[14, -3]}
      size={[width - 28, height]}
      follow="width"
    />,
  ];
}

export function PushButton({ name, id, kind = 'main', size, title, children }: PushButtonProps) {
  return (
    <Component name={name} id={id} size={size} button>
      {buttonParts(kind, size, title)}
      {children}
    </Component>
  );
}

interface SquareButtonProps {
  name: string;
  id?: string;
  kind?: ButtonKind;
  size?: number;
  mark?: Parameters<typeof squareFace>[2];
}

export function SquareButton({ name, id, kind = 'danger', size = 54, mark = 'cross' }: SquareButtonProps) {
  return (
    <Component name={name} id={id} size={[size, size]} button>
      <Image name="img_face" src={squareFace(kind, size, mark)} />
    </Component>
  );
}

interface IconButtonProps {
  name: string;
  id?: string;
  size?: XY;
  /** Room for the icon. */
  icon?: number;
}

/** A blue tile with an icon and its word over the lower edge. */
export function IconButton({ name, id, size = [64, 60], icon = 44 }: IconButtonProps) {
  const [width, height] = size;
  return (
    <Component name={name} id={id} size={size} button>
      <Image name="img_face" src={buttonFace('second', 52)} size={[width, height + BUTTON_SHADOW]} />
      <Loader name="icon" at={[(width - icon) / 2, 2]} size={[icon, icon]} fit="contain" />
      <Text name="title" {...style.label} at={[-20, height - 20]} size={[width + 40, 28]} />
    </Component>
  );
}

/** A box with a tick, in check mode. */
export function CheckButton({ name, id, size = 34 }: { name: string; id?: string; size?: number }) {
  return (
    <Component name={name} id={id} size={[size, size]} button={{ mode: 'check' }}>
      {checkParts(size)}
    </Component>
  );
}

function checkParts(size: number): any[] {
  return [
    <Controller name="button" pages={['up', 'down']} />,
    <Image name="img_off" src={checkBox(false)} size={[size, size]} show={{ button: [0] }} />,
    <Image name="img_on" src={checkBox(true)} size={[size, size]} show={{ button: [1] }} />,
  ];
}
