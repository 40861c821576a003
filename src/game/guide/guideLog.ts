// What the guide does and what a step waits for, told in the browser's console to those who write its tables.

let last = '';
const lineOf = (parts: unknown[]): string => `【引导日志】 --->>>  ${parts.join(',')}`;

export const warn = (...parts: unknown[]): void => console.warn(lineOf(parts));
/** Writes a line into the console, but not the same one twice in a row. */
export function note(...parts: unknown[]): void {
  const line = lineOf(parts);
  if (line !== last) console.log(line);
  last = line;
}
