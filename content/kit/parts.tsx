// Building blocks inside of screens: <PopupPanel title="改名" size={[560, 380]} />

import { type Common, Component, Image, RichText, Text, Use } from '#screen/elements';
import type { XY } from '../../src/engine/ui/format';
import { card, fadingLine, hudPlate, insetPanel, panel } from './panels';
import { RIBBON_TAIL, type RibbonColor, ribbon } from './ribbon';
import { style } from './text';

interface PopupPanelProps extends Pick<Common, 'at' | 'follow' | 'show'> {
  /** Size of the whole popup; 588 is the usual width. */
  size: XY;
  title?: string;
  name?: string;
  /** With room for a picture behind the upper part of the sheet. */
  banner?: boolean;
}

/** Frame, sheet, title ribbon and close button. The sheet is free from 24 inside the edges. */
export const PopupPanel = ({
  size,
  title = '',
  name = 'comp_panelbg',
  banner,
  ...place
}: PopupPanelProps) => (
  <Use
    {...place}
    name={name}
    is={banner ? 'Common/C_PanelBg2' : 'Common/C_PanelBg3'}
    size={size}
    texts={{ 'comp_title.txtTitle': title }}
  />
);

interface PopupSheetProps {
  title: string;
  size: XY;
  /** What lies on the sheet but below the ribbon. */
  children?: any;
}
/** The same for screens that own their close button. */
export const PopupSheet = ({ title, size: [width, height], children }: PopupSheetProps) => [
  <Image name="img_panel" src={panel()} size={[width, height + 8]} />,
  children,
  <Ribbon text={title} at={[(width - 280) / 2, -34]} width={280} />,
  <Use name="btn_close" is="Common/ButtonClose" at={[width - 52, -20]} />,
];

interface Place extends Pick<Common, 'follow' | 'show' | 'pages'> {
  at: XY;
  size: XY;
  name?: string;
}

/** A light card on the paper; what lies on it stays 8 inside. */
export const Card = ({ size: [width, height], ...place }: Place) => (
  <Image {...place} src={card()} size={[width, height + 3]} touchable={false} />
);

/** A hollow in the paper, for lists and figures. */
export const InsetPanel = (place: Place) => <Image {...place} src={insetPanel()} touchable={false} />;

/** Dark plate for what is always on the screen. */
export const HudPlate = ({ size: [width, height], ...place }: Place) => (
  <Image {...place} src={hudPlate()} size={[width, height + 3]} touchable={false} />
);

interface RibbonProps extends Pick<Common, 'follow'> {
  text?: string;
  /** Upper left corner and width of the ribbon without its tails. */
  at: XY;
  width: number;
  color?: RibbonColor;
  height?: 62 | 80;
  /** Name of the text. */
  name?: string;
}

export function Ribbon(props: RibbonProps) {
  const {
    text = '',
    at: [x, y],
    width,
    color = 'red',
    height = 62,
    name,
    follow,
  } = props;
  const indigo = color === 'indigo';
  const small = indigo ? style.ribbonIndigo : style.ribbon;
  // Words on the great ribbon are larger; on indigo they keep the outline of the small ones.
  const great = indigo ? { ...style.result, outline: style.ribbonIndigo.outline } : style.result;
  const word = height === 80 ? great : small;
  return [
    <Image
      src={ribbon(color, height)}
      at={[x - RIBBON_TAIL - 2, y - 3]}
      size={[width + 2 * RIBBON_TAIL + 4, height + 18]}
      touchable={false}
      follow={follow}
    />,
    <Text
      name={name}
      text={text}
      {...word}
      at={[x, y]}
      size={[width, height - 4]}
      autoSize="shrink"
      follow={follow}
    />,
  ];
}

interface HeadingProps extends Pick<Common, 'follow' | 'show'> {
  text: string;
  at: XY;
  width: number;
}
/** A word between two lines, over a part of a sheet. */
export function Heading({ text, at: [x, y], width, ...place }: HeadingProps) {
  const room = text.length * 27 + 28;
  const line = (width - room) / 2;
  return [
    <Image src={fadingLine('left')} at={[x, y + 14]} size={[line, 4]} touchable={false} {...place} />,
    <Image
      src={fadingLine('right')}
      at={[x + width - line, y + 14]}
      size={[line, 4]}
      touchable={false}
      {...place}
    />,
    <Text text={text} {...style.heading} align="center" at={[x, y]} size={[width, 32]} {...place} />,
  ];
}

interface ScrollTextProps {
  name: string;
  id?: string;
  size: XY;
  /** Name of the text. */
  text?: string;
}
/** A component in which a long text scrolls. */
export const ScrollText = ({ name, id, size, text = 'lab_desc' }: ScrollTextProps) => (
  <Component name={name} id={id} size={size} scroll="vertical">
    <RichText
      name={text}
      {...style.body}
      weight={500}
      size={[size[0], 40]}
      autoSize="height"
      follow="width"
    />
  </Component>
);
