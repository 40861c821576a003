// Loads ahead what a start needs, in turns, so that nothing takes the way from what is needed before it. The links of
// the first turn stand in the page, those of each later one wait in a template. `tools/page/firstFiles.ts` lists them.

/** Class of links whose file is still on its way. */
export const COMING = 'coming';
/** Class of templates that hold nothing for the title. */
export const LATE = 'late';
/** Class of the template with what only the lobby shows. New players see a battle first. */
export const LOBBY = 'lobby';
const LOOK_MS = 100;

let isNew = false;

/** The browser had the file from the last visit. */
function isKept({ href }: HTMLLinkElement): boolean {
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
function takeTurn(isTitleFirst: boolean): void {
  const next = document.querySelector(`.${COMING}`) ? null : document.querySelector('template');
  if (!next) return;
  if (isTitleFirst && next.classList.contains(LATE) && !document.querySelector('.stage:not(.blank)')) {
    setTimeout(takeTurn, LOOK_MS, true);
    return;
  }
  next.remove();
  if (isNew && next.classList.contains(LOBBY)) takeTurn(isTitleFirst);
  else document.head.append(next.content);
}

function onEnd({ target }: Event): void {
  const link = target as HTMLLinkElement;
  if (link.className !== COMING) return;
  link.className = '';
  // Files of the last visit come at once: to read them all would hold up the title.
  takeTurn(isKept(link));
}

export function loadAhead(): void {
  isNew = isNewPlayer();
  // The window hears nothing of a link's "load".
  document.addEventListener('load', onEnd, true);
  document.addEventListener('error', onEnd, true);
}
