// "Back" of a phone or a browser would leave the page. So that the game hears of it, the page is some steps ahead in its
// own history.
//
// Browsers pass over steps that were made without a touch: the next touch makes those that are missing, never the answer
// to "back". Firefox also passes over each step on which nothing was touched: every touch makes one more.

/** So many times in a row. */
const STEPS = 10;
/** Browsers keep 50 pages, and those from before the game are among them. */
const MOST_STEPS = 30;

/** Where the page stands; from 0 "back" leaves it. What isn't a number comes from another version of the game. */
let step = 0;
const stepOf = (state: unknown): number => Number(state) || 0;
/** Nobody has anything open on the title. */
let onBack = goHome;

/** The next "back" leaves the page. */
function goHome(): void {
  if (step > 0) history.go(-step);
}
function goAhead(): void {
  if (step === MOST_STEPS) return;
  do history.pushState(++step, '');
  while (step < STEPS);
}

/** When the page has loaded. Steps outlive a reload. */
export function watchSteps(): void {
  step = stepOf(history.state);
  addEventListener('popstate', ({ state }) => {
    const before = step;
    step = stepOf(state);
    const isForward = step > before;
    if (!isForward) onBack();
  });
  goHome();
}

/** From now on the game hears "back". With nothing to take away it warns: the next one leaves the page. */
export function listenToBack(takesAway: () => boolean, warn: () => void): void {
  onBack = () => {
    if (takesAway()) return;
    if (step > 0) goHome();
    else warn();
  };
  // The title screen has been touched.
  goAhead();
  addEventListener('pointerup', goAhead);
}
