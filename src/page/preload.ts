// Preloads the files of a start in batches, so that later files don't delay earlier ones. The links of the first batch
// are in the page, and those of each further one in a template. `tools/page/preloadBatches.ts` lists them.
//
// While a returning player looks at the title screen, browsers warn that the later files aren't used yet. The alternative,
// rel="prefetch", avoids the warnings, but opens the lobby about 0.4 s later, because the files must be read from the disk.

/** Class of links whose file is still loading. */
export const LOADING_CLASS = 'preloading';
/** Class of templates without files for the title screen. */
export const DEFERRED_CLASS = 'deferred';
/**
 * Class of the template with files that only the lobby needs. The first visit skips it, because new players see a
 * battle first.
 */
export const LOBBY_CLASS = 'lobby';
const CHECK_INTERVAL_MS = 100;

let isFirstVisit = false;

/** Returns true if the file was in the browser cache. */
function isCached({ href }: HTMLLinkElement): boolean {
  const [entry] = performance.getEntriesByName(href) as PerformanceResourceTiming[];
  // Failed requests have no size, either, but no response.
  return entry?.transferSize === 0 && entry.responseStart > 0;
}

/** Returns true if nothing is stored. Every earlier visit has stored at least an account. */
function isNewPlayer(): boolean {
  try {
    return localStorage.length === 0;
  } catch {
    return true;
  }
}

/**
 * Starts the next batch when all files of the previous one have loaded or failed. With `isTitleFirst`, deferred batches
 * wait until the title screen is visible.
 */
function startNextBatch(isTitleFirst: boolean): void {
  // A page with a message is about to reload. Preloads would delay the code that it fetches first.
  const isWaiting = document.querySelector(`.${LOADING_CLASS}, .has-message`) !== null;
  const template = isWaiting ? null : document.querySelector('template');
  if (!template) return;
  const isDeferred = isTitleFirst && template.classList.contains(DEFERRED_CLASS);
  const isTitleVisible = document.querySelector('.stage:not(.blank)') !== null;
  if (isDeferred && !isTitleVisible) {
    setTimeout(startNextBatch, CHECK_INTERVAL_MS, true);
    return;
  }
  template.remove();
  const isSkipped = isFirstVisit && template.classList.contains(LOBBY_CLASS);
  if (isSkipped) startNextBatch(isTitleFirst);
  else document.head.append(template.content);
}

function onLinkSettled({ target }: Event): void {
  const link = target as HTMLLinkElement;
  if (link.className !== LOADING_CLASS) return;
  link.className = '';
  // Cached files arrive immediately, and reading all of them would delay the title screen.
  startNextBatch(isCached(link));
}

export function preloadInBatches(): void {
  isFirstVisit = isNewPlayer();
  // Must capture at the document, because the `load` events of links don't reach the window.
  document.addEventListener('load', onLinkSettled, true);
  document.addEventListener('error', onLinkSettled, true);
}
