/** False in builds for a publishing platform: the development host and the test handle are left out of them. */
declare const LOCAL_HOST: boolean;

// The page itself has these before any file of the game is here. Tests in Node are without.

/**
 * Looks after code that may never come: what isn't here after some seconds is fetched once more, and the page begins
 * anew. `files` selects the page's tags that name the code. Stands in `src/page/codeRecovery.ts`.
 */
declare var awaitCode: ((isHere: () => boolean, files: string) => void) | undefined;
/** Loads the page anew as soon as the server answers. Stands in `src/page/codeRecovery.ts`. */
declare var loadAnew: () => void;
/** Shows a text in the place of the game; without one, that the browser is too old. Stands in `index.html`. */
declare var tell: ((text?: string) => void) | undefined;

/** How often something has come of any file, whoever fetched it. `src/page/fetchFile.ts` judges the line by it. */
declare var arrivals: number | undefined;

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
