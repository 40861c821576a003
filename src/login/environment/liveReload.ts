// Restores the open screens after a live reload.

/** ID of a screen, and the data that it was opened with. */
type Screen = [id: number, data?: unknown];
const STORAGE_KEY = 'live_reload';

/** Screens from before the live reload. Null if the player has opened the page. */
let screens: Screen[] | null = import.meta.hot
  ? JSON.parse(sessionStorage.getItem(STORAGE_KEY) ?? 'null')
  : null;
let getScreens = (): Screen[] | null => screens;

if (import.meta.hot) {
  sessionStorage.removeItem(STORAGE_KEY);
  import.meta.hot.on('vite:beforeFullReload', () =>
    sessionStorage.setItem(STORAGE_KEY, JSON.stringify(getScreens())),
  );
}

export const wasReloaded = (): boolean => screens !== null;
/** Reopens the screens from before the live reload. `getOpenScreens` is called before the next one. */
export function resumeScreens(
  getOpenScreens: () => Screen[],
  open: (id: number, data: unknown) => void,
): void {
  for (const [id, data] of screens ?? []) open(id, data);
  screens = null;
  getScreens = getOpenScreens;
}
