import { FloatTipsManager } from '../../framework/panels/floatTips';

/** A red line for what can't go on. */
export function showTips(text: string): void {
  FloatTipsManager.instance.addFloatTips(text, 0xffa294, 1500, 22);
}
