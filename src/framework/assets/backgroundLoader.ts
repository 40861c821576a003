// Prefetches files that the player will need soon, while no other file is loading. Most of them only fill the browser
// cache, and take no memory until they are used.

import { AssetManager } from './assetManager';
import { fetchBytes, MissingFileError } from './readAsset';

const CHECK_INTERVAL_MS = 50;
const RETRY_DELAY_MS = 5000;

let prefetchQueue = new Set<string>();
/** Images that are also decoded in advance. */
const priorityImages = new Set<string>();
let isEnabled = false;
let isRunning = false;

/** Whether the player wants to save data. Nothing is prefetched then. */
const isDataSaverOn = (): boolean =>
  (navigator as { connection?: { saveData?: boolean } }).connection?.saveData === true;

/** Returns false if the file must be prefetched later, because another file was requested or the network failed. */
async function prefetch(path: string): Promise<boolean> {
  const assets = AssetManager.instance;
  const controller = new AbortController();
  let isPreempted = false;
  const pollTimer = setInterval(() => {
    const { loadingPaths } = assets;
    isPreempted = loadingPaths.length > 0 && !loadingPaths.includes(path);
    if (isPreempted) controller.abort();
  }, CHECK_INTERVAL_MS);
  try {
    await fetchBytes(assets.resolveUrl(path), /* bypassCache */ false, controller);
    return true;
  } catch (error) {
    // Missing files are reported when they are needed.
    if (error instanceof MissingFileError) return true;
    if (isPreempted) return false;
  } finally {
    clearInterval(pollTimer);
  }
  // Moves the file to the end of the queue, because the next ones may succeed.
  prefetchQueue.delete(path);
  prefetchQueue.add(path);
  await new Promise((resolve) => setTimeout(resolve, RETRY_DELAY_MS));
  return false;
}

async function runQueue(): Promise<void> {
  if (isRunning) return;
  isRunning = true;
  const assets = AssetManager.instance;
  while (isEnabled && prefetchQueue.size > 0 && !isDataSaverOn()) {
    const [path] = prefetchQueue;
    if (assets.isLoading) await new Promise((resolve) => setTimeout(resolve, CHECK_INTERVAL_MS));
    else if (assets.isAssetLoaded(path) || (await prefetch(path))) {
      prefetchQueue.delete(path);
      if (priorityImages.delete(path)) assets.loadAsset(path, () => {});
    }
  }
  isRunning = false;
}

export const ResBackgroundLoader = {
  get enable(): boolean {
    return isEnabled;
  },
  set enable(value: boolean) {
    isEnabled = value;
    void runQueue();
  },
  add(paths: string[]): void {
    for (const path of paths) prefetchQueue.add(path);
    void runQueue();
  },
  /** Prefetches files before all others. `images` are also decoded. */
  addFirst(images: string[], files: string[]): void {
    for (const path of images) priorityImages.add(path);
    prefetchQueue = new Set([...images, ...files, ...prefetchQueue]);
    void runQueue();
  },
};
