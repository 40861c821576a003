// Reloads an open page after an update. Browsers and web hosts may serve the previous page for a while:
//
// | the page                                        | reloads                                                        |
// | has another version than the server requires    | once the web host has that version; nobody can play until then |
// | came from the browser cache, or has reconnected | once the web host has a new build, and nothing would be lost   |
// | was reloaded, and is still the previous one     | after a delay that grows with each reload                      |

import { getTimer } from '../../base/getTimer';
import { fetchBytes } from '../../framework/assets/readAsset';
import { NetEvent, NetManager } from '../../framework/net/netManager';
import { UrlUtils } from '../../framework/utils/urlUtils';
import { getSessionValue, setSessionValue } from '../../page/sessionValues';
import { HostEnvironment } from '../../projectCore/starter/environment';
import { type PageDialog, showReloadDialog } from './pageDialog';

const CHECK_INTERVAL_MS = 1000;
/** Minimum time between two requests for the page. */
const REQUEST_INTERVAL_MS = 10_000;
/** Time from the start of the page to a reload, multiplied by the number of earlier reloads for the same version. */
const REQUIRED_DELAY_MS = 10_000;
const BUILD_DELAY_MS = 60_000;
const MAX_BACKOFF_FACTOR = 30;
/** Time to read the message before the page reloads. */
const MESSAGE_DURATION_MS = 1500;

/** Version that the server requires, while the page has another one. */
let requiredVersion: string | null = null;
/** Shown while `requiredVersion` is set. */
let dialog: PageDialog | null = null;
/** Whether the web host may have a new build that the server doesn't require, for example with new images. */
let mayHaveNewBuild = false;
let nextRequestAt = 0;

const delay = (ms: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, ms));
const isFighting = (): boolean => HostEnvironment.callFunc('funcIsFighting') === true;
/** Key for the number of reloads. */
const getReloadCountKey = (): string => `reloads for ${requiredVersion ?? 'build'}`;

/** Returns whether the page may reload now. An optional update waits until the player would lose nothing. */
function canReload(): boolean {
  const reloadCount = Math.min(Number(getSessionValue(getReloadCountKey())), MAX_BACKOFF_FACTOR);
  // `getTimer` returns the time since the page was loaded, so that each reload delays the next one further.
  if (requiredVersion) return getTimer() >= reloadCount * REQUIRED_DELAY_MS;
  return (
    mayHaveNewBuild &&
    getTimer() >= reloadCount * BUILD_DELAY_MS &&
    NetManager.instance.connected &&
    !isFighting() &&
    !document.querySelector('.page-dialog') &&
    !document.activeElement?.matches('input, textarea, iframe')
  );
}

/**
 * Returns whether `page`, the latest copy on the web host, is the one to load. Without a required version, also updates
 * `mayHaveNewBuild`.
 */
function checkForNewBuild(page: string): boolean {
  if (requiredVersion) return page.includes(requiredVersion);
  const build = /"buildVersion":"(\w+)"/.exec(page)?.[1];
  if (build) mayHaveNewBuild = build !== HostEnvironment.getVar('buildVersion');
  return build !== undefined && mayHaveNewBuild;
}

/** Returns true if the page is being reloaded. */
async function tryReload(): Promise<boolean> {
  // Also replaces older copies in the browser cache.
  const page = await fetchBytes(location.href, true).catch(() => new Uint8Array());
  // A battle may have started meanwhile, or the server's version may match again.
  if (!checkForNewBuild(new TextDecoder().decode(page)) || !canReload()) return false;
  const version = requiredVersion;
  const message = dialog ?? showReloadDialog('游戏更新中', '正在载入新版本…', []);
  await delay(MESSAGE_DURATION_MS);
  if (version !== requiredVersion || (!version && isFighting())) {
    if (message !== dialog) message.close();
    return false;
  }
  const key = getReloadCountKey();
  setSessionValue(key, Number(getSessionValue(key)) + 1);
  UrlUtils.refresh();
  return true;
}

async function pollForUpdate(): Promise<void> {
  for (;;) {
    // Reconnects automatically, because the reload panel covers the button for it.
    if (requiredVersion) NetManager.instance.enableReconnect = true;
    if (getTimer() >= nextRequestAt && canReload()) {
      nextRequestAt = getTimer() + REQUEST_INTERVAL_MS;
      if (await tryReload()) return;
    }
    await delay(CHECK_INTERVAL_MS);
  }
}

/** Reloads the page as soon as the server's version is available, unless `versionMatched` resolves first. */
export function reloadForVersion(
  version: string,
  versionMatched: Promise<void>,
  message = '新版本马上就好，\n请稍等片刻。',
): void {
  if (version === requiredVersion) return;
  requiredVersion = version;
  nextRequestAt = 0;
  // `versionMatched` is still the promise of the first call: see `ZoneUtils.checkClientVersion`.
  if (dialog) return dialog.setText(message);
  dialog = showReloadDialog('游戏更新中', message);
  void versionMatched.then(() => {
    requiredVersion = null;
    dialog?.close();
    dialog = null;
  });
}

export function watchForUpdates(): void {
  // `npm run dev` reloads its pages itself.
  if (HostEnvironment.getVar('buildVersion')) {
    const [navigation] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
    // Pages from the browser cache may be outdated from the start, others after the server was restarted.
    mayHaveNewBuild = !(navigation?.transferSize > 0);
    NetManager.instance.on(NetEvent.DISCONNECTED, () => void (mayHaveNewBuild = true));
  }
  // The network or the player is back.
  for (const type of ['online', 'visibilitychange']) addEventListener(type, () => (nextRequestAt = 0));
  void pollForUpdate();
}
