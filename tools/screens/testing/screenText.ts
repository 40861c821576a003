// Describes the visible content of a screen as text, one line per part, for snapshot tests.

import type { Node } from '../../../src/engine/display/node';
import type { ChildData } from '../../../src/engine/ui/format';
import { UIComponent } from '../../../src/engine/ui/uiComponent';
import { UIDynamicImage } from '../../../src/engine/ui/uiDynamicImage';
import { UIGroup } from '../../../src/engine/ui/uiGroup';
import { UIImage } from '../../../src/engine/ui/uiImage';
import { UIInput } from '../../../src/engine/ui/uiInput';
import { UIList } from '../../../src/engine/ui/uiList';
import { UIObject } from '../../../src/engine/ui/uiObject';
import { UIPackage } from '../../../src/engine/ui/uiPackage';
import { UIProgressBar } from '../../../src/engine/ui/uiProgressBar';
import { UIText } from '../../../src/engine/ui/uiText';
import { RedPointManager, VIEW_KEY } from '../../../src/framework/services/redPointManager';
import type { Badge } from '../../../src/game/badges/badge';
import { badges } from '../../../src/game/badges/badges';
import { RedPointTypeIds } from '../../../src/game/badges/badgeTree';

/** Described rows of a list. */
const MAX_ROWS = 8;
const LINE_LENGTH = 130;
/** Longer texts are truncated, so that most changes of descriptions don't affect the snapshots. */
const MAX_TEXT_LENGTH = 30;
/** Name of the highlights that move across buttons. They aren't described, because they come and go. */
const SHINE = 'img_shine';

function findComponentItem(url: string) {
  const item = url ? UIPackage.find(url)?.item : null;
  return item?.type === 'component' ? item : null;
}

