// The data of a UI package, as the content build writes it and the UI runtime reads it.
// Lengths are logical pixels, angles degrees clockwise, colours "#rrggbb" or "#rrggbbaa".

export type XY = [number, number];

export interface PackageData {
  /** 8 characters; with an item id it forms the address "ui://" + package id + item id. */
  id: string;
  name: string;
  /** Atlas pictures of the package; image items point into them by index. */
  atlases: AtlasData[];
  /** Atlas files of other packages, from which its components show something. */
  borrowed?: string[];
  items: ItemData[];
}

export interface AtlasData {
  /** Path below the resource root, as the asset manager loads it. */
  file: string;
  /** Texture pixels for one logical pixel. */
  scale: number;
}

export type ItemData = ImageItem | ClipItem | FontItem | SoundItem | ComponentItem;

interface ItemBase {
  id: string;
  name: string;
}

/** A rectangle of an atlas; `rect` is in texture pixels, `size` and `offset` in logical pixels. */
export interface SpriteData {
  atlas: number;
  rect: [number, number, number, number];
  /** Untrimmed size. */
  size: XY;
  /** Where the trimmed rectangle lies in the untrimmed picture. */
  offset?: XY;
}

export interface ImageItem extends ItemBase, SpriteData {
  type: 'image';
  /** Nine-slice insets: left, right, top, bottom. */
  nine?: [number, number, number, number];
  /** Repeat the picture instead of stretching it. */
  tile?: boolean;
}

export interface ClipItem extends ItemBase {
  type: 'clip';
  size: XY;
  /** Frames a second. */
  rate: number;
  frames: SpriteData[];
}

/** A bitmap font made of pictures: one glyph a character. */
export interface FontItem extends ItemBase {
  type: 'font';
  fontSize: number;
  lineHeight: number;
  tint: boolean;
  glyphs: { char: string; sprite: SpriteData; x: number; y: number; advance: number }[];
}

export interface SoundItem extends ItemBase {
  type: 'sound';
  file: string;
}

export interface ComponentItem extends ItemBase {
  type: 'component';
  size: XY;
  /** What the component is besides a container. */
  extension?: 'button' | 'progress' | 'slider' | 'label' | 'combo';
  overflow?: 'visible' | 'hidden' | 'scroll';
  scroll?: ScrollData;
  /** Name of the child whose shape cuts out the others. */
  mask?: string;
  /** Point around which the component turns and scales, as a share of its size; `anchor` makes it the origin. */
  pivot?: XY;
  anchor?: boolean;
  /** False: touches fall through places where no child is. */
  opaque?: boolean;
  controllers?: ControllerData[];
  children: ChildData[];
  transitions?: TransitionData[];
  button?: ButtonData;
  progress?: ProgressData;
}

export interface ControllerData {
  name: string;
  pages: string[];
  selected?: number;
}

export interface ButtonData {
  mode?: 'common' | 'check' | 'radio';
  /** "ui://Package/item" or a path; absent: the default sound; empty: none. */
  sound?: string;
  /**
   * What a press does by itself; a controller named "button" may add to it (pages up, down, over, selectedOver,
   * disabled).
   */
  down?: 'none' | 'scale' | 'dark';
  /** Size while pressed (0.94), or share of black (0.2). */
  downValue?: number;
}

export interface ProgressData {
  title?: 'percent' | 'valueAndMax' | 'value' | 'max';
  reverse?: boolean;
}

export interface ScrollData {
  direction: 'vertical' | 'horizontal' | 'both';
  bounce?: boolean;
  /** Stop at whole cells or pages. */
  snap?: 'item' | 'page';
  margin?: [number, number, number, number];
}

/** A side or length that follows a target when the target moves or is resized. `to` absent: the parent. */
export interface RelationData {
  to?: string;
  kinds: RelationKind[];
}
export type RelationKind =
  | 'left-left'
  | 'left-center'
  | 'left-right'
  | 'center-center'
  | 'right-left'
  | 'right-center'
  | 'right-right'
  | 'top-top'
  | 'top-middle'
  | 'top-bottom'
  | 'middle-middle'
  | 'bottom-top'
  | 'bottom-middle'
  | 'bottom-bottom'
  | 'width'
  | 'height'
  | 'leftext-left'
  | 'leftext-right'
  | 'rightext-left'
  | 'rightext-right'
  | 'topext-top'
  | 'topext-bottom'
  | 'bottomext-top'
  | 'bottomext-middle'
  | 'bottomext-bottom';

/** What a controller's pages do to one property of a child. Pages are counted from 0. */
export interface GearData {
  controller: string;
  prop:
    | 'visible'
    | 'xy'
    | 'size'
    | 'look'
    | 'color'
    | 'strokeColor'
    | 'text'
    | 'icon'
    | 'fontSize'
    | 'clip'
    | 'touchable';
  /** For `visible` and `touchable`: the pages on which it holds. */
  pages?: number[];
  /** For the others: value by page; `fallback` serves the pages that are not named. */
  values?: Record<number, GearValue>;
  fallback?: GearValue;
  tween?: { ms: number; ease?: EaseName; delay?: number };
}
/** xy and size: two numbers; look: alpha, rotation, grayed; clip: frame and playing. */
export type GearValue =
  | string
  | number
  | XY
  | { alpha?: number; rotation?: number; grayed?: boolean; scale?: XY }
  | { frame?: number; playing?: boolean };

export type EaseName =
  | 'linear'
  | 'sineIn'
  | 'sineOut'
  | 'sineInOut'
  | 'quadIn'
  | 'quadOut'
  | 'quadInOut'
  | 'cubicIn'
  | 'cubicOut'
  | 'cubicInOut'
  | 'backIn'
  | 'backOut'
  | 'backInOut'
  | 'bounceOut'
  | 'elasticOut';

