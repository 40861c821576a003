// JSX elements for screens (content/screens/*.tsx). Each element is a plain object. The content build
// converts the tree to the format of src/engine/ui/format.ts.

import type {
  BoundValue,
  ButtonData,
  ComponentItem,
  ConstraintKind,
  EaseName,
  ProgressData,
  ScrollData,
  TransitionStep,
  UIClipData,
  UIComponentData,
  UIDynamicImageData,
  UIGroupData,
  UIImageData,
  UIListData,
  UIShapeData,
  UITextData,
  Vec2,
} from '../../src/engine/ui/format';

/** SVG image that the build renders into an atlas. Equal images are rendered once. */
export interface SvgImage {
  kind: 'svgImage';
  /** Logical size. The viewBox is "0 0 width height", unless the markup has its own <svg>. */
  size: Vec2;
  /** SVG markup. */
  svg: string;
  /** Width of the unstretched left, right, top and bottom edges. */
  nineSlice?: [number, number, number, number];
  /** Repeats the image instead of stretching it. */
  tile?: boolean;
  /** Texture pixels per logical pixel, 2 by default. */
  pixelRatio?: number;
  /** File name for large opaque images, which aren't packed into an atlas. */
  file?: string;
  /**
   * Named regions of an image with a `file`: x, y, width, height. The build writes them to a JSON file next
   * to it.
   */
  regions?: Record<string, [number, number, number, number]>;
}

/** Element with the properties of its kind. */
export type ScreenElement<K extends ElementKind = ElementKind> = {
  [Kind in K]: {
    kind: Kind;
    props: Omit<ElementProps[Kind], 'children'>;
    children: ScreenElement[];
    /** Position in the screen file, for error messages. */
    source?: { fileName: string; lineNumber: number };
  };
}[K];

/** Return value of JSX components: any number of elements, or none. `'' && <Image />` is none, too. */
export type JsxNode = ScreenElement | JsxNode[] | boolean | '' | null | undefined;

/** Name of a component, image or other item of a UI package: "Common/C_ButtonP1", or "C_ButtonP1" in the same one. */
type PackageItemRef = string;
export type ImageRef = SvgImage | PackageItemRef;

/** Properties of all child elements. */
export interface CommonProps {
  /** Name by which code accesses the child. */
  name?: string;
  /** Position of the top left corner, or of the pivot if `anchor` is set. */
  position?: Vec2;
  size?: Vec2;
  alpha?: number;
  rotation?: number;
  scale?: number | Vec2;
  /** Centre of rotation and scaling, as a fraction of the size: [0.5, 0.5] is the centre. */
  pivot?: Vec2;
  anchor?: boolean;
  visible?: boolean;
  touchable?: boolean;
  grayed?: boolean;
  /** Name of the group to which the child belongs. Children inside a <Group> don't need it. */
  group?: string;
  blend?: 'normal' | 'add' | 'multiply' | 'screen' | 'erase';
  /** Free text for the code, such as a sort key. */
  data?: string;
  /**
   * Controller states in which the child is visible, by name or index: { c1: ['open', 'claimed'] }. All controllers
   * must match.
   */
  show?: Record<string, (string | number)[]>;
  /**
   * Property changes per controller state: { c1: { claimed: { position: [0, 20], color: '#fff' } } }. Other states use the
   * child's own values.
   */
  stateChanges?: Record<string, Record<string | number, StateChange>>;
  /** Animates the changes of `stateChanges`. */
  tween?: { ms: number; ease?: EaseName; delay?: number };
  /**
   * Adapts the child when its parent is resized ('width': its width grows equally; 'right-right': it keeps the distance
   * to the right edge), or when a sibling is moved or resized ({ to: 'panel', kinds: [...] }).
   */
  constraints?: ConstraintKind | (ConstraintKind | { to: string; kinds: ConstraintKind[] })[];
}

export interface StateChange {
  position?: Vec2;
  size?: Vec2;
  alpha?: number;
  rotation?: number;
  grayed?: boolean;
  scale?: Vec2;
  color?: string;
  /** Outline colour of the text. */
  outline?: string;
  text?: string;
  icon?: ImageRef;
  fontSize?: number;
  touchable?: boolean;
  clip?: { frame?: number; playing?: boolean };
}
export type { BoundValue };

/** Properties of one kind of child, without those that all children have and those that the build converts. */
type SpecificProps<T> = Omit<
  T,
  | 'type'
  | 'name'
  | 'constraints'
  | 'stateBindings'
  | 'src'
  | 'cellUrl'
  | 'icon'
  | 'selectedIcon'
  | 'cells'
  | keyof CommonProps
>;

/** Scroll direction or settings. Scrollable components clip their content. */
export type Scroll = ScrollData['direction'] | ScrollData;

