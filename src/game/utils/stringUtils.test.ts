import { describe, expect, it, test } from 'vitest';
import { ColorConstUtils } from './colorConstUtils';
import { HtmlTextUtils } from './htmlTextUtils';
import { StringUtils } from './stringUtils';

describe('text formatting', () => {
  it.each([
    [StringUtils.processCountStr(9999), '9999'],
    [StringUtils.processCountStr(10000), '10K'],
    [StringUtils.processCountStr(123456789), '123M'],
    [StringUtils.processCountStr(1e11), '99999M'],
    [StringUtils.processCountStrChinese(12345), '1.23万'],
    [StringUtils.processCountStrChinese(10050), '1.01万'],
    [StringUtils.processCountStrChinese(250000000), '2.50亿'],
    [StringUtils.numToChineseNum(10), '十'],
    [StringUtils.numToChineseNum(101), '一百零一'],
    [StringUtils.numToChineseNum(105000), '十万五千'],
    [StringUtils.numToChineseNum(120000000), '一亿二千万'],
    [StringUtils.getFileNameWithoutExtension('a/b.c/d.e.f'), 'd'],
  ])('%s', (text, expected) => {
    expect(text).toBe(expected);
  });
  it('encodes and decodes flags', () => {
    const flags = [true, false, false, true, false, true, true, false];
    expect(StringUtils.convertStr2FlagArr(StringUtils.convertFlagArr2Str(flags))).toEqual(flags);
    expect(StringUtils.convertStr2FlagArr('x')).toEqual([]);
  });
});

test('converts HTML with its line breaks, and returns quality colours as text and number', () => {
  expect(HtmlTextUtils.processHtmlMsg('一\n二<br>三<br/>四&nbsp;五')).toBe('一二\n三\n四 ;五');
  const { getColorByQuality } = ColorConstUtils;
  expect([getColorByQuality(1), getColorByQuality(1, true), getColorByQuality(7)]).toEqual([
    13882323,
    '#D3D3D3',
    undefined,
  ]);
});
