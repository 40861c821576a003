// Fills the placeholders of configured texts, and turns notice templates into rich text.

import { reportError } from '../../base/report';

type Params = readonly unknown[] | Record<string, unknown>;

export const NoticeInfoUtil = {
  /** A list fills the placeholders "{…}" in turn, a record by their names. */
  formatString(text: string, params?: Params | null): string {
    if (!params) return text;
    if (Array.isArray(params)) {
      let next = 0;
      return text.replace(/\{[^\n{}]*\}/g, (mark) => (next < params.length ? String(params[next++]) : mark));
    }
    const record = params as Record<string, unknown>;
    return text.replace(/\{(\w+)\}/g, (mark, name) => (name in record ? String(record[name]) : mark));
  },

  // Unused so far: for notices that come as templates with numbered parameters.
  /** Segments "x" + colour + "x" + text joined by "|"; "#n" stands for a parameter of that type. */
  formatHtml(template: string, params: readonly unknown[] = []): string {
    let entry = 0;
    return template
      .split('|')
      .map((segment) => {
        const color = segment.slice(1, 7);
        let marks = 0;
        const own = params[entry];
        const text = segment.slice(8).replace(/#(\d+)/g, (_mark, type) => {
          const value = Array.isArray(own) ? own[marks] : own;
          marks++;
          return escapeHtml(paramText(Number(type), value));
        });
        if (marks > 0) entry++;
        return `<span style="color:#${color}">${text}</span>`;
      })
      .join('');
  },
};

// Unused so far: for the numbered parameters in the templates of `formatHtml`.
const DECODED = [1, 2, 4, 7, 8, 9, 10, 11, 13, 14, 15, 16, 17, 20, 21, 22, 35, 36, 45];
const CARDS = [3, 5, 6, 12, 18, 19, 23, 25];
const INTEGERS = [27, 28, 33, 38, 39];
const RANKS = [34, 46, 47];
const PERCENTS = [44, 48, 49, 51];

function paramText(type: number, param: unknown): string {
  const text = param === undefined || param === null ? '' : String(param);
  try {
    if (type === 1 && !text.includes(',')) {
      reportError(`身份信息错误,应该要加上区域码!${text}`);
      return text;
    }
    if (DECODED.includes(type)) return decodeURIComponent(text);
    if (CARDS.includes(type) && text === '1') return '特权卡';
    if (CARDS.includes(type) && text === '2') return '至尊卡';
    if (CARDS.includes(type) || INTEGERS.includes(type)) return String(Number.parseInt(text, 10));
    if (RANKS.includes(type)) return `第${text}名`;
    const number = Number.parseInt(text, 10);
    if (type === 41) return number > 0 ? `${text}名的奖励` : '200名以后';
    if (type === 42 || type === 43) return number > 0 ? text : '未上榜';
    if (PERCENTS.includes(type)) return `${text}%`;
    return text;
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
