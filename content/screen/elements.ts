// The words in which screens are written (content/screens/*.tsx). Each element is a plain record; the content
// build turns the tree into the data of src/engine/ui/format.ts.

import type {
  ButtonData,
  ClipChild,
  ComponentChild,
  ComponentItem,
  EaseName,
  GearValue,
  GraphChild,
  GroupChild,
  ImageChild,
  ListChild,
  LoaderChild,
  ProgressData,
  RelationKind,
  ScrollData,
  TextChild,
  TransitionStep,
  XY,
} from '../../src/engine/ui/format';

/** A drawing that the build bakes into an atlas. Equal drawings are baked once, wherever they are used. */
export interface Picture {
  kind: 'picture';
  /** Logical size; the drawing's viewBox is "0 0 width height" unless the markup brings its own <svg>. */
  size: XY;
  /** SVG markup. */
  svg: string;
  nine?: [number, number, number, number];
  tile?: boolean;
  /** Texture pixels for a logical pixel, default 2. */
  density?: number;
  /** Large opaque pictures travel as files of their own instead of in the atlas. */
  file?: string;
  /** Named parts of a picture that is a file: x, y, width, height. They are told in a JSON file beside it. */
  parts?: Record<string, [number, number, number, number]>;
}

export interface Element {
  kind: string;
  props: Record<string, any>;
  children: Element[];
  source?: { fileName: string; lineNumber: number };
}

/** An item of a package by name: "Common/C_ButtonP1"; a bare name means the same package. */
type ItemRef = string;
type PictureRef = Picture | ItemRef;

/** What every child can say. */
export interface Common {
  name?: string;
  at?: XY;
  size?: XY;
  alpha?: number;
  rotation?: number;
  scale?: number | XY;
  pivot?: XY;
  anchor?: boolean;
  visible?: boolean;
  touchable?: boolean;
  grayed?: boolean;
  group?: string;
  blend?: 'normal' | 'add' | 'multiply' | 'screen' | 'erase';
  data?: string;
  /** Pages on which the child is shown: { c1: [0, 2] }; several controllers must all agree. */
  show?: Record<string, number[]>;
  /** What pages change: { c1: { 1: { at: [0, 20], color: '#fff' } } }; pages not named keep the child's own values. */
  pages?: Record<string, Record<number, PageChange>>;
  /** Runs the changes of `pages` as a motion. */
  tween?: { ms: number; ease?: EaseName; delay?: number };
  /** Sides that follow the parent ('width', 'right-right') or a sibling ({ to: 'panel', kinds: [...] }). */
  follow?: RelationKind | (RelationKind | { to: string; kinds: RelationKind[] })[];
}

export interface PageChange {
  at?: XY;
  size?: XY;
  alpha?: number;
  rotation?: number;
  grayed?: boolean;
  scale?: XY;
  color?: string;
  /** Colour of the line around the letters. */
  outline?: string;
  text?: string;
  icon?: PictureRef;
  fontSize?: number;
  touchable?: boolean;
  clip?: { frame?: number; playing?: boolean };
}
export type { GearValue };

type Own<T> = Omit<
  T,
  'type' | 'name' | 'relations' | 'gears' | 'src' | 'item' | 'icon' | 'selectedIcon' | 'cells' | keyof Common
>;

/** What scrolls also cuts off what lies beyond its edges. */
export type Scroll = ScrollData['direction'] | ScrollData;

interface PackageProps {
  /** 8 small letters and digits. */
  id: string;
  name: string;
  children?: any;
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
  /** By default one is made of the name. */
  id?: string;
  /** Makes a button of the component, a progress bar, or a bar that the player sets. */
  button?: ButtonData | true;
  progress?: ProgressData | true;
  slider?: ProgressData | true;
  scroll?: Scroll;
  children?: any;
}
interface ControllerProps {
  name: string;
  /** Page names in order, or their number. */
  pages: string[] | number;
  selected?: number;
}
interface TransitionProps {
  name: string;
  auto?: { repeat: number; delay?: number };
  steps: TransitionStep[];
}
/** An item that code addresses by name ("ui://Package/name"), or by its full id. */
interface PictureItemProps {
  name: string;
  id?: string;
  of: Picture;
}
interface ClipItemProps {
  name: string;
  id?: string;
  rate: number;
  frames: Picture[];
}
interface FontItemProps {
  name: string;
  id?: string;
  fontSize: number;
  lineHeight?: number;
  tint?: boolean;
  glyphs: Record<string, Picture>;
}
interface SoundItemProps {
  name: string;
  id?: string;
  /** Path of the sound below the resource root. */
  file: string;
}
interface ImageProps extends Common, Own<ImageChild> {
  src: PictureRef;
}
interface GraphProps extends Common, Own<GraphChild> {}
export interface TextProps extends Common, Own<TextChild> {}
interface LoaderProps extends Common, Omit<Own<LoaderChild>, 'url'> {
  url?: PictureRef;
}
interface ClipProps extends Common, Own<ClipChild> {
  src: ItemRef;
}
interface GroupProps extends Common, Own<GroupChild> {
  /** Children written inside belong to the group; their places are still the component's. */
  children?: any;
}
export interface ListProps extends Common, Omit<Own<ListChild>, 'scroll'> {
  item: ItemRef;
  scroll?: Scroll;
  cells?: {
    title?: string;
    icon?: PictureRef;
    selectedIcon?: PictureRef;
    name?: string;
    item?: ItemRef;
    pages?: Record<string, number>;
  }[];
}
/** A component inside a component. `set` gives the start pages of its own controllers. */
export interface UseProps extends Common, Omit<Own<ComponentChild>, 'pages'> {
  is: ItemRef;
  icon?: PictureRef;
  selectedIcon?: PictureRef;
  set?: Record<string, number>;
}

/** What can be said of each kind of child. */
export interface ChildProps {
  image: ImageProps;
  graph: GraphProps;
  text: TextProps;
  richtext: TextProps;
  input: TextProps;
  loader: LoaderProps;
  clip: ClipProps;
  group: Omit<GroupProps, 'children'>;
  list: ListProps;
  component: UseProps;
}

const word = <P>(kind: string) => {
  const element = (props: P): Element => {
    const { children, ...rest } = props as Record<string, any>;
    return { kind, props: rest, children: flatten(children) };
  };
  return element;
};

export function flatten(children: any): Element[] {
  if (children === undefined || children === null || children === false || children === true) return [];
  return Array.isArray(children) ? children.flatMap(flatten) : [children];
}

export const Package = word<PackageProps>('package');
export const Component = word<ComponentProps>('component');
export const Controller = word<ControllerProps>('controller');
export const Transition = word<TransitionProps>('transition');
export const PictureItem = word<PictureItemProps>('pictureItem');
export const ClipItem = word<ClipItemProps>('clipItem');
export const FontItem = word<FontItemProps>('fontItem');
export const SoundItem = word<SoundItemProps>('soundItem');
export const Image = word<ImageProps>('image');
export const Graph = word<GraphProps>('graph');
export const Text = word<TextProps>('text');
export const RichText = word<TextProps>('richtext');
export const Input = word<TextProps>('input');
export const Loader = word<LoaderProps>('loader');
export const Clip = word<ClipProps>('clip');
export const Group = word<GroupProps>('group');
export const List = word<ListProps>('list');
export const Use = word<UseProps>('use');
