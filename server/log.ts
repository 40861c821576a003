// Lines for whoever runs the server. The address line is the only thing it prints by itself; everything else goes to
// the error output.

let quiet = false;

export function setQuiet(value: boolean): void {
  quiet = value;
}

/** Also of a quiet server: tests say it with what it has stopped. */
export let lastLine = '';

/** Texts from outside lose their line breaks, so that they can't pretend to be lines of their own. */
export function logLine(text: string): void {
  lastLine = text;
  if (!quiet) console.error(`${new Date().toISOString()} ${text.replace(/[\r\n]+/g, ' ').slice(0, 500)}`);
}

export function logError(what: string, error: unknown): void {
  logLine(`${what}: ${error instanceof Error ? error.message : String(error)}`);
  if (!quiet && error instanceof Error && error.stack) console.error(error.stack);
}
