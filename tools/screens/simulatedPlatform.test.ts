// Starts the client on a page that simulates a publishing platform with a side bar, sharing and shortcuts.
// snapshots/simulatedPlatform.txt lists what it loads, sends and shows. After an intended change:
// npx vitest run tools/screens/simulatedPlatform.test.ts -u, and review the difference.

import path from 'node:path';
import { expect, it, vi } from 'vitest';
import { playerSetups } from './players';
import { createLoggedPage, START } from './testing/startLog';

const MIDNIGHT = Date.parse('2026-12-24T00:00+08:00');
const { game, page, log, step, open, tap, answer } = createLoggedPage({
  search: '?platform=douyinwx&ads=short&privacy=off&guest=second&debug=1&inviteusername=2',
  variables: {},
  files: {},
});

const goBack = (): Promise<void> => step('goes back', () => page.pressBack());

it('a player shares the game, and gets the rewards for its shortcut and side bar', async () => {
  const account = page.accounts.createGuest();
  page.storage.set('host_account_second', JSON.stringify([account]));
  const uid = game.game.store.createPlayer(account.username, 1, '山风', START);
  game.game.runForPlayer(uid, 'test', playerSetups.midgame);
  await open();
  await tap('btn_startGame', 200);
  await tap('btn_addDesktop');
  await tap('btn_share');
  await goBack();
  await tap('btn_dailyShare');
  await tap('btn_share');
  await answer('取消');
  await tap('btn_share');
  await answer('分享');
  await goBack();
  await tap('btn_share');
  await goBack();
  await tap('comp_entryReward');
  await tap('btn_go');
  await answer('进入游戏');
  await tap('comp_entryReward');
  await tap('btn_get');
  await goBack();
  await tap('btn_add');
  await tap('comp_ad');
  await answer('放弃奖励');
  for (let i = 0; i < 2; i++) await goBack();
  // Services load their new data up to 10 s after midnight.
  await step('waits until the next day', () => vi.setSystemTime(MIDNIGHT - 3000), 420);
  await expect(`${log.join('\n').trim()}\n`).toMatchFileSnapshot(
    path.resolve(import.meta.dirname, 'snapshots/simulatedPlatform.txt'),
  );
});
