// Browsers keep pages for minutes or days: after an update the old one finds a newer server.

import { getTimer } from '../../base/getTimer';
import { NetManager } from '../../framework/net/netManager';
import { UrlUtils } from '../../framework/utils/urlUtils';
import { askToReload, type HostPanel } from './hostPanel';

const LOADED_FOR = 'page_loaded_for';
const AGAIN_MS = 10_000;
/** Each load in vain adds one before the next. */
const MOST_PAUSES = 30;
/** Time to read why the game goes. */
const READ_MS = 1500;

let wanted = '';
let panel: HostPanel | null = null;

/** Pages that were loaded for this version, and were old again: some web spaces keep both for a while. */
function countLoads(more: number): number {
  try {
    const [version, loads] = (sessionStorage.getItem(LOADED_FOR) ?? '').split(' ');
    const count = (version === wanted ? Number(loads) : 0) + more;
    sessionStorage.setItem(LOADED_FOR, `${wanted} ${count}`);
    return count;
  } catch {
    return 1;
  }
}

/** Also puts the new page in the place of the old one wherever that is kept. */
async function isThere(version: string): Promise<boolean> {
  const page = await fetch(location.href, { cache: 'reload' });
  return (await page.text()).includes(version);
}

async function look(version: string, loadAt: number): Promise<void> {
  if (version !== wanted) return;
  // Below this window nobody can press what asks for a new connection, and the next server may fit.
  NetManager.instance.enableReconnect = true;
  const canLoad = getTimer() >= loadAt && (await isThere(version).catch(() => false));
  if (version !== wanted) return;
  if (canLoad) {
    countLoads(1);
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
  const pause = AGAIN_MS * Math.min(countLoads(0), MOST_PAUSES);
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
