// Names of players: the screens tell what is wrong with one, and the server refuses it.

import { BadWordChecker } from '../base/badWords';
import { StringUtils } from '../base/stringUtils';

const ALLOWED = /^[0-9a-zA-Z\u4e00-\u9fa5]+$/;
/** Letters of a name. A Chinese sign counts as two. */
const MAX_WIDTH = 12;

/** What the server answers to a name that somebody else has. */
export const NAME_TAKEN = -20002;

/** What is wrong with the name, in the words of the screen that asks; null when it may be used. */
export function nameError(name: string, what = '昵称', short = what): string | null {
  if (!name) return `${what}不能为空`;
  if (!ALLOWED.test(name)) return `${what}不能含有非法字符`;
  if (/^\d+$/.test(name)) return `${what}不能为纯数字`;
  if (StringUtils.getStringReallyLength(name) > MAX_WIDTH) return `${short}不能超过6个字`;
  return BadWordChecker.validate(name) ? null : '您输入的内容包含敏感信息';
}
