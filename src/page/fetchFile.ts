// Fetches a file, and tells whether it may still come. Browsers fetch six files at a time: what stands still may only
// wait for its turn, and on a slow line that takes minutes. So the line is judged, not the file. The page's own code
// has a copy of this, and the game's another; both count what comes in `arrivals`.

const CHECK_MS = 1000;
/** A file is lost when nothing at all has come for so many looks. */
const MAX_IDLE_CHECKS = 8;
/** Also on a line that lives a request may get no answer: while others come, it counts as lost only after so many. */
const MAX_STALLED_CHECKS = 20;

/**
 * Fails when the file is lost, or when the caller aborts `stop`; not when the server answers that it has none. Looks
 * are counted, not time: a page that was busy or asleep has not seen what came. `patience` multiplies them.
 */
export async function fetchWithStallTimeout(
  url: string,
  init?: RequestInit,
  patience = 1,
  stop = new AbortController(),
): Promise<{ response: Response; parts: Uint8Array<ArrayBuffer>[] }> {
  let last = globalThis.arrivals;
  let still = 0;
  let alone = 0;
  const look = setInterval(() => {
    still = last === globalThis.arrivals ? still + 1 : 0;
    last = globalThis.arrivals;
    if (still < MAX_IDLE_CHECKS * patience && ++alone < MAX_STALLED_CHECKS * patience) return;
    clearInterval(look);
    stop.abort();
  }, CHECK_MS);
  try {
    const response = await fetch(url, { ...init, signal: stop.signal });
    const reader = response.body!.getReader();
    const parts: Uint8Array<ArrayBuffer>[] = [];
    for (;;) {
      const { done, value } = await reader.read();
      globalThis.arrivals = (globalThis.arrivals ?? 0) + 1;
      alone = 0;
      if (done) return { response, parts };
      parts.push(value);
    }
  } finally {
    clearInterval(look);
  }
}
