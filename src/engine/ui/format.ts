// Format of UI packages. Written by the content build, read by the UI runtime.
// Lengths are in logical pixels, angles in degrees clockwise, colours "#rrggbb" or "#rrggbbaa".

export type Vec2 = [number, number];

export interface PackageData {
  /** 8 characters. The URL of an item is "ui://" + package ID + item ID. */
  id: string;
  name: string;
  /** Atlas images, which the items reference by index. */
  atlases: AtlasData[];
  /** Atlas files of other packages whose images appear in this one. */
  foreignAtlases?: string[];
  items: ItemData[];
}

export interface AtlasData {
  /** Path below the resource root, as the asset manager loads it. */
  file: string;
  /** Texture pixels per logical pixel. */
  scale: number;
}

export type ItemData = ImageItem | ClipItem | FontItem | SoundItem | ComponentItem;

interface ItemBase {
  id: string;
  name: string;
}

/** A region of an atlas. `rect` is in texture pixels, `size` and `offset` are in logical pixels. */
export interface SpriteData {
  atlas: number;
  rect: [number, number, number, number];
  /** Untrimmed size. */
  size: Vec2;
  /** Position of the trimmed rectangle in the untrimmed image. */
  offset?: Vec2;
}

export interface ImageItem extends ItemBase, SpriteData {
  type: 'image';
  /** Nine-slice insets: left, right, top, bottom. */
  nineSlice?: [number, number, number, number];
  /** Repeat the image instead of stretching it. */
  tile?: boolean;
}

export interface ClipItem extends ItemBase {
  type: 'clip';
  size: Vec2;
  /** Frames per second. */
  frameRate: number;
  frames: SpriteData[];
}

/** A bitmap font with an image per character. */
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
  size: Vec2;
  /** Type of control. Absent: a plain container. */
  controlType?: 'button' | 'progress' | 'slider' | 'label' | 'combo';
  overflow?: 'visible' | 'hidden' | 'scroll';
  scroll?: ScrollData;
  /** Name of the child that clips the component to its shape. */
  mask?: string;
  /** Centre of rotation and scaling, as a fraction of the size. With `anchor`, x and y also refer to it. */
  pivot?: Vec2;
  anchor?: boolean;
  /** False: touches between the children reach what is below the component. */
  blocksTouches?: boolean;
  controllers?: ControllerData[];
  children: ChildData[];
  transitions?: TransitionData[];
  button?: ButtonData;
  progress?: ProgressData;
}

export interface ControllerData {
  name: string;
  states: string[];
  /** Index of the initial state. */
  selected?: number;
}

export interface ButtonData {
  mode?: 'common' | 'check' | 'radio';
  /** "ui://Package/item" or a path. Absent: the default sound. Empty: no sound. */
  sound?: string;
  /** Effect while pressed. A controller named "button" may add states: up, down, over, selectedOver, disabled. */
  pressEffect?: 'none' | 'scale' | 'dark';
  /** Scale while pressed, by default 0.94, or opacity of the black overlay, by default 0.2. */
  pressEffectValue?: number;
}

export interface ProgressData {
  /** Text that the child "title" shows. */
  title?: 'percent' | 'valueAndMax' | 'value' | 'max';
  /** Fills the bar from its end. */
  reverse?: boolean;
}

export interface ScrollData {
  direction: 'vertical' | 'horizontal' | 'both';
  bounce?: boolean;
  /** Scrolling always stops at a whole cell or page. */
  snap?: 'item' | 'page';
  /** Space between the border and the view: left, right, top, bottom. */
  padding?: [number, number, number, number];
}

/**
 * Edges or lengths that follow another object when it is moved or resized. `to` absent: the parent.
 */
export interface ConstraintData {
  to?: string;
  kinds: ConstraintKind[];
}
/** Own edge, then the edge of the target that it follows. "Edge" moves only this edge, so that the size changes. */
export type ConstraintKind =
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
  | 'leftEdge-left'
  | 'leftEdge-right'
  | 'rightEdge-left'
  | 'rightEdge-right'
  | 'topEdge-top'
  | 'topEdge-bottom'
  | 'bottomEdge-top'
  | 'bottomEdge-middle'
  | 'bottomEdge-bottom';

/** Changes a property of a child with the state of a controller. States are counted from 0. */
export interface StateBinding {
  controller: string;
  prop:
    | 'visible'
    | 'xy'
    | 'size'
    | 'appearance'
    | 'color'
    | 'strokeColor'
    | 'text'
    | 'icon'
    | 'fontSize'
    | 'clip'
    | 'touchable';
  /** For `visible` and `touchable`: states in which the property is true. */
  states?: number[];
  /** For other properties: value by state. All other states use `fallback`. */
  values?: Record<number, BoundValue>;
  fallback?: BoundValue;
  tween?: { ms: number; ease?: EaseName; delay?: number };
}
/** `xy` and `size`: two numbers. `appearance` and `clip`: an object. Others: a text or number. */
export type BoundValue =
  | string
  | number
  | Vec2
  | { alpha?: number; rotation?: number; grayed?: boolean; scale?: Vec2 }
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
  /** Position of the top left corner, or of the pivot with `anchor`. */
  position?: Vec2;
  size?: Vec2;
  alpha?: number;
  rotation?: number;
  scale?: Vec2;
  pivot?: Vec2;
  anchor?: boolean;
  visible?: false;
  touchable?: false;
  grayed?: true;
  /** Name of the group to which the child belongs. */
  group?: string;
  constraints?: ConstraintData[];
  stateBindings?: StateBinding[];
  blend?: 'normal' | 'add' | 'multiply' | 'screen' | 'erase';
  /** Free text for the code, such as a sort key. */
  data?: string;
}

