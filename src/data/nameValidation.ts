// Validation of player names. Screens show the error, and the server rejects the name.

import { BadWordChecker } from '../base/badWords';
import { StringUtils } from '../base/stringUtils';

const ALLOWED_NAME = /^[0-9a-zA-Z\u4e00-\u9fa5]+$/;
/** Maximum length of a name. Chinese characters count as two. */
const MAX_WIDTH = 12;

/** Result code if another player has the name, or if it isn't allowed. */
export const NAME_TAKEN_OR_FORBIDDEN = -20002;

/** Returns an error message for the player, or null if the name is valid. `label` is what the screen calls the name. */
export function findNameError(name: string, label = '昵称', shortLabel = label): string | null {
  if (!name) return `${label}不能为空`;
  if (!ALLOWED_NAME.test(name)) return `${label}不能含有非法字符`;
  if (/^\d+$/.test(name)) return `${label}不能为纯数字`;
  if (StringUtils.getStringReallyLength(name) > MAX_WIDTH) return `${shortLabel}不能超过6个字`;
  return BadWordChecker.validate(name) ? null : '您输入的内容包含敏感信息';
}
