import { FloatTipsManager } from '../../framework/panels/floatTips';

/** A red line for what can't go on. */
export function showTips(text: string): void {
  FloatTipsManager.instance.addFloatTips(text, 0xff8a7a, 1500, 20, 3, '#FFFFFF');
}