/** Returns the name of a package item, or of a file without its folder and extension. */
export function nameOfPicture(url: string): string {
  const itemName = url.startsWith('ui://') ? UIPackage.find(url)?.item?.name : null;
  return (itemName || url).replace(/^.*\//, '').replace(/\.\w+$/, '');
}

/** Yields the controllers of a component that aren't in their initial state. */
function* listChangedStates(component: UIComponent, design: ChildData | null): Generator<string> {
  const item = findComponentItem(component.resourceURL);
  const presets = (design?.type === 'component' && design.states) || {};
  for (const { name, selectedIndex, selectedState } of component.controllers) {
    const controller = item?.controllers?.find((candidate) => candidate.name === name);
    const initialIndex = presets[name] ?? controller?.selected ?? 0;
    if (selectedIndex !== initialIndex) yield `${name}=${selectedState || selectedIndex}`;
  }
}

/** Yields what code has changed compared with the layout file. `design` is null for objects that code has added. */
function* listDifferences(object: UIObject, design: ChildData | null): Generator<string> {
  if (object instanceof UIComponent) yield* listChangedStates(object, design);
  if (object.grayed && !design?.grayed) yield 'grey';
  yield* listLayoutDifferences(object, design);
  if (object.alpha === 0) yield 'transparent';
  if (object instanceof UIImage && !(object.parent instanceof UIProgressBar)) {
    const percent = Math.round(100 * object.fillAmount);
    if (percent > 0 && percent < 100) yield `filled ${percent}%`;
  }
}

/** True for objects that a transition animates, because their position depends on the frame. */
const isMoving = ({ name, parent }: UIObject): boolean =>
  findComponentItem(parent!.resourceURL)?.transitions?.some(({ steps }) =>
    steps.some(({ target }) => target === name),
  ) ?? false;

/** Lists the size of a screen if it was adapted to its content. */
function listScreenSize({ width, height, designWidth, designHeight }: UIObject): string[] {
  const isAdapted = width !== designWidth || height !== designHeight;
  return isAdapted ? [`${Math.round(width)}x${Math.round(height)}`] : [];
}

/** True if a layout rule or a controller may have moved the object. */
const isMovedByLayout = ({ constraints, stateBindings = [], group }: Partial<ChildData>): boolean =>
  !!constraints || !!group || stateBindings.some(({ prop }) => prop !== 'visible');

/** Lists changes of position, size, rotation and scale by code. */
function listLayoutDifferences(object: UIObject, design: ChildData | null): string[] {
  if (object.parent instanceof UIList || object instanceof UIGroup) return [];
  if (!object.parent) return listScreenSize(object);
  if (design && isMovedByLayout(design)) return [];
  // Components that code has added have the size of their layout, images need not.
  const newDesign: Partial<ChildData> = object instanceof UIComponent ? {} : { size: [0, 0] };
  const { position = [0, 0], size, rotation = 0, scale = [1, 1] } = design ?? newDesign;
  const differences: string[] = [];
  const [x, y] = [Math.round(object.x), Math.round(object.y)];
  if (x !== Math.round(position[0]) || y !== Math.round(position[1])) differences.push(`@${x},${y}`);
  const [width, height] = [Math.round(object.width), Math.round(object.height)];
  const isResized = size && (width !== Math.round(size[0]) || height !== Math.round(size[1]));
  // Texts grow with their content.
  if (isResized && !(object instanceof UIText)) differences.push(`${width}x${height}`);
  if (object.rotation !== rotation) differences.push(`turned ${Math.round(object.rotation)}`);
  if (object.scaleX !== scale[0] || object.scaleY !== scale[1])
    differences.push(`scaled ${+object.scaleX.toFixed(2)},${+object.scaleY.toFixed(2)}`);
  return differences.length > 0 && isMoving(object) ? [] : differences;
}

/** Functions that describe the characters on the screen, by display node. Filled by the tests. */
export const characters = new WeakMap<Node, () => string>();
/** Describes the characters below a node, except those in other components, which are described separately. */
export function* charactersIn(node: Node): Generator<string> {
  for (const child of node.children) {
    if (child.owner || !child.visible) continue;
    const character = characters.get(child);
    if (character) yield `character ${character()}`;
    else yield* charactersIn(child);
  }
}

/** Joins the lines and removes formatting, except colours, which mark missing materials. */
const toPlainText = (text: string): string =>
  text
    .replaceAll('\n', ' / ')
    .replace(/\[color=(#\w+)\]/g, '$1 ')
    .replace(/\[\/?\w+[^\]]*\]/g, '');

/** True if code has changed the colour of a text. Ignores texts whose colour may follow a state. */
function isRecolored(object: UIText, design: ChildData | null): boolean {
  if (!design || !('color' in design) || design.stateBindings) return false;
  return object.color !== design.color;
}

/** Describes a text, and its colour if code has changed it. */
function describeText(object: UIText, design: ChildData | null): string {
  const text = toPlainText(object.node.text || object.text);
  if (!text) return '';
  const shownText = text.length > MAX_TEXT_LENGTH ? `${text.slice(0, MAX_TEXT_LENGTH)}…` : text;
  return isRecolored(object, design) ? `${shownText} ${object.color}` : shownText;
}

/** Returns the name of a picture that code has set. Pictures of the layout file aren't mentioned. */
function describePicture(object: UIObject, design: ChildData | null): string {
  // Code sets the pictures of other classes, such as `UIDynamicImage`.
  if (object instanceof UIImage || !object.icon) return '';
  const isDesignedPicture = design?.type === 'dynamicImage' && design.url === object.icon;
  return isDesignedPicture ? '' : `<${nameOfPicture(object.icon)}>`;
}

/** Describes what an object without children shows: its text or picture. */
function describeContent(object: UIObject, design: ChildData | null): string {
  if (object instanceof UIText) return describeText(object, design);
  if (object instanceof UIInput) return object.text ? `"${object.text}"` : '';
  return describePicture(object, design);
}

/** Returns the name of each badge by its node ID. Badges of buildings add their ID: "CASTLE_CAN_LEVEL_UP_ITEM 3". */
function getBadgeNames(): Map<number, string> {
  const names = new Map<number, string>();
  for (const [name, badge] of Object.entries(badges as Record<string, Badge>)) {
    const typeId = RedPointTypeIds[name as keyof typeof badges];
    // Most badges have a single instance without an ID.
    for (const instanceId of badge.instanceIds?.() ?? [undefined]) {
      const nodeId = RedPointManager.instance.getFinalIdByTypeId(typeId, instanceId);
      names.set(nodeId, instanceId === undefined ? name : `${name} ${instanceId}`);
    }
  }
  return names;
}
/** Result of `getBadgeNames`. */
let badgeNames: Map<number, string> | null = null;
/** Returns the name of the badge that controls the visibility of an object. */
function findBadge(object: UIObject): string | undefined {
  badgeNames ??= getBadgeNames();
  const nodeId = (object as { [VIEW_KEY]?: number })[VIEW_KEY];
  return nodeId === undefined ? undefined : badgeNames.get(nodeId);
}

/** True for images that some states hide. Excludes the background of pressed buttons, whose state is described. */
const isStateImage = (design: ChildData | null): boolean =>
  design?.type === 'image' &&
  !!design.stateBindings?.some(({ prop, controller }) => prop === 'visible' && controller !== 'button');

/** Returns the lines for an object, or none if there is nothing to mention. `design` is its part of the layout file. */
function describe(object: UIObject, name: string, design: ChildData | null): string[] {
  const differences = [...listDifferences(object, design)];
  const differenceText = differences.length > 0 ? `[${differences.join(' ')}]` : '';
  if (object instanceof UIComponent) return describeComponent(object, name, differenceText);
  const contents = [describeContent(object, design), ...charactersIn(object.node)];
  const content = contents.filter((text) => text !== '').join(' ');
  return content || differenceText ? [`${content || name}${differenceText}`] : [];
}

/** Describes a component in one line "(name: part, part)" if it fits, otherwise with its parts in indented lines. */
function describeComponent(component: UIComponent, name: string, differenceText: string): string[] {
  const parts = [...describeChildren(component), ...charactersIn(component.node)];
  if (component instanceof UIProgressBar) parts.unshift(`${+component.value.toFixed(1)} of ${component.max}`);
  if (parts.length === 0 && !differenceText) return [];
  const title = `${name || '·'}${differenceText}`;
  const line = parts.length > 0 ? `${title}: ${parts.join(', ')}` : title;
  if (parts.every(isSingleLine) && line.length <= LINE_LENGTH) return [parts.length > 1 ? `(${line})` : line];
  return [`${title}:`, ...joinShortParts(parts).map((part) => `  ${part}`)];
}

function describeChildren(component: UIComponent): string[] {
  const designs = findComponentItem(component.resourceURL)?.children ?? [];
  const isLongList = component instanceof UIList && component.children.length > MAX_ROWS;
  const children = isLongList ? component.children.slice(0, MAX_ROWS) : component.children;
  const parts = children.flatMap((child, i) =>
    describeChild(child, i, designs.find(({ name }) => name === child.name) ?? null),
  );
  return isLongList ? [...parts, `… ${component.numItems} rows`] : parts;
}

/** Describes a child. One without any text is only mentioned if code has shown or hidden it. */
function describeChild(child: UIObject, index: number, design: ChildData | null): string[] {
  if (child.name === SHINE) return [];
  const badge = findBadge(child);
  if (badge) return [`${child.isEffectivelyVisible ? 'badge' : 'no badge'} ${badge}`];
  const isInitiallyVisible = design !== null && design.visible !== false;
  const isHiddenByCode = isInitiallyVisible && !child.visible;
  if (!child.isEffectivelyVisible && !isHiddenByCode) return [];

  const name = child.parent instanceof UIList ? `${index}` : child.name;
  const lines = describe(child, name, design);
  const mayBeEmpty = child instanceof UIDynamicImage || child instanceof UIText;
  if (isHiddenByCode) return lines.length > 0 || mayBeEmpty ? [] : [`no ${child.name}`];
  if (lines.length > 0) return lines;
  if (isStateImage(design)) return [`+${child.name}`];
  return isInitiallyVisible || mayBeEmpty ? [] : [child.name || `${index}`];
}

/** False for the title of a component whose parts follow, which ends with a colon, and for these indented parts. */
const isSingleLine = (part: string): boolean => !/^ |:$/.test(part);
/** Joins consecutive short parts into lines. */
function joinShortParts(parts: string[]): string[] {
  const lines: string[] = [];
  let canAppend = false;
  for (const part of parts) {
    const lastLine = lines.at(-1);
    if (canAppend && isSingleLine(part) && lastLine!.length + part.length < LINE_LENGTH)
      lines[lines.length - 1] = `${lastLine}, ${part}`;
    else lines.push(part);
    canAppend = isSingleLine(part);
  }
  return lines;
}

/**
 * Describes each part as "name[differences]: content, …". Names of images are in <…>, and "+name" is an image that the
 * current state shows.
 */
export const describeScreen = (ui: UIObject): string[] => describe(ui, 'screen', null);

/** Returns the outermost components below a node, from back to front. */
export function findComponents(node: Node): UIObject[] {
  if (!node.visible) return [];
  return node.owner instanceof UIObject ? [node.owner] : node.children.flatMap(findComponents);
}
