/** False in builds for a publishing platform: the development host and the test handle are left out of them. */
declare const LOCAL_HOST: boolean;

// The page itself has these before any file of the game is here: src/page/inline.ts. Tests in Node are without.
declare var awaitCode: ((isHere: () => boolean, files: string) => void) | undefined;
declare var loadAnew: () => void;
/** Stands at the end of `index.html`. */
declare var tell: ((text: string) => void) | undefined;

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
