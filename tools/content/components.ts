// Converts a component of a screen file to the format of the UI runtime.

import type {
  ChildElement,
  ChildProps,
  CommonProps,
  InstanceProps,
  ScreenElement,
  Scroll,
  StateChange,
} from '../../content/jsx/elements';
import type {
  BoundValue,
  ChildData,
  ComponentItem,
  ConstraintData,
  ControllerData,
  StateBinding,
  UIComponentData,
  UIDynamicImageData,
  UITextData,
} from '../../src/engine/ui/format';
import type { ScreenContext } from './screens';

/** Converts a controller. States without names are named by their index. */
export function createControllerData({
  props: { name, states, selected },
}: ScreenElement<'controller'>): ControllerData {
  const stateNames =
    typeof states === 'number' ? Array.from({ length: states }, (_, i) => String(i)) : states;
  return { name, states: stateNames, ...(selected ? { selected } : {}) };
}

/** Returns the index of a state, which is given by name or index. Returns -1 for unknown names. */
function stateIndexOf(stateNames: string[] = [], state: number | string): number {
  // Keys of objects are strings, also those that are indexes.
  return Number.isInteger(Number(state)) ? Number(state) : stateNames.indexOf(String(state));
}

/** Converts a component with all its children, and checks that they refer to existing controllers and states. */
export function createComponentItem(
  context: ScreenContext,
  pkg: string,
  element: ScreenElement<'component'>,
): ComponentItem {
  const { props } = element;
  const { button, progress, slider, scroll, ...otherProps } = props;
  const controllers: ControllerData[] = [];
  const transitions: ComponentItem['transitions'] = [];
  const children: { data: ChildData; source: ScreenElement['source'] }[] = [];
  const names = new Set<string>();

  // Adds a child, and the members of groups, which are children of the component, too.
  const addChild = (child: ScreenElement, group?: string): void => {
    if (child.kind === 'controller') {
      controllers.push(createControllerData(child));
      return;
    }
    if (child.kind === 'transition') {
      transitions.push(child.props);
      return;
    }
    child.props.name ??= `n${children.length}`;
    const { name } = child.props;
    if (names.has(name)) context.errors.add(`duplicate name "${name}" in ${props.name}`, child.source);
    names.add(name);
    const reportMissing = (description: string): void =>
      context.errors.add(`${props.name}/${name} refers to ${description}`, child.source);
    // Screen files declare controllers above the children that refer to their states.
    const childWithIndexes = withStateIndexes(child as ChildElement, controllers, reportMissing);
    const data = createChildData(context, pkg, childWithIndexes);
    // A `group` property of the element has priority.
    if (group) data.group ??= group;
    children.push({ data, source: child.source });
    if (child.kind === 'group') for (const member of child.children) addChild(member, name);
  };
  for (const child of element.children) addChild(child);

  for (const { data, source } of children)
    for (const binding of data.stateBindings ?? [])
      if (needsDefault(binding, controllers))
        context.errors.add(
          `${props.name}/${data.name} has no default ${binding.prop} for states of "${binding.controller}" without a value`,
          source,
        );
  return {
    type: 'component',
    ...(otherProps as Omit<ComponentItem, 'type' | 'children'>),
    ...getScrollData(scroll),
    // `true` stands for the default options. Sliders store theirs as `progress`, too.
    ...(button ? { controlType: 'button', button: button === true ? {} : button } : {}),
    ...(progress ? { controlType: 'progress', progress: progress === true ? {} : progress } : {}),
    ...(slider ? { controlType: 'slider', progress: slider === true ? {} : slider } : {}),
    ...(controllers.length > 0 ? { controllers } : {}),
    ...(transitions.length > 0 ? { transitions } : {}),
    children: children.map(({ data }) => data),
  };
}

/** Whether a state binding lacks a value for some states. */
function needsDefault(
  { controller, values = {}, fallback, states = [] }: StateBinding,
  controllers: ControllerData[],
): boolean {
  const stateCount = controllers.find(({ name }) => name === controller)?.states.length ?? 0;
  return states.length === 0 && fallback === undefined && Object.keys(values).length < stateCount;
}