export type ChildData =
  | UIImageData
  | UIShapeData
  | UITextData
  | UIDynamicImageData
  | UIClipData
  | UIGroupData
  | UIListData
  | UIComponentData;

export interface UIImageData extends ChildBase {
  type: 'image';
  /** URL of the image item. */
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

export interface UIShapeData extends ChildBase {
  type: 'shape';
  shape: 'rect' | 'ellipse' | 'polygon' | 'none';
  color?: string;
  line?: { width: number; color: string };
  radius?: number;
  points?: number[];
}

export interface UITextData extends ChildBase {
  type: 'text' | 'richtext' | 'input';
  text?: string;
  font?: string;
  fontSize?: number;
  /** 400, 500, 700 or 900; display fonts have only 400. */
  weight?: number;
  color?: string;
  /** Top and bottom colour of a vertical gradient. Overrides `color`. */
  gradient?: [string, string];
  align?: 'left' | 'center' | 'right';
  valign?: 'top' | 'middle' | 'bottom';
  leading?: number;
  letterSpacing?: number;
  outline?: { width: number; color: string };
  /** Vertical offset of a shadow, which is a copy of the outline. */
  shadowOffset?: number;
  /** both: size follows the text; height: fixed width, height follows; shrink: the text shrinks to fit. */
  autoSize?: 'none' | 'both' | 'height' | 'shrink';
  singleLine?: boolean;
  /** Parses BBCode in the text. */
  bbCode?: boolean;
  underline?: boolean;
  /** The text contains placeholders for code, written as {name=default}. */
  template?: boolean;
  input?: {
    placeholder?: string;
    placeholderColor?: string;
    maxLength?: number;
    password?: boolean;
    kind?: 'text' | 'number';
  };
}

export interface UIDynamicImageData extends ChildBase {
  type: 'dynamicImage';
  url?: string;
  /** How the content is scaled to the size of the object. */
  fit?: 'none' | 'contain' | 'cover' | 'width' | 'height' | 'fill';
  align?: 'left' | 'center' | 'right';
  valign?: 'top' | 'middle' | 'bottom';
  color?: string;
  /** Colour that is shown until the image has loaded. */
  placeholder?: string;
  /** The object takes the size of its content. */
  autoSize?: boolean;
}

export interface UIClipData extends ChildBase {
  type: 'clip';
  src: string;
  frame?: number;
  playing?: false;
}

export interface UIGroupData extends ChildBase {
  type: 'group';
  layout?: 'none' | 'row' | 'column';
  gap?: number;
  /** Hidden members take no space in a row or column. */
  skipHidden?: boolean;
}

export interface UIListData extends ChildBase {
  type: 'list';
  layout: 'column' | 'row' | 'flowRow' | 'flowColumn' | 'page';
  /** URL of the cell component. */
  cellUrl: string;
  gap?: Vec2;
  /** Cells per line of a flow layout. Absent: as many as fit. */
  perLine?: number;
  selection?: 'single' | 'multiple' | 'none';
  overflow?: 'visible' | 'hidden' | 'scroll';
  scroll?: ScrollData;
  /** Space around the cells: left, right, top, bottom. */
  padding?: [number, number, number, number];
  align?: 'left' | 'center' | 'right';
  valign?: 'top' | 'middle' | 'bottom';
  /** Initial cells. */
  cells?: {
    title?: string;
    icon?: string;
    selectedIcon?: string;
    name?: string;
    /** Default: `cellUrl` of the list. */
    cellUrl?: string;
    states?: Record<string, number>;
  }[];
  /** Cells fill the width of a column, or the height of a row. */
  autoFit?: boolean;
}

export interface UIComponentData extends ChildBase {
  type: 'component';
  src: string;
  /** Initial states of the child's own controllers. */
  states?: Record<string, number>;
  title?: string;
  icon?: string;
  selectedTitle?: string;
  selectedIcon?: string;
  checked?: boolean;
  value?: number;
  max?: number;
  min?: number;
  /** A click selects this state of the parent's controller. Check and radio buttons also show its current state. */
  stateLink?: { controller: string; state: number };
  /** Texts of the child's own children by name. "head.title" is a nested child. */
  texts?: Record<string, string>;
}

export interface TransitionData {
  name: string;
  /** Plays automatically when the component enters the stage. */
  autoPlay?: { repeat: number; delay?: number };
  steps: TransitionStep[];
}

/** Changes a property of a child, or of the component if `target` is absent. With `ms`, it is animated. */
export interface TransitionStep {
  startMs: number;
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
  /** Default: the current value when the step first starts. */
  from?: unknown;
  to: unknown;
  ms?: number;
  ease?: EaseName;
  /** Number of times that the step plays. -1: endlessly. */
  repeat?: number;
  /** Plays backwards every second time. */
  yoyo?: boolean;
}
