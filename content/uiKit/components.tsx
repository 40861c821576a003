// Panels, cards, ribbons and headings for screens: <PopupPanel title="改名" size={[560, 380]} />

import { type CommonProps, Component, Image, Instance, type JsxNode, RichText, Text } from '#screen/elements';
import type { Vec2 } from '../../src/engine/ui/format';
import { icon } from './badges';
import { fadingLine, HUD_SHADOW_HEIGHT, hudPanel, insetPanel, lightPanel, panel } from './panels';
import { RIBBON_BOTTOM, RIBBON_OUTLINE, RIBBON_TAIL, RIBBON_TOP, type RibbonColor, ribbon } from './ribbon';
import { style } from './text';

interface PopupPanelProps extends Pick<CommonProps, 'position' | 'constraints' | 'show'> {
  /** Size of the whole popup. The standard width is 588. */
  size: Vec2;
  title?: string;
  name?: string;
  /** Leaves space for an image behind the top of the panel. */
  hasBanner?: boolean;
}

/** Popup frame with title ribbon and close button. Keep 24 px of padding to the edges. */
export const PopupPanel = ({
  size,
  title = '',
  name = 'comp_panelbg',
  hasBanner,
  ...layout
}: PopupPanelProps) => (
  <Instance
    {...layout}
    name={name}
    is={hasBanner ? 'Common/C_PanelBg2' : 'Common/C_PanelBg3'}
    size={size}
    texts={{ 'comp_title.txtTitle': title }}
  />
);

interface InlinePopupPanelProps {
  title: string;
  size: Vec2;
  /** Elements above the panel, but below the ribbon. */
  children?: JsxNode;
}
/** Like `PopupPanel`, but its title and close button are direct children of the popup. */
export const InlinePopupPanel = ({ title, size: [width, height], children }: InlinePopupPanelProps) => [
  <Image name="img_panel" src={panel()} size={[width, height + 8]} />,
  children,
  <TitleRibbon text={title} position={[(width - 280) / 2, -34]} width={280} />,
  <Instance name="btn_close" is="Common/ButtonClose" position={[width - 52, -20]} />,
];

interface LayoutProps extends Pick<CommonProps, 'constraints' | 'show' | 'stateChanges'> {
  position: Vec2;
  size: Vec2;
  name?: string;
}

/** Light background for a part of a panel. Keep 8 px of padding inside. */
export const LightPanel = ({ size: [width, height], ...layout }: LayoutProps) => (
  <Image {...layout} src={lightPanel()} size={[width, height + HUD_SHADOW_HEIGHT]} touchable={false} />
);

/** Recessed area of a panel, for lists and characters. */
export const InsetPanel = (layout: LayoutProps) => <Image {...layout} src={insetPanel()} touchable={false} />;

/** Dark background for elements of the HUD and for labels on images. */
export const HudPanel = ({ size: [width, height], ...layout }: LayoutProps) => (
  <Image {...layout} src={hudPanel()} size={[width, height + HUD_SHADOW_HEIGHT]} touchable={false} />
);

interface TitleRibbonProps extends Pick<CommonProps, 'constraints'> {
  text?: string;
  /** Top left corner and width of the ribbon without its tails. */
  position: Vec2;
  width: number;
  color?: RibbonColor;
  height?: 62 | 80;
  /** Name of the text element. */
  name?: string;
}

/** Title ribbon with a text. */
export function TitleRibbon(props: TitleRibbonProps) {
  const {
    text = '',
    position: [x, y],
    width,
    color = 'red',
    height = 62,
    name,
    constraints,
  } = props;
  const smallStyle = color === 'indigo' ? style.ribbonIndigo : style.ribbon;
  const largeStyle = color === 'indigo' ? style.resultIndigo : style.result;
  return [
    <Image
      src={ribbon(color, height)}
      position={[x - RIBBON_TAIL - RIBBON_OUTLINE, y - RIBBON_TOP]}
      size={[width + 2 * (RIBBON_TAIL + RIBBON_OUTLINE), height + RIBBON_TOP + RIBBON_BOTTOM]}
      touchable={false}
      constraints={constraints}
    />,
    <Text
      name={name}
      text={text}
      {...(height === 80 ? largeStyle : smallStyle)}
      position={[x, y]}
      size={[width, height - 4]}
      autoSize="shrink"
      constraints={constraints}
    />,
  ];
}

interface HeadingProps extends Pick<CommonProps, 'constraints' | 'show'> {
  text: string;
  position: Vec2;
  width: number;
}
/** Section heading between two lines. */
export function Heading({ text, position: [x, y], width, ...layout }: HeadingProps) {
  // Estimated: characters are 27 px wide, with 14 px of space to the lines.
  const textWidth = text.length * 27 + 28;
  const lineWidth = (width - textWidth) / 2;
  return [
    <Image
      src={fadingLine('left')}
      position={[x, y + 14]}
      size={[lineWidth, 4]}
      touchable={false}
      {...layout}
    />,
    <Image
      src={fadingLine('right')}
      position={[x + width - lineWidth, y + 14]}
      size={[lineWidth, 4]}
      touchable={false}
      {...layout}
    />,
    <Text text={text} {...style.heading} align="center" position={[x, y]} size={[width, 32]} {...layout} />,
  ];
}

interface EmptyNoticeProps extends Pick<CommonProps, 'constraints' | 'show'> {
  iconName: string;
  text: string;
  /** Centre of the empty list. */
  center: Vec2;
}
/** Icon and sentence for an empty list. */
export const EmptyNotice = ({ iconName, text, center: [x, y], ...layout }: EmptyNoticeProps) => [
  <Image name="img_empty" src={icon(iconName, 110)} position={[x - 55, y - 79]} {...layout} />,
  <Text
    name="txt_empty"
    text={text}
    {...style.body}
    align="center"
    position={[x - 226, y + 45]}
    size={[452, 34]}
    {...layout}
  />,
];

interface ScrollTextProps {
  name: string;
  id?: string;
  size: Vec2;
  /** Child name of the text element. */
  textName?: string;
}
/** Scrollable component with a long text. */
export const ScrollText = ({ name, id, size, textName = 'lab_desc' }: ScrollTextProps) => (
  <Component name={name} id={id} size={size} scroll="vertical">
    <RichText
      name={textName}
      {...style.body}
      weight={500}
      size={[size[0], 40]}
      autoSize="height"
      constraints="width"
    />
  </Component>
);
