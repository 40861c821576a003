// Fetches what the player will need soon while nothing else is being loaded. Most of it only fills the browser's cache:
// memory is taken when the files are used.

import { AssetManager } from './assetManager';
import { fetchOnce, MissingFile } from './readAsset';

const LOOK_MS = 50;
/** After a file that did not come; the next pause is longer. */
const RETRY_MS = 3000;

let waiting = new Set<string>();
/** Pictures that are also made ready to be shown. */
const soon = new Set<string>();
let enabled = false;
let running = false;
/** Files in a row that did not come. */
let failures = 0;

/** Players who save data get only what they ask for. */
const isSparing = (): boolean =>
  (navigator as { connection?: { saveData?: boolean } }).connection?.saveData === true;

/** False when the file must be fetched later: the player waits for others, or the server was away. */
async function fetchAhead(path: string): Promise<boolean> {
  const assets = AssetManager.instance;
  const stop = new AbortController();
  let givesWay = false;
  const look = setInterval(() => {
    const { arriving } = assets;
    givesWay = arriving.length > 0 && !arriving.includes(path);
    if (givesWay) stop.abort();
  }, LOOK_MS);
  try {
    await fetchOnce(assets.addressOf(path), false, stop);
    failures = 0;
    return true;
  } catch (error) {
    // Whoever needs a missing file later reports it.
    if (error instanceof MissingFile) return true;
    if (givesWay) return false;
  } finally {
    clearInterval(look);
  }
  // The next files may come all the same.
  waiting.delete(path);
  waiting.add(path);
  await new Promise((next) => setTimeout(next, RETRY_MS * ++failures));
  return false;
}

async function run(): Promise<void> {
  if (running) return;
  running = true;
  const assets = AssetManager.instance;
  while (enabled && waiting.size > 0 && !isSparing()) {
    const [path] = waiting;
    // Without a network every file would fail at once, and none be fetched later.
    if (assets.isLoading || navigator.onLine === false)
      await new Promise((next) => setTimeout(next, LOOK_MS));
    else if (assets.isAssetLoaded(path) || (await fetchAhead(path))) {
      waiting.delete(path);
      if (soon.delete(path)) assets.loadAsset(path, () => {});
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
    void run();
  },
  add(paths: string[]): void {
    for (const path of paths) waiting.add(path);
    void run();
  },
  /** Before all others: what the next press will most likely ask for. */
  addFirst(pictures: string[], files: string[]): void {
    for (const path of pictures) soon.add(path);
    waiting = new Set([...pictures, ...files, ...waiting]);
    void run();
  },
};
