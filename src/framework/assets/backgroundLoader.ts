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

const delay = (ms: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, ms));

/** 'preempted' if a file that is needed now was requested in the meantime. */
type PrefetchResult = 'finished' | 'preempted' | 'failed';

async function prefetch(path: string): Promise<PrefetchResult> {
  const assets = AssetManager.instance;
  const controller = new AbortController();
  let isPreempted = false;
  const pollTimer = setInterval(() => {
    const { loadingPaths } = assets;
    isPreempted = loadingPaths.length > 0 && !loadingPaths.includes(path);
    if (isPreempted) controller.abort();
  }, CHECK_INTERVAL_MS);
  try {
    await fetchBytes(assets.resolveUrl(path), { controller });
    return 'finished';
  } catch (error) {
    // Missing files are reported when they are needed.
    if (error instanceof MissingFileError) return 'finished';
    return isPreempted ? 'preempted' : 'failed';
  } finally {
    clearInterval(pollTimer);
  }
}

async function runQueue(): Promise<void> {
  if (isRunning) return;
  isRunning = true;
  const assets = AssetManager.instance;
  while (isEnabled && prefetchQueue.size > 0 && !isDataSaverOn()) {
    if (assets.isLoading) {
      await delay(CHECK_INTERVAL_MS);
      continue;
    }
    const [path] = prefetchQueue;
    const result = assets.isAssetLoaded(path) ? 'finished' : await prefetch(path);
    if (result === 'preempted') continue;
    prefetchQueue.delete(path);
    if (result === 'failed') {
      // Retry it after all others, because they may succeed.
      prefetchQueue.add(path);
      await delay(RETRY_DELAY_MS);
      continue;
    }
    const needsDecoding = priorityImages.delete(path);
    if (needsDecoding) assets.loadAsset(path, () => {});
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
