// For texts with placeholders.

export const Lang = {
  /** Replaces the placeholders "{$}" by the values, in order. */
  getLang(template: string | null, ...values: unknown[]): string | null {
    if (!template?.includes('{$}')) return template;
    return template
      .split('{$}')
      .map((part, i, parts) => (i < parts.length - 1 ? part + String(values[i] ?? '') : part))
      .join('');
  },
};
