// Reloads the page if its code is lost. Part of the inline script, which needs no other file.

import {
  fetchWithStallTimeout,
  MAX_IDLE_SCRIPT_CHECKS,
  markDataReceived,
  startIdleTimeout,
} from './fetchFile';

const RETRY_DELAY_MS = 3000;
/** Time for slow phones to run the first script. */
const START_TIMEOUT_MS = 3000;
/** Limits the pace of reloads if the browser rejects the code. */
const MIN_PAGE_LIFETIME_MS = 3000;
/** Scripts of the game. Others, such as a platform's SDK, may fail. */
const GAME_SCRIPTS = 'script[src^="./js/"]';

/** URLs of scripts that needn't be fetched again at the next attempt. */
const arrivedScripts = new Set<string>();

/** Returns null if the file can't be loaded. */
const fetchText = (url: string, cache: RequestCache): Promise<string | null> =>
  fetchWithStallTimeout(url, { cache }).then(
    ({ response, chunks }) => (response.ok ? new Blob(chunks).text() : null),
    () => null,
  );

/** Many hosts send a page with status 200 instead of a missing file. */
const isCode = (file: string | null): boolean => file !== null && !file.trimStart().startsWith('<');

/** Returns the needed URLs in the page, such as "./js/index-Bx3k.js". Some hosts add a query string to each. */
function findScriptUrls(page: string, neededCode: NeededCode): string[] {
  // Later scripts are in templates. The expression doesn't match its own text, which is part of the page.
  const neededPart = neededCode === 'first' ? page.split(/<(?=template)/)[0] : page;
  return neededPart.match(/\.\/js\/[^"]+\.js[^"]*/g) ?? [];
}

/**
 * Loads the latest page and its code into the browser cache. Returns false if a file can't be loaded. Safari requests a
 * lost script only after a `fetch`, even on a new page.
 */
async function fetchPageWithCode(neededCode: NeededCode): Promise<boolean> {
  // Cancels requests of the page that may be lost. Others for the same file would wait for them.
  globalThis.stop();
  const page = await fetchText(location.href, 'reload');
  if (page === null) return false;
  // "no-cache" only replaces what has changed, such as the cached response that a file is missing.
  const codeCache = neededCode === 'intact' ? 'reload' : 'no-cache';
  // One after the other, so that at least one of them arrives if the connection breaks every few seconds.
  for (const url of findScriptUrls(page, neededCode)) {
    if (arrivedScripts.has(url)) continue;
    if (!isCode(await fetchText(url, codeCache))) return false;
    arrivedScripts.add(url);
  }
  return true;
}

const delay = (ms: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, ms));

function replaceGameWithMessage(text: string): void {
  // A dialog would hide the message.
  document.querySelector('.page-backdrop')?.remove();
  globalThis.showMessage?.(text);
}

let isReloading = false;

/**
 * Reloads the page once the server has it and the needed code. Until then, browsers would show an error page, or the new
 * page would fail like this one.
 */
export async function reloadPage(neededCode: NeededCode = 'all'): Promise<void> {
  if (isReloading) return;
  isReloading = true;
  replaceGameWithMessage('正在重新加载…');
  const pageAgeMs = performance.now();
  await delay(MIN_PAGE_LIFETIME_MS - pageAgeMs);
  while (!(await fetchPageWithCode(neededCode))) {
    replaceGameWithMessage('暂时无法加载，正在重试…');
    await delay(RETRY_DELAY_MS);
  }
  location.reload();
}

/** Whether the first script has run, or a message says why it couldn't. */
const isStartDecided = (): boolean =>
  'LoginEntry' in globalThis || document.querySelector('.has-message, .page-dialog') !== null;

/**
 * Called if the first script hasn't run after a minute, or earlier by the player. Runs it if it has arrived, otherwise
 * reloads the page.
 */
export async function retryStart(): Promise<void> {
  if (isStartDecided()) return;
  // The tag of the script also waits for scripts of other hosts, which may never respond. An import doesn't. A page
  // without `showMessage` was cut off, so it can't run the game.
  if (globalThis.showMessage)
    import(/* @vite-ignore */ document.querySelector<HTMLScriptElement>(GAME_SCRIPTS)!.src).catch(() => {});
  await delay(START_TIMEOUT_MS);
  if (!isStartDecided()) void reloadPage('first');
}

export function watchPageLoad(): void {
  const onTagError = ({ target }: Event): void => {
    if ((target as Partial<Element>).matches?.(GAME_SCRIPTS)) void reloadPage('first');
  };
  addEventListener('error', onTagError, true);
  document.addEventListener('load', markDataReceived, true);
  addEventListener('load', () => {
    if (isStartDecided()) return;
    globalThis.showMessage?.(
      '游戏没能启动，请点按屏幕重试。\n如果还是不行，请更新系统，\n或换一个浏览器打开。',
    );
    addEventListener('pointerup', () => void reloadPage('intact'));
  });
  startIdleTimeout(MAX_IDLE_SCRIPT_CHECKS, retryStart);
}
