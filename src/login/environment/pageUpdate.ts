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

let currentUpdate = newBuild;
/** Shown while the server requires another version. */
let panel: HostPanel | null = null;
let wake = (): void => {};

function getReloadCount({ version }: Update): number {
  try {
    return Number(sessionStorage.getItem(RELOAD_COUNT_KEY + version));
  } catch {
    // Without storage, every reload has to wait, because the page could reload in a loop.
    return 1;
  }
}
function recordReload(update: Update): void {
  try {
    sessionStorage.setItem(RELOAD_COUNT_KEY + update.version, String(getReloadCount(update) + 1));
  } catch {
    // The browser blocks the storage.
  }
}
/** Returns whether the page may reload now for `update`, which may have been replaced since its check began. */
const isDue = (update: Update): boolean =>
  update === currentUpdate &&
  update.canReload() &&
  getTimer() >= Math.min(getReloadCount(update), MAX_BACKOFF_FACTOR) * update.delayMs;

async function tryReload(checkedUpdate: Update): Promise<boolean> {
  // Also replaces older copies in the browser cache.
  const page = await fetchBytes(location.href, true).catch(() => new Uint8Array());
  // A battle may have started meanwhile, or the server's version may match again.
  if (!checkedUpdate.isIn(new TextDecoder().decode(page)) || !isDue(checkedUpdate)) return false;
  const message = panel ?? showReloadPanel('游戏更新中', '正在载入新版本…', []);
  await new Promise((resolve) => setTimeout(resolve, MESSAGE_MS));
  // Only versions that the server requires interrupt a battle.
  const isStillDue = checkedUpdate === currentUpdate && (checkedUpdate !== newBuild || !isFighting());
  if (isStillDue) {
    recordReload(checkedUpdate);
    UrlUtils.refresh();
  } else if (message !== panel) message.close();
  return isStillDue;
}

async function pollForUpdate(): Promise<void> {
  for (;;) {
    const checkedUpdate = currentUpdate;
    // Reconnects automatically, because the reload panel covers the button for it.
    if (checkedUpdate !== newBuild) NetManager.instance.enableReconnect = true;
    const isChecked = isDue(checkedUpdate);
    if (isChecked && (await tryReload(checkedUpdate))) return;
    if (checkedUpdate !== currentUpdate) continue;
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
  if (version === currentUpdate.version) return;
  currentUpdate = requiredVersion(version);
  wake();
  if (panel) return panel.setText(message);
  panel = showReloadPanel('游戏更新中', message);
  void versionMatched.then(() => {
    currentUpdate = newBuild;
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
