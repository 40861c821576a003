// What the guide does and what a step waits for, told in the browser's console to those who write its tables.

let last = '';
const formatLine = (parts: unknown[]): string => `【引导日志】 --->>>  ${parts.join(',')}`;

export const warn = (...parts: unknown[]): void => console.warn(formatLine(parts));
/** Writes a line into the console, but not the same one twice in a row. */
export function logOnce(...parts: unknown[]): void {
  const line = formatLine(parts);
  if (line !== last) console.log(line);
  last = line;
}
