// Short words to the player, which float over the screen and fade.

import { FloatTipsManager } from '../../framework/panels/floatTips';

/** In the game's own look. */
export const tip = (text: string): void => FloatTipsManager.instance.addCustomTips(text);
export const plainTip = (text: string): void => FloatTipsManager.instance.addFloatTips(text);
