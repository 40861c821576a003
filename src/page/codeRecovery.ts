// Reloads the page if its code is lost or corrupt. Needs no other file, and no browser storage.
//
// | code                                 | reaction                                                        |
// | fails to load                        | reload, after a longer delay each time                          |
// | hasn't arrived after 8 s             | load it separately into the browser cache, then reload          |
// | has arrived, but takes long to start | none                                                            |
// | can't be parsed                      | refetch it, because the cached copy may be corrupt, then reload |
// | still can't be parsed                | tell the player that the browser is too old                     |

import { fetchWithStallTimeout, getIdleMs, markArrival } from './fetchFile';

const LOAD_TIMEOUT_MS = 8000;
const RETRY_DELAY_MS = 2000;
const MAX_BACKOFF_FACTOR = 30;

const delay = (ms: number): Promise<void> => new Promise((next) => setTimeout(next, ms));

/** Returns the size of a file, which the browser caches; 0 if it can't be loaded. */
const fetchSize = (url: string, cache: RequestCache): Promise<number> =>
  fetchWithStallTimeout(url, { cache }).then(
    ({ response, parts }) => (response.ok ? parts.reduce((sum, { length }) => sum + length, 0) : 0),
    () => 0,
  );

const memory: Record<string, any> = {};
/** Survives reloads, unless the browser blocks storage. */
function getStorage(): typeof memory {
  try {
    return sessionStorage ?? memory;
  } catch {
    return memory;
  }
}

let isReloading = false;
let retryTimer: ReturnType<typeof setTimeout> | undefined;

/** Waits until the server answers: without a connection, browsers replace the page with an error page. */
export async function reloadPage(): Promise<void> {
  if (isReloading) return;
  isReloading = true;
  clearTimeout(retryTimer);
  retryTimer = undefined;
  // Frees connections that may be dead, and would block the request.
  if (getIdleMs() > RETRY_DELAY_MS) globalThis.stop?.();
  const size = await fetchSize(location.href, 'reload');
  isReloading = false;
  if (size) location.reload();
  else reloadLater();
}
function reloadLater(): void {
  if (isReloading || retryTimer) return;
  const storage = getStorage();
  storage.reloads = Number(storage.reloads || 0) + 1;
  const delayMs = RETRY_DELAY_MS * Math.min(storage.reloads, MAX_BACKOFF_FACTOR);
  retryTimer = setTimeout(() => {
    globalThis.showMessage?.('网络不稳定，正在重新加载…');
    void reloadPage();
  }, delayMs);
}

let refetch: Promise<boolean> | undefined;
/** Refetches the requested code, once per page. Returns false if earlier pages have refetched all of it. */
const refetchCode = (): Promise<boolean> =>
  // The browser lists requests with a delay.
  (refetch ??= delay(1000).then(async () => {
    const storage = getStorage();
    const refetched: string[] = (storage.refetched || '').split(' ');
    const requested = new Set(performance.getEntriesByType('resource').map(({ name }) => name));
    const ownCode = [...requested].filter(
      (url) => url.startsWith(location.origin) && /\.(js|css)$/.test(url),
    );
    const suspects = ownCode.filter((url) => !refetched.includes(url));
    const sizes = await Promise.all(suspects.map((url) => fetchSize(url, 'reload')));
    refetched.push(...suspects.filter((_, i) => sizes[i]));
    // Starts over if the player reloads after that.
    storage.refetched = suspects.length > 0 ? refetched.join(' ') : '';
    // Without storage, a reloaded page doesn't know what earlier ones have refetched, so it gives up.
    const { type, TYPE_RELOAD } = performance.navigation;
    return suspects.length > 0 && (storage !== memory || type !== TYPE_RELOAD);
  }));

/** A truncated page lacks its last script. */
const isPageComplete = (): boolean => globalThis.showMessage !== undefined;
/** True if the game's script has run, and the last rule of the style sheet applies. */
const isCodeComplete = (): boolean =>
  'LoginEntry' in globalThis && getComputedStyle(document.body).getPropertyValue('--is-complete') !== '';

/** Recovers code that the page needs to continue. `selector` finds the tags that load it and its imports. */
export async function ensureCodeLoaded(code: Promise<unknown>, selector: string): Promise<void> {
  let isSettled = false;
  void code.catch(() => {}).then(() => (isSettled = true));
  code.catch(async (error) => {
    // Lost files cause a `TypeError`, and the caller retries them.
    if (error instanceof TypeError) return;
    if (await refetchCode()) reloadLater();
    else if (!isCodeComplete()) globalThis.showMessage!();
  });
  /** Loads the file separately, and returns true if the tag got nothing or only a part of it. */
  const isMissing = async (url: string): Promise<boolean> => {
    let size = 0;
    for (let cache: RequestCache = 'default'; !size && !isSettled; cache = 'reload') {
      size = await fetchSize(url, cache);
      await delay(RETRY_DELAY_MS);
    }
    return !(performance.getEntriesByName(url) as PerformanceResourceTiming[]).some(
      // Older phones don't report the size.
      ({ initiatorType, decodedBodySize = size }) => initiatorType !== 'fetch' && decodedBodySize === size,
    );
  };
  await delay(LOAD_TIMEOUT_MS);
  const roots = [document, ...[...document.querySelectorAll('template')].map(({ content }) => content)];
  const urls = roots
    .flatMap((root) => [...root.querySelectorAll<HTMLScriptElement & HTMLLinkElement>(selector)])
    .map(({ src, href }) => new URL(src || href, location.href).href);
  const missing = await Promise.all(urls.map(isMissing));
  if (!isSettled && (!isPageComplete() || missing.includes(true))) void reloadPage();
}

export function watchPageLoad(): void {
  const loaded = new Promise<void>((resolve, reject) => {
    addEventListener('load', () => {
      if (!isPageComplete()) return;
      if (isCodeComplete()) getStorage().reloads = 0;
      // Lost files and the game have their own messages.
      else if (!retryTimer && !isReloading && !document.querySelector('.told, .host-panel')) reject();
      resolve();
    });
  });
  const onTagError = ({ target }: Event): void => {
    const { type, rel } = target as HTMLScriptElement & HTMLLinkElement;
    if (type === 'module' || rel === 'stylesheet') reloadLater();
  };
  addEventListener('error', onTagError, true);
  document.addEventListener('load', markArrival, true);
  /** Doesn't let players wait who are back, or whose connection is. */
  const endDelay = (): void => {
    getStorage().reloads = 0;
    if (retryTimer) void reloadPage();
  };
  for (const type of ['online', 'visibilitychange']) addEventListener(type, endDelay);
  // Also repairs code that the game can do without, for the next visit.
  addEventListener('vite:preloadError', (event) => {
    if (!((event as Event & { payload: unknown }).payload instanceof TypeError)) void refetchCode();
  });
  void ensureCodeLoaded(loaded, 'script[src], link[rel=stylesheet], link[rel=modulepreload]');
}
