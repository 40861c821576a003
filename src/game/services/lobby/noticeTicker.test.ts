import { expect, it } from 'vitest';
import { broadcastNotice, Notice } from '../../../../server/rules/common/notices';
import { startClient } from '../../../../server/testing/client';
import { createTestGame } from '../../../../server/testing/game';
import { openScreens } from '../../../../server/testing/screens';
import { EnterFrameDispatcher } from '../../../base/enterFrameDispatcher';
import { getTimer } from '../../../base/getTimer';
import { FeatureId } from '../../../data/features';
import { Level } from '../../../data/storedValues';
import { LayerManager } from '../../../framework/panels/layerManager';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { serviceOf } from '../../registry/serviceMgr';
import type { NoticeRollTip } from '../../ui/Notice';

const game = createTestGame();
game.change(({ player }) => player.set(Level.lastWonLevel, 200));
const client = startClient(game);
openScreens(game);

/** Time in which a notice scrolls past. */
const NOTICE_FRAMES = 950;

it('notices of the server scroll over the page for battles, and wait while another screen is open', () => {
  const modules = GameModuleMgr.me;
  modules.openModule(FeatureId.Lobby);
  modules.openModule(FeatureId.Challenge);
  client.wait();
  const isShown = (): boolean => {
    client.wait();
    return serviceOf('LobbyService').isNoticeVisible;
  };
  const send = (): void => game.change((context) => broadcastNotice(context, Notice.LEVEL, 10));
  modules.openModule(FeatureId.Mail);
  send();
  const states = [isShown()];
  modules.closeModule(FeatureId.Mail);
  states.push(isShown());
  // A notice that a screen covers continues afterwards.
  modules.openModule(FeatureId.Mail);
  const now = getTimer();
  for (let ms = 0; ms <= 15_100; ms += 100) EnterFrameDispatcher.instance.tick(now + ms);
  states.push(isShown());
  modules.closeModule(FeatureId.Mail);
  states.push(isShown());
  expect(states).toEqual([false, true, false, true]);
});

it('a notice starts at the edge, also after one that a screen has interrupted', () => {
  const modules = GameModuleMgr.me;
  const getTextX = (): number => {
    const bar = LayerManager.instance.get2dLayerByType('tips').children.at(-1)!.owner as NoticeRollTip;
    return bar.com_notice.text_notice.x;
  };
  for (let i = 0; i < 2; i++) game.change((context) => broadcastNotice(context, Notice.LEVEL, 10));
  const startX = [0, 0].map(() => {
    client.frames(NOTICE_FRAMES);
    client.wait();
    const x = getTextX();
    client.frames(NOTICE_FRAMES / 2);
    modules.openModule(FeatureId.Mail);
    client.wait();
    modules.closeModule(FeatureId.Mail);
    client.wait(1000);
    return x;
  });
  expect(startX[1]).toBe(startX[0]);
});
