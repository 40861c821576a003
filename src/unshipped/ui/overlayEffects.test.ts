import { expect, it, vi } from 'vitest';
import { startClient } from '../../../server/testing/client';
import { createTestGame } from '../../../server/testing/game';
import { openScreens } from '../../../server/testing/screens';
import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import { getTimer } from '../../base/getTimer';
import { Currency, Item } from '../../data/items';
import { MaterialType } from '../../data/materialType';
import { PointerType } from '../../engine/display/pointer';
import { LayerManager } from '../../framework/panels/layerManager';
import type { NoticeRollTip } from '../../game/ui/Notice';
import {
  BattleNoticeTicker,
  dropItems,
  LobbyClickStageEffectNavigator,
  LobbyDropItemNavigator,
} from './overlayEffects';

const game = createTestGame();
const client = startClient(game);
openScreens(game);
const childrenOf = (layer: string) => LayerManager.instance.get2dLayerByType(layer).children;

it('dropped items rest, then fly to their target and disappear', () => {
  const navigator = new LobbyDropItemNavigator();
  navigator.init();
  const [startPoint, endPoint] = [
    { x: 300, y: 800 },
    { x: 20, y: 40 },
  ];
  dropItems([{ materialType: MaterialType.ITEM, materialId: Item.pickaxe, count: 2, startPoint, endPoint }]);
  const [first, second] = childrenOf('lobby').slice(-2);
  const { x } = first;
  expect(Math.abs(x - startPoint.x)).toBeLessThanOrEqual(100);
  navigator.onEnterFrame(999);
  navigator.onEnterFrame(16);
  expect(first.x).toBe(x);
  navigator.onEnterFrame(16);
  expect(first.x).toBeLessThan(x);
  for (let i = 0; i < 100; i++) navigator.onEnterFrame(16);
  expect([first.destroyed, second.destroyed]).toEqual([true, true]);

  const previousCount = childrenOf('lobby').length;
  dropItems([
    { materialType: MaterialType.MONEY, materialId: Currency.gold, count: 1e6, startPoint, endPoint },
  ]);
  expect(childrenOf('lobby').length - previousCount).toBe(20);
  navigator.dispose();
});

it('taps show a ring of light at most every 50 ms, and reuse hidden rings', () => {
  const navigator = new LobbyClickStageEffectNavigator();
  const now = vi.spyOn(performance, 'now');
  const tap = (time: number) => {
    now.mockReturnValue(time);
    LayerManager.instance.stage.dispatchEventWith(PointerType.UP, { stageX: time, stageY: 0 });
  };
  navigator.init();
  const [layer] = childrenOf('aboveNewbie').slice(-1);
  for (const time of [100, 150, 200]) tap(time);
  expect(layer.children.map((ring) => ring.x)).toEqual([100, 200]);
  layer.children[0].visible = false;
  tap(300);
  expect(layer.children.map((ring) => ring.x)).toEqual([300, 200]);
  now.mockRestore();
  navigator.dispose();
  expect(layer.destroyed).toBe(true);
});

it('battle notices scroll one after another in a single bar', () => {
  const news = new BattleNoticeTicker();
  for (const text of ['援军来了', '城门破了']) news.add(text);
  const [bar] = childrenOf('tips').slice(-1);
  const { text_notice } = (bar.owner as NoticeRollTip).com_notice;
  const texts = [text_notice.text];
  let now = getTimer();
  for (let i = 0; i < 2; i++) {
    for (let ms = 0; ms <= 15_100; ms += 100) EnterFrameDispatcher.instance.tick((now += 100));
    client.wait();
    texts.push(news.isShown ? text_notice.text : '');
  }
  expect(texts).toEqual(['援军来了', '城门破了', '']);
});