/** Copies an element with the names of states in `show`, `stateChanges` and `stateLink` replaced by indexes. */
function withStateIndexes(
  element: ChildElement,
  controllers: ControllerData[],
  reportMissing: (description: string) => void,
): ChildElement {
  const { show, stateChanges, stateLink } = element.props as CommonProps & Partial<InstanceProps>;
  if (!show && !stateChanges && !stateLink) return element;
  const indexOf = (controller: string, state: number | string): number => {
    const states = controllers.find(({ name }) => name === controller)?.states;
    const index = stateIndexOf(states, state);
    if (!states) reportMissing(`the controller "${controller}", which isn't declared above`);
    else if (!states[index])
      reportMissing(`state "${state}" of "${controller}", which only has ${states.join(', ')}`);
    return index;
  };
  const props: CommonProps & Partial<InstanceProps> = { ...element.props };
  if (show) {
    props.show = {};
    for (const [controller, states] of Object.entries(show))
      props.show[controller] = states.map((state) => indexOf(controller, state));
  }
  if (stateChanges) {
    props.stateChanges = {};
    for (const [controller, changes] of Object.entries(stateChanges)) {
      const changesByIndex: Record<number, StateChange> = {};
      for (const [state, change] of Object.entries(changes))
        changesByIndex[indexOf(controller, state)] = change;
      props.stateChanges[controller] = changesByIndex;
    }
  }
  if (stateLink) props.stateLink = { ...stateLink, state: indexOf(stateLink.controller, stateLink.state) };
  return { ...element, props } as ChildElement;
}

const getScrollData = (scroll?: Scroll) =>
  scroll && {
    overflow: 'scroll' as const,
    scroll: typeof scroll === 'string' ? { direction: scroll } : scroll,
  };

// The following types find the properties that this file must convert, so that the compiler reports forgotten ones. For
// example, the `src` of an <Image> is a drawing, but a URL in the runtime's format.

type Kind = ChildData['type'];
/** Properties of a screen element. */
type ChildPropsOf<K extends Kind> = Required<ChildProps[K]>;
/** Properties of the same kind of child in the runtime's format. */
type Data<K extends Kind, Child = ChildData> = Child extends { type: Kind }
  ? K extends Child['type']
    ? Required<Child>
    : never
  : never;
/** Properties of screen elements that are missing in the runtime's format, or have another type there. */
type ConvertedProp = {
  [K in Kind]: {
    [P in keyof ChildPropsOf<K>]: P extends keyof Data<K>
      ? ChildPropsOf<K>[P] extends Data<K>[P]
        ? never
        : P
      : P;
  }[keyof ChildPropsOf<K>];
}[Kind];
/** Properties to convert; all others are copied. The compiler reports missing ones. */
const CONVERTED_PROPS: Record<ConvertedProp, true> = {
  show: true,
  stateChanges: true,
  tween: true,
  constraints: true,
  scale: true,
  is: true,
  set: true,
  stateLink: true,
  src: true,
  url: true,
  icon: true,
  selectedIcon: true,
  cells: true,
  item: true,
  scroll: true,
  visible: true,
  touchable: true,
  grayed: true,
};

/** Converts a child: copies most properties, and replaces references to images and components by URLs. */
function createChildData(context: ScreenContext, pkg: string, element: ChildElement): ChildData {
  const { props, kind } = element;
  const common = props as CommonProps;
  const data: Record<string, unknown> = { type: kind === 'instance' ? 'component' : kind };
  for (const [key, value] of Object.entries(props))
    if (!(key in CONVERTED_PROPS) && value !== undefined) data[key] = value;
  if (common.visible === false) data.visible = false;
  if (common.touchable === false) data.touchable = false;
  if (common.grayed) data.grayed = true;
  if (common.scale !== undefined)
    data.scale = Array.isArray(common.scale) ? common.scale : [common.scale, common.scale];

  Object.assign(data, convertSpecificProps(context, pkg, element));

  const constraints = createConstraints(common.constraints);
  if (constraints.length > 0) data.constraints = constraints;
  const stateBindings = createStateBindings(context, pkg, element, data);
  if (stateBindings.length > 0) data.stateBindings = stateBindings;
  return data as unknown as ChildData;
}

