import { FloatTipsManager } from '../../../framework/panels/floatTips';
import type { GemService } from '../../services/equip/gemService';
import { serviceOf } from '../../services/featureService';

export const gems = (): GemService => serviceOf(11);
export const tip = (text: string): void => FloatTipsManager.instance.addFloatTips(text);
