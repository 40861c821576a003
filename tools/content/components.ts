// Converts a component of a screen file to the format of the UI runtime.

import type {
  ChildElement,
  ChildProps,
  CommonProps,
  ImageRef,
  InstanceProps,
  ScreenElement,
  Scroll,
  StateChange,
} from '../../content/screen/elements';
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
function stateIndexOf(controllers: ControllerData[], controller: string, state: number | string): number {
  if (Number.isInteger(Number(state))) return Number(state);
  return controllers.find(({ name }) => name === controller)?.states.indexOf(String(state)) ?? -1;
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
  const children: ChildData[] = [];
  const sources: ScreenElement['source'][] = [];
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
    const data = createChildData(context, pkg, withStateIndexes(child as ChildElement, controllers));
    if (group) data.group ??= group;
    children.push(data);
    sources.push(child.source);
    if (child.kind === 'group') for (const member of child.children) addChild(member, name);
  };
  for (const child of element.children) addChild(child);

  // Check the state bindings, which change a child's properties when a controller selects another state.
  for (const [i, { name, stateBindings = [] }] of children.entries())
    for (const { controller, prop, values = {}, fallback, states = [] } of stateBindings) {
      const addError = (reason: string): void =>
        context.errors.add(`${props.name}/${name} follows ${reason}`, sources[i]);
      const stateNames = controllers.find((item) => item.name === controller)?.states;
      // `touchable` state bindings list up to 32 states, also ones that the controller doesn't have.
      const usedStates = prop === 'touchable' ? [] : [...Object.keys(values).map(Number), ...states];
      const missingState = usedStates.find((state) => !stateNames?.[state]);
      if (!stateNames) addError(`a controller "${controller}" that is not there`);
      else if (missingState !== undefined)
        addError(`state ${missingState} of "${controller}", but there is ${stateNames}`);
      else if (
        states.length === 0 &&
        fallback === undefined &&
        Object.keys(values).length < stateNames.length
      )
        addError(`"${controller}", but has no default ${prop} for states without a value`);
    }
  return {
    type: 'component',
    ...(otherProps as Omit<ComponentItem, 'type' | 'children'>),
    ...getScrollData(scroll),
    ...(button ? { controlType: 'button', button: button === true ? {} : button } : {}),
    ...(progress ? { controlType: 'progress', progress: progress === true ? {} : progress } : {}),
    ...(slider ? { controlType: 'slider', progress: slider === true ? {} : slider } : {}),
    ...(controllers.length > 0 ? { controllers } : {}),
    ...(transitions.length > 0 ? { transitions } : {}),
    children,
  };
}

/** Copies an element with the names of states in `show`, `stateChanges` and `stateLink` replaced by indexes. */
function withStateIndexes(element: ChildElement, controllers: ControllerData[]): ChildElement {
  const { show, stateChanges, stateLink } = element.props as CommonProps & Partial<InstanceProps>;
  if (!show && !stateChanges && !stateLink) return element;
  // Unknown names become -1, which is reported as a missing state.
  const indexOf = (controller: string, state: number | string): number =>
    stateIndexOf(controllers, controller, state);
  const visibleStateIndexes = Object.entries(show ?? {}).map(([controller, shownStates]) => [
    controller,
    shownStates.map((state) => indexOf(controller, state)),
  ]);
  const changesByIndex = Object.entries(stateChanges ?? {}).map(([controller, changes]) => [
    controller,
    Object.fromEntries(
      Object.entries(changes).map(([state, change]) => [indexOf(controller, state), change]),
    ),
  ]);
  const props: CommonProps & Partial<InstanceProps> = { ...element.props };
  if (show) props.show = Object.fromEntries(visibleStateIndexes);
  if (stateChanges) props.stateChanges = Object.fromEntries(changesByIndex);
  if (stateLink) props.stateLink = { ...stateLink, state: indexOf(stateLink.controller, stateLink.state) };
  return { ...element, props } as ChildElement;
}

const getScrollData = (scroll?: Scroll) =>
  scroll && {
    overflow: 'scroll' as const,
    scroll: typeof scroll === 'string' ? { direction: scroll } : scroll,
  };

// The following types find the properties that this file must convert, so that the compiler reports forgotten ones.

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
  const { props, source, kind } = element;
  const common = props as CommonProps;
  const data: Record<string, unknown> = { type: kind === 'instance' ? 'component' : kind };
  for (const [key, value] of Object.entries(props))
    if (!(key in CONVERTED_PROPS) && value !== undefined) data[key] = value;
  if (common.visible === false) data.visible = false;
  if (common.touchable === false) data.touchable = false;
  if (common.grayed) data.grayed = true;
  if (common.scale !== undefined)
    data.scale = Array.isArray(common.scale) ? common.scale : [common.scale, common.scale];

  const setImage = (key: string, image: ImageRef | undefined): void => {
    if (image !== undefined) data[key] = context.addImage(image, pkg, source);
  };
  if (kind === 'image') {
    setImage('src', props.src);
    // Images without a size get the size of their drawing.
    if (!props.size && typeof props.src === 'object') data.size = props.src.size;
  } else if (kind === 'clip') data.src = context.resolveReference(props.src, pkg, source);
  else if (kind === 'dynamicImage') setImage('url', props.url);
  else if (kind === 'instance') {
    data.src = context.resolveReference(props.is, pkg, source);
    setImage('icon', props.icon);
    setImage('selectedIcon', props.selectedIcon);
    if (props.set) {
      const controllers = context.controllers.get(data.src as string) ?? [];
      const selectedStates = Object.entries(props.set).map(([controller, state]) => {
        const index = stateIndexOf(controllers, controller, state);
        if (index < 0) context.errors.add(`"${props.is}" has no state "${state}" of "${controller}"`, source);
        return [controller, index];
      });
      data.states = Object.fromEntries(selectedStates);
    }
    const { stateLink } = props;
    if (stateLink) data.stateLink = stateLink;
    if (Number(stateLink?.state) < 0)
      context.errors.add(`"${props.name}" links to a missing state of "${stateLink!.controller}"`, source);
  } else if (kind === 'list') {
    if (props.item) data.cellUrl = context.resolveReference(props.item, pkg, source);
    else context.errors.add(`the list "${props.name}" has no item`, source);
    Object.assign(data, getScrollData(props.scroll));
    if (props.cells) {
      data.cells = props.cells.map(({ item, ...cell }) => ({
        ...cell,
        ...(cell.icon !== undefined ? { icon: context.addImage(cell.icon, pkg, source) } : {}),
        ...(cell.selectedIcon !== undefined
          ? { selectedIcon: context.addImage(cell.selectedIcon, pkg, source) }
          : {}),
        ...(item ? { cellUrl: context.resolveReference(item, pkg, source) } : {}),
      }));
    }
  }

  const constraints = createConstraints(common.constraints);
  if (constraints.length > 0) data.constraints = constraints;
  const stateBindings = createStateBindings(context, pkg, element, data);
  if (stateBindings.length > 0) data.stateBindings = stateBindings;
  return data as unknown as ChildData;
}

