// Starts the client for a new player, up to the first card of the tutorial. snapshots/newPlayer.txt lists what it
// loads, sends and shows. After an intended change: npx vitest run tools/screens/newPlayer.test.ts -u, and review the
// difference.

import path from 'node:path';
import { expect, it } from 'vitest';
import { click } from '../../server/testing/screens';
import type { UIList } from '../../src/engine/ui/uiList';
import { createLoggedPage, getObject } from './testing/startLog';

const { page, log, step, open } = createLoggedPage();

it('a new player starts in a battle, and chooses a card', async () => {
  // The login finishes earlier.
  page.delayData(200);
  await open();
  await step('waits for the first hint', () => {}, 60);
  const chooseCard = (): void => click((getObject('list_card') as UIList).getCell(1)!);
  await step('chooses a card', chooseCard, 60);
  await expect(`${log.join('\n').trim()}\n`).toMatchFileSnapshot(
    path.resolve(import.meta.dirname, 'snapshots/newPlayer.txt'),
  );
});