interface PackageProps {
  /** 8 lowercase letters and digits. */
  id: string;
  name: string;
  children?: JsxNode;
}
interface ComponentProps
  extends Omit<
    ComponentItem,
    | 'type'
    | 'id'
    | 'children'
    | 'controllers'
    | 'transitions'
    | 'extension'
    | 'button'
    | 'progress'
    | 'scroll'
  > {
  /** ID in the component's "ui://" URL, unique in the package. By default it is derived from the name. */
  id?: string;
  /** `button`, `progress` and `slider` turn the component into a button, a progress bar or a slider. */
  button?: ButtonData | true;
  progress?: ProgressData | true;
  slider?: ProgressData | true;
  scroll?: Scroll;
  children?: JsxNode;
}
/** Named states of a component, of which one is selected. Elements can change with it. */
interface StateControllerProps {
  name: string;
  /** State names in order, or the number of states. */
  states: string[] | number;
  selected?: number;
}
interface TransitionProps {
  name: string;
  /** Plays the transition when the component appears. -1 repeats it forever. */
  autoPlay?: { repeat: number; delay?: number };
  steps: TransitionStep[];
}
/** Image that code loads by name ("ui://Package/name") or by full ID. */
interface ImageItemProps {
  name: string;
  id?: string;
  image: SvgImage;
}
interface ClipItemProps {
  name: string;
  id?: string;
  frameRate: number;
  frames: SvgImage[];
}
interface FontItemProps {
  name: string;
  id?: string;
  fontSize: number;
  lineHeight?: number;
  /** Whether text elements can change the colour of the glyphs. */
  isTintable?: boolean;
  /** Images by character. */
  glyphs: Record<string, SvgImage>;
}
interface SoundItemProps {
  name: string;
  id?: string;
  /** Path of the sound, relative to the resource root. */
  file: string;
}
interface ImageProps extends CommonProps, SpecificProps<UIImageData> {
  src: ImageRef;
}
interface ShapeProps extends CommonProps, SpecificProps<UIShapeData> {}
export interface TextProps extends CommonProps, SpecificProps<UITextData> {}
interface DynamicImageProps extends CommonProps, Omit<SpecificProps<UIDynamicImageData>, 'url'> {
  url?: ImageRef;
}
interface ClipProps extends CommonProps, SpecificProps<UIClipData> {
  src: PackageItemRef;
}
interface GroupProps extends CommonProps, SpecificProps<UIGroupData> {
  /** Members of the group. Their coordinates are relative to the component, not the group. */
  children?: JsxNode;
}
export interface ListProps extends CommonProps, Omit<SpecificProps<UIListData>, 'scroll'> {
  /** Component of the cells. */
  item: PackageItemRef;
  scroll?: Scroll;
  /** Initial cells. Most lists are filled by code instead. */
  cells?: {
    title?: string;
    icon?: ImageRef;
    selectedIcon?: ImageRef;
    name?: string;
    item?: PackageItemRef;
    states?: Record<string, number>;
  }[];
}
/** Instance of a component. */
export interface InstanceProps
  extends CommonProps,
    Omit<SpecificProps<UIComponentData>, 'states' | 'stateLink'> {
  /** The component. */
  is: PackageItemRef;
  icon?: ImageRef;
  selectedIcon?: ImageRef;
  /** Initial states of the instance's controllers, by name or index: { c1: 'open' }. */
  set?: Record<string, string | number>;
  /** State of the surrounding component that a tap selects. Check and radio buttons are checked while it is selected. */
  stateLink?: { controller: string; state: string | number };
}

/** Properties by kind of child. */
export interface ChildProps {
  image: ImageProps;
  shape: ShapeProps;
  text: TextProps;
  richtext: TextProps;
  input: TextProps;
  dynamicImage: DynamicImageProps;
  clip: ClipProps;
  group: Omit<GroupProps, 'children'>;
  list: ListProps;
  component: InstanceProps;
}

/** Properties by kind of element. `ChildProps` calls instances "component", like the format of the UI runtime. */
interface ElementProps extends Omit<ChildProps, 'component' | 'group'> {
  package: PackageProps;
  component: ComponentProps;
  controller: StateControllerProps;
  transition: TransitionProps;
  imageItem: ImageItemProps;
  clipItem: ClipItemProps;
  fontItem: FontItemProps;
  soundItem: SoundItemProps;
  group: GroupProps;
  instance: InstanceProps;
}
type ElementKind = keyof ElementProps;
/** Elements that a package contains. */
export type ItemElement = ScreenElement<'component' | 'imageItem' | 'clipItem' | 'fontItem' | 'soundItem'>;
/** Elements that a component displays. */
export type ChildElement = ScreenElement<Exclude<keyof ChildProps, 'component'> | 'instance'>;

/** Creates a JSX component that returns its properties and children as a plain object. */
const defineElement = <K extends ElementKind>(kind: K) => {
  const createElement = (props: ElementProps[K]): ScreenElement => {
    const { children, ...elementProps } = props as ElementProps[K] & { children?: JsxNode };
    return { kind, props: elementProps, children: flatten(children) } as ScreenElement;
  };
  return createElement;
};

/** Converts JSX children to a flat list. Leaves out the values of conditions: undefined, null, false and true. */
export function flatten(children: JsxNode): ScreenElement[] {
  if (Array.isArray(children)) return children.flatMap(flatten);
  return typeof children === 'object' && children !== null ? [children] : [];
}

export const Package = defineElement('package');
export const Component = defineElement('component');
/** A named set of states of a component, which `show` and `stateChanges` of its children refer to. */
export const StateController = defineElement('controller');
export const Transition = defineElement('transition');
export const ImageItem = defineElement('imageItem');
export const ClipItem = defineElement('clipItem');
export const FontItem = defineElement('fontItem');
export const SoundItem = defineElement('soundItem');
export const Image = defineElement('image');
export const Shape = defineElement('shape');
export const Text = defineElement('text');
export const RichText = defineElement('richtext');
export const Input = defineElement('input');
export const DynamicImage = defineElement('dynamicImage');
export const Clip = defineElement('clip');
export const Group = defineElement('group');
export const List = defineElement('list');
export const Instance = defineElement('instance');
