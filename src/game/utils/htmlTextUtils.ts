const MARKS = [
  ['\n', ''],
  ['<br>', '\n'],
  ['<br/>', '\n'],
  ['&nbsp', ' '],
];

export const HtmlTextUtils = {
  /** Turns a marked-up text into one for labels. Only tags break its lines. */
  processHtmlMsg: (text: string): string =>
    MARKS.reduce((done, [mark, plain]) => HtmlTextUtils.myReplaceMsg(done, mark, plain), text),
  myReplaceMsg: (text: string, pattern: string, replacement: string): string =>
    text.replace(new RegExp(pattern, 'g'), replacement),
};
