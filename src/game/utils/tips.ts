// Short texts for the player, which float over the screen and fade.

import { FloatTipsManager } from '../../framework/panels/floatTips';

/** Shows a short text in the game's own look, `showPlainTip` in the plain one. */
export const showTip = (text: string): void => FloatTipsManager.instance.addCustomTips(text);
export const showPlainTip = (text: string): void => FloatTipsManager.instance.addFloatTips(text);
