// Fetches files, and notices dead connections. The page's own code and the game each bundle a copy of this module; both
// use the same timestamp, `lastArrivalAt`.

const CHECK_INTERVAL_MS = 1000;
/** Number of checks without data for any file after which the connections are considered dead. */
const MAX_IDLE_CHECKS = 8;
/** Number of checks without data after which a request is considered lost, although other files receive data. */
const MAX_STALLED_CHECKS = 20;
/** Longer, because the page's tags don't report data before their file is complete. */
const CANCEL_ALL_TIMEOUT_MS = 15_000;

/** Time since data of any file arrived. */
export const getMsSinceDataReceived = (): number => performance.now() - (globalThis.lastArrivalAt ?? 0);

export function markDataReceived(): void {
  globalThis.lastArrivalAt = performance.now();
}

/**
 * Throws if the file is lost, or if the caller aborts `controller`, but not for HTTP errors. Counts checks instead of
 * time, because a page that was busy or asleep hasn't seen what arrived. `timeoutFactor` multiplies the limits.
 */
export async function fetchWithStallTimeout(
  url: string,
  init?: RequestInit,
  timeoutFactor = 1,
  controller = new AbortController(),
): Promise<{ response: Response; chunks: Uint8Array<ArrayBuffer>[] }> {
  let idleCheckCount = 0;
  let stalledChecks = 0;
  const timer = setInterval(() => {
    idleCheckCount = Math.min(idleCheckCount + 1, Math.floor(getMsSinceDataReceived() / CHECK_INTERVAL_MS));
    if (
      idleCheckCount < MAX_IDLE_CHECKS * timeoutFactor &&
      ++stalledChecks < MAX_STALLED_CHECKS * timeoutFactor
    )
      return;
    clearInterval(timer);
    controller.abort();
    // Browsers open six connections per host. Dead ones that the page's tags occupy are only freed by `stop`.
    if (getMsSinceDataReceived() > CANCEL_ALL_TIMEOUT_MS) globalThis.stop?.();
  }, CHECK_INTERVAL_MS);
  try {
    const response = await fetch(url, { ...init, signal: controller.signal });
    const reader = response.body!.getReader();
    const chunks: Uint8Array<ArrayBuffer>[] = [];
    for (;;) {
      const { done, value } = await reader.read();
      markDataReceived();
      stalledChecks = 0;
      if (done) return { response, chunks };
      chunks.push(value);
    }
  } finally {
    clearInterval(timer);
  }
}
