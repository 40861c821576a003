// Reloads an open page after an update:
//
// | the page                               | reloads                                                        |
// | has another version than the server    | once the web host has that version; nobody can play until then |
// | has reconnected after a server restart | once the web host has a new build, and nothing would be lost   |

import { fetchBytes } from '../../framework/assets/readAsset';
import { NetEvent, NetManager } from '../../framework/net/netManager';
import { UrlUtils } from '../../framework/utils/urlUtils';
import { HostEnvironment } from '../../projectCore/starter/environment';
import { type PageDialog, showReloadDialog } from './pageDialog';

const CHECK_INTERVAL_MS = 5000;
/** Time to read the message before the page reloads. */
const MESSAGE_DURATION_MS = 1500;

/** Version that the server requires, while the page has another one. */
let requiredVersion: string | null = null;
/** Shown while `requiredVersion` is set. */
let dialog: PageDialog | null = null;
/** Whether the web host may have a new build that the server doesn't require, for example with new images. */
let mayHaveNewBuild = false;

const delay = (ms: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, ms));

/** Returns whether the player would lose nothing if the page reloaded now. */
const isIdle = (): boolean =>
  NetManager.instance.connected &&
  HostEnvironment.callFunc('funcIsFighting') !== true &&
  !document.querySelector('.page-dialog') &&
  !document.activeElement?.matches('input, textarea, iframe');

/** Returns true if `page`, the latest copy on the web host, should be loaded now. Updates `mayHaveNewBuild`. */
function checkForUpdate(page: string): boolean {
  if (requiredVersion) return page.includes(requiredVersion);
  const build = /"buildVersion":"(\w+)"/.exec(page)?.[1];
  if (!build) return false;
  // Stops the requests if the page has the latest build.
  mayHaveNewBuild = build !== HostEnvironment.getVar('buildVersion');
  // A battle may have started during the request.
  return mayHaveNewBuild && isIdle();
}

async function pollForUpdate(): Promise<void> {
  for (;;) {
    await delay(CHECK_INTERVAL_MS);
    // A required version is loaded as soon as it is available, a new build only while the player is idle.
    // `enableReconnect` replaces the reconnect button, which the dialog covers.
    if (requiredVersion) NetManager.instance.enableReconnect = true;
    else if (!mayHaveNewBuild || !isIdle()) continue;
    // Also replaces older copies in the browser cache.
    const page = await fetchBytes(location.href, { bypassCache: true }).catch(() => new Uint8Array());
    if (!checkForUpdate(new TextDecoder().decode(page))) continue;
    if (!dialog) showReloadDialog('游戏更新中', '正在载入新版本…', []);
    await delay(MESSAGE_DURATION_MS);
    return UrlUtils.refresh();
  }
}

/** Reloads the page as soon as the server's version is available, unless `versionMatched` resolves first. */
export function reloadForVersion(
  version: string,
  versionMatched: Promise<void>,
  message = '新版本马上就好，\n请稍等片刻。',
): void {
  requiredVersion = version;
  // Later calls pass the same `versionMatched`, which already closes the dialog.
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
    NetManager.instance.on(NetEvent.DISCONNECTED, () => {
      mayHaveNewBuild = true;
    });
  }
  void pollForUpdate();
}