/** Combines all constraints to the parent in the first entry. */
function createConstraints(kinds: CommonProps['constraints'] = []): ConstraintData[] {
  const parentConstraints: ConstraintData = { kinds: [] };
  const siblingConstraints: ConstraintData[] = [];
  for (const item of Array.isArray(kinds) ? kinds : [kinds]) {
    if (typeof item === 'string') parentConstraints.kinds.push(item);
    else siblingConstraints.push(item);
  }
  return parentConstraints.kinds.length > 0 ? [parentConstraints, ...siblingConstraints] : siblingConstraints;
}

/** Values of a property by state index. */
type ValuesByState = Record<number, BoundValue>;
/** Own values of any kind of child. */
type ChildValues = Partial<
  Omit<UITextData, 'type'> & Omit<UIDynamicImageData, 'type'> & Omit<UIComponentData, 'type'>
>;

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
  const { props, source } = element;
  const shownStates = (props.show ?? {}) as Record<string, number[]>;
  const stateBindings: StateBinding[] = Object.entries(shownStates).map(([controller, states]) => ({
    controller,
    prop: 'visible',
    states,
  }));
  // The format combines these four properties in the binding "appearance".
  const defaultAppearance = {
    alpha: data.alpha ?? 1,
    rotation: data.rotation ?? 0,
    grayed: data.grayed ?? false,
    scale: data.scale ?? [1, 1],
  };
  for (const [controller, changesByState] of Object.entries((props as CommonProps).stateChanges ?? {})) {
    // Leave out properties that no state sets, so that code can change them.
    const changedProps = new Set(
      Object.values(changesByState as Record<number, StateChange>).flatMap(Object.keys),
    );
    const baseAppearance = Object.fromEntries(
      Object.entries(defaultAppearance).filter(([key]) => changedProps.has(key)),
    );
    const values: Partial<Record<StateBinding['prop'], ValuesByState>> = {};
    const setValue = (prop: StateBinding['prop'], state: number, value: BoundValue | undefined): void => {
      if (value !== undefined) (values[prop] ??= {})[state] = value;
    };
    const untouchableStates: number[] = [];
    for (const [key, change] of Object.entries(changesByState as Record<number, StateChange>)) {
      const state = Number(key);
      // Set the size first: resizing a child that is anchored at its centre moves it.
      setValue('size', state, change.size);
      setValue('xy', state, change.position);
      setValue('color', state, change.color);
      setValue('strokeColor', state, change.outline);
      setValue('text', state, change.text);
      setValue(
        'icon',
        state,
        change.icon === undefined ? undefined : context.addImage(change.icon, pkg, source),
      );
      setValue('fontSize', state, change.fontSize);
      setValue('clip', state, change.clip);
      if (change.touchable === false) untouchableStates.push(state);
      const { alpha, rotation, grayed, scale } = change;
      if ([alpha, rotation, grayed, scale].some((value) => value !== undefined)) {
        const changes = Object.entries({ alpha, rotation, grayed, scale }).filter(
          ([, value]) => value !== undefined,
        );
        setValue('appearance', state, { ...baseAppearance, ...Object.fromEntries(changes) });
      }
    }
    const isText = element.kind === 'text' || element.kind === 'richtext';
    const defaults: Partial<Record<StateBinding['prop'], BoundValue>> = {
      xy: data.position ?? [0, 0],
      size: data.size,
      color: data.gradient?.join() ?? data.color ?? (isText ? '#5A3422' : '#ffffff'),
      strokeColor: data.outline?.color,
      text: data.text ?? data.title ?? '',
      icon: data.icon ?? data.url ?? data.src ?? '',
      fontSize: data.fontSize ?? 20,
      appearance: baseAppearance,
      clip: { frame: 0, playing: true },
    };
    for (const [prop, stateValues] of Object.entries(values) as [StateBinding['prop'], ValuesByState][]) {
      stateBindings.push({
        controller,
        prop,
        values: stateValues,
        fallback: defaults[prop],
        ...(props.tween ? { tween: props.tween } : {}),
      });
    }
    // This binding lists the states on which the child can be touched. No controller has more than 32 states.
    if (untouchableStates.length > 0) {
      const allStates = Array.from({ length: 32 }, (_, state) => state);
      stateBindings.push({
        controller,
        prop: 'touchable',
        states: allStates.filter((state) => !untouchableStates.includes(state)),
      });
    }
  }
  return stateBindings;
}
