// Fetches what the player will need soon while nothing else is being loaded. It only fills the browser's cache:
// memory is taken when the files are used.

import { AssetManager } from './assetManager';
import { fetchFile } from './readAsset';

const PAUSE_MS = 300;

const waiting = new Set<string>();
let enabled = false;
let running = false;

async function run(): Promise<void> {
  if (running) return;
  running = true;
  const assets = AssetManager.instance;
  while (enabled && waiting.size > 0) {
    if (assets.isLoading) {
      await new Promise((next) => setTimeout(next, PAUSE_MS));
      continue;
    }
    const [path] = waiting;
    waiting.delete(path);
    if (assets.isAssetLoaded(path)) continue;
    // Whoever needs a missing file later reports it.
    await fetchFile(assets.addressOf(path))
      .then((response) => response.arrayBuffer())
      .catch(() => {});
  }
  running = false;
}

export const ResBackgroundLoader = {
  get enable(): boolean {
    return enabled;
  },
  set enable(value: boolean) {
    enabled = value;
    void run();
  },
  add(paths: string[]): void {
    for (const path of paths) waiting.add(path);
    void run();
  },
};
