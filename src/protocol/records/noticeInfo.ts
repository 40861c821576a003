import { formatNoticeTemplate } from './noticeTemplate';

type Params = readonly unknown[] | Record<string, unknown>;

/** Fills the placeholders of configured texts, and turns notice templates into rich text. */
export const NoticeInfoUtil = {
  /** Replaces placeholders "{…}": in order by the values of an array, or by name from an object. */
  formatString(text: string, params?: Params | null): string {
    if (!params) return text;
    if (Array.isArray(params)) {
      let nextIndex = 0;
      return text.replace(/\{[^\n{}]*\}/g, (placeholder) =>
        nextIndex < params.length ? String(params[nextIndex++]) : placeholder,
      );
    }
    const values = params as Record<string, unknown>;
    return text.replace(/\{(\w+)\}/g, (placeholder, name) =>
      name in values ? String(values[name]) : placeholder,
    );
  },

  // Unused so far: for notices that come as templates.
  formatHtml: formatNoticeTemplate,
};
