import { expect, it } from 'vitest';
import { ImagePathUtils as paths } from './imagePathUtils';

it.each([
  [paths.getMiddleHeroHeadPath(''), 'res/img/material/hero/0.png'],
  [paths.getMiddleHeroHeadPath(undefined), 'res/img/material/hero/0.png'],
  [paths.getAniMcPath('x'), 'res/ani/mc/x/x_mc.json'],
  [paths.getAniMcPath('x', 'y'), 'res/ani/mc/x/y.json'],
  [paths.getAniSpinePath('x'), 'res/ani/spine/x/x.json'],
  [paths.getAvatarPath('mc', 'a'), 'res/battle/role/a/a_mc.json'],
  [paths.getAvatarPath('still', 'a'), 'res/battle/role/a/a.png'],
  [paths.getItemQuality(3, 'jpg'), 'ui://Common/quality_3'],
  [paths.getBattleCard('a', 1), 'res/battle/card/a1.png'],
])('%s', (path, expected) => {
  expect(path).toBe(expected);
});
