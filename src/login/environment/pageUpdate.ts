// How an open page gets the newest rules, tables and pictures after an update. Browsers keep pages for minutes or days:
// the old one finds a newer server, and loads itself anew. `ZoneUtils.checkClientVersion` compares the versions.

import { getTimer } from '../../base/getTimer';
import { fetchBytes } from '../../framework/assets/readAsset';
import { NetEvent, NetManager } from '../../framework/net/netManager';
import { UrlUtils } from '../../framework/utils/urlUtils';
import { HostEnvironment } from '../../projectCore/starter/environment';
import { type HostPanel, showReloadPanel } from './hostPanel';

const RELOAD_COUNT_KEY = 'page_loaded_for_';
/** In place of a version, when this page fits the server but may be older than that of its web space. */
const ANY_NEW_BUILD = 'build';
/**
 * Some web spaces hand out the old page for a while, or the old and the new one in turns: each load puts off the next
 * one so much longer, up to so many times. Who can play on meanwhile has more time.
 */
const RELOAD_DELAY_MS = 10_000;
const BUILD_RELOAD_DELAY_MS = 60_000;
const MAX_BACKOFF_FACTOR = 30;
const CHECK_MS = 1000;
/** Time to read why the game goes. */
const MESSAGE_MS = 1500;

/** The version of the page that is waited for; empty while this one fits the server. */
let targetVersion = '';
/** Tells the player why he waits. */
let panel: HostPanel | null = null;
let maybeOutdated = false;
/** The try that is under way, with the pause behind it. */
let round = new AbortController();

/** How often the page has been loaded to get this version. */
function countLoads(version: string, more: number): number {
  try {
    const count = Number(sessionStorage.getItem(RELOAD_COUNT_KEY + version)) + more;
    sessionStorage.setItem(RELOAD_COUNT_KEY + version, String(count));
    return count;
  } catch {
    return 1;
  }
}

const isFighting = (): boolean => HostEnvironment.callFunc('funcIsFighting') === true;
/** Who waits for a version has nothing to lose. Others keep their battle, and what they write here or in a window. */
function canReload(version: string): boolean {
  const pauses = Math.min(countLoads(version, 0), MAX_BACKOFF_FACTOR);
  if (
    version !== (targetVersion || ANY_NEW_BUILD) ||
    getTimer() < pauses * (targetVersion ? RELOAD_DELAY_MS : BUILD_RELOAD_DELAY_MS)
  )
    return false;
  return (
    targetVersion !== '' ||
    (maybeOutdated &&
      NetManager.instance.connected &&
      !isFighting() &&
      !document.querySelector('.host-panel') &&
      !document.activeElement?.matches('input, textarea, iframe'))
  );
}

/** Looks at the page as its web space has it now. The browser then keeps that one instead of an older one. */
async function checkPublished(version: string): Promise<boolean> {
  const data = await fetchBytes(location.href, true, round).catch(() => new Uint8Array());
  const page = new TextDecoder().decode(data);
  const build = /"buildVersion":"(\w+)"/.exec(page)?.[1];
  if (build) maybeOutdated = build !== HostEnvironment.getVar('buildVersion');
  return version === ANY_NEW_BUILD ? Boolean(build) && maybeOutdated : page.includes(version);
}

const sleep = (ms: number): Promise<unknown> =>
  new Promise((next) => {
    if (round.signal.aborted) next(null);
    round.signal.addEventListener('abort', next);
    setTimeout(next, ms);
  });

async function pollForUpdate(): Promise<void> {
  for (;;) {
    round = new AbortController();
    const version = targetVersion || ANY_NEW_BUILD;
    // The window covers the button that connects again. The page does it unasked: the next server may fit.
    if (targetVersion) NetManager.instance.enableReconnect = true;
    const looks = canReload(version);
    // Meanwhile a battle may have begun, or a server come back that fits.
    if (looks && (await checkPublished(version)) && canReload(version)) {
      const sign = panel ?? showReloadPanel('游戏更新中', '正在载入新版本…', []);
      await new Promise((next) => setTimeout(next, MESSAGE_MS));
      if (version === (targetVersion || ANY_NEW_BUILD) && (targetVersion || !isFighting())) {
        countLoads(version, 1);
        UrlUtils.refresh();
        return;
      }
      if (sign !== panel) sign.close();
    }
    await sleep(looks ? RELOAD_DELAY_MS : CHECK_MS);
  }
}

/** Loads the page that has the server's version as soon as it can be had, unless the server comes back to this one. */
export function reloadForVersion(
  version: string,
  fits: Promise<void>,
  why = '新版本马上就好，\n请稍等片刻。',
): void {
  if (version === targetVersion) return;
  targetVersion = version;
  round.abort();
  if (panel) {
    panel.setText(why);
    return;
  }
  panel = showReloadPanel('游戏更新中', why);
  void fits.then(() => {
    targetVersion = '';
    panel?.close();
    panel = null;
  });
}

/**
 * An update that leaves the rules alone still moves pictures in their files. It ends the connection: with each new one
 * the page looks whether it is still that of today, and begins anew as soon as no battle goes on.
 */
export function watchForUpdates(): void {
  // `npm run dev` reloads its pages itself.
  if (HostEnvironment.getVar('buildVersion')) {
    const [visit] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
    // A page that came from the browser's cache may be old from the start.
    maybeOutdated = !(visit?.transferSize > 0);
    let isFirstConnection = true;
    NetManager.instance.on(NetEvent.CONNECTED, () => {
      maybeOutdated ||= !isFirstConnection;
      isFirstConnection = false;
    });
  }
  // The line is back, or the player: nothing waits any longer.
  for (const type of ['online', 'visibilitychange']) addEventListener(type, () => round.abort());
  void pollForUpdate();
}
