/** Tables write a line break as a backslash and an n. */
export const lines = (text: string | undefined | null): string => (text ?? '').replaceAll('\\n', '\n');
