// What stands in the page itself and runs before any file of the game is here. Each line makes the page longer for
// everybody: only what can't wait belongs here.

import { ensureCodeLoaded, reloadPage, watchPageLoad } from './codeRecovery';
import { preloadInBatches } from './preload';

// For the game: src/globals.d.ts.
Object.assign(globalThis, { ensureCodeLoaded, reloadPage });

// With live reload nothing is loaded ahead, a fault has its own message, and the page comes anew with the next change.
if (!import.meta.hot) {
  preloadInBatches();
  watchPageLoad();
}
