// Images that load before any package: title screen, age notices of the platforms, and the page's icon.

import type { Picture } from '#screen/elements';
import { PlatformTypeEnum } from '../../../src/base/platforms';
import { getDesign } from '../../characters/designs';
import { drawPose } from '../../characters/drawPose';
import { lettering } from '../lettering';
import { picture } from '../svg';
import { titleView } from '../titleView';

const advice = Object.values(PlatformTypeEnum).map((platform) =>
  picture(400, 26, lettering('适度游戏益脑  沉迷游戏伤身', { size: 19, outlineColor: '#1f3a2c' }), {
    topLeft: [-200, -13],
    file: `fguibg/login/advice_${platform}.png`,
  }),
);

const pageIcon = picture(
  64,
  64,
  drawPose(getDesign('fox'), { hasShadow: false, visibleParts: ['head', 'hat', 'ears'] }),
  {
    topLeft: [-32, -84],
    file: 'icon.png',
    density: 1,
  },
);

export default [titleView().picture, pageIcon, ...advice] satisfies Picture[];
