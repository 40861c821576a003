import { MAX_IDLE_SCRIPT_CHECKS, startIdleTimeout } from '../../page/fetchFile';

/** Runs an `import()`. Reloads the page if the code is lost. Throws if the browser can't run it. */
export async function importCode<T>(load: () => Promise<T>): Promise<T> {
  // With live reload, the page shows errors, and the next change reloads it.
  if (import.meta.hot) return load();
  // Imports have no timeout of their own.
  const timeout = startIdleTimeout(MAX_IDLE_SCRIPT_CHECKS, reloadPage);
  let firstError: unknown;
  try {
    return await load().catch((error) => {
      // Chromium fails once if it couldn't preload the code.
      firstError = error;
      return load();
    });
  } catch (error) {
    // Browsers throw the same object again if the code itself fails, but a new one if an export is missing.
    if (error === firstError || error instanceof SyntaxError) throw error;
    void reloadPage();
    return new Promise(() => {});
  } finally {
    timeout.clear();
  }
}
