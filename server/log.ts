// Lines for whoever runs the server. Its addresses are the only thing it prints by itself; everything else goes to the
// error output. Strangers can neither fill it nor write signs into it that move the cursor.

import { MINUTE_MS } from '../src/base/dateUtil';

/** Lines in a minute for each reason. */
const MAX_LINES_PER_MINUTE = 10;

let quiet = false;
/** Kept also when the log is quiet: a test that fails tells it. */
export let lastLine = '';
const lineCounts = new Map<string, number>();

export function setQuiet(value: boolean): void {
  quiet = value;
}

const printable = (text: string): string => text.replace(/[\p{Cc}\p{Cf}\p{Zl}\p{Zp}]+/gu, ' ');

const write = (line: string): void =>
  console.error(printable(`${new Date().toISOString()} ${line}`).slice(0, 500));

function logSuppressed(): void {
  for (const [why, times] of lineCounts)
    if (times > MAX_LINES_PER_MINUTE) write(`${why}: … and ${times - MAX_LINES_PER_MINUTE} more`);
  lineCounts.clear();
}

/** The reason is the server's own text: whatever differs from time to time belongs to the detail. */
export function logLine(why: string, detail: string): boolean {
  lastLine = `${why}: ${detail}`;
  if (quiet) return false;
  if (lineCounts.size === 0) setTimeout(logSuppressed, MINUTE_MS).unref();
  const times = (lineCounts.get(why) ?? 0) + 1;
  lineCounts.set(why, times);
  if (times > MAX_LINES_PER_MINUTE) return false;
  write(lastLine);
  return true;
}

/** For the server's own faults: tells also where it happened. */
export function logError(why: string, error: unknown, detail = ''): void {
  const { message, stack = '' } = error instanceof Error ? error : new Error(String(error));
  if (!logLine(why, detail ? `${detail}: ${message}` : message)) return;
  const places = stack.slice(stack.lastIndexOf(message) + message.length).split('\n');
  console.error(places.filter(Boolean).map(printable).join('\n'));
}
