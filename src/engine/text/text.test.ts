import { describe, expect, it } from 'vitest';
import { layoutText } from './layout';
import { parseMarkup, type TextRun } from './markup';

const options = { bbCode: true, html: true };
const summarize = (runs: TextRun[]): unknown[] =>
  runs.map(({ text, style, image }) =>
    image ? image.url : Object.keys(style).length ? [text, style] : text,
  );

describe('markup', () => {
  it.each<[string, unknown[]]>([
    [
      '造成[color=#C2410C][b]18%[/b][/color]伤害',
      ['造成', ['18%', { color: '#C2410C', weight: 900 }], '伤害'],
    ],
    ["<font color='#f00' size=18>红</font>白<br>行", [['红', { color: '#f00', size: 18 }], '白', '\n', '行']],
    [
      '[url=hero:3]狐[/url][size=30]大[/size]',
      [
        ['狐', { link: 'hero:3', underline: true }],
        ['大', { size: 30 }],
      ],
    ],
    ['a[img]ui://Common/coin[/img]b', ['a', 'ui://Common/coin', 'b']],
    ['a[img]x[img]y[/img]b', ['a', 'x[img]y', 'b']],
    [
      '1 < 2 & [emoji3] <script>x</script> [constructor] &constructor;',
      ['1 < 2 & [emoji3] <script>x</script> [constructor] &constructor;'],
    ],
  ])('%s', (source, runs) => {
    expect(summarize(parseMarkup(source, options))).toEqual(runs);
  });
});

/** Breaks a text into lines. Chinese characters are 20 wide, others 10. */
function linesOf(text: string, maxWidth: number): string[] {
  const { lines } = layoutText(parseMarkup(text, options), {
    size: 20,
    leading: 4,
    letterSpacing: 0,
    maxWidth,
    measure: (part) => [...part].reduce((sum, char) => sum + (char > 'ÿ' ? 20 : 10), 0),
  });
  return lines.map((line) => line.spans.map((span) => span.text).join(''));
}

describe('line breaks', () => {
  it.each<[string, number, string[]]>([
    ['战士攻击力提升', 60, ['战士攻', '击力', '提升']],
    ['造成攻击[color=#C2410C]110%[/color]的伤害。', 180, ['造成攻击110%的', '伤害。']],
    ['新战技「[b]剑气[/b]」', 80, ['新战技', '「剑气」']],
    ['攻击提升，生命', 80, ['攻击提', '升，生命']],
    ['中毒[color=#C2410C]5秒[/color]。', 70, ['中毒', '5秒。']],
    ['伤害227.06万', 100, ['伤害', '227.06万']],
    ['攻击+5% 最终伤害+5%', 130, ['攻击+5% ', '最终伤害+5%']],
    ['升级 攻击：+2.06万 生命：+1万', 160, ['升级 ', '攻击：+2.06万 ', '生命：+1万']],
    ['two long words', 90, ['two long ', 'words']],
    ['say I love u!', 100, ['say I love', 'u!']],
    ['abcdefghij', 40, ['abcd', 'efgh', 'ij']],
    ['一\r\n二\n\n三', 100, ['一', '二', '', '三']],
  ])('%s in %i', (text, wrap, lines) => {
    expect(linesOf(text, wrap)).toEqual(lines);
  });
});
