// Reloads the page if the first script or the style sheet is lost. Needs no other file. `importCode` recovers all other
// code.

import { fetchPageWithCode, markDataReceived } from './fetchFile';

/**
 * If the first script hasn't run by then, the connection is probably dead. The slowest ones need up to a minute, and a
 * reload would make them start over.
 */
const START_TIMEOUT_MS = 60_000;
const RETRY_DELAY_MS = 3000;

/** Tells the player about the problem, and resolves after `RETRY_DELAY_MS`. */
function waitForRetry(): Promise<void> {
  // The dialog about an update would hide the message.
  document.querySelector('.page-backdrop')?.remove();
  globalThis.showMessage?.('网络不稳定，正在重新加载…');
  return new Promise((resolve) => setTimeout(resolve, RETRY_DELAY_MS));
}

let isReloading = false;

/**
 * Reloads the page once the server has it and its code. Browsers would replace an unreachable page with an error page,
 * and Safari requests a lost script only after a `fetch`, even on a new page.
 */
export async function reloadPage(isCodeLost = false): Promise<void> {
  if (isReloading) return;
  isReloading = true;
  globalThis.showMessage?.('正在重新加载…');
  // Limits the pace of reloads if the browser rejects the code.
  if (isCodeLost) await waitForRetry();
  for (;;) {
    // Cancels requests that may be lost. Others for the same file would wait for them.
    stop();
    if (await fetchPageWithCode()) break;
    await waitForRetry();
  }
  location.reload();
}

export function watchPageLoad(): void {
  /** Whether the first script has run, or a message says why it couldn't. */
  const isStartDecided = (): boolean =>
    'LoginEntry' in globalThis || document.querySelector('.has-message, .page-dialog') !== null;
  const onTagError = ({ target }: Event): void => {
    const { type, rel } = target as HTMLScriptElement & HTMLLinkElement;
    if (type === 'module' || rel === 'stylesheet') void reloadPage(/* isCodeLost */ true);
  };
  addEventListener('error', onTagError, true);
  document.addEventListener('load', markDataReceived, true);
  addEventListener('load', () => {
    if (isReloading || isStartDecided()) return;
    globalThis.showMessage?.(
      '游戏没能启动，请重新打开页面。\n如果还是不行，请更新系统，或换一个浏览器打开。',
    );
    // The copy in the browser cache may be corrupt.
    void fetchPageWithCode(/* bypassCache */ true);
  });
  setTimeout(() => isStartDecided() || reloadPage(/* isCodeLost */ true), START_TIMEOUT_MS);
}
