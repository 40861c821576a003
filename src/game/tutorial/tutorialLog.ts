// Logs the steps of the tutorial, and what they wait for, to help the editors of its tables.

let lastLine = '';
const formatLine = (parts: unknown[]): string => `【引导日志】 --->>>  ${parts.join(',')}`;

export const warn = (...parts: unknown[]): void => console.warn(formatLine(parts));
/** Logs a line, unless it repeats the previous one. */
export function logOnce(...parts: unknown[]): void {
  const line = formatLine(parts);
  if (line !== lastLine) console.log(line);
  lastLine = line;
}
