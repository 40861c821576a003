// Inline script of the page, which runs before any file of the game has loaded. It makes the page longer for everyone,
// so it only contains what can't wait.

import { reloadPage, retryStart, watchPageLoad } from './codeRecovery';
import { preloadInBatches } from './preload';

// Used by the game and by `index.html`: see `src/globals.d.ts`.
Object.assign(globalThis, { reloadPage, retryStart });

// With live reload nothing is preloaded, errors have their own messages, and the next change reloads the page.
if (!import.meta.hot) {
  preloadInBatches();
  watchPageLoad();
}
