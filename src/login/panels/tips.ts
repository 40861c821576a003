import { FloatTipsManager } from '../../framework/panels/floatTips';

/** Shows a red message about an action that isn't possible. */
export function showTips(text: string): void {
  FloatTipsManager.instance.addFloatTips(text, 0xffa294, /* duration */ 1500, /* size */ 22);
}
