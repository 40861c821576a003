const REPLACEMENTS = [
  ['\n', ''],
  ['<br>', '\n'],
  ['<br/>', '\n'],
  ['&nbsp', ' '],
];

export const HtmlTextUtils = {
  /** Converts HTML to text for labels. Only tags cause line breaks. */
  processHtmlMsg: (text: string): string =>
    REPLACEMENTS.reduce(
      (result, [pattern, replacement]) => HtmlTextUtils.myReplaceMsg(result, pattern, replacement),
      text,
    ),
  myReplaceMsg: (text: string, pattern: string, replacement: string): string =>
    text.replace(new RegExp(pattern, 'g'), replacement),
};
