// Fetches files, and notices dead connections. The page's own code and the game each bundle a copy of this module; both
// use the same timestamp, `lastArrivalAt`.

const CHECK_INTERVAL_MS = 1000;
/** Shorter pauses are normal on mobile connections. */
const MIN_IDLE_MS = 5000;
/** Total number of checks on an idle connection after which a request without data is considered lost. */
const MAX_IDLE_CHECKS = 10;

/** Time since data of any file arrived. */
export const getMsSinceDataReceived = (): number => performance.now() - (globalThis.lastArrivalAt ?? 0);

export function markDataReceived(): void {
  globalThis.lastArrivalAt = performance.now();
}

/**
 * Throws if the request is lost, or if the caller aborts `controller`, but not for HTTP errors. While other files arrive,
 * it may just be waiting for them. Counts checks instead of time, because a page that was busy or asleep hasn't seen what
 * arrived.
 */
export async function fetchWithStallTimeout(
  url: string,
  init?: RequestInit,
  controller = new AbortController(),
): Promise<{ response: Response; chunks: Uint8Array<ArrayBuffer>[] }> {
  let idleCheckCount = 0;
  const timer = setInterval(() => {
    if (getMsSinceDataReceived() >= MIN_IDLE_MS) idleCheckCount++;
    if (idleCheckCount >= MAX_IDLE_CHECKS) controller.abort();
  }, CHECK_INTERVAL_MS);
  try {
    const response = await fetch(url, { ...init, signal: controller.signal });
    const reader = response.body!.getReader();
    const chunks: Uint8Array<ArrayBuffer>[] = [];
    for (;;) {
      const { done, value } = await reader.read();
      markDataReceived();
      idleCheckCount = 0;
      if (done) return { response, chunks };
      chunks.push(value);
    }
  } finally {
    clearInterval(timer);
  }
}

/**
 * Loads the latest page and the code that it names into the browser cache. Returns false if a file can't be loaded.
 * `bypassCache` also replaces cached copies of the code, which may be corrupt.
 */
export async function fetchPageWithCode(bypassCache = false): Promise<boolean> {
  const fetchText = (url: string, cache: RequestCache): Promise<string | null> =>
    fetchWithStallTimeout(url, { cache }).then(
      ({ response, chunks }) => (response.ok ? new Blob(chunks).text() : null),
      () => null,
    );
  const page = await fetchText(location.href, 'reload');
  const codeUrls = [...new Set(page?.match(/[^"]+\.(js|css)(?=")/g))];
  // Not "default", because browsers may cache that a file was missing during an upload.
  const cache = bypassCache ? 'reload' : 'no-cache';
  const files = await Promise.all(codeUrls.map((url) => fetchText(url, cache)));
  return ![page, ...files].includes(null);
}
