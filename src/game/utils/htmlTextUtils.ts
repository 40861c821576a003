const MARKS = [
  ['\n', ''],
  ['<br>', '\n'],
  ['<br/>', '\n'],
  ['&nbsp', ' '],
];

export const HtmlTextUtils = {
  /** Only its tags break the lines of a marked-up text. */
  processHtmlMsg: (text: string): string =>
    MARKS.reduce((done, [mark, plain]) => HtmlTextUtils.myReplaceMsg(done, mark, plain), text),
  myReplaceMsg: (text: string, pattern: string, replacement: string): string =>
    text.replace(new RegExp(pattern, 'g'), replacement),
};
