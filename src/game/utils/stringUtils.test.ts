import { describe, expect, it } from 'vitest';
import { StringUtils } from './stringUtils';

describe('texts of the screens', () => {
  it.each([
    [StringUtils.processCountStr(9999), '9999'],
    [StringUtils.processCountStr(10000), '10K'],
    [StringUtils.processCountStr(123456789), '123M'],
    [StringUtils.processCountStr(1e11), '99999M'],
    [StringUtils.processCountStrChinese(12345), '1.23万'],
    [StringUtils.processCountStrChinese(250000000), '2.50亿'],
    [StringUtils.numToChineseNum(10), '十'],
    [StringUtils.numToChineseNum(101), '一百零一'],
    [StringUtils.numToChineseNum(105000), '十万五千'],
    [StringUtils.numToChineseNum(120000000), '一亿二千万'],
    [StringUtils.getFileNameWithoutExtension('a/b.c/d.e.f'), 'd'],
  ])('%s', (text, expected) => {
    expect(text).toBe(expected);
  });
  it('packs flags and takes them out again', () => {
    const flags = [true, false, false, true, false, true, true, false];
    expect(StringUtils.convertStr2FlagArr(StringUtils.convertFlagArr2Str(flags))).toEqual(flags);
    expect(StringUtils.convertStr2FlagArr('x')).toEqual([]);
  });
});
