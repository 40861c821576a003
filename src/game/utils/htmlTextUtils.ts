const REPLACEMENTS = [
  ['\n', ''],
  ['<br>', '\n'],
  ['<br/>', '\n'],
  ['&nbsp', ' '],
];

export const HtmlTextUtils = {
  /** Converts HTML to text for labels. Only tags cause line breaks. */
  processHtmlMsg(text: string): string {
    let result = text;
    for (const [pattern, replacement] of REPLACEMENTS)
      result = HtmlTextUtils.myReplaceMsg(result, pattern, replacement);
    return result;
  },
  myReplaceMsg: (text: string, pattern: string, replacement: string): string =>
    text.replace(new RegExp(pattern, 'g'), replacement),
};
