// Starts the client on a page of a publishing platform, with a server configuration. snapshots/platform.txt lists what
// it loads, sends and shows. After an intended change: npx vitest run tools/screens/platform.test.ts -u, and review the
// difference.

import path from 'node:path';
import { afterAll, expect, it } from 'vitest';
import { click } from '../../server/testing/screens';
import { ModuleId } from '../../src/data/features';
import { UIInput } from '../../src/engine/ui/uiInput';
import { LayerManager } from '../../src/framework/panels/layerManager';
import { playerSetups } from './players';
import { createStartLog, findObject, START } from './testing/startLog';

const ACCOUNT = 'player 7';
const usedTokens = new Set<unknown>();
const { game, page, log, step, open, tap, close } = createStartLog({
  search: '?username=7&token=once&channel_name=forest&inviteusername=1',
  server: {
    // The platform accepts each token only once.
    accountOf: async ({ username, token }) =>
      username === '7' && !usedTokens.has(token) && usedTokens.add(token) ? ACCOUNT : null,
    paidOrder: async () => null,
  },
  variables: { webCfgFullPath: 'config.json' },
  files: {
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
/** Height of the stage on a tall phone. */
LayerManager.instance.stage.height = 1400;
afterAll(close);

it('a player of a platform reaches the lobby, chats and pays', async () => {
  const uid = game.game.store.createPlayer(ACCOUNT, 1, '山风', START);
  game.game.runForPlayer(uid, 'test', playerSetups.middle);
  await open();
  await tap('btn_startGame', 200);
  await tap('btn_pay');
  const { GameModuleMgr } = await import('../../src/game/framework/gameModuleMgr');
  await step('opens the chat', () => GameModuleMgr.me.openUntyped(ModuleId.Chat));
  for (const text of ['hello', 'too early'])
    await step(`writes ${text}`, () => {
      findObject((object) => object instanceof UIInput).text = text;
      click(findObject(({ name }) => name === 'btn_send'));
    });
  await step('loses the connection', () => page.loseConnection());
  await step('throws an uncaught error', () => window.onerror?.('no hero', 'game.js', 12, 34));
  await expect(`${log.join('\n').trim()}\n`).toMatchFileSnapshot(
    path.resolve(import.meta.dirname, 'snapshots/platform.txt'),
  );
});
