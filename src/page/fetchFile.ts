// Fetches files, and notices dead connections. The page's own code and the game each bundle a copy of this module; both
// use the same timestamp, `lastArrivalAt`, and the same `preloadedFiles`.

const CHECK_INTERVAL_MS = 1000;
/** Shorter pauses are normal on mobile connections. */
const MIN_IDLE_MS = 5000;
/** Number of idle checks since the last data of a `fetch` after which it is considered lost. */
const MAX_IDLE_CHECKS = 10;
/** The same for scripts. Connections seem idle while they load one, because browsers don't report its progress. */
export const MAX_IDLE_SCRIPT_CHECKS = 60;

/** Time since data of any file arrived. */
export const getMsSinceDataReceived = (): number => performance.now() - (globalThis.lastArrivalAt ?? 0);

export function markDataReceived(): void {
  globalThis.lastArrivalAt = performance.now();
}

/**
 * Calls `onTimeout` once the connection has been idle at `maxIdleChecks` checks. While other files arrive, a request may
 * just be waiting for them. Counts checks instead of time, because a page that was busy or asleep hasn't seen what
 * arrived.
 */
export function startIdleTimeout(maxIdleChecks: number, onTimeout: () => void) {
  let idleCheckCount = 0;
  const timer = setInterval(() => {
    if (getMsSinceDataReceived() >= MIN_IDLE_MS) idleCheckCount++;
    if (idleCheckCount < maxIdleChecks) return;
    clearInterval(timer);
    onTimeout();
  }, CHECK_INTERVAL_MS);
  return {
    restart() {
      idleCheckCount = 0;
    },
    clear() {
      clearInterval(timer);
    },
  };
}

export interface FetchedFile {
  response: Response;
  chunks: Uint8Array<ArrayBuffer>[];
}

/**
 * Returns the body as `chunks`, because that of `response` is already consumed. Throws if the request is lost, or if the
 * caller aborts `controller`, but not for HTTP errors.
 */
export async function fetchWithStallTimeout(
  url: string,
  init?: RequestInit,
  controller = new AbortController(),
): Promise<FetchedFile> {
  const timeout = startIdleTimeout(MAX_IDLE_CHECKS, () => controller.abort());
  try {
    const response = await fetch(url, { ...init, signal: controller.signal });
    const reader = response.body!.getReader();
    const chunks: Uint8Array<ArrayBuffer>[] = [];
    for (;;) {
      const { done, value } = await reader.read();
      markDataReceived();
      timeout.restart();
      if (done) return { response, chunks };
      chunks.push(value);
    }
  } finally {
    timeout.clear();
  }
}

/**
 * Loads a file, and keeps it in memory until the game takes it. After `releasePreloadedFiles`, it only fills the browser
 * cache. `url` is absolute.
 */
export async function preloadFile(url: string): Promise<void> {
  const filePromise = fetchWithStallTimeout(url, { priority: 'low' });
  globalThis.preloadedFiles?.set(url, filePromise);
  const hasArrived = await filePromise.then(
    ({ response }) => response.ok,
    () => false,
  );
  // The game requests lost files again, and browsers import scripts from their cache.
  if (!hasArrived || url.endsWith('.js')) globalThis.preloadedFiles?.delete(url);
}

/** Returns a file that is preloaded or still loading, once. Returns undefined for others. */
export function takePreloadedFile(url: string): Promise<FetchedFile> | undefined {
  if (!globalThis.preloadedFiles) return undefined;
  const absoluteUrl = new URL(url, location.href).href;
  const filePromise = preloadedFiles!.get(absoluteUrl);
  preloadedFiles!.delete(absoluteUrl);
  return filePromise;
}

/** Called when the game has started. It has already loaded the files that it needed, even if their preload is late. */
export function releasePreloadedFiles(): void {
  globalThis.preloadedFiles = undefined;
}
