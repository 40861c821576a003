export interface RunStyle {
  color?: string;
  size?: number;
  weight?: number;
  underline?: boolean;
  /** Target that is passed to click listeners. */
  link?: string;
}

export interface TextRun {
  text: string;
  style: RunStyle;
  /** Inline image instead of text. */
  image?: { url: string; width: number; height: number };
}

const DEFAULT_IMAGE_WIDTH = 24;
const COLOR_PATTERN = /^(#[0-9a-f]{3,8}|[a-z]{3,20})$/i;
const TAG_PATTERN =
  /\[(\/?)([a-z]+)(?:=([^\]]*))?\]|<(\/?)([a-z]+)((?:\s+[a-z]+\s*=\s*(?:"[^"]*"|'[^']*'|[^\s>]+))*)\s*\/?>/gi;
const ATTRIBUTE_PATTERN = /([a-z]+)\s*=\s*(?:"([^"]*)"|'([^']*)'|([^\s>]+))/gi;
const ENTITIES = new Map([
  ['lt', '<'],
  ['gt', '>'],
  ['amp', '&'],
  ['quot', '"'],
  ['apos', "'"],
  ['nbsp', ' '],
]);

type Attributes = Record<string, string | undefined>;

function parseColorStyle(text = ''): RunStyle | null {
  // Also accepts "0xffffff" and "ffffff".
  const hex = /^(?:0x)?([0-9a-f]{6})$/i.exec(text);
  const color = hex ? `#${hex[1]}` : text;
  return COLOR_PATTERN.test(color) ? { color } : null;
}

function parseSizeStyle(text = ''): RunStyle | null {
  const size = Number.parseFloat(text);
  return size > 0 ? { size: Math.min(200, size) } : null;
}

/** Returns the value of a CSS property in the attribute "style". */
const styleValue = (attributes: Attributes, name: string): string | undefined =>
  new RegExp(`(?:^|;)\\s*${name}\\s*:\\s*([^;]+)`, 'i').exec(attributes.style ?? '')?.[1].trim();

/** Style of each tag. Null if the tag must be shown as text. */
const TAG_STYLES: Record<string, (attributes: Attributes) => RunStyle | null> = {
  color: (attributes) => parseColorStyle(attributes.value),
  size: (attributes) => parseSizeStyle(attributes.value),
  b: () => ({ weight: 900 }),
  u: () => ({ underline: true }),
  // Italics are accepted, but drawn like other text.
  i: () => ({}),
  url: (attributes) => ({ link: attributes.value ?? '', underline: true }),
  a: (attributes) => ({ link: attributes.href ?? '', underline: true }),
  font: (attributes) => ({ ...parseColorStyle(attributes.color), ...parseSizeStyle(attributes.size) }),
  span: (attributes) => ({
    ...parseColorStyle(styleValue(attributes, 'color')),
    ...parseSizeStyle(styleValue(attributes, 'font-size')),
  }),
  p: () => ({}),
};

function parseAttributes(text = ''): Attributes {
  const attributes: Attributes = {};
  for (const [, name, doubleQuoted, singleQuoted, unquoted] of text.matchAll(ATTRIBUTE_PATTERN))
    attributes[name.toLowerCase()] = doubleQuoted ?? singleQuoted ?? unquoted;
  return attributes;
}

const decodeEntities = (text: string): string =>
  text.replace(/&(?:#(\d{1,6})|([a-z]+));/gi, (entity, code: string | undefined, name: string) =>
    code ? String.fromCodePoint(Number(code)) : (ENTITIES.get(name.toLowerCase()) ?? entity),
  );

interface MarkupOptions {
  /** Parse BBCode. */
  bbCode?: boolean;
  /** Parse HTML. */
  html?: boolean;
}

/**
 * Parses BBCode, "[color=#ff0000]…[/color]", and HTML, "<font color='#f00'>…</font>". Only a few tags are supported.
 * Others stay text, and nothing is inserted into the page, because texts may come from players.
 */
export function parseMarkup(source: string, options: MarkupOptions): TextRun[] {
  const runs: TextRun[] = [];
  const unclosedTags: { name: string; style: RunStyle }[] = [];
  const style = (): RunStyle => Object.assign({}, ...unclosedTags.map((tag) => tag.style));
  const addText = (text: string): void => {
    if (text) runs.push({ text: decodeEntities(text), style: style() });
  };
  let textStart = 0;
  for (const match of source.matchAll(TAG_PATTERN)) {
    // Skip tags within an image tag: they are part of its URL.
    if (match.index < textStart) continue;
    const [tagText, bbCodeEnd, bbCodeName, bbCodeValue, htmlEnd, htmlName, htmlAttributes] = match;
    if (bbCodeName ? !options.bbCode : !options.html) continue;
    const name = (bbCodeName ?? htmlName).toLowerCase();
    const attributes: Attributes = bbCodeName ? { value: bbCodeValue } : parseAttributes(htmlAttributes);
    const isImage = name === 'img' && !bbCodeEnd && !htmlEnd;
    const isEndTag = Boolean(bbCodeEnd || htmlEnd);
    const isKnown = Object.hasOwn(TAG_STYLES, name);
    /** Images, line breaks and end tags are valid, but add no style. */
    const isUnstyled = isImage || name === 'br' || (isEndTag && isKnown);
    const newStyle = isKnown && !isUnstyled ? TAG_STYLES[name](attributes) : null;
    // Unknown tags and tags with invalid values stay text.
    if (!isUnstyled && !newStyle) continue;
    const textBefore = source.slice(textStart, match.index);
    if (isImage && bbCodeName) {
      // The URL is between the tags: [img]url[/img].
      const end = source.indexOf('[/img]', match.index);
      if (end < 0) continue;
      addText(textBefore);
      runs.push(createImageRun(source.slice(match.index + tagText.length, end), {}));
      textStart = end + '[/img]'.length;
      continue;
    }
    addText(textBefore);
    textStart = match.index + tagText.length;
    if (name === 'br') addText('\n');
    else if (isImage) runs.push(createImageRun(attributes.src ?? '', attributes));
    else if (isEndTag) {
      const tagIndex = unclosedTags.findLastIndex((tag) => tag.name === name);
      if (tagIndex >= 0) unclosedTags.splice(tagIndex, 1);
      if (name === 'p') addText('\n');
    } else if (newStyle) unclosedTags.push({ name, style: newStyle });
  }
  addText(source.slice(textStart));
  return runs;
}

function createImageRun(url: string, attributes: Attributes): TextRun {
  const width = Number(attributes.width) || DEFAULT_IMAGE_WIDTH;
  return { text: '', style: {}, image: { url, width, height: Number(attributes.height) || width } };
}
