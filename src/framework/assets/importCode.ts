import { fetchPageWithCode } from '../../page/fetchFile';

const RETRY_DELAY_MS = 3000;
/** Chromium fails once for each script that it couldn't preload, including those that the code imports. */
const MAX_ATTEMPTS = 5;

/**
 * Runs an `import()`. If the code is lost, fetches it and imports it again. If that fails, too, reloads the page, or never
 * resolves if `isRequired` is false. Throws if the browser can't run the code.
 */
export async function importCode<T>(load: () => Promise<T>, isRequired = true): Promise<T> {
  let lastError: unknown;
  for (let attempt = 0; attempt < MAX_ATTEMPTS; attempt++) {
    try {
      return await load();
    } catch (error) {
      // Browsers throw the same object again if the code itself fails. With live reload, the page shows such errors.
      if (error === lastError || import.meta.hot) throw error;
      lastError = error;
      const isCorrupt = error instanceof SyntaxError;
      // All scripts, because the error doesn't say which one is lost. Safari requests it only after it was fetched.
      while (!(await fetchPageWithCode(/* bypassCache */ isCorrupt)))
        await new Promise((resolve) => setTimeout(resolve, RETRY_DELAY_MS));
    }
  }
  // Firefox never requests a lost script again, and an update may have deleted it.
  if (isRequired) void reloadPage();
  return new Promise(() => {});
}
