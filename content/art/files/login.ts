// Images that load before any package: title screen, playtime notices of the platforms, and the page's icon.

import type { SvgImage } from '#screen/elements';
import { PlatformTypeEnum } from '../../../src/base/platforms';
import { getDesign } from '../../characters/designs';
import { drawPose } from '../../characters/drawPose';
import { outlinedText } from '../outlinedText';
import { svgImage } from '../svg';
import { createTitleBackground } from '../titleBackground';

const playtimeNotices = Object.values(PlatformTypeEnum).map((platform) =>
  svgImage(400, 26, outlinedText('适度游戏益脑  沉迷游戏伤身', { size: 19, outlineColor: '#1f3a2c' }), {
    topLeft: [-200, -13],
    file: `fguibg/login/advice_${platform}.png`,
  }),
);

const pageIcon = svgImage(
  64,
  64,
  drawPose(getDesign('fox'), { hasShadow: false, visibleParts: ['head', 'hat', 'ears'] }),
  {
    topLeft: [-32, -84],
    file: 'icon.png',
    pixelRatio: 1,
  },
);

export default [createTitleBackground().image, pageIcon, ...playtimeNotices] satisfies SvgImage[];
