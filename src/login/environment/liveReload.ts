// With live reload the game goes on where it was: in the lobby, with the screens that were open.

/** A screen's id, and what it was opened with. */
type Screen = [id: number, data?: unknown];
const KEY = 'live_reload';

/** What was open before the reload; null when the page was opened by hand. */
let screens: Screen[] | null = import.meta.hot ? JSON.parse(sessionStorage.getItem(KEY) ?? 'null') : null;
let listOpen = (): Screen[] | null => screens;

if (import.meta.hot) {
  sessionStorage.removeItem(KEY);
  import.meta.hot.on('vite:beforeFullReload', () => sessionStorage.setItem(KEY, JSON.stringify(listOpen())));
}

export const wasReloaded = (): boolean => screens !== null;
/** Opens what was open before. `list` tells the next reload what is open then. */
export function resumeScreens(list: () => Screen[], open: (id: number, data: unknown) => void): void {
  for (const [id, data] of screens ?? []) open(id, data);
  screens = null;
  listOpen = list;
}
