// Error reporting for code below the logging layer. The application installs its logger as the sink.

type ErrorSink = (title: string, error?: unknown, channel?: string) => void;

function describeError(error: unknown): string {
  if (error === undefined) return '';
  return error instanceof Error ? (error.stack ?? error.message) : String(error);
}
const logToConsole: ErrorSink = (title, error) => {
  const description = describeError(error);
  console.error(description ? `${title}|${description}` : title);
};

let sink: ErrorSink = logToConsole;

export function setErrorSink(newSink: ErrorSink | null): void {
  sink = newSink ?? logToConsole;
}

export function reportError(title: string, error?: unknown, channel?: string): void {
  sink(title, error, channel);
}

const reportedTexts = new Set<string>();
/** Reports a message only the first time, because errors in the content may occur every frame. */
export function reportOnce(message: string): void {
  if (reportedTexts.has(message)) return;
  reportedTexts.add(message);
  reportError(message);
}