/** Returns the converted properties that only this kind of child has. */
function convertSpecificProps(context: ScreenContext, pkg: string, element: ChildElement): object {
  const { kind, props, source } = element;
  switch (kind) {
    case 'image': {
      const images = context.addImages({ src: props.src }, pkg, source);
      if (props.size || typeof props.src !== 'object') return images;
      // Images without a size get the size of their drawing.
      return { ...images, size: props.src.size };
    }
    case 'clip':
      return { src: context.resolveReference(props.src, pkg, source) };
    case 'dynamicImage':
      return context.addImages({ url: props.url }, pkg, source);
    case 'instance':
      return convertInstance(context, pkg, element);
    case 'list':
      return convertList(context, pkg, element);
    default:
      return {};
  }
}

/** Returns the properties that only instances of components have. */
function convertInstance(
  context: ScreenContext,
  pkg: string,
  { props, source }: ScreenElement<'instance'>,
): object {
  const { is, icon, selectedIcon, set, stateLink } = props;
  const src = context.resolveReference(is, pkg, source);
  const images = context.addImages({ icon, selectedIcon }, pkg, source);
  const states: Record<string, number> = {};
  const controllers = context.controllers.get(src) ?? [];
  for (const [controller, state] of Object.entries(set ?? {})) {
    const stateNames = controllers.find(({ name }) => name === controller)?.states;
    states[controller] = stateIndexOf(stateNames, state);
    if (states[controller] < 0)
      context.errors.add(`"${is}" has no state "${state}" of "${controller}"`, source);
  }
  return { src, ...images, states: set ? states : undefined, stateLink };
}

/** Returns the properties that only lists have. */
function convertList(context: ScreenContext, pkg: string, { props, source }: ScreenElement<'list'>): object {
  if (!props.item) context.errors.add(`the list "${props.name}" has no item`, source);
  const urlOf = (item?: string): string | undefined => item && context.resolveReference(item, pkg, source);
  return {
    cellUrl: urlOf(props.item),
    ...getScrollData(props.scroll),
    cells: props.cells?.map(({ item, ...cell }) => ({
      ...cell,
      ...context.addImages({ icon: cell.icon, selectedIcon: cell.selectedIcon }, pkg, source),
      cellUrl: urlOf(item),
    })),
  };
}

/** Combines all constraints to the parent, which are only names such as "width", in the first entry. */
function createConstraints(constraints: CommonProps['constraints'] = []): ConstraintData[] {
  const parentConstraints: ConstraintData = { kinds: [] };
  const siblingConstraints: ConstraintData[] = [];
  for (const constraint of Array.isArray(constraints) ? constraints : [constraints]) {
    if (typeof constraint === 'string') parentConstraints.kinds.push(constraint);
    else siblingConstraints.push(constraint);
  }
  return parentConstraints.kinds.length > 0 ? [parentConstraints, ...siblingConstraints] : siblingConstraints;
}

type BoundProp = StateBinding['prop'];
type BoundValues = Partial<Record<BoundProp, BoundValue>>;
/** Own values of any kind of child. */
type ChildValues = Partial<
  Omit<UITextData, 'type'> & Omit<UIDynamicImageData, 'type'> & Omit<UIComponentData, 'type'>
>;

const withoutUndefined = <T extends object>(object: T): Partial<T> =>
  Object.fromEntries(Object.entries(object).filter(([, value]) => value !== undefined)) as Partial<T>;

/**
 * Creates the state bindings of a child from `show` and `stateChanges`. A binding changes one property when a controller
 * selects another state. States that don't set the property use the child's own value.
 */
