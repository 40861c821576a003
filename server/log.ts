// Server log, written to stderr. Clients can neither flood it nor inject control characters into the terminal.

import { MINUTE_MS } from '../src/base/dateUtil';

/** Limit for each reason. Further lines are counted, and reported as one line after a minute. */
const MAX_LINES_PER_MINUTE = 10;
const MAX_LINE_LENGTH = 500;

let isQuiet = false;
/** Last logged line, also in quiet mode. Failing tests print it. */
export let lastLine = '';
const lineCounts = new Map<string, number>();

export function setQuiet(value: boolean): void {
  isQuiet = value;
}

const removeControlCharacters = (text: string): string => text.replace(/[\p{Cc}\p{Cf}\p{Zl}\p{Zp}]+/gu, ' ');

const writeLine = (line: string): void =>
  console.error(removeControlCharacters(`${new Date().toISOString()} ${line}`).slice(0, MAX_LINE_LENGTH));

function logSuppressed(): void {
  for (const [reason, count] of lineCounts)
    if (count > MAX_LINES_PER_MINUTE) writeLine(`${reason}: … and ${count - MAX_LINES_PER_MINUTE} more`);
  lineCounts.clear();
}

/**
 * Logs a line. Returns false if it wasn't printed. `reason` must be a constant text, because the rate limit applies to
 * each reason; put variable parts into `detail`.
 */
export function logLine(reason: string, detail: string): boolean {
  lastLine = `${reason}: ${detail}`;
  if (isQuiet) return false;
  if (lineCounts.size === 0) setTimeout(logSuppressed, MINUTE_MS).unref();
  const count = (lineCounts.get(reason) ?? 0) + 1;
  lineCounts.set(reason, count);
  if (count > MAX_LINES_PER_MINUTE) return false;
  writeLine(lastLine);
  return true;
}

/** Logs an internal error with its stack trace. */
export function logError(reason: string, error: unknown, detail = ''): void {
  const { message, stack = '' } = error instanceof Error ? error : new Error(String(error));
  if (!logLine(reason, detail ? `${detail}: ${message}` : message)) return;
  // Skip the header, such as "TypeError: message", because the message is already logged and may have several lines.
  const endOfHeader = stack.indexOf(message) + message.length;
  const frames = stack.slice(endOfHeader).split('\n').slice(1);
  console.error(frames.map(removeControlCharacters).join('\n'));
}
