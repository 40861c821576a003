// Starts the client on a page of a publishing platform, with a server configuration. snapshots/platform.txt lists what
// it loads, sends and shows. After an intended change: npx vitest run tools/screens/platform.test.ts -u, and review the
// difference.

import path from 'node:path';
import { expect, it, vi } from 'vitest';
import { click } from '../../server/testing/screens';
import { FeatureId } from '../../src/data/features';
import { UIInput } from '../../src/engine/ui/uiInput';
import { playerSetups } from './players';
import { createLoggedPage, getFrontObject, getObject, START } from './testing/startLog';

const ACCOUNT = 'player 7';
const usedTokens = new Set<unknown>();
const { game, page, log, step, open, tap, tapOffer } = createLoggedPage({
  search: '?username=7&token=once&channel_name=forest&inviteusername=1',
  server: {
    // The platform accepts each token only once.
    accountOf: async ({ username, token }) =>
      username === '7' && !usedTokens.has(token) && usedTokens.add(token) ? ACCOUNT : null,
    paidOrder: async () => null,
  },
  variables: { webCfgFullPath: 'config.json', loginVersion: { verFile: 'versions.json' } },
  files: {
    'versions.json': { 'res/config.data': 'c1', 'res/login/uipkg.bin': 'u2', 'res/proto.json': 'p3' },
    'config.json': {
      versionCfg: {
        '1.0.11': {
          websocketProtocol: 'wss',
          gatewayHost: 'gateway.example',
          webProtocol: 'https',
          webHost: 'web.example',
          webRelativePath: 'api',
          cdnList: 'https://cdn.example/',
          clientCfg: { chatCheck: 1 },
        },
      },
    },
  },
});
vi.stubEnv('VITE_CDN', 'https://files.example/');

it('a player of a platform reaches the lobby, chats and pays', async () => {
  // The player has used another zone later, but chosen this one in the game.
  game.game.store.createPlayer(ACCOUNT, 1, '小溪', START);
  const uid = game.game.store.createPlayer(ACCOUNT, 4, '山风', START - 1000);
  page.storage.set('SELECT_ZONEID_INGAME', '4');
  game.game.runForPlayer(uid, 'test', playerSetups.midgame);
  // A tall phone.
  page.resize(640, 1400);
  await open();
  await tap('btn_notice');
  await tap('btn_close');
  await tap('btn_startGame', 200);
  await tapOffer();
  await tap('btn_pay');
  const { GameModuleMgr } = await import('../../src/game/registry/gameModuleMgr');
  await step('opens the chat', () => GameModuleMgr.me.openUntyped(FeatureId.Chat));
  const write = (text: string, frames?: number): Promise<void> =>
    step(
      `writes ${text}`,
      () => {
        getFrontObject('input field', (object) => object instanceof UIInput).text = text;
        click(getObject('btn_send'));
      },
      frames,
    );
  await write('hello');
  // Players must wait between two messages.
  await write('again', 320);
  // The platform rejects this text.
  await write('微信');
  await step('loses the connection', () => page.loseConnection());
  await step('throws an uncaught error', () => window.onerror?.('no hero', 'game.js', 12, 34));
  vi.spyOn(page.accounts, 'verifySession').mockReturnValue(null);
  await tap('btn_confirm', 100);
  await expect(`${log.join('\n').trim()}\n`).toMatchFileSnapshot(
    path.resolve(import.meta.dirname, 'snapshots/platform.txt'),
  );
});
