// Marked-up text: a short list of tags in two spellings, "[color=#ff0000]…[/color]" and "<font color='#f00'>…</font>".
// Texts come from players and servers too: what is not in the list stays text, and nothing ever reaches the page.

export interface RunStyle {
  color?: string;
  size?: number;
  weight?: number;
  underline?: boolean;
  /** Text that a click on the run hands on. */
  link?: string;
}

export interface TextRun {
  text: string;
  style: RunStyle;
  /** A picture in the line instead of text. */
  image?: { url: string; width: number; height: number };
}

const COLOR = /^(#[0-9a-f]{3,8}|[a-z]{3,20})$/i;
const TAG =
  /\[(\/?)([a-z]+)(?:=([^\]]*))?\]|<(\/?)([a-z]+)((?:\s+[a-z]+\s*=\s*(?:"[^"]*"|'[^']*'|[^\s>]+))*)\s*\/?>/gi;
const ATTRIBUTE = /([a-z]+)\s*=\s*(?:"([^"]*)"|'([^']*)'|([^\s>]+))/gi;
const ENTITIES: Record<string, string> = { lt: '<', gt: '>', amp: '&', quot: '"', apos: "'", nbsp: ' ' };

type Attributes = Record<string, string | undefined>;

function parseColorStyle(text = ''): RunStyle | null {
  // "#0xffffff" and plain numbers stand in stored texts too.
  const hex = /^(?:0x)?([0-9a-f]{6})$/i.exec(text);
  const color = hex ? `#${hex[1]}` : text;
  return COLOR.test(color) ? { color } : null;
}

function parseSizeStyle(text = ''): RunStyle | null {
  const size = Number.parseFloat(text);
  return size > 0 ? { size: Math.min(200, size) } : null;
}

/** A value of the attribute "style". */
const styleValue = (a: Attributes, name: string): string | undefined =>
  new RegExp(`(?:^|;)\\s*${name}\\s*:\\s*([^;]+)`, 'i').exec(a.style ?? '')?.[1].trim();

/** By tag: the style that it begins; null when the tag is to be shown as text. */
const OPEN: Record<string, (a: Attributes) => RunStyle | null> = {
  color: (a) => parseColorStyle(a.value),
  size: (a) => parseSizeStyle(a.value),
  b: () => ({ weight: 900 }),
  u: () => ({ underline: true }),
  i: () => ({}),
  url: (a) => ({ link: a.value ?? '', underline: true }),
  a: (a) => ({ link: a.href ?? '', underline: true }),
  font: (a) => ({ ...parseColorStyle(a.color), ...parseSizeStyle(a.size) }),
  span: (a) => ({
    ...parseColorStyle(styleValue(a, 'color')),
    ...parseSizeStyle(styleValue(a, 'font-size')),
  }),
  p: () => ({}),
};

function parseAttributes(text = ''): Attributes {
  const found: Attributes = {};
  for (const [, name, a, b, c] of text.matchAll(ATTRIBUTE)) found[name.toLowerCase()] = a ?? b ?? c;
  return found;
}

const decodeEntities = (text: string): string =>
  text.replace(/&(?:#(\d{1,6})|([a-z]+));/gi, (all, code, name) =>
    code ? String.fromCodePoint(Number(code)) : (ENTITIES[name.toLowerCase()] ?? all),
  );

interface MarkupOptions {
  /** The bracket form is read. */
  ubb?: boolean;
  /** The form with angle brackets is read. */
  html?: boolean;
}

export function parseMarkup(source: string, options: MarkupOptions): TextRun[] {
  const runs: TextRun[] = [];
  const open: { name: string; style: RunStyle }[] = [];
  const style = (): RunStyle => Object.assign({}, ...open.map((tag) => tag.style));
  const add = (text: string): void => {
    if (text) runs.push({ text: decodeEntities(text), style: style() });
  };
  let from = 0;
  for (const found of source.matchAll(TAG)) {
    const [all, ubbEnd, ubbName, ubbValue, htmlEnd, htmlName, htmlAttributes] = found;
    if (ubbName ? !options.ubb : !options.html) continue;
    const name = (ubbName ?? htmlName).toLowerCase();
    const a = ubbName ? { value: ubbValue, src: undefined } : parseAttributes(htmlAttributes);
    const picture = name === 'img' && !ubbEnd && !htmlEnd;
    const ends = Boolean(ubbEnd || htmlEnd);
    const known = Object.hasOwn(OPEN, name);
    const made = picture || name === 'br' || (ends && known) ? {} : known && OPEN[name](a);
    if (!made) continue;
    const before = source.slice(from, found.index);
    if (picture && ubbName) {
      // [img]address[/img]
      const end = source.indexOf('[/img]', found.index);
      if (end < 0) continue;
      add(before);
      runs.push(image(source.slice(found.index + all.length, end), {}));
      from = end + '[/img]'.length;
      continue;
    }
    if (found.index < from) continue;
    add(before);
    from = found.index + all.length;
    if (name === 'br') add('\n');
    else if (picture) runs.push(image((a as Attributes).src ?? '', a));
    else if (ends) {
      const at = open.findLastIndex((tag) => tag.name === name);
      if (at >= 0) open.splice(at, 1);
      if (name === 'p') add('\n');
    } else open.push({ name, style: made });
  }
  add(source.slice(from));
  return runs;
}

function image(url: string, a: Attributes): TextRun {
  const width = Number(a.width) || 24;
  return { text: '', style: {}, image: { url, width, height: Number(a.height) || width } };
}
