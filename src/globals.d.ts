/** False in builds for a publishing platform, which exclude the simulated one and the test handle. */
declare const SIMULATES_PLATFORM: boolean;

// The page defines these before any file of the game has loaded. They are undefined in tests under Node.

/** Reloads the page as soon as the server has it and its code. Defined in `src/page/codeRecovery.ts`. */
declare var reloadPage: (codeCache?: RequestCache) => Promise<void>;
/** Replaces the game with a text; by default, that the browser is too old. Defined in `index.html`. */
declare var showMessage: ((text?: string) => void) | undefined;

/** Value of `performance.now()` when data of any file last arrived. Use `getMsSinceDataReceived` of `fetchFile.ts`. */
declare var lastArrivalAt: number | undefined;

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
