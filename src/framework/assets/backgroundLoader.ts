// Fetches what the player will need soon while nothing else is being loaded. Most of it only fills the browser's cache:
// memory is taken when the files are used.

import { AssetManager } from './assetManager';
import { fetchBytes, MissingFileError } from './readAsset';

const CHECK_MS = 50;
/** After a file that did not come; the next pause is longer. */
const RETRY_DELAY_MS = 3000;

let prefetchQueue = new Set<string>();
/** Pictures that are also made ready to be shown. */
const priorityImages = new Set<string>();
let enabled = false;
let running = false;
/** Files in a row that did not come. */
let failures = 0;

/** Players who save data get only what they ask for. */
const isSavingData = (): boolean =>
  (navigator as { connection?: { saveData?: boolean } }).connection?.saveData === true;

/** False when the file must be fetched later: the player waits for others, or the server was away. */
async function prefetch(path: string): Promise<boolean> {
  const assets = AssetManager.instance;
  const stop = new AbortController();
  let givesWay = false;
  const look = setInterval(() => {
    const { loadingPaths } = assets;
    givesWay = loadingPaths.length > 0 && !loadingPaths.includes(path);
    if (givesWay) stop.abort();
  }, CHECK_MS);
  try {
    await fetchBytes(assets.resolveUrl(path), false, stop);
    failures = 0;
    return true;
  } catch (error) {
    // Whoever needs a missing file later reports it.
    if (error instanceof MissingFileError) return true;
    if (givesWay) return false;
  } finally {
    clearInterval(look);
  }
  // The next files may come all the same.
  prefetchQueue.delete(path);
  prefetchQueue.add(path);
  await new Promise((next) => setTimeout(next, RETRY_DELAY_MS * ++failures));
  return false;
}

async function runQueue(): Promise<void> {
  if (running) return;
  running = true;
  const assets = AssetManager.instance;
  while (enabled && prefetchQueue.size > 0 && !isSavingData()) {
    const [path] = prefetchQueue;
    // Without a network every file would fail at once, and none be fetched later.
    if (assets.isLoading || navigator.onLine === false)
      await new Promise((next) => setTimeout(next, CHECK_MS));
    else if (assets.isAssetLoaded(path) || (await prefetch(path))) {
      prefetchQueue.delete(path);
      if (priorityImages.delete(path)) assets.loadAsset(path, () => {});
    }
  }
  running = false;
}

export const ResBackgroundLoader = {
  get enable(): boolean {
    return enabled;
  },
  set enable(value: boolean) {
    enabled = value;
    void runQueue();
  },
  add(paths: string[]): void {
    for (const path of paths) prefetchQueue.add(path);
    void runQueue();
  },
  /** Before all others: what the next press will most likely ask for. */
  addFirst(pictures: string[], files: string[]): void {
    for (const path of pictures) priorityImages.add(path);
    prefetchQueue = new Set([...pictures, ...files, ...prefetchQueue]);
    void runQueue();
  },
};
