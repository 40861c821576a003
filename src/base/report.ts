// Where errors go. Code below the logging layer reports here; the application installs its logger as the sink.

type ErrorSink = (title: string, error?: unknown, channel?: string) => void;

const toConsole: ErrorSink = (title, error) => {
  const stack =
    error instanceof Error ? (error.stack ?? error.message) : error === undefined ? '' : String(error);
  console.error(stack ? `${title}|${stack}` : title);
};

let sink: ErrorSink = toConsole;

export function setErrorSink(next: ErrorSink | null): void {
  sink = next ?? toConsole;
}

export function reportError(title: string, error?: unknown, channel?: string): void {
  sink(title, error, channel);
}

const reported = new Set<string>();
/** One line for each fault of the content, however often the game meets it. */
export function reportOnce(what: string): void {
  if (reported.has(what)) return;
  reported.add(what);
  reportError(what);
}