interface ChildBase {
  name: string;
  at?: XY;
  size?: XY;
  alpha?: number;
  rotation?: number;
  scale?: XY;
  pivot?: XY;
  anchor?: boolean;
  visible?: false;
  touchable?: false;
  grayed?: true;
  /** Name of the group child that this one belongs to. */
  group?: string;
  relations?: RelationData[];
  gears?: GearData[];
  blend?: 'normal' | 'add' | 'multiply' | 'screen' | 'erase';
  /** Free text for the code, such as a sort key. */
  data?: string;
}

export type ChildData =
  ImageChild | GraphChild | TextChild | LoaderChild | ClipChild | GroupChild | ListChild | ComponentChild;

export interface ImageChild extends ChildBase {
  type: 'image';
  /** Item address, "ui://" + package id + item id. */
  src: string;
  color?: string;
  flip?: 'x' | 'y' | 'both';
  fill?: {
    method: 'horizontal' | 'vertical' | 'radial';
    amount: number;
    from?: 'start' | 'end';
    clockwise?: boolean;
  };
}

export interface GraphChild extends ChildBase {
  type: 'graph';
  shape: 'rect' | 'ellipse' | 'polygon' | 'none';
  color?: string;
  line?: { width: number; color: string };
  radius?: number;
  points?: number[];
}

export interface TextChild extends ChildBase {
  type: 'text' | 'richtext' | 'input';
  text?: string;
  font?: string;
  fontSize?: number;
  /** 400, 500, 700 or 900; display fonts have only 400. */
  weight?: number;
  color?: string;
  /** Top and bottom colour of a vertical run; overrides `color`. */
  gradient?: [string, string];
  align?: 'left' | 'center' | 'right';
  valign?: 'top' | 'middle' | 'bottom';
  leading?: number;
  letterSpacing?: number;
  outline?: { width: number; color: string };
  /** The outline once more, shifted down by this much. */
  drop?: number;
  /** both: size follows the text; height: fixed width, height follows; shrink: the text shrinks to fit. */
  autoSize?: 'none' | 'both' | 'height' | 'shrink';
  singleLine?: boolean;
  ubb?: boolean;
  underline?: boolean;
  /** The text holds {name=default} places that code fills. */
  template?: boolean;
  input?: {
    prompt?: string;
    promptColor?: string;
    maxLength?: number;
    password?: boolean;
    kind?: 'text' | 'number';
  };
}

export interface LoaderChild extends ChildBase {
  type: 'loader';
  url?: string;
  /** How the content fits the loader's frame. */
  fit?: 'none' | 'contain' | 'cover' | 'width' | 'height' | 'fill';
  align?: 'left' | 'center' | 'right';
  valign?: 'top' | 'middle' | 'bottom';
  color?: string;
  /** The loader takes the size of its content. */
  autoSize?: boolean;
}

export interface ClipChild extends ChildBase {
  type: 'clip';
  src: string;
  frame?: number;
  playing?: false;
}

export interface GroupChild extends ChildBase {
  type: 'group';
  layout?: 'none' | 'row' | 'column';
  gap?: number;
  /** Hidden members take no place in a row or column. */
  skipHidden?: boolean;
}

export interface ListChild extends ChildBase {
  type: 'list';
  layout: 'column' | 'row' | 'flowRow' | 'flowColumn' | 'page';
  /** Address of the cell component. */
  item: string;
  gap?: XY;
  /** Cells in a line of a flow layout; absent: as many as fit. */
  perLine?: number;
  selection?: 'single' | 'multiple' | 'none';
  overflow?: 'visible' | 'hidden' | 'scroll';
  scroll?: ScrollData;
  margin?: [number, number, number, number];
  align?: 'left' | 'center' | 'right';
  valign?: 'top' | 'middle' | 'bottom';
  /** Cells that are there from the start. */
  cells?: {
    title?: string;
    icon?: string;
    selectedIcon?: string;
    name?: string;
    item?: string;
    pages?: Record<string, number>;
  }[];
  /** Cells are as wide as a column or as high as a row. */
  autoFit?: boolean;
}

export interface ComponentChild extends ChildBase {
  type: 'component';
  src: string;
  /** Start pages of the child's own controllers. */
  pages?: Record<string, number>;
  title?: string;
  icon?: string;
  selectedTitle?: string;
  selectedIcon?: string;
  checked?: boolean;
  value?: number;
  max?: number;
  min?: number;
  /** A press selects this page of the parent's controller; a radio or tab button follows the page. */
  pageLink?: { controller: string; page: number };
  /** Texts of the child's own children, by name; "head.title" reaches a child's child. */
  texts?: Record<string, string>;
}

export interface TransitionData {
  name: string;
  /** Plays by itself when the component enters the stage. */
  auto?: { repeat: number; delay?: number };
  steps: TransitionStep[];
}

/** One change of one child (none: the component itself); with `ms` it runs from `from` to `to`. */
export interface TransitionStep {
  at: number;
  target?: string;
  prop:
    | 'xy'
    | 'size'
    | 'scale'
    | 'pivot'
    | 'alpha'
    | 'rotation'
    | 'color'
    | 'clip'
    | 'visible'
    | 'sound'
    | 'transition'
    | 'shake'
    | 'text'
    | 'icon';
  /** Absent: the value that the child has when the step first begins. */
  from?: unknown;
  to: unknown;
  ms?: number;
  ease?: EaseName;
  /** So many times; -1: for ever. */
  repeat?: number;
  /** Every second time backwards. */
  yoyo?: boolean;
}
