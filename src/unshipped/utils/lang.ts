// For texts with placeholders.

export const Lang = {
  /** Replaces the placeholders "{$}" by the values, in order. */
  getLang(template: string | null, ...values: unknown[]): string | null {
    let nextIndex = 0;
    return template?.replace(/\{\$\}/g, () => String(values[nextIndex++] ?? '')) ?? null;
  },
};
