// Unused so far: for texts that are put together from pieces.

export const Lang = {
  /** Puts the arguments in the places marked "{$}", in order. */
  getLang(template: string | null, ...values: unknown[]): string | null {
    if (!template?.includes('{$}')) return template;
    return template
      .split('{$}')
      .map((piece, i, all) => (i < all.length - 1 ? piece + String(values[i] ?? '') : piece))
      .join('');
  },
};
