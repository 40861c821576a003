// "Back" of a phone or a browser would leave the page. So that the game hears of it, touches lead the page ahead in its
// own history, and each "back" leads down again:
//
//   another page ← home ← 1 ← 2 ← … ← 10
//
// With nothing left to take away the game warns the player and goes home. From there the next "back" leaves the page.

const HOME = 0;
/** So many presses of "back" in a row are heard. */
const MIN_HISTORY_STEPS = 10;
/** Browsers keep 50 pages, and those from before the game are among them. */
const MAX_HISTORY_STEPS = 30;

/** Where the page stands. */
let step = HOME;
/** While the page is on its way home: the step from which it has started. */
let returningFrom: number | null = null;
/** On the title nobody needs a warning. */
let player: 'stays' | 'is warned' | 'leaves' = 'is warned';
let handleBack = (): boolean => false;
let warnBeforeExit = (): void => {};

/** What isn't a number comes from another version of the game. */
const stepOf = (state: unknown): number => Number(state) || HOME;

type Move = 'forward' | 'back' | 'arrival at home';

/** What the browser tells by moving the page from one step to another. */
function moveOf(from: number, to: number): Move {
  if (to > from) return 'forward';
  // "Back" can be pressed on the way home, too. It is heard before the arrival.
  return to === HOME && returningFrom !== null ? 'arrival at home' : 'back';
}

/** What the game does about it. */
function handleMove(move: Move): void {
  if (move === 'back') {
    if (handleBack()) return;
    if (player === 'stays') warnBeforeExit();
    player = player === 'stays' ? 'is warned' : 'leaves';
    if (step !== HOME) returnHome();
  }
  if (move === 'arrival at home') {
    // Touched on the way, the game returns to where it came from: the steps are still there.
    if (player === 'stays') history.go(returningFrom!);
    returningFrom = null;
  }
  if (player === 'leaves' && step === HOME) history.back();
}

function returnHome(): void {
  returningFrom = step;
  const { navigation } = window;
  const home = navigation?.entries()[(navigation.currentEntry?.index ?? 0) - step];
  // Older browsers count from where the next "back" has moved the page meanwhile, and may go too far.
  if (home) navigation.traverseTo(home.key).committed?.catch(() => {});
  else history.go(-step);
}

/**
 * Browsers pass over steps that were made without a touch: each touch makes those that are missing, the answer to
 * "back" never does. Firefox also passes over steps on which nothing was touched: each touch makes at least one.
 */
function onTouch(): void {
  player = 'stays';
  if (step === MAX_HISTORY_STEPS) return;
  do history.pushState(++step, '');
  while (step < MIN_HISTORY_STEPS);
}

/** When the page has loaded. */
export function guardHistory(): void {
  addEventListener('popstate', ({ state }) => {
    const from = step;
    step = stepOf(state);
    handleMove(moveOf(from, step));
  });
  // Steps outlive a reload.
  step = stepOf(history.state);
  if (step !== HOME) returnHome();
}

/** A mouse may have buttons for "back" and "forward", numbered from here on: they are no touch. */
const MOUSE_BACK = 3;

/** From now on the game hears "back". With nothing to take away it warns: the next one leaves the page. */
export function setBackHandler(takes: () => boolean, warns: () => void): void {
  handleBack = takes;
  warnBeforeExit = warns;
  // The title screen has been touched.
  onTouch();
  addEventListener('pointerup', ({ button }) => {
    if (button < MOUSE_BACK) onTouch();
  });
}
