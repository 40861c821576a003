// Browsers keep pages for minutes or days: after an update the old one finds a newer server.

import { UrlUtils } from '../../framework/utils/urlUtils';
import { askToReload } from './hostPanel';

const LOADED_FOR = 'page_loaded_for';
const AGAIN_MS = 10_000;
/** Time to read why the game goes. */
const READ_MS = 1500;

let wanted = '';

/** Also puts the new page in the place of the old one wherever that is kept. */
async function isThere(): Promise<boolean> {
  const page = await fetch(location.href, { cache: 'reload' });
  return (await page.text()).includes(wanted);
}

/** Once for each version: whoever keeps to the old page in spite of all would load it for ever. */
function mayLoad(): boolean {
  try {
    if (sessionStorage.getItem(LOADED_FOR) === wanted) return false;
    sessionStorage.setItem(LOADED_FOR, wanted);
    return true;
  } catch {
    return false;
  }
}

/** Loads the page that has the server's version as soon as it can be had. */
export function awaitPage(version: string): void {
  const isWaiting = wanted !== '';
  wanted = version;
  if (isWaiting) return;
  const look = async (): Promise<void> => {
    if ((await isThere().catch(() => false)) && mayLoad()) UrlUtils.refresh();
    else setTimeout(look, AGAIN_MS);
  };
  setTimeout(look, READ_MS);
  askToReload('游戏更新中', '新版本马上就好，\n请稍等片刻。');
}
