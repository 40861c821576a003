import { reportError } from '../../base/report';

type Params = readonly unknown[] | Record<string, unknown>;

/** Fills the placeholders of configured texts, and turns notice templates into rich text. */
export const NoticeInfoUtil = {
  /** Replaces placeholders "{…}": in order by the values of an array, or by name from an object. */
  formatString(text: string, params?: Params | null): string {
    if (!params) return text;
    if (Array.isArray(params)) {
      let nextIndex = 0;
      return text.replace(/\{[^\n{}]*\}/g, (placeholder) =>
        nextIndex < params.length ? String(params[nextIndex++]) : placeholder,
      );
    }
    const values = params as Record<string, unknown>;
    return text.replace(/\{(\w+)\}/g, (placeholder, name) =>
      name in values ? String(values[name]) : placeholder,
    );
  },

  // All below is unused so far, meant for notices that come as templates with numbered parameters.
  /**
   * Converts a notice to HTML. Its parts are separated by "|": "x" + colour + "x" + text. In the text, "#n" is replaced
   * by a parameter of type n. Each part with such placeholders takes the next entry of `params`, which is a list if the
   * part has several. For example, "xff0000x#2|x00ff00x: #27 of #27" with ["Tom", [3, 5]] becomes "Tom" in red and
   * ": 3 of 5" in green.
   */
  formatHtml(template: string, params: readonly unknown[] = []): string {
    let paramIndex = 0;
    return template
      .split('|')
      .map((segment) => {
        const color = segment.slice(1, 7);
        const param = params[paramIndex];
        let placeholderCount = 0;
        const text = segment.slice(8).replace(/#(\d+)/g, (_match, type) => {
          const value = Array.isArray(param) ? param[placeholderCount] : param;
          placeholderCount++;
          return escapeHtml(formatParam(Number(type), value));
        });
        if (placeholderCount > 0) paramIndex++;
        return `<span style="color:#${color}">${text}</span>`;
      })
      .join('');
  },
};

// All below is unused so far, meant for the parameters of `formatHtml`.
const CARD_NAMES = new Map([
  ['1', '特权卡'],
  ['2', '至尊卡'],
]);
const toInteger = (text: string): string => String(Number.parseInt(text, 10));
const isPositive = (text: string): boolean => Number.parseInt(text, 10) > 0;

function formatIdentity(text: string): string {
  if (text.includes(',')) return decodeURIComponent(text);
  reportError(`身份信息错误,应该要加上区域码!${text}`);
  return text;
}

/** Formats by the types of parameters. Texts of players are URL-encoded. Other types are shown as they are. */
const PARAM_FORMATS: [types: number[], format: (text: string) => string][] = [
  [[1], formatIdentity],
  [[2, 4, 7, 8, 9, 10, 11, 13, 14, 15, 16, 17, 20, 21, 22, 35, 36, 45], decodeURIComponent],
  [[3, 5, 6, 12, 18, 19, 23, 25], (text) => CARD_NAMES.get(text) ?? toInteger(text)],
  [[27, 28, 33, 38, 39], toInteger],
  [[34, 46, 47], (text) => `第${text}名`],
  [[41], (text) => (isPositive(text) ? `${text}名的奖励` : '200名以后')],
  [[42, 43], (text) => (isPositive(text) ? text : '未上榜')],
  [[44, 48, 49, 51], (text) => `${text}%`],
];

function formatParam(type: number, param: unknown): string {
  const text = String(param ?? '');
  const format = PARAM_FORMATS.find(([types]) => types.includes(type))?.[1];
  try {
    return format ? format(text) : text;
  } catch (error) {
    reportError(`处理公告出错!${type},${text}`, error);
    return text;
  }
}

const escapeHtml = (text: string): string =>
  text
    .replace(/&/g, '&amp;')
    .replace(/</g, '&lt;')
    .replace(/>/g, '&gt;')
    .replace(/"/g, '&quot;')
    .replace(/\[/g, '&#91;');