function createStateBindings(
  context: ScreenContext,
  pkg: string,
  element: ChildElement,
  data: ChildValues,
): StateBinding[] {
  const { show = {}, stateChanges = {}, tween } = element.props as CommonProps;
  const stateBindings: StateBinding[] = [];
  for (const [controller, states] of Object.entries(show as Record<string, number[]>))
    stateBindings.push({ controller, prop: 'visible', states });
  for (const [controller, changesByState] of Object.entries(stateChanges)) {
    const ownValues = ownValuesOf(element, data, Object.values(changesByState));
    const valuesByState: Record<string, BoundValues> = {};
    for (const [state, change] of Object.entries(changesByState)) {
      const { icon } = context.addImages({ icon: change.icon }, pkg, element.source);
      valuesByState[state] = convertChange(change, icon, ownValues.appearance);
    }
    for (const { prop, values } of groupByProp(valuesByState))
      stateBindings.push({
        controller,
        prop,
        values,
        fallback: ownValues[prop],
        ...(tween ? { tween } : {}),
      });
    stateBindings.push(...bindTouchable(controller, changesByState));
  }
  return stateBindings;
}

/** Turns { state1: { text: 'a' }, state2: { text: 'b' } } into { prop: 'text', values: { state1: 'a', state2: 'b' } }. */
function groupByProp(
  valuesByState: Record<string, BoundValues>,
): { prop: BoundProp; values: Record<string, BoundValue> }[] {
  const valuesByProp = new Map<string, Record<string, BoundValue>>();
  for (const [state, values] of Object.entries(valuesByState))
    for (const [prop, value] of Object.entries(values))
      valuesByProp.set(prop, { ...valuesByProp.get(prop), [state]: value });
  return [...valuesByProp].map(([prop, values]) => ({ prop: prop as BoundProp, values }));
}

const MAX_STATES = 32;
/** Lists the states in which a child can be touched, unless these are all. */
function bindTouchable(controller: string, changesByState: Record<number, StateChange>): StateBinding[] {
  // Includes states that the controller doesn't have, which has no effect.
  const allStates = Array.from({ length: MAX_STATES }, (_, state) => state);
  const states = allStates.filter((state) => changesByState[state]?.touchable !== false);
  return states.length < allStates.length ? [{ controller, prop: 'touchable', states }] : [];
}

/** Returns the child's own values, for states that don't set them. */
function ownValuesOf(
  { kind }: ChildElement,
  data: ChildValues,
  changes: StateChange[],
): BoundValues & { appearance: object } {
  const appearance = {
    alpha: data.alpha ?? 1,
    rotation: data.rotation ?? 0,
    grayed: data.grayed ?? false,
    scale: data.scale ?? [1, 1],
  };
  // Leave out properties that no state sets, so that code can change them.
  const changedProps = new Set(changes.flatMap(Object.keys));
  const changedAppearance = Object.entries(appearance).filter(([prop]) => changedProps.has(prop));
  const isText = kind === 'text' || kind === 'richtext';
  return {
    xy: data.position ?? [0, 0],
    size: data.size,
    color: data.gradient?.join() ?? data.color ?? (isText ? '#5A3422' : '#ffffff'),
    strokeColor: data.outline?.color,
    text: data.text ?? data.title ?? '',
    icon: data.icon ?? data.url ?? data.src ?? '',
    fontSize: data.fontSize ?? 20,
    appearance: Object.fromEntries(changedAppearance),
    clip: { frame: 0, playing: true },
  };
}

/** Returns what a state changes, by the property that the runtime binds. */
function convertChange(change: StateChange, iconUrl: string | undefined, ownAppearance: object): BoundValues {
  const { alpha, rotation, grayed, scale } = change;
  const changedAppearance = withoutUndefined({ alpha, rotation, grayed, scale });
  const hasAppearance = Object.keys(changedAppearance).length > 0;
  return withoutUndefined({
    // The size comes first: resizing a child that is anchored at its centre moves it.
    size: change.size,
    xy: change.position,
    color: change.color,
    strokeColor: change.outline,
    text: change.text,
    icon: iconUrl,
    fontSize: change.fontSize,
    clip: change.clip,
    // The runtime binds these four together, so the value also contains those that only other states change.
    appearance: hasAppearance ? { ...ownAppearance, ...changedAppearance } : undefined,
  });
}
