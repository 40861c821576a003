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
/** Where its last way home began. Presses made on the way may be heard after it: they lead to a step below this one. */
let start = 0;
let isGoingHome = false;
/** How often "back" found nothing to take away since the last touch. The second time leaves; the title never warns. */
let presses = 1;
let takesAway = (): boolean => false;
let warn = (): void => {};

/** The next "back" leaves the page. */
function goHome(): void {
  start = step;
  isGoingHome = true;
  const { navigation } = window;
  const home = navigation?.entries()[(navigation.currentEntry?.index ?? 0) - step];
  // Older browsers count from where the next "back" has moved the page meanwhile, and may go too far.
  if (home) navigation.traverseTo(home.key).committed?.catch(() => {});
  else history.go(-step);
}
function goAhead(): void {
  presses = 0;
  if (step === MOST_STEPS) return;
  do history.pushState(++step, '');
  while (step < STEPS);
}

/** When the page has loaded. Steps outlive a reload. */
export function watchSteps(): void {
  addEventListener('popstate', ({ state }) => {
    const before = step;
    step = stepOf(state);
    const isForward = before > 0 ? step > before : step === 1 || step >= start;
    if (isForward) return;
    const isPress = step > 0 || !isGoingHome;
    if (step === 0) isGoingHome = false;
    if (isPress && takesAway()) return;
    if (isPress && ++presses === 1) warn();
    if (step > 0) goHome();
    // Touched on the way: the steps are still there.
    else if (presses === 0) history.go(start);
    else if (presses > 1) history.back();
  });
  step = stepOf(history.state);
  if (step > 0) goHome();
}

/** From now on the game hears "back". With nothing to take away it warns: the next one leaves the page. */
export function listenToBack(takes: () => boolean, warns: () => void): void {
  takesAway = takes;
  warn = warns;
  // The title screen has been touched.
  goAhead();
  addEventListener('pointerup', goAhead);
}
