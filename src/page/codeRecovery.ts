// What the page does when code of the game is missing or damaged: it fetches the code by another way and begins anew.

import { fetchWithStallTimeout } from './fetchFile';

/** Code that isn't here by then is fetched once more. */
const LOAD_TIMEOUT_MS = 8000;
const RETRY_DELAY_MS = 2000;
const MAX_BACKOFF_FACTOR = 30;
/** Code that can't be read after so many losses isn't damaged: the browser is too old for it. */
const MAX_RELOADS = 5;

const pause = (ms: number): Promise<void> => new Promise((next) => setTimeout(next, ms));

/** Fetches a file, also into the browser's store, and answers its size; 0 when it can't be had. */
const fetchSize = (url: string, cache: RequestCache): Promise<number> =>
  fetchWithStallTimeout(url, { cache }).then(
    ({ response, parts }) => (response.ok ? parts.reduce((sum, { length }) => sum + length, 0) : 0),
    () => 0,
  );

/** Counts how often the page has begun anew in vain; 0 ends the count. */
function countFailedReloads(more: 0 | 1): number {
  try {
    const count = more && Number(sessionStorage.losses || 0) + more;
    sessionStorage.losses = count;
    return count;
  } catch {
    return 1;
  }
}

let reloadTimer: ReturnType<typeof setTimeout> | undefined;
function reloadWithMessage(): void {
  clearTimeout(reloadTimer);
  reloadTimer = undefined;
  globalThis.tell?.('网络不稳定，正在重新加载…');
  void reloadPage();
}
/** Longer each time: what is missing may be missing for long. */
function reloadLater(): void {
  clearTimeout(reloadTimer);
  reloadTimer = setTimeout(
    reloadWithMessage,
    RETRY_DELAY_MS * Math.min(countFailedReloads(1), MAX_BACKOFF_FACTOR),
  );
}
/** The line or the player is back: the pause ends, and the next ones are short again. */
function retryNow(): void {
  if (document.hidden) return;
  countFailedReloads(0);
  if (reloadTimer) reloadWithMessage();
}

/**
 * Asks first whether the server answers: without a connection browsers put a page of their own in the place of this
 * one, and some stay there.
 */
export async function reloadPage(): Promise<void> {
  const size = await fetchSize(location.href, 'reload');
  if (size) location.reload();
  else reloadLater();
}

interface CodeFile {
  url: string;
  size: number;
}
/**
 * The browser never got what the page's tag asks for, or only a part of it. Code that came whole only takes its time to
 * start.
 */
const isMissing = ({ url, size }: CodeFile): boolean =>
  !(performance.getEntriesByName(url) as PerformanceResourceTiming[]).some(
    // Older phones don't tell the size.
    ({ initiatorType, decodedBodySize = size }) => initiatorType !== 'fetch' && decodedBodySize === size,
  );

/** Of a page that was cut off on its way the last script is missing. */
const isPageComplete = (): boolean => globalThis.tell !== undefined;

/**
 * Browsers wait for minutes for code that never comes, and don't ask again. After some seconds all code to which the
 * page's tags `files` lead is fetched beside them; if it isn't here then, the page begins anew and finds it in the
 * browser's store.
 */
export async function ensureCodeLoaded(isHere: () => boolean, files: string): Promise<void> {
  const bringCode = async (url: string): Promise<CodeFile | undefined> => {
    for (let cache: RequestCache = 'default'; !isHere(); cache = 'reload') {
      const size = await fetchSize(url, cache);
      if (size) return { url, size };
      await pause(1000);
    }
  };
  await pause(LOAD_TIMEOUT_MS);
  const places = [document, ...[...document.querySelectorAll('template')].map(({ content }) => content)];
  const code = places
    .flatMap((place) => [...place.querySelectorAll<HTMLScriptElement & HTMLLinkElement>(files)])
    .map(({ src, href }) => new URL(src || href, location.href).href);
  const found = await Promise.all(code.map(bringCode));
  await pause(RETRY_DELAY_MS);
  if (!isHere() && (!isPageComplete() || found.some((each) => each && isMissing(each)))) void reloadPage();
}

let codeRefresh: Promise<unknown> | undefined;
/** Browsers keep code for a year, also when it came damaged: all that was asked for is fetched past their store. */
const refetchCode = (): Promise<unknown> =>
  // The list is a moment late.
  (codeRefresh ??= pause(1000).then(() =>
    Promise.all(
      performance
        .getEntriesByType('resource')
        .map(({ name }) => /\.(js|css)$/.test(name) && fetchSize(name, 'reload')),
    ),
  ));

/** The game's script has run, and the last rule of the style sheet holds. */
const isCodeComplete = (): boolean =>
  'LoginEntry' in globalThis && getComputedStyle(document.body).getPropertyValue('--whole') !== '';

/** Without its script, its style sheet or its end the page is empty: it begins anew as soon as the server answers. */
export function watchPageLoad(): void {
  let isLost = false;
  let isWhole = false;
  const onError = ({ target }: Event): void => {
    const { type, rel } = target as HTMLScriptElement & HTMLLinkElement;
    if (type !== 'module' && rel !== 'stylesheet') return;
    isLost = true;
    reloadLater();
  };
  const onLoad = (): void => {
    isWhole = isPageComplete();
    // Code that runs tells its faults itself.
    if (!isWhole || isLost || document.querySelector('.told, .host-panel')) return;
    if (isCodeComplete()) countFailedReloads(0);
    else if (countFailedReloads(1) > MAX_RELOADS) globalThis.tell!();
    else void refetchCode().then(reloadLater);
  };
  addEventListener('error', onError, true);
  addEventListener('load', onLoad);
  for (const type of ['online', 'visibilitychange']) addEventListener(type, retryNow);
  // Parts of the game that come later. Those that were only lost are fetched again by whoever needs them.
  addEventListener('vite:preloadError', (event) => {
    if (!((event as Event & { payload: unknown }).payload instanceof TypeError)) void refetchCode();
  });
  void ensureCodeLoaded(() => isWhole, 'script[src], link[rel=stylesheet], link[rel=modulepreload]');
}
