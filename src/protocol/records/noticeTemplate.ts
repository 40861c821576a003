// Converts notices that come as templates with typed parameters to HTML. Unused so far.

import { reportError } from '../../base/report';

/**
 * The segments of a template are separated by "|". Each consists of "x", a colour, "x" and a text, in which "#2" stands for
 * a parameter of type 2.
 *
 * Each segment with parameters takes the next entry of `params`, which is a list if the segment has several. For example,
 * "xff0000x#2|x00ff00x: #27 of #27" with ["Tom", [3, 5]] becomes "Tom" in red and ": 3 of 5" in green.
 */
export function formatNoticeTemplate(template: string, params: readonly unknown[] = []): string {
  const remainingParams = [...params];
  return template
    .split('|')
    .map((segment) => {
      const color = segment.slice(1, 7);
      const text = segment.slice(8);
      const filledText = /#\d/.test(text) ? insertParam(text, remainingParams.shift()) : text;
      return `<span style="color:#${color}">${filledText}</span>`;
    })
    .join('');
}

/** Replaces all "#" with their type in the text of a segment. */
function insertParam(text: string, param: unknown): string {
  let index = 0;
  return text.replace(/#(\d+)/g, (_match, type) => {
    const value = Array.isArray(param) ? param[index++] : param;
    return escapeHtml(formatValue(Number(type), String(value ?? '')));
  });
}

function formatValue(type: number, text: string): string {
  const format = FORMATS.find(({ types }) => types.includes(type))?.format;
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

const CARD_NAMES = new Map([
  ['1', '特权卡'],
  ['2', '至尊卡'],
]);
const toInteger = (text: string): string => String(Number.parseInt(text, 10));
const isPositive = (text: string): boolean => Number.parseInt(text, 10) > 0;

/** Decodes the name of a player, which must contain the zone after a comma. */
function formatIdentity(text: string): string {
  if (text.includes(',')) return decodeURIComponent(text);
  reportError(`身份信息错误,应该要加上区域码!${text}`);
  return text;
}

/** Formats by the types of parameters. Other types are shown as they are. */
const FORMATS: { types: number[]; format: (text: string) => string }[] = [
  { types: [1], format: formatIdentity },
  // Names and other texts of players, which are URL-encoded.
  { types: [2, 4, 7, 8, 9, 10, 11, 13, 14, 15, 16, 17, 20, 21, 22, 35, 36, 45], format: decodeURIComponent },
  { types: [3, 5, 6, 12, 18, 19, 23, 25], format: (text) => CARD_NAMES.get(text) ?? toInteger(text) },
  { types: [27, 28, 33, 38, 39], format: toInteger },
  { types: [34, 46, 47], format: (rank) => `第${rank}名` },
  { types: [41], format: (rank) => (isPositive(rank) ? `${rank}名的奖励` : '200名以后') },
  { types: [42, 43], format: (rank) => (isPositive(rank) ? rank : '未上榜') },
  { types: [44, 48, 49, 51], format: (percentage) => `${percentage}%` },
];
