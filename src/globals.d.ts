/** False in builds for a publishing platform: the development host and the test handle are left out of them. */
declare const LOCAL_HOST: boolean;

// The page itself has these before any file of the game is here. Tests in Node are without.

/** Recovers lost or corrupt code that the page needs to continue. Defined in `src/page/codeRecovery.ts`. */
declare var ensureCodeLoaded: ((code: Promise<unknown>, selector: string) => Promise<void>) | undefined;
/** Reloads the page as soon as the server answers. Defined in `src/page/codeRecovery.ts`. */
declare var reloadPage: () => Promise<void>;
/** Replaces the game with a text; by default, that the browser is too old. Defined in `index.html`. */
declare var showMessage: ((text?: string) => void) | undefined;

/** Value of `performance.now()` when data of any file last arrived. Use `getIdleMs` of `src/page/fetchFile.ts`. */
declare var lastArrivalAt: number | undefined;

interface ImportMetaEnv {
  readonly [name: `VITE_${string}`]: string | undefined;
}
interface ImportMeta {
  readonly env: ImportMetaEnv;
  /** Only with live reload. */
  readonly hot?: { on(event: string, handler: () => void): void };
}

/** The address of a script that is built on its own. */
declare module '*?worker&url' {
  const url: string;
  export default url;
}
