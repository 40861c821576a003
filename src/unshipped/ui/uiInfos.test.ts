import { expect, it } from 'vitest';
import { ObjectPool } from '../../base/objectPool';
import { AppUiTextFieldInfo, MovieClipFrameInfo } from './uiInfos';

it('rounds positions to whole pixels, and resets pooled objects', () => {
  const frames = [{ texture: 'a' }, { texture: 'b', x: 3.6, y: 1.2 }];
  const clip = ObjectPool.fromPool(MovieClipFrameInfo).parse({ frames, frameRate: 12 });
  const [, second] = clip.frameInfo;
  expect([second.x, second.transform.tx, second.transform.ty, second.transform.a]).toEqual([3.6, 4, 1, 1]);
  ObjectPool.toPool(clip);
  expect([clip.frameInfo.length, clip.frameRate, second.texture]).toEqual([0, 24, null]);

  const text = new AppUiTextFieldInfo().parse({ width: 20.4, filters: [{ name: 'glow', offX: 2 }] });
  expect([text.width, text.filterList[0].filterName, text.filterList[0].offsetX]).toEqual([20, 'glow', 2]);
});
