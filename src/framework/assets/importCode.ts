import { decodeText, fetchBytes, MissingFileError } from './readAsset';

const RETRY_DELAY_MS = 3000;

/** Returns true if the host has a new page, which doesn't use the script. */
const isReplaced = (url: string): Promise<boolean> =>
  fetchBytes(location.href, /* bypassCache */ true).then(
    (page) => !decodeText(page).includes(url.slice(url.lastIndexOf('/') + 1)),
    () => false,
  );

/** Replaces the copy in the browser cache as soon as the server has the script. Gives up if an update has deleted it. */
async function refetchUntilLoaded(url: string): Promise<void> {
  try {
    await fetchBytes(url, /* bypassCache */ true);
  } catch (error) {
    if (error instanceof MissingFileError && (await isReplaced(url))) return;
    await new Promise((resolve) => setTimeout(resolve, RETRY_DELAY_MS));
    await refetchUntilLoaded(url);
  }
}

/**
 * Runs an `import()`. If the code is lost, fetches it and imports it again. If that fails, too, reloads the page, or never
 * resolves if `isRequired` is false. Throws if the browser can't run the code.
 */
export async function importCode<T>(load: () => Promise<T>, isRequired = true): Promise<T> {
  try {
    return await load();
  } catch (error) {
    // Fetches all scripts, because the error doesn't say which one is lost. The cached copy may be corrupt, and Safari
    // requests a lost script only after it was fetched.
    const roots = [document, ...[...document.querySelectorAll('template')].map(({ content }) => content)];
    const links = roots.flatMap((root) => [...root.querySelectorAll<HTMLLinkElement>('link[as=script]')]);
    const urls = new Set(links.map(({ href }) => href));
    // With live reload, the page preloads nothing, and shows the error in the code.
    if (urls.size === 0) throw error;
    await Promise.all([...urls].map(refetchUntilLoaded));
    // Chromium fails once for each script that it couldn't preload, including those that the code imports.
    for (const _ of urls) {
      try {
        return await load();
      } catch (newError) {
        // Browsers throw the same object again if the code itself fails.
        if (newError === error) throw error;
      }
    }
    // Firefox never requests a lost script again.
    if (isRequired) void reloadPage();
    return new Promise(() => {});
  }
}
