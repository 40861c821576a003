// Converts a component of a screen file to the format of the UI runtime.

import type {
  ChildProps,
  CommonProps,
  InstanceProps,
  PageChange,
  ScreenElement,
  Scroll,
} from '../../content/screen/elements';
import type {
  BoundValue,
  ChildData,
  ComponentItem,
  ConstraintData,
  ControllerData,
  PageBinding,
  UITextData,
} from '../../src/engine/ui/format';
import type { ScreenContext } from './screens';

/** Converts a controller. Pages without names are named by their index. */
export function createControllerData({ props: { name, pages, selected } }: ScreenElement): ControllerData {
  const pageNames = typeof pages === 'number' ? Array.from({ length: pages }, (_, i) => String(i)) : pages;
  return { name, pages: pageNames, ...(selected ? { selected } : {}) };
}

/** Returns the index of a page, which is given by name or index. Returns -1 for unknown names. */
function pageIndexOf(controllers: ControllerData[], controller: string, page: number | string): number {
  if (Number.isInteger(Number(page))) return Number(page);
  return controllers.find(({ name }) => name === controller)?.pages.indexOf(String(page)) ?? -1;
}

/** Converts a component with all its children, and checks that they refer to existing controllers and pages. */
export function createComponentItem(
  context: ScreenContext,
  pkg: string,
  element: ScreenElement,
): ComponentItem {
  const { props } = element;
  const { button, progress, slider, scroll, children: _children, ...otherProps } = props;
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
      transitions.push(child.props as NonNullable<ComponentItem['transitions']>[number]);
      return;
    }
    child.props.name ??= `n${children.length}`;
    const { name } = child.props;
    if (names.has(name)) context.errors.add(`duplicate name "${name}" in ${props.name}`, child.source);
    names.add(name);
    const data = createChildData(context, pkg, withPageIndexes(child, controllers));
    if (group) data.group ??= group;
    children.push(data);
    sources.push(child.source);
    if (child.kind === 'group') for (const member of child.children) addChild(member, name);
  };
  for (const child of element.children) addChild(child);

  // Check the page bindings, which change a child's properties when a controller selects another page.
  for (const [i, { name, pageBindings = [] }] of children.entries())
    for (const { controller, prop, values = {}, fallback, pages = [] } of pageBindings) {
      const addError = (reason: string): void =>
        context.errors.add(`${props.name}/${name} follows ${reason}`, sources[i]);
      const pageNames = controllers.find((item) => item.name === controller)?.pages;
      // `touchable` page bindings list up to 32 pages, also ones that the controller doesn't have.
      const usedPages = prop === 'touchable' ? [] : [...Object.keys(values).map(Number), ...pages];
      const missingPage = usedPages.find((page) => !pageNames?.[page]);
      if (!pageNames) addError(`a controller "${controller}" that is not there`);
      else if (missingPage !== undefined)
        addError(`page ${missingPage} of "${controller}", but there is ${pageNames}`);
      else if (pages.length === 0 && fallback === undefined && Object.keys(values).length < pageNames.length)
        addError(`"${controller}", but has no default ${prop} for pages without a value`);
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

/** Copies an element with the names of controller pages in `show`, `pageChanges` and `pageLink` replaced by their indexes. */
function withPageIndexes(element: ScreenElement, controllers: ControllerData[]): ScreenElement {
  const { show, pageChanges, pageLink } = element.props as CommonProps & Pick<InstanceProps, 'pageLink'>;
  if (!show && !pageChanges && !pageLink) return element;
  // Unknown names become -1, which is reported as a missing page.
  const indexOf = (controller: string, page: number | string): number =>
    pageIndexOf(controllers, controller, page);
  const visiblePageIndexes = Object.entries(show ?? {}).map(([controller, shownPages]) => [
    controller,
    shownPages.map((page) => indexOf(controller, page)),
  ]);
  const changesByIndex = Object.entries(pageChanges ?? {}).map(([controller, changes]) => [
    controller,
    Object.fromEntries(Object.entries(changes).map(([page, change]) => [indexOf(controller, page), change])),
  ]);
  const props = { ...element.props };
  if (show) props.show = Object.fromEntries(visiblePageIndexes);
  if (pageChanges) props.pageChanges = Object.fromEntries(changesByIndex);
  if (pageLink) props.pageLink = { ...pageLink, page: indexOf(pageLink.controller, pageLink.page) };
  return { ...element, props };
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
  pageChanges: true,
  tween: true,
  constraints: true,
  scale: true,
  is: true,
  set: true,
  pageLink: true,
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
function createChildData(context: ScreenContext, pkg: string, element: ScreenElement): ChildData {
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

  const convertImage = (key: string): void => {
    if (props[key] !== undefined) data[key] = context.addImage(props[key], pkg, source);
  };
  if (kind === 'image') {
    convertImage('src');
    // Images without a size get the size of their drawing.
    if (!props.size && props.src?.kind === 'svgImage') data.size = props.src.size;
  } else if (kind === 'clip') data.src = context.resolveReference(props.src, pkg, source);
  else if (kind === 'dynamicImage') convertImage('url');
  else if (kind === 'instance') {
    data.src = context.resolveReference(props.is, pkg, source);
    convertImage('icon');
    convertImage('selectedIcon');
    if (props.set) {
      const controllers = context.controllers.get(data.src as string) ?? [];
      const selectedPages = Object.entries((props as InstanceProps).set!).map(([controller, page]) => {
        const index = pageIndexOf(controllers, controller, page);
        if (index < 0) context.errors.add(`"${props.is}" has no page "${page}" of "${controller}"`, source);
        return [controller, index];
      });
      data.pages = Object.fromEntries(selectedPages);
    }
    if (props.pageLink) data.pageLink = props.pageLink;
    if (props.pageLink?.page < 0)
      context.errors.add(`"${props.name}" links to a missing page of "${props.pageLink.controller}"`, source);
  } else if (kind === 'list') {
    if (props.item) data.cellUrl = context.resolveReference(props.item, pkg, source);
    else context.errors.add(`the list "${props.name}" has no item`, source);
    Object.assign(data, getScrollData(props.scroll));
    if (props.cells) {
      data.cells = props.cells.map(({ item, ...cell }: Record<string, any>) => ({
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
  const pageBindings = createPageBindings(context, pkg, element, data);
  if (pageBindings.length > 0) data.pageBindings = pageBindings;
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

/** Values of a property by page index. */
type ValuesByPage = Record<number, BoundValue>;

/**
 * Creates the page bindings of a child from `show` and `pageChanges`. A binding changes one property when a controller
 * selects another page. Pages that don't set the property use the child's own value.
 */
function createPageBindings(
  context: ScreenContext,
  pkg: string,
  element: ScreenElement,
  data: Record<string, unknown>,
): PageBinding[] {
  const { props, source } = element;
  const shownPages: Record<string, number[]> = props.show ?? {};
  const pageBindings: PageBinding[] = Object.entries(shownPages).map(([controller, pages]) => ({
    controller,
    prop: 'visible',
    pages,
  }));
  // The format combines these four properties in the binding "appearance".
  const defaultAppearance = {
    alpha: (data.alpha as number) ?? 1,
    rotation: (data.rotation as number) ?? 0,
    grayed: data.grayed === true,
    scale: (data.scale as [number, number]) ?? [1, 1],
  };
  for (const [controller, changesByPage] of Object.entries((props as CommonProps).pageChanges ?? {})) {
    // Leave out properties that no page sets, so that code can change them.
    const changedProps = new Set(
      Object.values(changesByPage as Record<number, PageChange>).flatMap(Object.keys),
    );
    const baseAppearance = Object.fromEntries(
      Object.entries(defaultAppearance).filter(([key]) => changedProps.has(key)),
    );
    const values: Partial<Record<PageBinding['prop'], ValuesByPage>> = {};
    const setValue = (prop: PageBinding['prop'], page: number, value: BoundValue | undefined): void => {
      if (value !== undefined) (values[prop] ??= {})[page] = value;
    };
    const untouchablePages: number[] = [];
    for (const [key, change] of Object.entries(changesByPage as Record<number, PageChange>)) {
      const page = Number(key);
      // Set the size first: resizing a child that is anchored at its centre moves it.
      setValue('size', page, change.size);
      setValue('xy', page, change.position);
      setValue('color', page, change.color);
      setValue('strokeColor', page, change.outline);
      setValue('text', page, change.text);
      setValue(
        'icon',
        page,
        change.icon === undefined ? undefined : context.addImage(change.icon, pkg, source),
      );
      setValue('fontSize', page, change.fontSize);
      setValue('clip', page, change.clip);
      if (change.touchable === false) untouchablePages.push(page);
      const { alpha, rotation, grayed, scale } = change;
      if ([alpha, rotation, grayed, scale].some((value) => value !== undefined)) {
        const changes = Object.entries({ alpha, rotation, grayed, scale }).filter(
          ([, value]) => value !== undefined,
        );
        setValue('appearance', page, { ...baseAppearance, ...Object.fromEntries(changes) });
      }
    }
    const isText = element.kind === 'text' || element.kind === 'richtext';
    const defaults: Partial<Record<PageBinding['prop'], BoundValue>> = {
      xy: (data.position as BoundValue) ?? [0, 0],
      size: data.size as BoundValue,
      color: ((data.gradient as string[])?.join() ??
        data.color ??
        (isText ? '#5A3422' : '#ffffff')) as BoundValue,
      strokeColor: (data.outline as UITextData['outline'])?.color,
      text: ((data.text ?? data.title) as BoundValue) ?? '',
      icon: ((data.icon ?? data.url ?? data.src) as BoundValue) ?? '',
      fontSize: (data.fontSize as BoundValue) ?? 20,
      appearance: baseAppearance,
      clip: { frame: 0, playing: true },
    };
    for (const [prop, pageValues] of Object.entries(values) as [PageBinding['prop'], ValuesByPage][]) {
      pageBindings.push({
        controller,
        prop,
        values: pageValues,
        fallback: defaults[prop],
        ...(props.tween ? { tween: props.tween } : {}),
      });
    }
    // This binding lists the pages on which the child can be touched. No controller has more than 32 pages.
    if (untouchablePages.length > 0) {
      const allPages = Array.from({ length: 32 }, (_, page) => page);
      pageBindings.push({
        controller,
        prop: 'touchable',
        pages: allPages.filter((page) => !untouchablePages.includes(page)),
      });
    }
  }
  return pageBindings;
}
