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
/** Matches BBCode, "[color=red]" and "[/color]", or HTML, "<font size='20'>" and "</font>". */
const TAG_PATTERN =
  /\[(\/?)([a-z]+)(?:=([^\]]*))?\]|<(\/?)([a-z]+)((?:\s+[a-z]+\s*=\s*(?:"[^"]*"|'[^']*'|[^\s>]+))*)\s*\/?>/gi;
/** Matches `size="20"`, `size='20'` and `size=20`. */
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

/** Returns a CSS property of the attribute "style": "20px" for "font-size" in "color: red; font-size: 20px". */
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

/** Replaces "&lt;" and "&#60;" by "<". Unknown entities stay text. */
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

interface Tag {
  name: string;
  isEndTag: boolean;
  attributes: Attributes;
  /** Range in the text. */
  start: number;
  end: number;
}

/** Yields everything that looks like a tag. "[img]url[/img]" becomes a single tag with the attribute "src". */
function* findTags(source: string, options: MarkupOptions): Generator<Tag> {
  let imageEnd = 0;
  for (const match of source.matchAll(TAG_PATTERN)) {
    const [text, bbCodeSlash, bbCodeName, bbCodeValue, htmlSlash, htmlName, htmlAttributes] = match;
    const start = match.index;
    const isEnabled = bbCodeName ? options.bbCode : options.html;
    if (!isEnabled) continue;
    // Tags between "[img]" and "[/img]" are part of the URL.
    if (start < imageEnd) continue;
    const tag: Tag = {
      name: (bbCodeName ?? htmlName).toLowerCase(),
      isEndTag: Boolean(bbCodeSlash || htmlSlash),
      attributes: bbCodeName ? { value: bbCodeValue } : parseAttributes(htmlAttributes),
      start,
      end: start + text.length,
    };
    if (bbCodeName && tag.name === 'img' && !tag.isEndTag) {
      const urlEnd = source.indexOf('[/img]', start);
      if (urlEnd < 0) continue;
      imageEnd = urlEnd + '[/img]'.length;
      tag.attributes = { src: source.slice(tag.end, urlEnd) };
      tag.end = imageEnd;
    }
    yield tag;
  }
}

/**
 * Parses BBCode, "[color=#ff0000]…[/color]", and HTML, "<font color='#f00'>…</font>". Only a few tags are supported.
 * Others stay text, and nothing is inserted into the page, because texts may come from players.
 */
export function parseMarkup(source: string, options: MarkupOptions): TextRun[] {
  const runs: TextRun[] = [];
  const unclosedTags: { name: string; style: RunStyle }[] = [];
  const getStyle = (): RunStyle => Object.assign({}, ...unclosedTags.map((tag) => tag.style));
  const addText = (text: string): void => {
    if (text) runs.push({ text: decodeEntities(text), style: getStyle() });
  };
  let textStart = 0;
  for (const { name, isEndTag, attributes, start, end } of findTags(source, options)) {
    const isImage = name === 'img' && !isEndTag;
    const isStyleTag = Object.hasOwn(TAG_STYLES, name);
    const newStyle = isStyleTag && !isEndTag ? TAG_STYLES[name](attributes) : null;
    const endsStyle = isStyleTag && isEndTag;
    // Unknown tags and tags with invalid values stay text.
    if (!isImage && name !== 'br' && !newStyle && !endsStyle) continue;
    addText(source.slice(textStart, start));
    textStart = end;
    if (isImage) runs.push(createImageRun(attributes));
    if (newStyle) unclosedTags.push({ name, style: newStyle });
    if (endsStyle) {
      const tagIndex = unclosedTags.findLastIndex((tag) => tag.name === name);
      if (tagIndex >= 0) unclosedTags.splice(tagIndex, 1);
    }
    if (name === 'br' || (name === 'p' && isEndTag)) addText('\n');
  }
  addText(source.slice(textStart));
  return runs;
}

function createImageRun({ src: url = '', width, height }: Attributes): TextRun {
  const imageWidth = Number(width) || DEFAULT_IMAGE_WIDTH;
  return { text: '', style: {}, image: { url, width: imageWidth, height: Number(height) || imageWidth } };
}
