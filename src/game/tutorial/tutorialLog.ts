// Logs the steps of the tutorial, and what they wait for, to help the editors of its tables.

/** What the tutorial has waited for since its last progress. */
const waitingLines = new Set<string>();
const formatLine = (parts: unknown[]): string => `【引导日志】 --->>>  ${parts.join(',')}`;

export const warn = (...parts: unknown[]): void => console.warn(formatLine(parts));
export function logProgress(...parts: unknown[]): void {
  waitingLines.clear();
  console.log(formatLine(parts));
}
/** Logs what the tutorial waits for, once until its next progress. */
export function logWaiting(...parts: unknown[]): void {
  const line = formatLine(parts);
  if (!waitingLines.has(line)) console.log(line);
  waitingLines.add(line);
}
