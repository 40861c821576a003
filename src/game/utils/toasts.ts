// Short messages that float over the screen and fade out.

import { FloatTipsManager } from '../../framework/panels/floatTips';

/** Shows a short message in the style of the game. `showPlainToast` uses a plain style. */
export const showToast = (text: string): void => FloatTipsManager.instance.addCustomTips(text);
export const showPlainToast = (text: string): void => FloatTipsManager.instance.addFloatTips(text);
