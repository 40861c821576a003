// Loads ahead what a start needs, in turns, so that nothing takes the way from what is needed before it. The links of
// the first turn stand in the page, those of each later one wait in a template. `tools/page/preloadBatches.ts` lists them.

/** Class of links whose file is still on its way. */
export const LOADING_CLASS = 'coming';
/** Class of templates that hold nothing for the title. */
export const DEFERRED_CLASS = 'late';
/** Class of the template with what only the lobby shows. New players see a battle first. */
export const LOBBY_CLASS = 'lobby';
const CHECK_MS = 100;

let isFirstVisit = false;

/** The browser had the file from the last visit. */
function isCached({ href }: HTMLLinkElement): boolean {
  const [entry] = performance.getEntriesByName(href) as PerformanceResourceTiming[];
  return entry?.transferSize === 0 && entry.responseStart > 0;
}

/** Whoever has been here has left something, if only his account. */
function isNewPlayer(): boolean {
  try {
    return localStorage.length === 0;
  } catch {
    return true;
  }
}

/** Begins the next turn when all files of the last one have come or are lost. */
function startNextBatch(isTitleFirst: boolean): void {
  const next = document.querySelector(`.${LOADING_CLASS}`) ? null : document.querySelector('template');
  if (!next) return;
  if (
    isTitleFirst &&
    next.classList.contains(DEFERRED_CLASS) &&
    !document.querySelector('.stage:not(.blank)')
  ) {
    setTimeout(startNextBatch, CHECK_MS, true);
    return;
  }
  next.remove();
  if (isFirstVisit && next.classList.contains(LOBBY_CLASS)) startNextBatch(isTitleFirst);
  else document.head.append(next.content);
}

function onLinkSettled({ target }: Event): void {
  const link = target as HTMLLinkElement;
  if (link.className !== LOADING_CLASS) return;
  link.className = '';
  // Files of the last visit come at once: to read them all would hold up the title.
  startNextBatch(isCached(link));
}

export function preloadInBatches(): void {
  isFirstVisit = isNewPlayer();
  // The window hears nothing of a link's "load".
  document.addEventListener('load', onLinkSettled, true);
  document.addEventListener('error', onLinkSettled, true);
}
