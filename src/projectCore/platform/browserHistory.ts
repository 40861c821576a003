// Handles the back button of phones and browsers, which would otherwise leave the page. Clicks add entries to the page's
// history, and each "back" returns to the previous entry:
//
//   another page ← home ← 1 ← 2 ← … ← 10
//
// If "back" has nothing to close, the game warns the player and returns to the home entry. From there, the next "back"
// leaves the page.

const HOME_INDEX = 0;
/** Number of "back" presses in a row that the game can handle. */
const MIN_ENTRIES = 10;
/** Browsers keep 50 history entries, including those of earlier pages. */
const MAX_ENTRIES = 30;

/** Index of the current history entry. */
let entryIndex = HOME_INDEX;
/** Index from which the page is returning to the home entry, or null. */
let returningFrom: number | null = null;
/**
 * Index to which a "back" leads that was pressed while the page was returning. The browser may only go there after it has
 * reached the home entry. Null after the next step.
 */
let lateBackIndex: number | null = null;
/**
 * 'playing' since the last click, 'warned' after a "back" that had nothing to close, 'leaving' after another one. Starts
 * as 'warned', because leaving the title screen needs no warning.
 */
let exitState: 'playing' | 'warned' | 'leaving' = 'warned';
let handleBack = (): boolean => false;
let warnBeforeExit = (): void => {};

/** Returns `HOME_INDEX` for a state that another version of the game has stored. */
const parseIndex = (state: unknown): number => Number(state) || HOME_INDEX;

/** Closes something, warns the player, or leaves the page. */
function onBack(): void {
  if (handleBack()) return;
  if (exitState === 'playing') {
    warnBeforeExit();
    exitState = 'warned';
  } else exitState = 'leaving';
  // The page can only be left from the home entry: see `onHomeReached`.
  if (entryIndex !== HOME_INDEX) returnHome();
  else if (exitState === 'leaving') history.back();
}

/** Called after `returnHome`. */
function onHomeReached(): void {
  // The player has clicked on the way home, so go forward to the earlier entry again.
  if (exitState === 'playing') history.go(returningFrom!);
  // The player has pressed "back" again.
  if (exitState === 'leaving') history.back();
  lateBackIndex = returningFrom! - 1;
  returningFrom = null;
}

function returnHome(): void {
  returningFrom = entryIndex;
  const { navigation } = window;
  const homeEntry = navigation?.entries()[(navigation.currentEntry?.index ?? 0) - entryIndex];
  if (homeEntry) {
    navigation.traverseTo(homeEntry.key).committed?.catch(() => {});
  } else {
    // Older browsers count from the current entry. This may go too far if another "back" changes it meanwhile.
    history.go(-entryIndex);
  }
}

/**
 * Adds the missing history entries. Browsers skip entries that were added without a click, so this can't be done after
 * "back". Firefox also skips entries on which the player clicked nothing, so each click adds at least one.
 */
function addHistoryEntries(): void {
  exitState = 'playing';
  if (entryIndex === MAX_ENTRIES) return;
  const lastIndex = Math.max(entryIndex + 1, MIN_ENTRIES);
  while (entryIndex < lastIndex) {
    entryIndex++;
    history.pushState(entryIndex, '');
  }
}

/** Called when the page has loaded. */
export function initBackButton(): void {
  addEventListener('popstate', ({ state }) => {
    const previousIndex = entryIndex;
    entryIndex = parseIndex(state);
    const isForward = entryIndex > previousIndex && entryIndex !== lateBackIndex;
    lateBackIndex = null;
    if (isForward) return;
    // If the player presses "back" again on the way home, that event usually comes first, with another entry.
    if (entryIndex === HOME_INDEX && returningFrom !== null) onHomeReached();
    else onBack();
  });
  // History entries survive a reload.
  entryIndex = parseIndex(history.state);
  if (entryIndex !== HOME_INDEX) returnHome();
}

/** First number of the mouse buttons for "back" and "forward", which don't count as clicks. */
const MOUSE_BACK = 3;

/**
 * Sets the handlers of the back button. `onBack` returns true if it closed something. Otherwise `onWarn` warns the
 * player, and the next "back" leaves the page.
 */
export function setBackHandler(onBack: () => boolean, onWarn: () => void): void {
  handleBack = onBack;
  warnBeforeExit = onWarn;
  // Possible here, because the player has clicked on the title screen.
  addHistoryEntries();
  addEventListener('pointerup', ({ button }) => {
    if (button < MOUSE_BACK) addHistoryEntries();
  });
}
