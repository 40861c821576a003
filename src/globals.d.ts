/** False in builds for a publishing platform, which exclude the simulated one and the test handle. */
declare const SIMULATES_PLATFORM: boolean;

// The page defines these before any file of the game has loaded. They are undefined in tests under Node.

/**
 * Code that must have arrived before the page reloads: only the first script, which was lost; all scripts, so that a slow
 * one needn't load within the time limits of the start; or new copies of all, because cached ones may be corrupt.
 */
type NeededCode = 'first' | 'all' | 'intact';
/** Reloads the page as soon as the server has it and the needed code. Defined in `src/page/codeRecovery.ts`. */
declare var reloadPage: (neededCode?: NeededCode) => Promise<void>;
/** Replaces the game with a text; by default, that the browser is too old. Defined in `index.html`. */
declare var showMessage: ((text?: string) => void) | undefined;

/** Value of `performance.now()` when data of any file last arrived. Use `getMsSinceDataReceived` of `fetchFile.ts`. */
declare var lastArrivalAt: number | undefined;

/**
 * Files that the page has loaded before the game needs them, by absolute URL. Undefined at the first visit, and after the
 * game has started. Use `takePreloadedFile` of `fetchFile.ts`.
 */
declare var preloadedFiles: Map<string, Promise<import('./page/fetchFile').FetchedFile>> | undefined;

interface ImportMetaEnv {
  readonly [name: `VITE_${string}`]: string | undefined;
}
interface ImportMeta {
  readonly env: ImportMetaEnv;
  /** Only defined with live reload. */
  readonly hot?: { on(event: string, handler: () => void): void };
}

/** URL of a script that is built separately. */
declare module '*?worker&url' {
  const url: string;
  export default url;
}
