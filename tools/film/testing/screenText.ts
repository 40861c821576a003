// What a screen shows, as text: a line for each part, for comparison with a reviewed file.

import type { Node } from '../../../src/engine/display/node';
import type { ChildData } from '../../../src/engine/ui/format';
import { UIComponent } from '../../../src/engine/ui/uiComponent';
import { UIGroup } from '../../../src/engine/ui/uiGroup';
import { UIImage } from '../../../src/engine/ui/uiImage';
import { UIList } from '../../../src/engine/ui/uiList';
import { UILoader } from '../../../src/engine/ui/uiLoader';
import type { UIObject } from '../../../src/engine/ui/uiObject';
import { UIPackage } from '../../../src/engine/ui/uiPackage';
import { UIProgressBar } from '../../../src/engine/ui/uiProgressBar';
import { UIText } from '../../../src/engine/ui/uiText';

/** Longer parts are written over several lines. */
const MAX_ROWS = 8;
const LINE_LENGTH = 130;
/** Enough to tell texts apart, while descriptions in tables may change. */
const MAX_TEXT_LENGTH = 30;

function componentItem(url: string) {
  const item = UIPackage.find(url)?.item;
  return item?.type === 'component' ? item : null;
}

/** Name of a package item, or of a file without folders and ending. */
export const nameOfPicture = (url: string): string =>
  (UIPackage.find(url)?.item?.name ?? url).replace(/^.*\//, '').replace(/\.\w+$/, '');

/** Differences from the design of a package that code has made: `design` is null for what code has added. */
function* marksOf(object: UIObject, design: ChildData | null): Generator<string> {
  if (object instanceof UIComponent) {
    const item = componentItem(object.resourceURL);
    for (const { name, selectedIndex, selectedPage } of object.controllers) {
      const preset = design?.type === 'component' ? design.pages?.[name] : undefined;
      const first = preset ?? item?.controllers?.find((each) => each.name === name)?.selected ?? 0;
      if (selectedIndex !== first) yield `${name}=${selectedPage || selectedIndex}`;
    }
  }
  if (object.grayed && !design?.grayed) yield 'grey';
  yield* placeOf(object, design);
  if (object.alpha === 0) yield 'transparent';
}

/** True for parts that transitions move: how far they are depends on the frame. */
const isMoving = ({ name, parent }: UIObject): boolean =>
  componentItem(parent!.resourceURL)?.transitions?.some(({ steps }) =>
    steps.some(({ target }) => target === name),
  ) ?? false;

/** What code has placed, resized, turned or scaled, and no layout. */
function placeOf(object: UIObject, design: ChildData | null): string[] {
  if (object.parent instanceof UIList || object instanceof UIGroup || !object.parent) return [];
  // Components that code has added have the size of their layout, images need not.
  const newDesign: Partial<ChildData> = object instanceof UIComponent ? {} : { size: [0, 0] };
  const {
    at = [0, 0],
    size,
    rotation = 0,
    scale = [1, 1],
    relations,
    gears,
    group,
  }: Partial<ChildData> = design ?? newDesign;
  if (relations || group || gears?.some(({ prop }) => prop !== 'visible')) return [];
  const marks: string[] = [];
  const [x, y] = [Math.round(object.x), Math.round(object.y)];
  if (x !== Math.round(at[0]) || y !== Math.round(at[1])) marks.push(`@${x},${y}`);
  const [width, height] = [Math.round(object.width), Math.round(object.height)];
  if (
    size &&
    !(object instanceof UIText) &&
    (width !== Math.round(size[0]) || height !== Math.round(size[1]))
  )
    marks.push(`${width}x${height}`);
  if (object.rotation !== rotation) marks.push(`turned ${Math.round(object.rotation)}`);
  if (object.scaleX !== scale[0] || object.scaleY !== scale[1])
    marks.push(`scaled ${+object.scaleX.toFixed(2)},${+object.scaleY.toFixed(2)}`);
  return marks.length > 0 && isMoving(object) ? [] : marks;
}

/** How figures are described, by their display nodes: the test tells. */
export const figures = new WeakMap<Node, () => string>();
export function* figuresIn(node: Node): Generator<string> {
  for (const child of node.children) {
    if (child.owner || !child.visible) continue;
    const figure = figures.get(child);
    if (figure) yield `figure ${figure()}`;
    else yield* figuresIn(child);
  }
}

/** On one line; colours stay, as they tell what lacks. */
const plainText = (text: string): string =>
  text
    .replaceAll('\n', ' / ')
    .replace(/\[color=(#\w+)\]/g, '$1 ')
    .replace(/\[\/?\w+[^\]]*\]/g, '');

function* contentOf(object: UIObject, design: ChildData | null): Generator<string> {
  if (object instanceof UIText) {
    const text = plainText(object.node.text || object.text);
    if (text) yield text.length > MAX_TEXT_LENGTH ? `${text.slice(0, MAX_TEXT_LENGTH)}…` : text;
    const color = design && 'color' in design && !design.gears ? design.color : object.color;
    if (text && color !== object.color) yield object.color;
  } else if (object instanceof UIImage) return;
  else if (object.icon && !(design?.type === 'loader' && design.url === object.icon))
    yield `<${nameOfPicture(object.icon)}>`;
}

function describe(object: UIObject, name: string, design: ChildData | null): string[] {
  const marks = [...marksOf(object, design)];
  const mark = marks.length > 0 ? `[${marks.join(' ')}]` : '';
  const own = [...figuresIn(object.node)];
  if (!(object instanceof UIComponent)) {
    const content = [...contentOf(object, design), ...own].join(' ');
    return content ? [`${content}${mark}`] : mark ? [`${name}${mark}`] : [];
  }
  const designs = componentItem(object.resourceURL)?.children ?? [];
  const isList = object instanceof UIList;
  const parts = object.children.flatMap((child, i) => {
    if (isList && i >= MAX_ROWS) return i === MAX_ROWS ? [`… ${object.numItems} rows`] : [];
    const design = designs.find((each) => each.name === child.name) ?? null;
    const isPreset = design !== null && design.visible !== false;
    if (child.finalVisible || (isPreset && !child.visible)) {
      const text = describe(child, isList ? `${i}` : child.name, design);
      if (text.length > 0) return child.finalVisible ? text : [];
      // Nothing but a picture, which code has shown or hidden.
      if (child.visible !== isPreset && !(child instanceof UILoader || child instanceof UIText))
        return [child.visible ? child.name || `${i}` : `no ${child.name}`];
    }
    return [];
  });
  if (object instanceof UIProgressBar) parts.unshift(`${+object.value.toFixed(1)} of ${object.max}`);
  parts.push(...own);
  if (parts.length === 0 && !mark) return [];
  const title = `${name || '·'}${mark}`;
  const line = parts.length > 0 ? `${title}: ${parts.join(', ')}` : title;
  if (parts.every(isShort) && line.length <= LINE_LENGTH) return [parts.length > 1 ? `(${line})` : line];
  return [`${title}:`, ...pack(parts).map((part) => `  ${part}`)];
}

const isShort = (part: string): boolean => !/^ |:$/.test(part);
/** Puts short parts that follow each other into one line. */
function pack(parts: string[]): string[] {
  const lines: string[] = [];
  let isOpen = false;
  for (const part of parts) {
    const last = lines.at(-1);
    if (isOpen && isShort(part) && last!.length + part.length < LINE_LENGTH)
      lines[lines.length - 1] = `${last}, ${part}`;
    else lines.push(part);
    isOpen = isShort(part);
  }
  return lines;
}

/** Each part as "name[pages]: content, …"; texts stand as they are, picture files in <…>. */
export const describeScreen = (ui: UIObject): string[] => describe(ui, 'screen', null);
