import { FloatTipsManager } from '../../../framework/panels/floatTips';
import { serviceOf } from '../../framework/serviceMgr';

export const gems = () => serviceOf(11);
export const tip = (text: string): void => FloatTipsManager.instance.addFloatTips(text);
