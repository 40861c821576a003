// Preloads the files of a start in batches, so that later files don't delay earlier ones. The links of the first batch
// are in the page, and those of each further one in a template. `tools/page/preloadBatches.ts` lists them.

import { preloadFile } from './fetchFile.ts';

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
  const { classList, content } = template;
  if (isFirstVisit && classList.contains(LOBBY_CLASS)) startNextBatch(isTitleFirst);
  else if (!isFirstVisit && classList.contains(DEFERRED_CLASS)) void preloadWithoutLinks(content);
  else document.head.append(content);
}

/**
 * Loads the files of a batch without adding its links, because browsers warn if a link's file isn't used within seconds.
 * Returning players may look at the title screen for longer.
 */
async function preloadWithoutLinks(batch: DocumentFragment): Promise<void> {
  // Copies the links, because templates belong to another document, in which relative URLs can't be resolved.
  const links = [...document.importNode(batch, /* deep */ true).querySelectorAll('link')];
  await Promise.all(links.map(({ href }) => preloadFile(href)));
  startNextBatch(isCached(links.at(-1)!));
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
  if (!isFirstVisit) globalThis.preloadedFiles = new Map();
  // Must capture at the document, because the `load` events of links don't reach the window.
  document.addEventListener('load', onLinkSettled, true);
  document.addEventListener('error', onLinkSettled, true);
}
