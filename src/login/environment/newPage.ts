// How an open page gets the newest rules, tables and pictures after an update. Browsers keep pages for minutes or days:
// the old one finds a newer server, and loads itself anew. `ZoneUtils.checkClientVersion` compares the versions.

import { getTimer } from '../../base/getTimer';
import { fetchOnce } from '../../framework/assets/readAsset';
import { NetEvent, NetManager } from '../../framework/net/netManager';
import { UrlUtils } from '../../framework/utils/urlUtils';
import { HostEnvironment } from '../../projectCore/starter/environment';
import { askToReload, type HostPanel } from './hostPanel';

const LOADED_FOR = 'page_loaded_for_';
const AGAIN_MS = 10_000;
/** Each load that brought the old page again makes the next one wait `AGAIN_MS` longer, up to so many times. */
const MOST_PAUSES = 30;
/** Time to read why the game goes. */
const READ_MS = 1500;

/** The version of the page that is waited for; empty while this one fits the server. */
let wanted = '';
/** Tells the player why he waits. */
let panel: HostPanel | null = null;

/** How often the page has been loaded to get this version: some web spaces hand out the old one for a while. */
function countLoads(version: string, more: number): number {
  try {
    const count = Number(sessionStorage.getItem(LOADED_FOR + version)) + more;
    sessionStorage.setItem(LOADED_FOR + version, String(count));
    return count;
  } catch {
    return 1;
  }
}

/** The page as its web space has it now. The browser then keeps this one instead of an older one. */
const readPage = async (): Promise<string> => new TextDecoder().decode(await fetchOnce(location.href, true));

async function look(version: string, loadAt: number): Promise<void> {
  if (version !== wanted) return;
  // This window covers the button that connects again. The page does it unasked: the next server may fit.
  NetManager.instance.enableReconnect = true;
  const canLoad = getTimer() >= loadAt && (await readPage().catch(() => '')).includes(version);
  if (version !== wanted) return;
  if (canLoad) {
    countLoads(version, 1);
    UrlUtils.refresh();
  } else setTimeout(look, AGAIN_MS, version, loadAt);
}

/** Loads the page that has the server's version as soon as it can be had, unless the server comes back to this one. */
export function awaitPage(
  version: string,
  fits: Promise<void>,
  why = '新版本马上就好，\n请稍等片刻。',
): void {
  if (version === wanted) return;
  wanted = version;
  const pause = AGAIN_MS * Math.min(countLoads(version, 0), MOST_PAUSES);
  setTimeout(look, READ_MS, version, getTimer() + pause);
  if (panel) {
    panel.setText(why);
    return;
  }
  panel = askToReload('游戏更新中', why);
  void fits.then(() => {
    wanted = '';
    panel?.close();
    panel = null;
  });
}

const CHECK_MS = 1000;
/** Some web spaces hand out the old and the new page in turns: each load for a build puts off the next one so long. */
const BUILD_PAUSE_MS = 60_000;
const BUILD = 'build';

/**
 * An update that leaves the rules alone still moves pictures in their files. It ends the connection: with each new one
 * the page looks whether it is still that of today, and begins anew as soon as no battle goes on.
 */
export function followBuild(): void {
  const own = HostEnvironment.getVar('buildVersion');
  // `npm run dev` reloads its pages itself.
  if (!own) return;
  const [visit] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
  // A page that came from the browser's cache may be old from the start.
  let isNewest = visit?.transferSize > 0;
  let isFirstConnection = true;
  NetManager.instance.on(NetEvent.CONNECTED, () => {
    isNewest &&= isFirstConnection;
    isFirstConnection = false;
  });
  const mayLoad = (): boolean =>
    NetManager.instance.connected &&
    !HostEnvironment.callFunc('funcIsFighting') &&
    !document.querySelector('.host-panel') &&
    // The player writes something, or is in a window of the platform.
    !document.activeElement?.matches('input, textarea, iframe') &&
    getTimer() >= countLoads(BUILD, 0) * BUILD_PAUSE_MS;
  const look = async (): Promise<void> => {
    let pause = CHECK_MS;
    if (!isNewest && mayLoad()) {
      const page = await readPage().catch(() => '');
      const build = /"buildVersion":"(\w+)"/.exec(page)?.[1];
      isNewest = build === own;
      if (!build) pause = AGAIN_MS;
      if (build && !isNewest) {
        countLoads(BUILD, 1);
        askToReload('游戏更新中', '正在载入新版本…', []);
        setTimeout(UrlUtils.refresh, READ_MS);
        return;
      }
    }
    setTimeout(look, pause);
  };
  void look();
}
