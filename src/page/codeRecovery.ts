// Reloads the page if its code is lost or corrupt. Needs no other file.
//
// | code                                 | reaction                                                        |
// | fails to load                        | reload after 2 s, the next time after 4 s, and so on up to 60 s |
// | hasn't arrived after 8 s             | load it separately into the browser cache, then reload          |
// | has arrived, but takes long to start | none                                                            |
// | can't be parsed                      | refetch it, because the cached copy may be corrupt, then reload |
// | still can't be parsed                | tell the player that the browser is too old                     |
//
// Dead connections also block the requests made here. `fetchWithStallTimeout` frees them after 15 s without data.

import { fetchWithStallTimeout, getMsSinceDataReceived, markDataReceived } from './fetchFile';
import { getSessionValue, setSessionValue } from './sessionValues';

const LOAD_TIMEOUT_MS = 8000;
const RETRY_DELAY_MS = 2000;
const MAX_BACKOFF_FACTOR = 30;

const delay = (ms: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, ms));

/** Returns the size of a file, which the browser caches; 0 if it can't be loaded. */
const fetchIntoCache = (url: string, cache: RequestCache): Promise<number> =>
  fetchWithStallTimeout(url, { cache }).then(
    ({ response, chunks }) => (response.ok ? chunks.reduce((sum, { length }) => sum + length, 0) : 0),
    () => 0,
  );

let isReloading = false;
/** Ends the current delay before a reload. */
let skipDelay = (): void => {};

async function waitBeforeReload(): Promise<void> {
  const count = Number(getSessionValue('reloads')) + 1;
  setSessionValue('reloads', count);
  const delayMs = RETRY_DELAY_MS * Math.min(count, MAX_BACKOFF_FACTOR);
  await Promise.race([delay(delayMs), new Promise<void>((resolve) => (skipDelay = resolve))]);
  globalThis.showMessage?.('网络不稳定，正在重新加载…');
}

/** Reloads the page once the server responds: browsers would replace an unreachable page with an error page. */
export async function reloadPage(isDelayed = false): Promise<void> {
  // An immediate reload doesn't wait for the delay of an earlier call.
  if (!isDelayed) skipDelay();
  if (isReloading) return;
  isReloading = true;
  if (isDelayed) await waitBeforeReload();
  // Frees connections that may be dead, and would block the request.
  if (getMsSinceDataReceived() > RETRY_DELAY_MS) globalThis.stop?.();
  const size = await fetchIntoCache(location.href, 'reload');
  isReloading = false;
  if (size) location.reload();
  else void reloadPage(true);
}

let refetchResult: Promise<boolean> | undefined;
/** Refetches the requested code, once per page. Returns false if earlier pages have refetched all of it. */
const refetchCode = (): Promise<boolean> =>
  // The browser lists requests with a delay.
  (refetchResult ??= delay(1000).then(async () => {
    const refetchedUrls = getSessionValue('refetched').split(' ');
    const requestedUrls = new Set(performance.getEntriesByType('resource').map(({ name }) => name));
    const codeUrls = [...requestedUrls].filter(
      (url) => url.startsWith(location.origin) && /\.(js|css)$/.test(url) && !refetchedUrls.includes(url),
    );
    const sizes = await Promise.all(codeUrls.map((url) => fetchIntoCache(url, 'reload')));
    refetchedUrls.push(...codeUrls.filter((_, i) => sizes[i]));
    // Starts over if the player reloads after that.
    setSessionValue('refetched', codeUrls.length > 0 ? refetchedUrls.join(' ') : '');
    return codeUrls.length > 0;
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
    if (await refetchCode()) void reloadPage(true);
    else if (!isCodeComplete()) globalThis.showMessage!();
  });
  /** Loads the file separately, and returns true if the tag got nothing or only a part of it. */
  const checkMissing = async (url: string): Promise<boolean> => {
    let size = 0;
    for (let cache: RequestCache = 'default'; !size && !isSettled; cache = 'reload') {
      size = await fetchIntoCache(url, cache);
      // Waits before a retry, and until the tag has received the same response and the browser has listed it.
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
  const missingFlags = await Promise.all(urls.map(checkMissing));
  if (!isSettled && (!isPageComplete() || missingFlags.includes(true))) void reloadPage();
}

export function watchPageLoad(): void {
  const pageLoaded = new Promise<void>((resolve) => {
    addEventListener('load', () => isPageComplete() && resolve());
  });
  const codeLoaded = pageLoaded.then(() => {
    if (isCodeComplete()) setSessionValue('reloads', 0);
    // Skips this if the page is already reloading or showing an error.
    else if (!isReloading && !document.querySelector('.has-message, .page-dialog'))
      // `ensureCodeLoaded` then refetches the code.
      throw new SyntaxError('code incomplete');
  });
  const onTagError = ({ target }: Event): void => {
    const { type, rel } = target as HTMLScriptElement & HTMLLinkElement;
    if (type === 'module' || rel === 'stylesheet') void reloadPage(true);
  };
  addEventListener('error', onTagError, true);
  document.addEventListener('load', markDataReceived, true);
  /** Reloads immediately when the player returns to the page, or the connection is restored. */
  const onReturn = ({ type }: Event): void => {
    // The event is also fired when the player leaves the page.
    if (type === 'visibilitychange' && document.hidden) return;
    setSessionValue('reloads', 0);
    skipDelay();
  };
  for (const type of ['online', 'visibilitychange']) addEventListener(type, onReturn);
  // Also repairs code that the game can do without, for the next visit.
  addEventListener('vite:preloadError', (event) => {
    if (!((event as Event & { payload: unknown }).payload instanceof TypeError)) void refetchCode();
  });
  void ensureCodeLoaded(codeLoaded, 'script[src], link[rel=stylesheet], link[rel=modulepreload]');
}
