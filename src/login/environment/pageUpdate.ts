// Reloads an open page after an update. Browsers and web hosts may serve the previous page for a while:
//
// | the page                                | reloads                                                         |
// | doesn't match the server's version      | once the web host has that version; nobody can play until then  |
// | matches, but may be from an older build | once the web host has a new build, and nothing would be lost    |
// | was reloaded, and is still the previous | after a delay that grows with each reload                       |

import { getTimer } from '../../base/getTimer';
import { fetchBytes } from '../../framework/assets/readAsset';
import { NetEvent, NetManager } from '../../framework/net/netManager';
import { UrlUtils } from '../../framework/utils/urlUtils';
import { HostEnvironment } from '../../projectCore/starter/environment';
import { type HostPanel, showReloadPanel } from './hostPanel';

const RELOAD_COUNT_KEY = 'page_loaded_for_';
const MAX_BACKOFF_FACTOR = 30;
const CHECK_MS = 1000;
const RETRY_DELAY_MS = 10_000;
/** Time to read the message before the page reloads. */
const MESSAGE_MS = 1500;

interface Update {
  /** Key for the number of reloads. */
  version: string;
  /** Delay before a reload, multiplied by the number of earlier reloads for this version. */
  delayMs: number;
  canReload(): boolean;
  /** Returns whether `page`, the latest copy on the web host, contains the update. */
  isIn(page: string): boolean;
}

const isFighting = (): boolean => HostEnvironment.callFunc('funcIsFighting') === true;

let mayBeOutdated = false;
/** A build that the server doesn't require. It may have new images, for example. */
const newBuild: Update = {
  version: 'build',
  delayMs: 60_000,
  canReload: () =>
    mayBeOutdated &&
    NetManager.instance.connected &&
    !isFighting() &&
    !document.querySelector('.host-panel') &&
    !document.activeElement?.matches('input, textarea, iframe'),
  isIn(page) {
    const build = /"buildVersion":"(\w+)"/.exec(page)?.[1];
    if (build) mayBeOutdated = build !== HostEnvironment.getVar('buildVersion');
    return build !== undefined && mayBeOutdated;
  },
};
const requiredVersion = (version: string): Update => ({
  version,
  delayMs: 10_000,
  canReload: () => true,
  isIn: (page) => page.includes(version),
});

let update = newBuild;
/** Shown while the server requires another version. */
let panel: HostPanel | null = null;
let wake = (): void => {};

function countReloads({ version }: Update, added = 0): number {
  try {
    const count = Number(sessionStorage.getItem(RELOAD_COUNT_KEY + version)) + added;
    if (added) sessionStorage.setItem(RELOAD_COUNT_KEY + version, String(count));
    return count;
  } catch {
    return 1;
  }
}
const isDue = (next: Update): boolean =>
  next === update &&
  next.canReload() &&
  getTimer() >= Math.min(countReloads(next), MAX_BACKOFF_FACTOR) * next.delayMs;

async function tryReload(next: Update): Promise<boolean> {
  // Also replaces older copies in the browser cache.
  const page = await fetchBytes(location.href, true).catch(() => new Uint8Array());
  // A battle may have started meanwhile, or the server's version may match again.
  if (!next.isIn(new TextDecoder().decode(page)) || !isDue(next)) return false;
  const message = panel ?? showReloadPanel('游戏更新中', '正在载入新版本…', []);
  await new Promise((resolve) => setTimeout(resolve, MESSAGE_MS));
  const canReload = next === update && (next !== newBuild || !isFighting());
  if (canReload) {
    countReloads(next, 1);
    UrlUtils.refresh();
  } else if (message !== panel) message.close();
  return canReload;
}

async function pollForUpdate(): Promise<void> {
  for (;;) {
    const next = update;
    // The panel covers the button that reconnects.
    if (next !== newBuild) NetManager.instance.enableReconnect = true;
    const isChecked = isDue(next);
    if (isChecked && (await tryReload(next))) return;
    if (next !== update) continue;
    await new Promise<void>((resolve) => {
      wake = resolve;
      setTimeout(resolve, isChecked ? RETRY_DELAY_MS : CHECK_MS);
    });
  }
}

/** Reloads the page as soon as the server's version is available, unless `versionMatched` resolves first. */
export function reloadForVersion(
  version: string,
  versionMatched: Promise<void>,
  message = '新版本马上就好，\n请稍等片刻。',
): void {
  if (version === update.version) return;
  update = requiredVersion(version);
  wake();
  if (panel) return panel.setText(message);
  panel = showReloadPanel('游戏更新中', message);
  void versionMatched.then(() => {
    update = newBuild;
    panel?.close();
    panel = null;
  });
}

export function watchForUpdates(): void {
  // `npm run dev` reloads its pages itself.
  if (HostEnvironment.getVar('buildVersion')) {
    const [visit] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
    // Pages from the browser cache may be outdated from the start, others after a reconnect.
    mayBeOutdated = !(visit?.transferSize > 0);
    let isFirstConnection = true;
    NetManager.instance.on(NetEvent.CONNECTED, () => {
      mayBeOutdated ||= !isFirstConnection;
      isFirstConnection = false;
    });
  }
  // The network or the player is back.
  for (const type of ['online', 'visibilitychange']) addEventListener(type, () => wake());
  void pollForUpdate();
}
